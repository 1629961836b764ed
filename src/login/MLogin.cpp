#include "login/MLogin.h"

#include "base/files.h"
#include "base/text.h"
#include "config/AIRUtils.h"
#include "config/Bug.h"
#include "config/GlobalVar.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UrlManager.h"
#include "gonggao_shangUI.h"
#include "gonggaoUI.h"
#include "launcher/parameters.h"
#include "login/events.h"
#include "login/ServerList.h"
#include "login/TamselUtil.h"
#include "platform/Application.h"
#include "platform/Http.h"
#include "platform/KeyValueStore.h"
#include "screens/alerts/SystemAlert.h"
#include "screens/NewSoundControl.h"
#include "script/ScriptEvents.h"
#include "velm/App.h"
#include "velm/Panel.h"
#include "velm/StageObj.h"
#include "velm/UILoader.h"

namespace {

constexpr int betweenStarts = 500;  // milliseconds: two quick taps start the channel's module once

const ScriptEvent<> gonggaoclose("gonggaoclose");
void remember(const char* field, const Value& value) {
    Value record = KeyValueStore::get("login_record");
    record.set(field, value);
    KeyValueStore::set("login_record", record);
}

// What the entry of a server may decide: where it is and what it looks like, but not who logs in there.
Value parametersOf(const Value& server) {
    Value parameters = Value::object();
    for (const char* name : {"server", "port", "chatserver", "chatport", "isp", "time", "flag", "vd", "res", "icon",
                             "map", "player", "effect", "hexie", "st", "color", "agentbanben", "userid"})
        if (!server[name].isNull()) parameters.set(name, server[name]);
    return parameters;
}

void forgetRealName() {
    ServerConfig::cm = 0;
    ServerConfig::cmObj = Value::object();
    for (const char* field : {"gift_qualification", "anti_addiction", "user_type", "anti_exp_switch",
                              "anti_tips_switch", "anti_item_switch"})
        ServerConfig::cmObj.set(field, 0);
}

struct Title : gonggao_shangUI {
    void dataSource(const Value& notice) override {
        lab_name.text(notice.s("Title"));
        lab_name.y((btn_fuli.height() - lab_name.textHeight()) / 2);
    }
};

}  // namespace

// What the operator has to say to the players, on the login screen.
class GonggaoView : public gonggaoUI {
public:
    GonggaoView() {
        uirect = Rectangle{-2000, -2000, 5000, 5000};
        setPosition((StageObj::initWidth - width()) / 2, (StageObj::initHeight - height()) / 2);
        click(btn_close, [this] {
            removeSelf();
            SendEvent(gonggaoclose);
        });
        list_zuo.selectHandler(then(&GonggaoView::showNotice));
        list_zuo.clickRest = true;
        lab_text.isHtml(true);
        lab_text.wordWrap(true);
        scrolled_.setPosition(lab_text.x(), lab_text.y());
        scrolled_.setSize(lab_text.width(), lab_text.height());
        scrolled_.vScrollBarSkin("1");
        scrolled_.addChild(lab_text.self());
        lab_text.setPosition(0, 0);
    }

    // Fetches the notices. When there are any, it raises "gonggaoreturn" and is ready to be shown.
    void getData() {
        const Value& config = MobileConfig::config;
        if (!config.i("pid")) return SendEvent(gonggaoclose);
        Http::cancel(request_);
        request_ = Http::send({.url = config.s("server") + "phonetool/Notice.aspx",
                               .query = Value::object({{"agentName", config["pid"]}, {"appid", config["appid"]}})},
                              then(&GonggaoView::noticesCame));
    }

private:
    void noticesCame(const HttpAnswer& answer) {
        Value notices = parseJson(answer.body).value_or(Value());
        if (notices.items().empty()) return SendEvent(gonggaoclose);
        list_zuo.array<Title>(std::vector<Value>(notices.items().begin(), notices.items().end()));
        list_zuo.scrollTo(0);
        list_zuo.selectedIndex(0);
        SendEvent(Events::gonggaoreturn);
    }
    void showNotice(int index) {
        const Value* notice = list_zuo.getItem<Value>(index);
        if (!notice) return;
        lab_text.text(notice->s("Context"));
        lab_text.height(lab_text.textHeight());
        lab_time.text("公告更新时间:" + notice->s("time"));
        scrolled_.refresh();
        scrolled_.scrollTo();
    }

    Panel& scrolled_ = add<Panel>();
    int request_ = 0;
};

MLogin::MLogin(Callback complete, Callback reload)
    : complete_(std::move(complete)),
      reload_(std::move(reload)),
      notices_(make<GonggaoView>()),
      servers_(make<ServerList>(then(&MLogin::setServerData))) {
    showLogo();
    NewSoundControl::getInstance().playMusic(UrlManager::getScenceMusic("bg"));
    addEvent(Events::gonggaoreturn, [this] { add(std::shared_ptr<UIBase3D>(notices_)); });
    addEvent(Events::UpDateClient, &MLogin::showClient);
    TamselUtil::r_serverlist.add(then(&MLogin::serversCame));
    TamselUtil::showloging.add(then([this] { clip_dengdai.visible(true); }));
    TamselUtil::hideloging.add(then([this] { clip_dengdai.visible(false); }));
    click(btn_denglu, &MLogin::initTamsel);
    click(denglu1.btn_denglu, &MLogin::typedLogin);
    click(denglu1.btn_huanfu, &MLogin::askServers);
    click(denglu2.but_di, &MLogin::openServers);
    click(denglu2.clip_game, [this] { doLogin(selectData_); });
    click(denglu2.btn_gonggao, [this] { notices_->getData(); });
    click(denglu2.btn_kefu, [] { TamselUtil::openClient(); });
    MLogin::updateLayout();
    begin();
}

void MLogin::begin() {
    if (std::exchange(GlobalVar::returnXuanFu, false) && !ServerListData.isNull())
        return cheakEventData(ServerListData);
    forgetRealName();
    if (TamselUtil::hasChannel()) return initTamsel();
    showIf(false, btn_denglu);
    showIf(true, denglu1);
    if (!bg_img.imageWidth() || !bg_img.imageHeight()) bg_img.skin("png.renwu.chuansong.chuansong_beijing");
    denglu1.zhanghao.text(KeyValueStore::get("login_record").s("id"));
}

void MLogin::showLogo() {
    std::string file = AIRUtils::appStoOrDirResolvePath("assets/logo1.png");
    if (file.empty()) return;
    auto logo = make<UILoader>();
    logo->offsetX(0.5);
    logo->setPosition(width() / 2, 70);
    logo->load(file);
    addChildAt(logo, 1);
}

void MLogin::updateLayout() {
    App::centerView(*this);
    App::upDateBgsize(bg_img);
}

void MLogin::initTamsel() {
    btn_denglu.mouseEnabled = false;
    doOnce(betweenStarts, [this] { btn_denglu.mouseEnabled = true; });
    clip_dengdai.visible(true);  // the module may hide it before this returns
    if (TamselUtil::init()) return;
    clip_dengdai.visible(false);
    TamselUtil::err("登录组件无法启动，请重新安装游戏。");
}

void MLogin::typedLogin() {
    if (clip_dengdai.visible() || !takeAccount()) return;
    TamselUtil::sendLogin(0);
    complete_();
}

void MLogin::askServers() {
    if (!clip_dengdai.visible() && takeAccount()) TamselUtil::getServerListFromeWeb();
}

bool MLogin::takeAccount() {
    std::string account(trim(denglu1.zhanghao.text()));
    if (account.empty()) {
        TamselUtil::err("请输入用户名");
        return false;
    }
    setAccount(account);
    return true;
}

void MLogin::setAccount(const std::string& account) {
    Bug::userid = ServerConfig::userID = account;
    remember("id", account);
}

void MLogin::serversCame(const Value& servers) {
    if (servers.isNull()) return TamselUtil::err("无法获取服务器列表，请检查网络后重试。");
    if (servers.items().empty()) return TamselUtil::err("暂时没有开放的服务器，请稍后再试。");
    ServerListData = servers;
    cheakEventData(servers);
}

void MLogin::cheakEventData(const Value& list) {
    std::vector<Value> all(list.items().begin(), list.items().end()), mine;
    sortBy(all, [](const Value& server) { return server.d("open_time"); });
    for (size_t i = 0; i < all.size(); ++i) {
        all[i].set("serverIndex", i);
        if (all[i]["my_service"].truthy()) mine.push_back(all[i]);
    }
    sortBy(mine, [](const Value& server) { return -server.d("my_service"); });
    const Value& likely = mine.empty() ? all.back() : mine.front();
    servers_->setData(all, mine);
    servers_->setMyserver(likely);
    setlogindata(likely);
    showIf(false, denglu1, btn_denglu);
    showIf(true, denglu2);
    showClient();
    notices_->getData();
}

void MLogin::setlogindata(const Value& server) {
    selectData_ = server;
    denglu2.lab_fu.text(server.s("Name"));
    denglu2.lab_fu.y(denglu2.but_di.y() + (denglu2.but_di.height() - denglu2.lab_fu.textHeight()) / 2);
    denglu2.clip_yuan.index(servers_->mark(server));
    Value shown = server;
    shown.erase("flag");  // the key of the login stays out of files
    remember("obj", shown);
}

void MLogin::openServers() {
    add(std::shared_ptr<UIBase3D>(servers_));
    denglu2.visible(false);
}

void MLogin::setServerData(const Value& server) {
    servers_->removeSelf();
    if (!server.isNull()) setlogindata(server);
    denglu2.visible(true);
}

void MLogin::showClient() { denglu2.btn_kefu.visible(MobileConfig::cf == 1); }

void MLogin::doLogin(const Value& server) {
    ServerConfig::pid = server.i("OperatorsId");
    MobileConfig::config.set("pid", server["OperatorsId"]);
    std::string refusal = ServerList::notOpen(server);
    if (refusal.empty()) refusal = ServerList::inMaintenance(server);
    if (!refusal.empty()) return TamselUtil::err(refusal);
    GetParams(parametersOf(server));
    GlobalVar::severObj = server;
    TamselUtil::sendLogin(server.i("ID"));

    bool isTest = server["isTest"].truthy();
    if (!ServerConfig::test.isNull()) complete_();
    else if (server.s("d") != AIRUtils::domain) changeDomain(server);
    else if (isTest != AIRUtils::isTest) changeTestMode(isTest);
    else complete_();
}

// Each domain has files of its own, so the launcher has to load them first.
void MLogin::changeDomain(const Value& server) {
    std::string domain = server.s("d");
    if (!domain.empty() && !isPlainName(domain)) return TamselUtil::err("服务器配置有误，请选择其他服务器。");
    ReloadServer = server;
    ReloadServer.set("userid", ServerConfig::userID);  // what the program was started with may name another one
    KeyValueStore::set("__domain", Value::object({{"value", domain}}));
    reload_();
}

void MLogin::changeTestMode(bool on) {
    KeyValueStore::set("__test", Value::object({{"isTest", on}, {"res", on ? Value(ServerConfig::res) : Value()}}));
    App::addChild(
        make<SystemAlert>("测试服和非测试服转换，请重启并大退游戏", then([] { Application::exiting = true; })));
}

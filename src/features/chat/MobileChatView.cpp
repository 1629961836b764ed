#include "base/clock.h"
#include "base/lists.h"
#include "base/text.h"
#include "features/chat/AutoPlayRecordView.h"
#include "features/chat/ChatBiaoQing.h"
#include "features/chat/ChatControl.h"
#include "features/chat/ChatPanel.h"
#include "features/chat/ChatUtil.h"
#include "features/chat/ChatVoice.h"
#include "features/chat/events.h"
#include "features/chat/Speaking.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/FilterText.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "liaotian_siliao_listUI.h"
#include "liaotianUI.h"
#include "net/ScriptRows.h"
#include "screens/GMControl.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UserGNControl.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/OfferRow.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/map/MapData.h"
#include "world/notices/events.h"
#include "world/replication/updates.h"

#include <deque>

namespace {

constexpr int tabCount = 8, mostTyped = 50, mostForItems = 40, mostWaiting = 61;
constexpr int32_t linkBack = 10189, tooSoon = -102;
constexpr double pause = 1000, tooFast = 300;

struct Partner {
    std::string name;
    int64_t id = 0;  // known once he has spoken
};

struct SiLiaoNameView : liaotian_siliao_listUI {
    ChatObjVO partner;
    SiLiaoNameView() {
        click(clip_siliao, [this] { SendEvent(Events::CHANGESILIAOINDEX, partner); });
        click(btn_guanbi, [this] { SendEvent(Events::REMOVESILIAO, partner); });
    }
    void dataSource(const Partner& shown) {
        partner.id = shown.id;
        partner.sendName = shown.name;
        clip_siliao.label(shown.name);
    }
};

class MobileChatView : public liaotianUI, IChat {
public:
    MobileChatView();
    void show() override;
    void close(const std::string& type) override;
    void removedFromStage() override;
    void renamed(int64_t id, const std::string& name);
    bool isPrivate() const { return tabs_.index() == ChatObjVO::Private; }
    bool isTeam() const { return tabs_.index() == ChatObjVO::Team; }
    void addSiLiaoDataByname(const ScriptValue& who);
    void selectSiLiao() { tabs_.setindex(ChatObjVO::Private, true); }
    void returnChat(const ChatObjVO& line) override;
    void SendAll(const std::string& markup) override;
    void SendChat() override;
    void returnLine(bool connected) override;
    void choosePartner(const std::string& name);
    void removePartner(const std::string& name);
    void deleteChatByName(const std::string& name);
    bool refuses(int target);
    void SendFaster() { warn(tooSoon, channel()); }

private:
    void addTabs();
    void showTab(int tab);
    int channel() const { return tabs_.index() > 0 ? tabs_.index() : int{ChatObjVO::World}; }

    void Xuanyao(const PropsVO& item) override;
    void forgetErased();
    void prompt(const ChatObjVO& line);
    void whispered(const ChatObjVO& line);
    void put(int tab, const ChatText::Line& line);
    void showWaiting(int tab);

    void giveBack(const std::string& typed, const std::vector<ShownItem>& items) override;
    bool holdBack(int target);
    ChatObjVO written(int target);
    void tell(const std::string& markup, int tab);
    void warn(int32_t text, int tab);

    void addPartner(const std::string& name, int64_t id = 0);
    void showPartners();

    void shareplace();
    void showFaces();

    int32_t voiceChannel() const;
    void pressVoice();
    void sendVoice();

    TabPane& tabs_ = addOver<TabPane>(liaotiankuang, then(&MobileChatView::showTab));
    std::array<ChatPanel*, tabCount> panes_{};
    std::array<std::deque<ChatText::Line>, tabCount> waiting_;  // what came while nobody looked

    std::vector<Partner> partners_;
    std::string partner_;
    std::vector<ChatObjVO::Flaunt> shown_;  // items in what is being written
    std::string placeName_, place_;         // the player's place in it, as it reads and as it travels
    double lastSent_ = -pause * 10;
    std::deque<ChatObjVO> spoken_;  // and not sent yet
    // Beside the chat, where he goes on writing.
    Sheet<ChatBiaoQing>& faces_ = add<Sheet<ChatBiaoQing>>(makeObject<ChatBiaoQing>, false);
    const std::shared_ptr<AutoPlayRecordView> voices_ = makeObject<AutoPlayRecordView>();
    ChatControl control_{*this};
};

MobileChatView::MobileChatView() {
    popupCenter(false);
    uirect = Rectangle{0, 0, width(), height()};
    addTabs();
    lab_input.text("");
    lab_input.maxChars(mostTyped);
    showIf(false, vie_siliao, btn_siliao, clip_siliao);
    addChild(vie_siliao);  // above what was said
    click(but_6, &MobileChatView::SendChat);
    lab_input.enterHandler(then(&MobileChatView::SendChat));
    click(btn_siliao, [this] { showIf(!vie_siliao.visible(), vie_siliao); });
    click(but_dingwei, &MobileChatView::shareplace);
    click(btn_biaoqing, &MobileChatView::showFaces);
    click(but_zuoxia, [this] {
        voices_->setPosition(but_zuoxia.x(), but_zuoxia.y() - voices_->height() - 6);
        addChild(voices_);
    });
    listen(btn_yuyin, UIEvent::mouseDown, &MobileChatView::pressVoice);
    listen(btn_yuyin, UIEvent::mouseUp, [] { session<Speaking>().release(); });
    listen(btn_yuyin, UIEvent::rollOut, [] { session<Speaking>().leave(); });
    follow(*this, [] { return session<Speaking>().isSending(); }).tell([this](bool on) { btn_yuyin.disabled(on); });
    follow(*this, &ChatUtil::isShowZhen).tell([this](bool hasCamps) {
        showIf(hasCamps, but_zhenying, but_qbzhenying);
        if (!hasCamps && tabs_.index() >= ChatObjVO::Camp) tabs_.setindex(0, true);
    });
    addEvent(Events::CHANGESILIAOINDEX, [this](const ChatObjVO& who) { choosePartner(who.sendName); });
    addEvent(Events::REMOVESILIAO, [this](const ChatObjVO& who) { removePartner(who.sendName); });
    // The rest goes on while the window is put away.
    control_.addEvent(Events::addprivatechat, [this](const ChatObjVO& line) { whispered(line); });
    control_.addEvent(Events::deleteChatByName, [this](const std::string& name) { deleteChatByName(name); });
    control_.addEvent(Events::chat_btnyinevent, [this](const std::string& what) {
        if (what == "mouseDown") pressVoice();
        else if (what == "mouseUp") session<Speaking>().release();
        else session<Speaking>().leave();
    });
    control_.addEvent(Events::spoken, [this](const ChatObjVO& said) {
        spoken_.push_back(said);
        sendVoice();
    });
}

void MobileChatView::addTabs() {
    UIButton* buttons[] = {&but_zonghe, &but_shijie, &but_hanghui,  &but_zudui,
                           &but_fujin,  &but_siliao, &but_zhenying, &but_qbzhenying};
    for (int i = 0; i < tabCount; ++i) {
        double room = i == ChatObjVO::Private ? 60 : 0;  // for the partner
        panes_[i] = &add<ChatPanel>(liaotiankuang.width(), liaotiankuang.height() - room);
        tabs_.additem(*buttons[i], *panes_[i]);
    }
    tabs_.setindex(0);
}

// An open request names a tab by its number, or a partner.
void MobileChatView::show() {
    UIopenManager::closeDialog("hanghui");
    closeOther = false;
    liaotianUI::show();
    Tween::stop(*this);
    setPosition(UILayout::getOff(), StageObj::stageHeight() - height());
    int tab = index == ChatObjVO::Private || index == ChatObjVO::Team ? index : std::max(tabs_.index(), 0);
    if (auto* wanted = std::any_cast<int>(&tag); wanted && *wanted) tab = *wanted;
    if (auto* name = std::any_cast<std::string>(&tag)) {
        choosePartner(*name);
        tab = ChatObjVO::Private;
    }
    if (auto* who = std::any_cast<ScriptValue>(&tag)) {
        addSiLiaoDataByname(*who);
        tab = ChatObjVO::Private;
    }
    tag.reset();
    tabs_.setindex(tab, true);
}

void MobileChatView::close(const std::string& type) {
    if (type == "close" && isPopup())
        Tween::to(*this, 0.5, {.x = -width() - UILayout::getOff()}, then([this] { liaotianUI::close("close"); }));
    else liaotianUI::close(type);
}

void MobileChatView::showTab(int tab) {
    if (tab < 0) return;
    if (tab == ChatObjVO::Team) SendEvent(Events::guanzhutishi, 30);
    if (tab == ChatObjVO::Private) SendEvent(Events::guanzhutishi, 2);
    showWaiting(tab);
    showIf(tab == ChatObjVO::Private && !partner_.empty(), btn_siliao, clip_siliao);
    showIf(false, vie_siliao);
}

void MobileChatView::returnChat(const ChatObjVO& line) {
    SendEvent(Events::MobileZhuKongChat, line);
    prompt(line);
    if (auto voice = ChatUtil::voiceOf(line.cont); voice && AutoPlayRecordView::autoPlays(line.type))
        session<ChatVoice>().play(voice->url);
    if (!line.hasChannel()) return;

    auto shared = std::make_shared<const ChatObjVO>(line);
    bool isAlsoInAll = line.type > 0 && line.type <= (isPopup() ? ChatObjVO::Private : ChatObjVO::Near);
    put(line.type, shared);
    if (isAlsoInAll) put(0, shared);
}

void MobileChatView::put(int tab, const ChatText::Line& line) {
    waiting_[tab].push_back(line);
    if (waiting_[tab].size() > mostWaiting) waiting_[tab].pop_front();
    if (isPopup()) showWaiting(tab);
}

void MobileChatView::showWaiting(int tab) {
    for (const ChatText::Line& line : std::exchange(waiting_[tab], {})) panes_[tab]->appendMessage(line);
}

// Tells the main screen of what somebody wants of the player.
void MobileChatView::prompt(const ChatObjVO& line) {
    bool isOwn = line.sendName == myself().nickname;
    bool isRead = isPopup() && (isTeam() || tabs_.index() == 0);
    if (line.type == ChatObjVO::Team && !isOwn && !isRead) SendEvent(Events::zhutishi, 30);
    if (line.type == ChatObjVO::Guild && UIopenManager::getDiaog("hanghui")) SendEvent(Events::sendtoFamliyChat, line);
    if (line.type == ChatObjVO::Private && !isOwn) SendEvent(Events::addprivatechat, line);
}

void MobileChatView::whispered(const ChatObjVO& line) {
    addPartner(line.sendName, line.id);
    if (!(isPopup() && isPrivate())) SendEvent(Events::zhutishi, 2, line);
}

void MobileChatView::SendAll(const std::string& markup) { tell(markup, 0); }

void MobileChatView::tell(const std::string& markup, int tab) {
    auto line = std::make_shared<ChatObjVO>();
    line->cont = markup;
    put(0, line);
    if (tab > 0) put(tab, line);
}

// Where he may have read that it was lost.
void MobileChatView::returnLine(bool connected) {
    tell(colored("#00ff00", language(connected ? linkBack : ChatControl::linkLost)), connected ? tabs_.index() : 0);
}

void MobileChatView::warn(int32_t text, int tab) { tell(colored("#ff0000", language(text)), tab); }

void MobileChatView::SendChat() {
    std::string typed = lab_input.text();
    bool isOrder = typed.starts_with("@");
    if (isOrder && session<GMControl>().Cheek(typed, true)) return lab_input.text("");
    int target = channel();
    if (refuses(target) || FilterText::getFilterStr(typed).empty()) return;
    if (isOrder) {
        session<GMControl>().Cheek(typed, false);
        return lab_input.text("");
    }
    if (holdBack(target)) return;
    control_.sendChat(written(target), typed);
    lab_input.text("");
    shown_.clear();
}

// Unless he already writes something else.
void MobileChatView::giveBack(const std::string& typed, const std::vector<ShownItem>& items) {
    if (!lab_input.text().empty()) return;
    lab_input.text(typed);
    for (const ShownItem& item : items) shown_.push_back({0, item.cid, item.state});
}

bool MobileChatView::refuses(int target) {
    if (UserGNControl::refusesSpeech()) return true;
    if (target == ChatObjVO::Guild && !myself().familyId) {
        warn(101925, target);
        return true;
    }
    if (target == ChatObjVO::Team && myself().teamKind <= 0) {
        warn(-1906, target);
        return true;
    }
    if (target == ChatObjVO::Private && partner_.empty()) {
        warn(101922, target);
        return true;
    }
    return false;
}

bool MobileChatView::holdBack(int target) {
    if (!control_.isHeard(target)) {
        warn(ChatControl::linkLost, target);
        return true;
    }
    double since = CacheTimer::time - lastSent_;
    if (since < tooFast) warn(tooSoon, target);
    if (since < pause) return true;
    lastSent_ = CacheTimer::time;
    return false;
}

ChatObjVO MobileChatView::written(int target) {
    forgetErased();
    ChatObjVO line;
    line.type = target;
    line.id = myself().id;
    line.sendName = myself().nickname;
    line.otherName = target == ChatObjVO::Private ? partner_ : "";
    line.isisFlaunt = !shown_.empty();
    line.Flauntarr = shown_;
    std::string typed = lab_input.text();
    size_t at = place_.empty() ? typed.npos : typed.find(placeName_);
    if (at == typed.npos) line.cont = FilterText::getFilterStr(typed);
    else
        line.cont = FilterText::getFilterStr(typed.substr(0, at)) + place_ +
                    FilterText::getFilterStr(typed.substr(at + placeName_.size()));
    return line;
}

// An item whose name he has taken out again: the next one of that name would lead to it.
void MobileChatView::forgetErased() {
    std::string typed = lab_input.text();
    drop(shown_, [&](const ChatObjVO::Flaunt& item) {
        std::string name = "[" + table("item")[item.cid].s("name") + "]";
        size_t at = typed.find(name);
        if (at != typed.npos) typed.replace(at, name.size(), " ");
        return at == typed.npos;
    });
}

void MobileChatView::Xuanyao(const PropsVO& item) {
    if (characters(lab_input.text()).size() >= mostForItems) return;
    forgetErased();
    shown_.push_back({0, item.cid, item.toString()});
    lab_input.text(lab_input.text() + "[" + item.name + "]");
}

void MobileChatView::shareplace() {
    int32_t scene = myself().sceneId;
    if (scene == MAP_TOLVEK_B) return alertLanguage(50090);
    Cell cell = session<MapData>().currPoint;
    placeName_ = ChatUtil::placeName(scene, cell.x, cell.y);
    place_ = ChatUtil::dingWeiStr(scene, cell.x, cell.y);
    lab_input.text(lab_input.text() + placeName_);
}

void MobileChatView::showFaces() {
    ChatBiaoQing* faces = faces_.turn();
    if (!faces) return;
    faces_.setPosition(width() + 10, height() - faces->height() - 10);
    faces->setText(&lab_input);
    faces->showFaces();
}

void MobileChatView::deleteChatByName(const std::string& name) {
    for (auto& lines : waiting_)
        std::erase_if(lines, [&](const ChatText::Line& line) { return line->sendName == name; });
    for (int tab = 0; tab <= ChatObjVO::Private; ++tab) panes_[tab]->DeleteByName(name);
}

// Who is known already may have another name by now.
void MobileChatView::addPartner(const std::string& name, int64_t id) {
    if (name.empty() || name == myself().nickname) return;
    Partner* known = id ? findIn(partners_, id, &Partner::id) : nullptr;
    if (!known) known = findIn(partners_, name, &Partner::name);
    if (!known) known = &partners_.emplace_back();
    if (id) known->id = id;
    if (known->name == name) return;
    if (partner_ == known->name) partner_ = name;
    known->name = name;
    showPartners();
}

void MobileChatView::renamed(int64_t id, const std::string& name) {
    if (findIn(partners_, id, &Partner::id)) addPartner(name, id);
}

void MobileChatView::choosePartner(const std::string& name) {
    partner_ = name;
    addPartner(name);
    showPartners();
}

// A script names a player, or what he has said.
void MobileChatView::addSiLiaoDataByname(const ScriptValue& who) {
    for (const char* field : {"sendName", "name", "nickname"})
        if (ScriptValue name = who.get(field); name.isText() && !name.text().empty()) {
            choosePartner(name.text());
            return selectSiLiao();
        }
}

void MobileChatView::removePartner(const std::string& name) {
    std::erase_if(partners_, [&](const Partner& one) { return one.name == name; });
    if (partner_ == name) partner_ = partners_.empty() ? "" : partners_[0].name;
    showPartners();
}

void MobileChatView::showPartners() {
    clip_siliao.text(partner_);
    vie_siliao.list_sd.array<SiLiaoNameView>(partners_);
    showIf(tabs_.index() == ChatObjVO::Private && !partner_.empty(), btn_siliao, clip_siliao);
    showIf(false, vie_siliao);
}

// A window that closes under the finger lets go of its button.
void MobileChatView::removedFromStage() {
    session<Speaking>().release();
    voices_->removeSelf();
}

int32_t MobileChatView::voiceChannel() const {
    int32_t wanted = session<Speaking>().isHangHui;
    return wanted ? wanted : channel();
}

void MobileChatView::pressVoice() { session<Speaking>().press(voiceChannel(), partner_); }

// Nobody can type it again, so it waits until the link is back and another line may go.
void MobileChatView::sendVoice() {
    if (spoken_.empty()) return;
    doOnce(200, &MobileChatView::sendVoice);
    if (!ChatControl::isHeard(spoken_.front().type) || CacheTimer::time - lastSent_ < pause) return;
    ChatObjVO said = std::move(spoken_.front());
    spoken_.pop_front();
    if (!Speaking::checkChannel(said.type)) return;
    lastSent_ = CacheTimer::time;
    ChatObjVO line = written(said.type);
    line.cont = said.cont;
    if (said.type == ChatObjVO::Private) line.otherName = said.otherName;  // another one may be chosen by now
    line.isisFlaunt = false;
    line.Flauntarr.clear();
    control_.sendChat(line);
    if (said.type == ChatObjVO::World) ChatUtil::setLiaoTime(said.type);
}

const Registered<MobileChatView> chat("mobileChat");
const OnInfo newName(3, [](int64_t id, const std::string& name) {
    if (auto* window = dynamic_cast<MobileChatView*>(UIopenManager::getDiaog("mobileChat"))) window->renamed(id, name);
});

// For scripts.
static const Offer<&MobileChatView::isPrivate, &MobileChatView::isTeam, &MobileChatView::addSiLiaoDataByname,
                   &MobileChatView::selectSiLiao, &MobileChatView::returnChat, &MobileChatView::SendAll,
                   &MobileChatView::SendChat, &MobileChatView::returnLine, &MobileChatView::deleteChatByName,
                   &MobileChatView::SendFaster>
    talks;
template <ChatObjVO::Channel channel> static bool refuses(MobileChatView& window) { return window.refuses(channel); }
static const OfferRow<SiLiaoNameView> partnerRow([](const Value& told) {
    return Partner{told.s("sendName"), static_cast<int64_t>(told.d("id"))};
});
static const OfferMember partners[] = {
    {"addTalk", [](MobileChatView&, ChatObjVO said) { SendEvent(Events::addprivatechat, said); }},
    {"ischangeListIndex", [](MobileChatView& window, ChatObjVO who) { window.choosePartner(who.sendName); }},
    {"isshanchu", [](MobileChatView& window, ChatObjVO who) { window.removePartner(who.sendName); }},
    {"sendSiLiao", refuses<ChatObjVO::Private>},
    {"SendTeam", refuses<ChatObjVO::Team>},
    {"SendHang", refuses<ChatObjVO::Guild>},
};
static const OfferAs moreOfTalks[] = {
    {"MobileChatView.Xuanyao", [](std::shared_ptr<const DragVO> item) { SendEvent(Events::flauntpro, item); }},
    {"GlobalVar.PrivatechatCreate", Told{[] { return UIopenManager::getDiaog("mobileChat") != nullptr; }}},
    {"GlobalVar.HhchatCreat", Told{[] { return UIopenManager::getDiaog("hanghui") != nullptr; }}},
};
static const ScriptNews<bool> guildTalks("hangtishi", Events::MobileZhuKongChat,
                                         [](const ChatObjVO& line) -> std::optional<bool> {
                                             if (line.type != ChatObjVO::Guild) return {};
                                             return true;
                                         });

}  // namespace

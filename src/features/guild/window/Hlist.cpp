#include "base/text.h"
#include "chuanghui_chuanghuiUI.h"
#include "chuanghui_liebiaoUI.h"
#include "chuanghui_xinjianUI.h"
#include "config/GlobalConfig.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/messages.h"
#include "features/guild/relations.h"
#include "features/guild/window/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "hanghui_item4UI.h"
#include "hanghui_itemUI.h"
#include "net/Asked.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/nameTip.h"
#include "screens/widgets/PagedList.h"
#include "script/Offer.h"
#include "tishi_hanghuituijianUI.h"
#include "velm/Asker.h"
#include "velm/OfferRow.h"

namespace {

const Refusal guildLists(Silent, {listGuilds, listJoinableGuilds});

using Guild = HanghuiNewControl;

constexpr int32_t full = -2618;

int32_t mostMembers(int32_t level) { return Guild::hanghuishuju(Guild::Levels)["update"][level][1].i(); }

// What both lists of guilds tell.
template <class Item> void show(Item& item, const GuildRow& guild) {
    int32_t most = mostMembers(guild.lvl);
    item.lab_lvl.text(std::to_string(guild.lvl) + language(Texts::level));
    item.lab_name.text(guild.name);
    item.lab_huizhang.text(guild.huleader);
    item.lab_renshu.text(std::to_string(guild.user_num) + "/" + std::to_string(most));
    item.lab_renshu.color(guild.user_num >= most ? Color::RED : Color::GREEN);
}

// A guild among others: those who lead their own one may ask it to be an ally, or fight it.
class HlistItem : public hanghui_itemUI {
public:
    HlistItem() {
        click(btn_jm, [this] { SendEvent(Events::s_tongmeng, guild_.id); });
        click(btn_xz, [this] { MessageAlert({declaringWar, guild_.id, guild_.name}); });
    }
    void dataSource(const GuildRow& guild) {
        guild_ = guild;
        visible(guild.id != 0);
        show(*this, guild);
        follow(*this, [this] { return standing(); }).tell([this](const Standing& now) { showStanding(now); });
    }

private:
    // Meanwhile the other one may have become an ally, which a war would end.
    static Asking declaringWar(int64_t guild, const std::string& name) {
        if (auto relation = session<GuildRelations>().of(guild)) {
            Alert(names[relation->kind]);
            return Asking();
        }
        return {"确定向" + name + "宣战吗？一天内双方成员可以互相攻击，不能取消。", {Events::s_xuanzhan, guild}};
    }
    struct Standing {
        bool mayAct = false;
        std::optional<GuildRelations::Kind> kind;
        int32_t left = 0;  // seconds
        bool operator==(const Standing&) const = default;
    };
    // For a day.
    Standing standing() const {
        auto relation = session<GuildRelations>().of(guild_.id);
        if (!relation) return {.mayAct = Guild::isLeading() && guild_.id != myself().familyId};
        return {false, relation->kind, std::max(0, GlobalConfig::daojishi(int64_t{relation->time} + 86400))};
    }
    void showStanding(const Standing& now) {
        showIf(now.mayAct, btn_jm, btn_xz);
        showIf(now.kind.has_value(), lab_time);
        if (!now.kind) return;
        lab_time.text(std::string(names[*now.kind]) + "(" + DateUtil::getPeriodTimes(now.left) + ")");
        lab_time.color(now.kind == GuildRelations::War ? Color::RED : Color::GREEN);
    }

    static constexpr const char* names[] = {"已宣战", "已同盟", "同盟请求", "同盟响应"};
    GuildRow guild_;
};

class Hlist : public chuanghui_liebiaoUI {
public:
    Hlist() { server_.reply(listGuilds, *this, &Hlist::came); }
    void addedToStage() override { guilds_.begin({.kind = 1}); }

private:
    void came(const GuildPage& page, const Asked<GuildPageRequest>& asked) {
        guilds_.came(asked, page.rows, page.total);
    }

    PagedList<HlistItem, GuildRow, GuildPageRequest> guilds_{
        list_hh, then([this](const GuildPageRequest& query) { server_.con.Send(listGuilds, query); })};
    BaseControl server_;
};

// One that can be joined.
class HxinjianItem : public hanghui_item4UI {
public:
    HxinjianItem() { click(btn_jr, &HxinjianItem::join); }
    void dataSource(const GuildRow& guild) {
        guild_ = guild;
        show(*this, guild);
        btn_jr.label(language(guild.shenqing ? 101615 : 101614));
        btn_jr.disabled(guild.shenqing);
    }

private:
    void join() {
        if (guild_.user_num >= mostMembers(guild_.lvl)) return AlertCode(full);
        SendEvent(Events::s_jionhc, guild_.name, 0);
    }

    GuildRow guild_;
};

// Founds a guild.
class HcreatView : public chuanghui_chuanghuiUI {
public:
    HcreatView() {
        closeOther = false;
        listen(lab_name, UIEvent::focusIn, [this] { lab_name.text(""); });
        click(btn_chuangjian, &HcreatView::found);
        addEvent({Events::s_creathanghui1, Events::membershipEnds}, [this] { close("ok"); });
    }
    void setData1(int32_t from) {
        from_ = from;
        lab_name.text(language(hint));
        showIf(price() > 0, yuanbao1);
        lab_jiage.text(price() ? std::to_string(price()) : language(Texts::freeOfCharge));
        show();
    }

private:
    static constexpr int32_t hint = 215081;

    static int32_t price() {
        const Value& terms = Guild::hanghuishuju(Guild::Levels)["update"][0];
        bool isFree = myself().tequanLvl >= terms[2].i() && !myself().chuanhui;
        return isFree ? 0 : terms[1].i();
    }
    void found() {
        std::string name = lab_name.text();
        if (name.empty() || name == language(hint)) return alertLanguage(hint);
        std::string wrong = nameTip(name, language(101613), "#ff0000", 2, 5);
        if (!wrong.empty()) return Alert(wrong);
        auto founding = [](const std::string& name, int32_t from) -> Asking {
            return paying({MoneyUtil::Yuanbao, price()}, "确定花费{0}创建行会“" + name + "”吗？",
                          {Events::s_creathanghui, name, from});
        };
        MessageAlert({founding, name, from_}, {.cancel = true});
    }

    int32_t from_ = 0;
};

// In place of the window's pages, for who has no guild.
class Hcreat : public chuanghui_xinjianUI {
public:
    Hcreat() {
        click(btn_shuaxin, [this] {
            startOver();
            setData();
        });
        click(btn_chuangjian, [this] { creation_->setData1(0); });
        click(btn_sousuo, &Hcreat::search);
        listen(lab_sousuo, UIEvent::focusIn, [this] { lab_sousuo.text(""); });
        redrawOn(Events::r_jionhc, &Hcreat::setData);
        server_.reply(listJoinableGuilds, *this, &Hcreat::came);
        server_.reply(Events::s_jionhc, *this, &Hcreat::applied);
    }
    void startOver() override { lab_sousuo.text(hint); }
    void addedToStage() override { setData(); }

private:
    static constexpr const char* hint = "请输入行会名称";

    void setData() { server_.con.Send(listJoinableGuilds); }
    void came(const GuildPage& page) {
        guilds_ = page.rows;
        showFound();
    }
    void applied(const Asked<std::string>& name, Asked<int32_t>) {
        if (auto* guild = findIn(guilds_, name.value, &GuildRow::name)) guild->shenqing = 1;
        showFound();
    }
    // Among those that are here, and the server is asked as well.
    void search() {
        if (lab_sousuo.text().empty()) lab_sousuo.text(hint);
        if (lab_sousuo.text() != hint) server_.con.Send(searchGuild, lab_sousuo.text());
        showFound();
    }
    void showFound() {
        std::vector<GuildRow> found = guilds_;
        if (std::string name = lab_sousuo.text(); name != hint)
            drop(found, [&](const GuildRow& guild) { return guild.name.find(name) == name.npos; });
        list_hh.array<HxinjianItem>(found);
    }

    std::vector<GuildRow> guilds_;
    const std::shared_ptr<HcreatView> creation_ = makeObject<HcreatView>();
    BaseControl server_;
};

// Names a guild with much room to whoever has just grown old enough for one.
class Hanghuituijian : public tishi_hanghuituijianUI {
public:
    Hanghuituijian() {
        closeOther = false;
        click(btn_1, &Hanghuituijian::go);
        click(btn_2, [this] { close("close"); });
        addEvent(Events::player_automove, [this] { close(); });  // he has chosen a way
        server_.reply(listGuilds, *this, &Hanghuituijian::came);
    }
    void opened() override { look(); }

private:
    void look() { server_.con.Send(listGuilds, GuildPageRequest{1, 1, 0, 10}); }
    void came(const GuildPage& page) {
        auto smallest = std::ranges::min_element(page.rows, {}, &GuildRow::user_num);
        bool isThere = smallest != page.rows.end();
        showIf(isThere, lab_tj);
        showIf(!isThere, lab_wu);
        btn_1.label(isThere ? "立即前往" : "创建行会");
        if (isThere) lab_tj.fillIn(smallest->name);
        else if (Asker::isIn(btn_1)) {
            close("ok");
            creation_->setData1(1);
        }
    }
    // A friend may have founded the first one since this came up.
    void go() {
        if (!lab_tj.visible()) return look();
        close("ok");
        UIopenManager::Open({.type = "hanghui", .action = MenuParams::OPEN});
    }

    const std::shared_ptr<HcreatView> creation_ = makeObject<HcreatView>();
    BaseControl server_;
};

const Registered<Hlist, Hcreat> hlist;
const Registered<Hanghuituijian> tuijian("tuijian", BesideTheWorld);

// For scripts.
const ScriptCommand joinableEvent("s_hh_creat_list", listJoinableGuilds);
const ScriptCommand findEvent("s_hh_creat_cha", searchGuild);
const ScriptCommand listEvent("s_h_list", listGuilds), recommendEvent("s_h_list_tui", listGuilds);

const Offer<&HcreatView::setData1> foundingWindow;
const OfferRow<HlistItem, GuildRow> guildRow;
const OfferRow<HxinjianItem, GuildRow> joinableRow;

}  // namespace

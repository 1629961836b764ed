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

constexpr int32_t guildIsFull = -2618;

// How many members a guild of this level can have.
int32_t mostMembers(int32_t level) { return Guild::hanghuishuju(Guild::Levels)["update"][level][1].i(); }

// Fills the labels that the rows of both lists of guilds have.
template <class Item> void showGuild(Item& item, const GuildRow& guild) {
    int32_t most = mostMembers(guild.lvl);
    item.levelLabel.text(std::to_string(guild.lvl) + language(Texts::level));
    item.guildLabel.text(guild.name);
    item.leaderLabel.text(guild.huleader);
    item.membersLabel.text(std::to_string(guild.user_num) + "/" + std::to_string(most));
    item.membersLabel.color(guild.user_num >= most ? Color::RED : Color::GREEN);
}

// A row in the list of all guilds. The leader of a guild finds buttons there to ask another guild for an alliance, or
// to declare war on it.
class HlistItem : public hanghui_itemUI {
public:
    HlistItem() {
        click(allyButton, [this] { SendEvent(Events::s_tongmeng, guild_.id); });
        click(warButton, [this] { MessageAlert({askToDeclareWar, guild_.id, guild_.name}); });
    }
    void dataSource(const GuildRow& guild) {
        guild_ = guild;
        visible(guild.id != 0);
        showGuild(*this, guild);
        follow(*this, [this] { return state(); }).tell([this](const State& state) { showState(state); });
    }

private:
    // The question before a war. It closes if the other guild has become an ally in the meantime, because the war would
    // end the alliance.
    static Asking askToDeclareWar(int64_t guild, const std::string& name) {
        if (auto relation = session<GuildRelations>().of(guild)) {
            Alert(relationNames[relation->kind]);
            return Asking();
        }
        return {"确定向" + name + "宣战吗？一天内双方成员可以互相攻击，不能取消。", {Events::s_xuanzhan, guild}};
    }
    struct State {
        bool hasButtons = false;                   // the player can act for his guild, and there is no relation yet
        std::optional<GuildRelations::Kind> kind;  // of the relation between the two guilds
        int32_t secondsLeft = 0;                   // until the relation ends
        bool operator==(const State&) const = default;
    };
    State state() const {
        constexpr int32_t day = 24 * 60 * 60;  // how long each relation lasts
        auto relation = session<GuildRelations>().of(guild_.id);
        if (!relation) return {.hasButtons = Guild::isLeading() && guild_.id != myself().familyId};
        int32_t secondsLeft = std::max(0, GlobalConfig::daojishi(int64_t{relation->time} + day));
        return {false, relation->kind, secondsLeft};
    }
    void showState(const State& state) {
        showIf(state.hasButtons, allyButton, warButton);
        showIf(state.kind.has_value(), relationLabel);
        if (!state.kind) return;
        std::string name = relationNames[*state.kind];
        relationLabel.text(name + "(" + DateUtil::getPeriodTimes(state.secondsLeft) + ")");
        relationLabel.color(state.kind == GuildRelations::War ? Color::RED : Color::GREEN);
    }

    static constexpr const char* relationNames[] = {"已宣战", "已同盟", "同盟请求", "同盟响应"};  // by their Kind
    GuildRow guild_;
};

// The page with the list of all guilds.
class Hlist : public chuanghui_liebiaoUI {
public:
    Hlist() { server_.reply(listGuilds, *this, &Hlist::showPage); }
    void addedToStage() override { guilds_.begin({.kind = 1}); }

private:
    void showPage(const GuildPage& page, const Asked<GuildPageRequest>& asked) {
        guilds_.came(asked, page.rows, page.total);
    }

    PagedList<HlistItem, GuildRow, GuildPageRequest> guilds_{
        guildList, then([this](const GuildPageRequest& query) { server_.con.Send(listGuilds, query); })};
    BaseControl server_;
};

// A row in the list of guilds that a player without a guild can join.
class HxinjianItem : public hanghui_item4UI {
public:
    HxinjianItem() { click(joinButton, &HxinjianItem::join); }
    void dataSource(const GuildRow& guild) {
        guild_ = guild;
        showGuild(*this, guild);
        constexpr int32_t apply = 101614, hasApplied = 101615;  // texts
        joinButton.label(language(guild.shenqing ? hasApplied : apply));
        joinButton.disabled(guild.shenqing);
    }

private:
    void join() {
        if (guild_.user_num >= mostMembers(guild_.lvl)) return AlertCode(guildIsFull);
        SendEvent(Events::s_jionhc, guild_.name, 0);
    }

    GuildRow guild_;
};

// The window in which the player enters the name of a new guild and founds it (创建行会).
class HcreatView : public chuanghui_chuanghuiUI {
public:
    HcreatView() {
        closeOther = false;
        listen(nameInput, UIEvent::focusIn, [this] { nameInput.text(""); });
        click(foundButton, &HcreatView::found);
        addEvent({Events::s_creathanghui1, Events::membershipEnds}, [this] { close("ok"); });
    }
    // Opens the window. The server gets `from`: see foundGuild.
    void setData1(int32_t from) {
        from_ = from;
        nameInput.text(language(hint));
        showIf(price() > 0, ingotIcon);
        priceLabel.text(price() ? std::to_string(price()) : language(Texts::freeOfCharge));
        show();
    }

private:
    static constexpr int32_t hint = 215081, nameOfGuild = 101613;  // texts

    // The price for founding a guild, in ingots. The first guild is free for a player with a high enough privilege.
    static int32_t price() {
        const Value& terms = Guild::hanghuishuju(Guild::Levels)["update"][0];
        int32_t ingots = terms[1].i(), privilegeForFree = terms[2].i();
        bool hasFoundedForFree = myself().chuanhui;
        bool isFree = myself().tequanLvl >= privilegeForFree && !hasFoundedForFree;
        return isFree ? 0 : ingots;
    }
    void found() {
        std::string name = nameInput.text();
        if (name.empty() || name == language(hint)) return alertLanguage(hint);
        std::string mistake = nameTip(name, language(nameOfGuild), "#ff0000", 2, 5);
        if (!mistake.empty()) return Alert(mistake);
        MessageAlert({askToFound, name, from_}, {.cancel = true});
    }
    static Asking askToFound(const std::string& name, int32_t from) {
        return paying({MoneyUtil::Yuanbao, price()}, "确定花费{0}创建行会“" + name + "”吗？",
                      {Events::s_creathanghui, name, from});
    }

    int32_t from_ = 0;
};

// The page for a player without a guild. He can search for a guild and apply to it, or found one.
class Hcreat : public chuanghui_xinjianUI {
public:
    Hcreat() {
        click(refreshButton, [this] {
            startOver();
            requestGuilds();
        });
        click(foundButton, [this] { creation_->setData1(0); });
        click(searchButton, &Hcreat::search);
        listen(searchInput, UIEvent::focusIn, [this] { searchInput.text(""); });
        redrawOn(Events::r_jionhc, &Hcreat::requestGuilds);
        server_.reply(listJoinableGuilds, *this, &Hcreat::keepGuilds);
        server_.reply(Events::s_jionhc, *this, &Hcreat::markApplied);
    }
    void startOver() override { searchInput.text(hint); }
    void addedToStage() override { requestGuilds(); }

private:
    static constexpr const char* hint = "请输入行会名称";

    void requestGuilds() { server_.con.Send(listJoinableGuilds); }
    void keepGuilds(const GuildPage& page) {
        guilds_ = page.rows;
        showFound();
    }
    void markApplied(const Asked<std::string>& name, Asked<int32_t>) {
        if (auto* guild = findIn(guilds_, name.value, &GuildRow::name)) guild->shenqing = 1;
        showFound();
    }
    // Shows the listed guilds whose name contains the entered text. The server is asked too: if no guild has such a
    // name, it answers with an error, which the player reads.
    void search() {
        if (searchInput.text().empty()) searchInput.text(hint);
        if (searchInput.text() != hint) server_.con.Send(searchGuild, searchInput.text());
        showFound();
    }
    void showFound() {
        std::vector<GuildRow> found = guilds_;
        std::string searched = searchInput.text();
        if (searched != hint)
            drop(found, [&](const GuildRow& guild) { return guild.name.find(searched) == std::string::npos; });
        guildList.array<HxinjianItem>(found);
    }

    std::vector<GuildRow> guilds_;
    const std::shared_ptr<HcreatView> creation_ = makeObject<HcreatView>();
    BaseControl server_;
};

// Recommends a guild to a player who has just reached the level for one. It is the guild with the fewest members.
class Hanghuituijian : public tishi_hanghuituijianUI {
public:
    Hanghuituijian() {
        closeOther = false;
        click(goButton, &Hanghuituijian::go);
        click(laterButton, [this] { close("close"); });
        addEvent(Events::player_automove, [this] { close(); });  // the player has chosen another goal
        server_.reply(listGuilds, *this, &Hanghuituijian::showSmallest);
    }
    void opened() override { requestGuilds(); }

private:
    void requestGuilds() { server_.con.Send(listGuilds, GuildPageRequest{1, 1, 0, 10}); }
    // If there is no guild yet, the button founds one. The window to do so opens when the list was requested by a tap
    // on that button.
    void showSmallest(const GuildPage& page) {
        auto smallest = std::ranges::min_element(page.rows, {}, &GuildRow::user_num);
        bool hasGuilds = smallest != page.rows.end();
        showIf(hasGuilds, guildLabel);
        showIf(!hasGuilds, noGuildLabel);
        goButton.label(hasGuilds ? "立即前往" : "创建行会");
        if (hasGuilds) guildLabel.fillIn(smallest->name);
        else if (Asker::isIn(goButton)) {
            close("ok");
            creation_->setData1(1);
        }
    }
    // If the window has shown no guild, the list is requested again, because somebody may have founded one since.
    void go() {
        if (!guildLabel.visible()) return requestGuilds();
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

#include "features/guild/relations.h"

#include "combat/attackRules.h"
#include "config/GlobalConfig.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/window/events.h"
#include "gamedata/UserData.h"
#include "hanghui_jiemengUI.h"
#include "jiemeng_listUI.h"
#include "screens/panels/rules.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/Taps.h"

#include <set>

namespace {

const Refusal relationLists(Never, {listAllianceRequests, listAllies, listEnemies, allianceRequested});
const Refusal alliances(ByCode, {answerAlliance});
const Refusal changes(Silent, {warChanged, allianceChanged});

constexpr int32_t requestSent = 101852;  // a text
constexpr int32_t hasBegun = 1;          // the state in warChanged and allianceChanged

}  // namespace

GuildRelations::GuildRelations() {
    follow(*this, [] {
        return std::pair(myself().familyId, HanghuiNewControl::isLeading());
    }).tell([this](const auto&) { requestAll(); });
    reply(listAllies, [this](const std::vector<GuildSince>& allies) { replace(Allied, allies); });
    reply(listEnemies, [this](const std::vector<GuildSince>& enemies) { replace(War, enemies); });
    // A war removes the requests between the two guilds, and a guild whose request was answered may send another one.
    // So the requests are asked for again after both messages.
    reply(warChanged, [this](int32_t state, int64_t guild) {
        changeState(War, state, guild);
        askRequests();
    });
    reply(allianceChanged, [this](int32_t state, int64_t guild) {
        changeState(Allied, state, guild);
        askRequests();
    });
    reply(warRefused, [] {});  // the text of the error code has told the player already
    listenForRequests();
}

// Requests for an alliance, which the player's guild or another one has sent.
void GuildRelations::listenForRequests() {
    reply(listAllianceRequests, *this, &GuildRelations::keepRequests);
    reply(Events::s_tongmeng, [this](::Asked<int64_t> guild) {
        add(Asked, guild);
        SendEvent(Events::updatetongmneglist);  // redraws the lists of guilds
        MessageAlert(requestSent);
    });
    reply(allianceRequested, [this] { askRequests(); });
    reply(answerAlliance, *this, &GuildRelations::askRequests);
    refused(answerAlliance, [this] { askRequests(); });  // another leading member may have answered it already
}

void GuildRelations::askRequests() {
    if (HanghuiNewControl::isLeading()) con.Send(listAllianceRequests);
}

void GuildRelations::requestAll() {
    if (!myself().familyId) {
        bool hadRelations = !relations_.empty();
        relations_.clear();
        if (hadRelations) SendEvent(Events::updatetongmneglist);
        return;
    }
    askRequests();
    con.Send(listAllies);
    con.Send(listEnemies);
}

// A war or an alliance with another guild has begun or ended.
void GuildRelations::changeState(Kind kind, int32_t state, int64_t guild) {
    if (state == hasBegun) add(kind, guild);
    else {
        remove(kind, guild);
        if (kind == Allied) remove(WasAsked, guild);
    }
    SendEvent(Events::updatetongmneglist);
}

void GuildRelations::replace(Kind kind, const std::vector<GuildSince>& guilds) {
    drop(relations_, [&](const Relation& known) { return known.kind == kind; });
    for (const GuildSince& guild : guilds) relations_.push_back({kind, guild.id, guild.time, {}, {}});
}

void GuildRelations::keepRequests(const GuildAskings& requests) {
    replace(WasAsked, {});
    replace(Asked, {});
    for (const GuildAsking& request : requests.came)
        relations_.push_back({WasAsked, request.id, request.time, request.hname, request.name});
    for (const GuildAsking& request : requests.sent)
        relations_.push_back({Asked, request.id, request.time, request.hname, request.name});
    SendEvent(Events::returnTongmengQingqiu);
}

void GuildRelations::add(Kind kind, int64_t guild) {
    remove(kind, guild);
    relations_.push_back({kind, guild, GlobalConfig::serverSeconds(), {}, {}});
}

void GuildRelations::remove(Kind kind, int64_t guild) {
    drop(relations_, [&](const Relation& known) { return known.kind == kind && known.id == guild; });
}

std::optional<GuildRelations::Relation> GuildRelations::of(int64_t guild) const {
    const Relation* first = nullptr;
    for (const Relation& known : relations_)
        if (known.id == guild && (!first || known.kind < first->kind)) first = &known;
    return first ? std::optional(*first) : std::nullopt;
}

std::vector<GuildRelations::Relation> GuildRelations::all(Kind kind) const {
    std::vector<Relation> found = relations_;
    drop(found, [&](const Relation& known) { return known.kind != kind; });
    return found;
}

namespace {

// Shows the leader a button on the main screen while another guild waits for an answer.
constexpr int requestsButton = 41;
const Calling toRequests(requestsButton, [] {
    return HanghuiNewControl::isLeading() ? std::ssize(session<GuildRelations>().all(GuildRelations::WasAsked)) : 0;
});

struct TongMengListItem : jiemeng_listUI {
    void dataSource(const GuildRelations::Relation& request) {
        guildLabel.text(request.hname);
        senderLabel.text(request.name);
    }
};

// The window in which the leader of the guild accepts or refuses requests for an alliance (结盟请求).
class HTongMengList : public hanghui_jiemengUI {
public:
    HTongMengList() {
        closeOther = false;
        click(acceptButton, [this] { sendTongMengEvent(true); });
        click(refuseButton, [this] { sendTongMengEvent(false); });
        addEvent({Events::returnTongmengQingqiu, Events::updatetongmneglist}, [this] {
            updateView();
            if (requestList.length() == 0) close();
        });
    }
    void opened() override {
        updateView();
        session<GuildRelations>().askRequests();
    }
    void sendTongMengEvent(bool yes) {
        if (auto* chosen = requestList.selectedItem<GuildRelations::Relation>())
            session<GuildRelations>().answer(chosen->id, yes);
    }

private:
    void updateView() {
        bool hadSelection = requestList.selectedIndex() >= 0;
        requestList.array<TongMengListItem>(session<GuildRelations>().all(GuildRelations::WasAsked));
        bool selectedRequestIsGone = hadSelection && requestList.selectedIndex() < 0;
        if (selectedRequestIsGone)
            Taps::appeared(*this);  // a quick second tap is ignored: it would answer the next one
        requestList.keep();
    }
};
const Offer<&HTongMengList::sendTongMengEvent> answers;
// Scripts open the window by setting its `tag` to any value.
const OfferProperty opensRequests(
    "tag", [](HTongMengList& view) { return view.tag; }, [](HTongMengList& view, ScriptValue) { view.show(); });

const Controller<GuildRelations> controller;

// Scripts can add guilds as allies or enemies. Then the members of these guilds are friends or targets in a fight, but
// no window lists the guilds.
struct HanghuiVar : Owner {
    std::set<int64_t> addedGuilds[2];  // by the kind of relation, War or Allied
};
template <GuildRelations::Kind kind> std::set<int64_t>& addedGuilds() {
    return session<HanghuiVar>().addedGuilds[kind];
}
template <GuildRelations::Kind kind> bool isRelated(int64_t guild) {
    auto relation = session<GuildRelations>().of(guild);
    return (relation && relation->kind == kind) || addedGuilds<kind>().contains(guild);
}
template <GuildRelations::Kind kind> void add(int64_t guild) { addedGuilds<kind>().insert(guild); }
template <GuildRelations::Kind kind> void clear() { addedGuilds<kind>().clear(); }
const OfferAs sides[] = {
    {"HanghuiVar.addLeague", add<GuildRelations::Allied>},
    {"HanghuiVar.addAttack", add<GuildRelations::War>},
    {"HanghuiVar.deleteAttack", [](int64_t guild) { addedGuilds<GuildRelations::War>().erase(guild); }},
    {"HanghuiVar.clearLeague", clear<GuildRelations::Allied>},
    {"HanghuiVar.clearAttack", clear<GuildRelations::War>},
    {"HanghuiVar.isLeague", isRelated<GuildRelations::Allied>},
    {"HanghuiVar.isAttack", isRelated<GuildRelations::War>}};

// Returns the relation to a guild if it is of this kind, or else nothing.
template <GuildRelations::Kind kind> std::optional<GuildRelations::Relation> relation(int64_t guild) {
    for (const auto& known : session<GuildRelations>().all(kind))
        if (known.id == guild) return known;
    return {};
}
template <GuildRelations::Kind kind> constexpr auto relations =
    Told{[] { return session<GuildRelations>().all(kind); }};
const OfferAs known[] = {
    {"NetInit.isTongMeng", relation<GuildRelations::Allied>},
    {"NetInit.isXuanZhan", relation<GuildRelations::War>},
    {"NetInit.isSendTongMeng", relation<GuildRelations::Asked>},
    {"NetInit.isQingQiuTongMeng", relation<GuildRelations::WasAsked>},
    {"NetInit.tongMengedArr", relations<GuildRelations::Allied>},
    {"NetInit.xuanzhanList", relations<GuildRelations::War>},
    {"NetInit.tongMengSenList", relations<GuildRelations::Asked>},
    {"NetInit.tongMengQingQiuList", relations<GuildRelations::WasAsked>},
    {"NetInit.s_tongmeng", [](int64_t guild) { SendEvent(Events::s_tongmeng, guild); }},
    {"NetInit.s_tongMengAction", &GuildRelations::answer},
    {"NetInit.s_tongmengQingqiu", &GuildRelations::askRequests},
    {"NetInit.s_tongMengedList", [] { session<GuildRelations>().con.Send(listAllies); }},
    {"NetInit.s_xuanzhanList", [] { session<GuildRelations>().con.Send(listEnemies); }},
};

const Answer allies(Sides::isLeague, isRelated<GuildRelations::Allied>);
const Answer enemies(Sides::isAttack, isRelated<GuildRelations::War>);
const Registered<HTongMengList> requests("tongmeng");
const OfferRow<TongMengListItem, GuildRelations::Relation> requestRow;

}  // namespace

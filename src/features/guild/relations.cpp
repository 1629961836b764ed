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

constexpr int32_t begins = 1;

}  // namespace

GuildRelations::GuildRelations() {
    follow(*this, [] {
        return std::pair(myself().familyId, HanghuiNewControl::isLeading());
    }).tell([this](const auto&) { ask(); });
    reply(listAllianceRequests, *this, &GuildRelations::requestsCame);
    reply(Events::s_tongmeng, [this](::Asked<int64_t> guild) {
        enter(Asked, guild);
        SendEvent(Events::updatetongmneglist);
        MessageAlert(101852);
    });
    reply(answerAlliance, *this, &GuildRelations::askRequests);
    refused(answerAlliance, [this] { askRequests(); });  // somebody else may have answered it
    reply(listAllies, [this](const std::vector<GuildSince>& told) { replace(Allied, told); });
    reply(listEnemies, [this](const std::vector<GuildSince>& told) { replace(War, told); });
    reply(warRefused, [] {});  // only a war that was refused is told
    reply(allianceRequested, [this] { askRequests(); });
    reply(warChanged, [this](int32_t state, int64_t guild) {
        if (state == begins) enter(War, guild);
        else forget(War, guild);
        SendEvent(Events::updatetongmneglist);
        askRequests();  // between enemies none is left
    });
    reply(allianceChanged, [this](int32_t state, int64_t guild) {
        if (state == begins) enter(Allied, guild);
        else {
            forget(Allied, guild);
            forget(WasAsked, guild);
        }
        SendEvent(Events::updatetongmneglist);
        askRequests();  // whose one was answered may ask again
    });
}

void GuildRelations::askRequests() {
    if (HanghuiNewControl::isLeading()) con.Send(listAllianceRequests);
}

void GuildRelations::ask() {
    if (!myself().familyId) {
        if (!std::exchange(relations_, {}).empty()) SendEvent(Events::updatetongmneglist);
        return;
    }
    askRequests();
    con.Send(listAllies);
    con.Send(listEnemies);
}

void GuildRelations::replace(Kind kind, const std::vector<GuildSince>& told) {
    drop(relations_, [&](const Relation& known) { return known.kind == kind; });
    for (const GuildSince& one : told) relations_.push_back({kind, one.id, one.time, {}, {}});
}

void GuildRelations::requestsCame(const GuildAskings& requests) {
    replace(WasAsked, {});
    replace(Asked, {});
    for (const GuildAsking& one : requests.came)
        relations_.push_back({WasAsked, one.id, one.time, one.hname, one.name});
    for (const GuildAsking& one : requests.sent) relations_.push_back({Asked, one.id, one.time, one.hname, one.name});
    SendEvent(Events::returnTongmengQingqiu);
}

void GuildRelations::enter(Kind kind, int64_t guild) {
    forget(kind, guild);
    relations_.push_back({kind, guild, GlobalConfig::serverSeconds(), {}, {}});
}

void GuildRelations::forget(Kind kind, int64_t guild) {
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

const Calling toAllies(41, [] {
    return HanghuiNewControl::isLeading() ? std::ssize(session<GuildRelations>().all(GuildRelations::WasAsked)) : 0;
});

struct TongMengListItem : jiemeng_listUI {
    void dataSource(const GuildRelations::Relation& asking) {
        lab_1.text(asking.hname);
        lab_2.text(asking.name);
    }
};

// Who leads the guild answers those who want to be its allies.
class HTongMengList : public hanghui_jiemengUI {
public:
    HTongMengList() {
        closeOther = false;
        click(btn_jm, [this] { sendTongMengEvent(true); });
        click(btn_jj, [this] { sendTongMengEvent(false); });
        addEvent({Events::returnTongmengQingqiu, Events::updatetongmneglist}, [this] {
            updateView();
            if (list_jm.length() == 0) close();
        });
    }
    void opened() override {
        updateView();
        session<GuildRelations>().askRequests();
    }
    void sendTongMengEvent(bool yes) {
        if (auto* chosen = list_jm.selectedItem<GuildRelations::Relation>())
            session<GuildRelations>().answer(chosen->id, yes);
    }

private:
    void updateView() {
        bool hadOne = list_jm.selectedIndex() >= 0;
        list_jm.array<TongMengListItem>(session<GuildRelations>().all(GuildRelations::WasAsked));
        if (hadOne && list_jm.selectedIndex() < 0) Taps::appeared(*this);  // an answer was for the last one
        list_jm.keep();
    }
};
const Offer<&HTongMengList::sendTongMengEvent> answers;
// Scripts open it by its tag, whatever that is.
const OfferProperty opensRequests(
    "tag", [](HTongMengList& view) { return view.tag; }, [](HTongMengList& view, ScriptValue) { view.show(); });

const Controller<GuildRelations> relations;

// Those that a script has entered count when a target is judged, and stand in no list.
struct HanghuiVar : Owner {
    std::set<int64_t> entered[2];  // by the kind
};
template <GuildRelations::Kind kind> std::set<int64_t>& entered() { return session<HanghuiVar>().entered[kind]; }
template <GuildRelations::Kind kind> bool isRelated(int64_t guild) {
    auto relation = session<GuildRelations>().of(guild);
    return (relation && relation->kind == kind) || entered<kind>().contains(guild);
}
template <GuildRelations::Kind kind> void enter(int64_t guild) { entered<kind>().insert(guild); }
template <GuildRelations::Kind kind> void clear() { entered<kind>().clear(); }
const OfferAs sides[] = {
    {"HanghuiVar.addLeague", enter<GuildRelations::Allied>},
    {"HanghuiVar.addAttack", enter<GuildRelations::War>},
    {"HanghuiVar.deleteAttack", [](int64_t guild) { entered<GuildRelations::War>().erase(guild); }},
    {"HanghuiVar.clearLeague", clear<GuildRelations::Allied>},
    {"HanghuiVar.clearAttack", clear<GuildRelations::War>},
    {"HanghuiVar.isLeague", isRelated<GuildRelations::Allied>},
    {"HanghuiVar.isAttack", isRelated<GuildRelations::War>}};

// Another guild's relation, or nothing.
template <GuildRelations::Kind kind> std::optional<GuildRelations::Relation> relation(int64_t guild) {
    for (const auto& known : session<GuildRelations>().all(kind))
        if (known.id == guild) return known;
    return {};
}
template <GuildRelations::Kind kind> constexpr auto all = Told{[] { return session<GuildRelations>().all(kind); }};
const OfferAs known[] = {
    {"NetInit.isTongMeng", relation<GuildRelations::Allied>},
    {"NetInit.isXuanZhan", relation<GuildRelations::War>},
    {"NetInit.isSendTongMeng", relation<GuildRelations::Asked>},
    {"NetInit.isQingQiuTongMeng", relation<GuildRelations::WasAsked>},
    {"NetInit.tongMengedArr", all<GuildRelations::Allied>},
    {"NetInit.xuanzhanList", all<GuildRelations::War>},
    {"NetInit.tongMengSenList", all<GuildRelations::Asked>},
    {"NetInit.tongMengQingQiuList", all<GuildRelations::WasAsked>},
    {"NetInit.s_tongmeng", [](int64_t guild) { SendEvent(Events::s_tongmeng, guild); }},
    {"NetInit.s_tongMengAction", &GuildRelations::answer},
    {"NetInit.s_tongmengQingqiu", &GuildRelations::askRequests},
    {"NetInit.s_tongMengedList", [] { session<GuildRelations>().con.Send(listAllies); }},
    {"NetInit.s_xuanzhanList", [] { session<GuildRelations>().con.Send(listEnemies); }},
};

const Answer allies(Sides::isLeague, isRelated<GuildRelations::Allied>);
const Answer enemies(Sides::isAttack, isRelated<GuildRelations::War>);
const Registered<HTongMengList> requests("tongmeng");
const OfferRow<TongMengListItem, GuildRelations::Relation> askingRow;

}  // namespace

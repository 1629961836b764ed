#include "features/crossserver/battles/KuaFuDataControl.h"

#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuTiShiView.h"
#include "features/crossserver/battles/opening.h"
#include "features/crossserver/camps/events.h"
#include "features/crossserver/duels/events.h"
#include "features/crossserver/season/events.h"
#include "features/crossserver/season/messages.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "features/crossserver/zombies/events.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/buttons.h"
#include "screens/texts.h"
#include "script/ScriptDetails.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/messages.h"
#include "world/player/Player.h"
#include "world/WarVar.h"

namespace {

const Refusal battles(Silent, {askBattleRanking, occupyCamp, askBattleground});
const Refusal battlesCodes(ByCode, {openCampChest});

constexpr int32_t again = 20108, battleOverText = 20090;

// A stone has the colour of its camp, or that of none.
void showHolders() {
    constexpr int32_t stone = 398;
    constexpr const char* bodies[] = {"800500500", "800500499", "800500498"};
    if (MapUtil::here() != MAP_PELMAR_WAR) return;
    for (Thing* thing : ThingUtil::getThingsByKind(AnKind::NPC)) {
        auto& npc = static_cast<Animal&>(*thing);
        auto camp = static_cast<size_t>(session<KuaFuDataControl>().getNpcState(npc.data().cid));
        if (npc.anData().npcType == stone && camp < std::size(bodies)) npc.changeBody(bodies[camp]);
    }
}

// Where the server names no time, the fight lasts as long as usual.
int32_t lengthOf(int32_t id) {
    constexpr int32_t duel = 180;
    return table("kf_battle")[id].i("start_time", duel);
}

// His team has gone without him.
void tellMissed(int32_t id) {
    Alert(MapUtil::isTuanDuiFu(id) ? "你的队伍已经出发，在团队副本点“带队进入”还能跟上" : "你的队伍已经出发");
}
Asking called(int32_t id, int32_t until) {
    if (GlobalConfig::daojishi(until) < 0) return {};
    return {fillIn("“{0}”已匹配成功，现在就去吗？", {table("scene")[id].s("name")}),
            {Events::MobileKuaFuIntoBattleground, id}};
}

void stayHere() {
    fight().stophook();
    avatar().cancelAllPath();
}

}  // namespace

KuaFuDataControl::KuaFuDataControl() {
    for (int32_t id : {Map_SangShi, Map_1v1, MAP_PELMAR_WAR, Map_Saiji}) kuafuDic[id].id = id;

    addEvent(Events::MobileKuaFuMate, &KuaFuDataControl::mate);
    addEvent(Events::mapChange, [this](int32_t scene) {  // who begins anew in one may not be told when it ends
        if (scene == signedUp_) signedUp_ = 0;
        auto known = kuafuDic.find(scene);
        if (known == kuafuDic.end()) return;
        intoBattID = scene;
        if (!known->second.toEnd()) known->second.ends = GlobalConfig::secondsAfter(lengthOf(scene));
    });
    addEvent(Events::MobileKuaFuExitBattleground,
             [this](std::optional<int32_t> id) { con.Send(leaveBattleground, id.value_or(0) ? *id : intoBattID); });

    // Dungeons for teams have a command of their own for it.
    addEvent(Events::teamfuben_baomingOrStateOrJion, [this](int32_t id, int32_t wish, int32_t) {
        if (wish) signedUp_ = id;
    });
    refused(signUpForTeamDungeon, [this](int32_t) { signedUp_ = 0; });

    reply(askBattleground, *this, &KuaFuDataControl::stateCame);
    refused(askBattleground, [this](int32_t, Asked<int32_t> id) {
        if (kuafuDic.contains(id)) {
            kuafuDic[id].state = 0;
            cheakSate();
        }
    });
    reply(joinBattleground, [this](const BattlegroundMatch& match, Asked<int32_t>, Asked<int32_t>) {
        signedUp_ = match.state ? match.id : 0;
    });
    reply(joinBattleground, *this, &KuaFuDataControl::mateCame);
    reply(Events::MobileKuaFuIntoBattleground, *this, &KuaFuDataControl::entered);
    reply(Events::MobileKuaFuIntoBattleground,
          [this](const BattlegroundEntry& entry, Asked<int32_t>) {  // who has asked to come in is there early
              const Value& terms = table("kf_battle")[entry.id];
              if (auto known = kuafuDic.find(entry.id); known != kuafuDic.end() && !entry.reday_time) {
                  known->second.begins += terms.i("monster_time") + terms.i("ready_time");
                  known->second.ends += terms.i("ready_time");
              }
          });
    refused(Events::MobileKuaFuIntoBattleground, [this](int32_t) {
        for (int32_t id : {Map_SangShi, Map_1v1, MAP_PELMAR_WAR}) kuafuDic[id].state = 0;
        cheakSate();
    });
    reply(leaveBattleground, *this, &KuaFuDataControl::left);
    reply(askBattleRanking, [this](const Message& answer, const Asked<RankingOf>& wanted) {
        if (!MapUtil::isTuanDuiFu(Reader(answer.body).get<int32_t>()))
            rankingCame(Reader(answer.body).get<BattleRanking>(), wanted->division);
    });
    reply(matchFound, [this](int32_t id, int32_t) { found(id); });
    reply(newBattleScores, *this, &KuaFuDataControl::scoresCame);
    reply(battlegroundNews, [] {});
    reply(battleEnded, *this, &KuaFuDataControl::resultCame);
    reply(openCampChest, [this](const ChestRecord& chest) {
        baoxiangData = chest;
        SendEvent(Events::pelmarbaodata);
    });
    reply(occupyCamp, [this](const std::vector<HeldNpc>& held, Asked<int32_t> stone) {
        constexpr int32_t occupiedText = 215465;
        if (stone) alertLanguage(occupiedText);
        zhanLingDic->clear();
        for (const HeldNpc& one : held) (*zhanLingDic)[one.npc] = one.camp + 1;
        showHolders();
    });
    addEvent(Events::changemapmoster, [] { showHolders(); });
    reply(newCampScores, [](const std::vector<CampOfRole>& camps) {  // they count from 0 there
        auto all = camps;
        for (CampOfRole& one : all) ++one.camp;
        session<WarVar>().setCamps(all);
    });
    reply(entryItemMissing, [] { AlertCode(Texts::itemIsMissing); });
    reply(matchRefused, [this] {
        alertLanguage(again);
        if (mateBattlegroundID_) con.Send(joinBattleground, mateBattlegroundID_, 1);
    });
    reply(matchKeyChanged, [this](int32_t key) { quxiao3V3Key = key; });
    reply(matchCancelled, *this, &KuaFuDataControl::cancelled);
}

void KuaFuDataControl::start() {
    for (int32_t id : {Map_SangShi, Map_1v1, MAP_PELMAR_WAR}) s_State(id);
    if (kuafuDic[Map_Saiji].state) s_State(Map_Saiji);  // its screens ask, but he may have waited
}

// Whoever begins to wait for one, or no longer may, perhaps doesn't wait for others either.
void KuaFuDataControl::askForOthers(int32_t id) {
    for (const auto& [other, battle] : kuafuDic)
        if (other != id && battle.state) s_State(other);
}

void KuaFuDataControl::mate(int32_t id, int32_t stage) {
    mateBattlegroundID_ = id;
    con.Send(joinBattleground, id, stage);
}

void KuaFuDataControl::cheakSate() {
    mateStage = 0;
    for (auto& [id, battle] : kuafuDic) {
        if (battle.state) {
            mateStage = 1;
            mateBattlegroundID_ = id;
        }
        if (!battle.state) battle.since = 0;
        else if (!battle.since) battle.since = GlobalConfig::serverSeconds();
    }
    SendEvent(Events::MobileKuaFuMateState, mateStage);
}

void KuaFuDataControl::stateCame(const BattlegroundState& state) {
    if (!kuafuDic.contains(state.id)) return;
    Battle& battle = kuafuDic[state.id];
    static_cast<BattlegroundState&>(battle) = state;
    if (MapUtil::here() != state.id && !battle.toEnd()) battle.begins = battle.ends = 0;  // this is of the next fight
    cheakSate();
}

void KuaFuDataControl::mateCame(const BattlegroundMatch& match) {
    bool isByTeam = match.id == Map_SangShi && signedUp_ != match.id;  // then he goes on with what he does
    if (match.state && !isByTeam) stayHere();
    if (!match.state && match.id == signedUp_) signedUp_ = 0;
    if (!kuafuDic.contains(match.id)) return;
    kuafuDic[match.id].state = match.state;
    if (!match.state && match.id == mateBattlegroundID_) mateBattlegroundID_ = 0;
    if (match.state) {
        if (match.id == Map_SangShi) KuaFuTiShiView::show(KuaFuTiShiView::Waiting, match.id);
        else if (match.id != Map_Saiji || SaiJiControl::now().getState() != SeasonCalendar::Knockout)
            Alert("进入匹配队列");
        askForOthers(match.id);
    }
    cheakSate();
}

// Whoever is elsewhere busy isn't torn away. Whom his team calls is asked, and who has signed up for another one since.
// For the season he has come to its camp.
void KuaFuDataControl::found(int32_t id) {
    if (auto known = kuafuDic.find(id); known != kuafuDic.end()) {
        known->second.state = 0;
        cheakSate();
    }
    if (MapUtil::getScenceType() != 1 || KuaFuTiShiView::isFound(id)) return;
    if (signedUp_ == id || id == Map_Saiji) {
        signedUp_ = 0;
        return KuaFuTiShiView::show(KuaFuTiShiView::Found, id);
    }
    constexpr int patience = 10;
    constexpr int32_t goThere = 170017;
    MyAlert({called, id, GlobalConfig::secondsAfter(patience)},
            {.ok = language(goThere), .refused = {tellMissed, id}, .seconds = patience});
}

void KuaFuDataControl::cancelled() {
    KuaFuTiShiView::close();
    kuafuDic[Map_SangShi].state = kuafuDic[Map_1v1].state = mateBattlegroundID_ = 0;
    askForOthers(0);
    cheakSate();
    alertLanguage(Texts::notYetOpen);
}

void KuaFuDataControl::entered(const BattlegroundEntry& entry) {
    intoBattID = entry.id;
    mateBattlegroundID_ = 0;
    if (auto known = kuafuDic.find(entry.id); known != kuafuDic.end()) {
        Battle& battle = known->second;
        battle.begins = GlobalConfig::secondsAfter(entry.reday_time);
        battle.ends = battle.begins + (entry.start_time ? entry.start_time : lengthOf(entry.id));
        battle.state = 0;
    }
    cheakSate();
}

void KuaFuDataControl::left(const BattlegroundLeave& leave) {
    if (leave.reason == BattlegroundLeave::Ended) alertLanguage(battleOverText);
    if (leave.reason == BattlegroundLeave::Dropped && intoBattID) KuaFuTiShiView::show(KuaFuTiShiView::Left);
    intoBattID = 0;
    if (int32_t next = std::exchange(continueMateBattID, 0)) mate(next, 1);
}

// Who isn't in the list keeps the place that he had.
void KuaFuDataControl::scoresCame(const BattleScores& scores) {
    if (MapUtil::isTuanDuiFu()) return;
    sangShiData->list = scores.list;
    sangShiData->one = scores.one;
    sangShiData->two = scores.two;
    for (size_t i = 0; i < scores.list.size(); ++i)
        if (scores.list[i].id == myself().id) {
            sangShiData->jifen = scores.list[i].jifen;
            sangShiData->index = static_cast<int32_t>(i) + 1;
        }
    *winState = scores.winState;
    SendEvent(Events::sangshiuptate);
}

void KuaFuDataControl::resultCame(const BattleResult& result) {
    if (result.id == Map_SangShi || result.id == Map_1v1) sangShiData->index = result.first;
    if (result.id == MAP_PELMAR_WAR) *winState = result.first;
    if (result.id != Map_1v1) return;
    kuafuDic[Map_1v1].state = 0;
    cheakSate();
}

void KuaFuDataControl::rankingCame(const BattleRanking& ranking, int32_t division) {
    switch (ranking.mapid) {
        case Map_1v1: return SendEvent(Events::return1v1list, ranking.own, ranking.rows);
        case Map_SangShi: return SendEvent(Events::returnsangshilist, ranking.own, ranking.rows);
        case Map_Saiji: return SendEvent(Events::r_saijipaihang, ranking.own, ranking.rows, division);
    }
}

static const Controller<KuaFuDataControl> kuaFuDataControl;
// Screens of scripts show team dungeons by it as well.
static const ScriptNews<int32_t> ofTeams("MobileKuaFuMateState", Events::upteamfuben_pipeistate,
                                         [] { return std::optional(session<KuaFuDataControl>().mateStage); });
static const ScriptDetails places({"return1v1list", "returnsangshilist", "r_saijipaihang"},
                                  [](const ScriptArgs& values) {
                                      ScriptDetails::each(values[1], [](ScriptObject& ranked, int place) {
                                          ranked.set("index", place + 1);
                                      });
                                  });
static const ButtonCaption waits("sangshi", []() -> std::string {
    constexpr int32_t days = 215292;
    const Value& first = siegeTerms();
    int32_t left = DateUtil::isHeOrOpen() ? 0 : first.i("kaifu") - DateUtil::openday() - 1;
    if (left > 0) return left == 1 ? language(Texts::tomorrow) : language(days, left);
    if (session<KuaFuDataControl>().mateStage) return "匹配中";
    return DateUtil::SangSiOpen() ? "今晚8点半" : "";
});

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

constexpr int32_t searchesAgainText = 20108, battleOverText = 20090;

// Gives each stone in the battle of the camps the colour of the camp that holds it, or a neutral one.
void showHolders() {
    constexpr int32_t stoneType = 398;
    constexpr const char* bodyOfCamp[] = {"800500500", "800500499", "800500498"};  // the first one is neutral
    if (MapUtil::here() != MAP_PELMAR_WAR) return;
    for (Thing* thing : ThingUtil::getThingsByKind(AnKind::NPC)) {
        auto& npc = static_cast<Animal&>(*thing);
        if (npc.anData().npcType != stoneType) continue;
        auto camp = static_cast<size_t>(session<KuaFuDataControl>().getNpcState(npc.data().cid));
        if (camp < std::size(bodyOfCamp)) npc.changeBody(bodyOfCamp[camp]);
    }
}

// Returns how many seconds a fight on this battleground usually lasts, for servers that don't say it.
int32_t lengthOf(int32_t id) {
    constexpr int32_t lengthOfDuel = 180;
    return table("kf_battle")[id].i("start_time", lengthOfDuel);
}

// Tells the player that his team has entered the battleground or dungeon without him.
void tellMissed(int32_t id) {
    Alert(MapUtil::isTuanDuiFu(id) ? "你的队伍已经出发，在团队副本点“带队进入”还能跟上" : "你的队伍已经出发");
}
// The question whether the player wants to enter a battleground for which a match was found. It can be answered until
// the time `until`.
Asking askToEnter(int32_t id, int32_t until) {
    if (GlobalConfig::daojishi(until) < 0) return {};
    return {fillIn("“{0}”已匹配成功，现在就去吗？", {table("scene")[id].s("name")}),
            {Events::MobileKuaFuIntoBattleground, id}};
}

void stopFightingAndWalking() {
    fight().stophook();
    avatar().cancelAllPath();
}

}  // namespace

KuaFuDataControl::KuaFuDataControl() {
    for (int32_t id : {Map_SangShi, Map_1v1, MAP_PELMAR_WAR, Map_Saiji}) kuafuDic[id].id = id;

    addEvent(Events::MobileKuaFuMate, &KuaFuDataControl::mate);
    addEvent(Events::mapChange, [this](int32_t scene) {
        if (scene == signedUp_) signedUp_ = 0;
        auto known = kuafuDic.find(scene);
        if (known == kuafuDic.end()) return;
        intoBattID = scene;
        // After a new login the server may not say when the fight ends.
        if (!known->second.toEnd()) known->second.ends = GlobalConfig::secondsAfter(lengthOf(scene));
    });
    addEvent(Events::MobileKuaFuExitBattleground, [this](std::optional<int32_t> id) {
        bool isNamed = id.value_or(0) != 0;
        con.Send(leaveBattleground, isNamed ? *id : intoBattID);
    });

    // The player signs up for a team dungeon with another command.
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
    // When the player enters by his own command, the answer may lack the time until the fight. The fight then begins
    // after the usual time for preparations.
    reply(Events::MobileKuaFuIntoBattleground, [this](const BattlegroundEntry& entry, Asked<int32_t>) {
        auto known = kuafuDic.find(entry.id);
        if (known == kuafuDic.end() || entry.reday_time) return;
        const Value& terms = table("kf_battle")[entry.id];
        known->second.begins += terms.i("monster_time") + terms.i("ready_time");
        known->second.ends += terms.i("ready_time");
    });
    refused(Events::MobileKuaFuIntoBattleground, [this](int32_t) {
        for (int32_t id : {Map_SangShi, Map_1v1, MAP_PELMAR_WAR}) kuafuDic[id].state = 0;
        cheakSate();
    });
    reply(leaveBattleground, *this, &KuaFuDataControl::left);
    // Dungeons for teams have another ranking, which isn't read here.
    reply(askBattleRanking, [this](const Message& answer, const Asked<RankingOf>& wanted) {
        auto scene = Reader(answer.body).get<int32_t>();
        if (!MapUtil::isTuanDuiFu(scene)) rankingCame(Reader(answer.body).get<BattleRanking>(), wanted->division);
    });
    reply(matchFound, [this](int32_t id, int32_t) { found(id); });
    reply(newBattleScores, *this, &KuaFuDataControl::scoresCame);
    reply(battlegroundNews, [] {});
    reply(battleEnded, *this, &KuaFuDataControl::resultCame);
    reply(openCampChest, [this](const ChestRecord& chest) {
        baoxiangData = chest;
        SendEvent(Events::pelmarbaodata);
    });
    reply(occupyCamp, [this](const std::vector<HeldNpc>& stones, Asked<int32_t> occupiedStone) {
        constexpr int32_t occupiedText = 215465;
        if (occupiedStone) alertLanguage(occupiedText);
        zhanLingDic->clear();
        for (const HeldNpc& stone : stones) (*zhanLingDic)[stone.npc] = stone.camp + 1;
        showHolders();
    });
    addEvent(Events::changemapmoster, [] { showHolders(); });
    // In this message the camps are numbered from 0 on, in the client from 1 on.
    reply(newCampScores, [](const std::vector<CampOfRole>& camps) {
        auto numberedFromOne = camps;
        for (CampOfRole& role : numberedFromOne) ++role.camp;
        session<WarVar>().setCamps(numberedFromOne);
    });
    reply(entryItemMissing, [] { AlertCode(Texts::itemIsMissing); });
    reply(matchRefused, [this] {
        alertLanguage(searchesAgainText);
        if (mateBattlegroundID_) con.Send(joinBattleground, mateBattlegroundID_, 1);
    });
    reply(matchKeyChanged, [this](int32_t key) { quxiao3V3Key = key; });
    reply(matchCancelled, *this, &KuaFuDataControl::cancelled);
}

void KuaFuDataControl::start() {
    for (int32_t id : {Map_SangShi, Map_1v1, MAP_PELMAR_WAR}) s_State(id);
    // The screens of the season ask for its state themselves. It is asked here only if the player was waiting for a
    // match when the connection was lost.
    if (kuafuDic[Map_Saiji].state) s_State(Map_Saiji);
}

// Asks the server whether the player still waits for a match on the other battlegrounds. The server may have signed him
// off there because he has signed up for `id`, or because he may not wait any more.
void KuaFuDataControl::askForOthers(int32_t id) {
    for (const auto& [other, battle] : kuafuDic)
        if (other != id && battle.state) s_State(other);
}

void KuaFuDataControl::mate(int32_t id, int32_t stage) {
    mateBattlegroundID_ = id;
    con.Send(joinBattleground, id, stage);
}

// Finds out whether the player waits for a match on any battleground, and since when, and tells the windows.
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
    // Outside the battleground the answer is about the next fight, so the times of the last one don't count.
    bool isFightOver = MapUtil::here() != state.id && !battle.toEnd();
    if (isFightOver) battle.begins = battle.ends = 0;
    cheakSate();
}

// The server has put the player on the waiting list of a battleground, or has removed him from it.
void KuaFuDataControl::mateCame(const BattlegroundMatch& match) {
    bool isWaiting = match.state;
    if (isWaiting) {
        // A player whom his team has signed up for the zombies' siege isn't interrupted.
        bool isByTeam = match.id == Map_SangShi && signedUp_ != match.id;
        if (!isByTeam) stopFightingAndWalking();
    } else if (match.id == signedUp_) {
        signedUp_ = 0;
    }
    if (!kuafuDic.contains(match.id)) return;  // a dungeon for teams, whose state TeamFuBenControl keeps
    kuafuDic[match.id].state = match.state;
    if (isWaiting) {
        tellWaiting(match.id);
        askForOthers(match.id);
    } else if (match.id == mateBattlegroundID_) {
        mateBattlegroundID_ = 0;
    }
    cheakSate();
}

void KuaFuDataControl::tellWaiting(int32_t id) {
    bool isKnockout = id == Map_Saiji && SaiJiControl::now().getState() == SeasonCalendar::Knockout;
    if (id == Map_SangShi) KuaFuTiShiView::show(KuaFuTiShiView::Waiting, id);
    else if (!isKnockout) Alert("进入匹配队列");
}

// The server has found a match on the battleground `id`. A player who has signed up himself is taken there after a
// countdown, and so is each player of the season. A player whom his team has signed up is asked first. A player who is
// in a dungeon or a battle isn't disturbed.
void KuaFuDataControl::found(int32_t id) {
    if (auto known = kuafuDic.find(id); known != kuafuDic.end()) {
        known->second.state = 0;  // the player isn't waiting any more
        cheakSate();
    }
    bool isInOpenWorld = MapUtil::getScenceType() == 1;
    if (!isInOpenWorld || KuaFuTiShiView::isFound(id)) return;  // isFound: the countdown is running already
    bool isAskedFirst = signedUp_ != id && id != Map_Saiji;
    if (!isAskedFirst) {
        signedUp_ = 0;
        return KuaFuTiShiView::show(KuaFuTiShiView::Found, id);
    }
    constexpr int secondsToAnswer = 10;
    constexpr int32_t goThere = 170017;
    MyAlert({askToEnter, id, GlobalConfig::secondsAfter(secondsToAnswer)},
            {.ok = language(goThere), .refused = {tellMissed, id}, .seconds = secondsToAnswer});
}

// The server has ended the search for a match.
void KuaFuDataControl::cancelled() {
    KuaFuTiShiView::close();
    kuafuDic[Map_SangShi].state = 0;
    kuafuDic[Map_1v1].state = 0;
    mateBattlegroundID_ = 0;
    askForOthers(0);
    cheakSate();
    alertLanguage(Texts::notYetOpen);
}

// The player has entered a battleground.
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

// The player has left a battleground. If he has chosen to go on to another battle, he is signed up for it now.
void KuaFuDataControl::left(const BattlegroundLeave& leave) {
    if (leave.reason == BattlegroundLeave::Ended) alertLanguage(battleOverText);
    if (leave.reason == BattlegroundLeave::Dropped && intoBattID) KuaFuTiShiView::show(KuaFuTiShiView::Left);
    intoBattID = 0;
    int32_t next = continueMateBattID;
    continueMateBattID = 0;
    if (next) mate(next, 1);
}

// Keeps the new scores of the fight. The list has only the best players. If the player isn't among them, he keeps the
// points and the place that were sent last.
void KuaFuDataControl::scoresCame(const BattleScores& scores) {
    if (MapUtil::isTuanDuiFu()) return;  // TeamFuBenControl keeps the scores of dungeons for teams
    sangShiData->list = scores.list;
    sangShiData->one = scores.one;  // the points of the first camp
    sangShiData->two = scores.two;  // the points of the second camp
    for (size_t i = 0; i < scores.list.size(); ++i)
        if (scores.list[i].id == myself().id) {
            sangShiData->jifen = scores.list[i].jifen;
            sangShiData->index = static_cast<int32_t>(i) + 1;
        }
    *winState = scores.winState;
    SendEvent(Events::sangshiuptate);
}

void KuaFuDataControl::resultCame(const BattleResult& result) {
    // The first number is the player's place or the camp that has won.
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
// Scripts show the state of dungeons for teams with the event of the battlegrounds.
static const ScriptNews<int32_t> ofTeams("MobileKuaFuMateState", Events::upteamfuben_pipeistate,
                                         [] { return std::optional(session<KuaFuDataControl>().mateStage); });
// In scripts each row of a ranking has its place as `index`.
static const ScriptDetails places({"return1v1list", "returnsangshilist", "r_saijipaihang"},
                                  [](const ScriptArgs& values) {
                                      ScriptDetails::each(values[1], [](ScriptObject& ranked, int place) {
                                          ranked.set("index", place + 1);
                                      });
                                  });
// The text below the button of the zombies' siege: when it opens, or that the player waits for a match.
static const ButtonCaption waits("sangshi", []() -> std::string {
    constexpr int32_t opensInDays = 215292;
    bool isMerged = DateUtil::isHeOrOpen();
    int32_t daysLeft = isMerged ? 0 : siegeTerms().i("kaifu") - DateUtil::openday() - 1;
    if (daysLeft == 1) return language(Texts::tomorrow);
    if (daysLeft > 1) return language(opensInDays, daysLeft);
    if (session<KuaFuDataControl>().mateStage) return "匹配中";
    return DateUtil::SangSiOpen() ? "今晚8点半" : "";
});

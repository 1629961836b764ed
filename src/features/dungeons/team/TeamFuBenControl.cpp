/*
 * Follows team dungeons from signing up to the result and turns the server's messages into events
 * for the panels. The constructor first collects the ids of these dungeons, then registers the
 * handlers; those for messages shared with other battlegrounds check the id or the present map
 * before they change anything. The waiting state of each dungeon lives in states_, from which
 * isWaiting() and the button's caption are derived. Scores and the beginning of the fight are kept
 * apart from it, for the panel shown during the fight.
 */
#include "features/dungeons/team/TeamFuBenControl.h"

#include "base/HtmlUtil.h"
#include "combat/attackRules.h"
#include "config/GlobalConfig.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/team/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/buttons.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/ScriptDetails.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/WarVar.h"

namespace {

const Refusal signUp(Silent, {signUpForTeamDungeon});

constexpr int32_t teamBattle = 14;  // the type of team dungeons in the table "kf_battle"

}  // namespace

TeamFuBenControl::TeamFuBenControl() {
    // start() asks for the state of each id gathered here, and isTeamDungeon() accepts no others,
    // so a row with another type is ignored by the handlers that use that test.
    for (const Value::Field& row : table("kf_battle").fields())
        if (row.value.i("type") == teamBattle) teamDic_.push_back(row.key.i());

    addEvent(Events::teamfuben_baomingOrStateOrJion, &TeamFuBenControl::sendTeamFunbenBaoMing);
    reply(wakeTeam, [] {
        constexpr int32_t bossIsAwakeText = 180182;
        alertLanguage(bossIsAwakeText);
        BattlePhases::here().fubenJihuo = true;
    });
    // If a member of the team is the reason, the server sends his name, which stands before the text.
    refused(signUpForTeamDungeon, [this](int32_t code, const std::string& member) {
        // The sign-up has failed, so the flag must not linger and silence the waiting message of a
        // later match.
        isBaoMing = false;
        if (member.empty()) AlertCode(code);
        else Alert(Html(member).markup + language(code));
    });

    // Battlegrounds have the same messages. They are read by KuaFuDataControl.
    reply(askBattleground, [this](const BattlegroundState& state) {
        if (!isTeamDungeon(state.id)) return;
        states_[state.id] = state;
        SendEvent(Events::upteamfuben_pipeistate, state.state);
    });
    refused(askBattleground, [this](int32_t, Asked<int32_t> id) {
        if (isTeamDungeon(id)) {
            // Only this dungeon is reset. Another one may still have state 1, so the event carries
            // the result of isWaiting() instead of a plain 0.
            states_[id].state = 0;
            SendEvent(Events::upteamfuben_pipeistate, int32_t{isWaiting()});
        }
    });
    reply(joinBattleground, *this, &TeamFuBenControl::matched);
    // The server sends how long the fight still lasts. With the time limit that gives the beginning.
    reply(Events::MobileKuaFuIntoBattleground, [this](const BattlegroundEntry& entry) {
        if (!isTeamDungeon(entry.id)) return;
        int32_t limit = DupVo::limitOf(table("kf_battle")[entry.id].i("enter_fb"));
        // With a limit of 600 and 500 seconds left, the difference is -100: the fight began 100
        // seconds ago. If more than the limit is left, min() gives 0, so the beginning never lies
        // in the future.
        since_ = GlobalConfig::secondsAfter(std::min(entry.start_time - limit, 0));
    });
    addEvent(Events::mapChange, [this](int32_t scene) {
        // Without this, the next fight could be timed from the beginning of the old one until its
        // own entry message comes.
        if (!MapUtil::isTuanDuiFu(scene)) since_ = 0;
    });
    reply(askBattleRanking, [this](const Message& answer) {
        // Reads just the leading id. The body is decoded as a TeamRanking by a second Reader, from
        // the start again, once it is known to concern a team dungeon.
        if (!isTeamDungeon(Reader(answer.body).get<int32_t>())) return;
        auto ranking = Reader(answer.body).get<TeamRanking>();
        SendEvent(Events::r_teamfuben_paimingInfo, ranking.own, ranking.rows, ranking.mapid);
    });
    reply(newBattleScores, [this](const Message& push) {
        // These scores are filtered by the map the player is on, not by an id in the message.
        if (!MapUtil::isTuanDuiFu()) return;
        *scores = Reader(push.body).get<TeamScores>();
        session<WarVar>().setLeader(scores->teamId);
        // Comes after the scores are stored, because the panel's upDataLists reads them from this
        // control when it hears the event.
        SendEvent(Events::sangshiuptate);
    });
    reply(teamBossCame, [](int32_t boss) {
        constexpr int32_t firstBoss = 520000001, lastBoss = 520000005;
        constexpr int32_t firstBossDefeatedText = 180184;  // the texts of the other bosses have the next numbers
        // Boss 520000003 is two after the first, so its text is 180184 + 2 = 180186. A boss
        // outside the range gets no text, but the event is still sent.
        if (boss >= firstBoss && boss <= lastBoss) alertLanguage(firstBossDefeatedText + boss - firstBoss);
        SendEvent(Events::updatebossstate, boss, 0);
    });
    reply(battleEnded, [this](const Message& push) {
        if (!isTeamDungeon(Reader(push.body).get<int32_t>())) return;
        auto result = Reader(push.body).get<TeamDungeonResult>();
        states_[result.id].state = 0;
        // Time left over or the flag alone is enough for a win.
        bool isWon = result.times > 0 || result.over;
        if (isWon) SendEvent(Events::updatebossstate, table("kf_battle")[result.id].i("xianshiboss"), 0);
        SendEvent(Events::teamfubenover_info, int32_t{isWon}, result.times);
        SendEvent(Events::upteamfuben_pipeistate, 0);
    });
}

int32_t TeamFuBenControl::seconds() const {
    // daojishi counts towards a moment, so for one in the past the sign is turned to get the time
    // elapsed. While since_ is 0, the time kept by MapData serves instead.
    return -GlobalConfig::daojishi(since_ ? since_ : session<MapData>().since);
}

void TeamFuBenControl::sendTeamFunbenBaoMing(int32_t id, int32_t state, int32_t join) {
    con.Send(signUpForTeamDungeon, TeamSignUp{id, state, join});
}

void TeamFuBenControl::ExitTuanDuiFuBen(int32_t id) {
    // An id not yet in the map gets an entry here, which with state 0 doesn't count as waiting.
    states_[id].state = 0;
    SendEvent(Events::upteamfuben_pipeistate, 0);
}

// The server has put the player on the waiting list of a dungeon, or has removed him from it.
void TeamFuBenControl::matched(const BattlegroundMatch& match) {
    if (!isTeamDungeon(match.id)) return;
    states_[match.id].state = match.state;
    // Has to be worked out before the flag is cleared below. The flag covers one answer only, so
    // the next match without a new sign-up of the own team shows the message again.
    bool waitsForOthers = match.state && !isBaoMing;
    isBaoMing = false;
    if (waitsForOthers) Alert("进入匹配队列");
    SendEvent(Events::upteamfuben_pipeistate, match.state);
}

namespace {

// In some dungeons the boss sleeps until the leader of the team wakes it.
void wakeBoss(int32_t) {
    // Stays 0 until scores with a leader have arrived; until then a tap on the boss does nothing.
    int64_t leader = session<TeamFuBenControl>().scores->teamId;
    if (!leader) return;
    if (leader != myself().id) return Alert("你不是队长,不能唤醒");
    auto wake = [] {
        UIopenManager::closeDialog("renwu");
        session<TeamFuBenControl>().sendFuBenNpc();
    };
    MessageAlert("是否唤醒boss", wake, {.cancel = true});
}

const Controller<TeamFuBenControl> teamFuBenControl;
const NpcEntrance sleeper(761, wakeBoss);
const ButtonCaption waits("teamfuben",
                          [] { return std::string(session<TeamFuBenControl>().isWaiting() ? "匹配中" : ""); });

// For scripts.
const ScriptNews<> bossFell("teamfubenboss_redinfo", Events::updatebossstate,
                            [](int32_t, int32_t lives) { return !lives && MapUtil::isTuanDuiFu(); });
// The values stand in the order in which the event is sent: own place, rows, dungeon. Each row is
// given its place, counted from 1, and the dungeon's id, which the rows themselves lack.
const ScriptDetails places({"r_teamfuben_paimingInfo"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[1], [&](ScriptObject& team, int place) {
        team.set("index", place + 1);
        team.set("mapid", values[2]);
    });
});

const Offer<&TeamFuBenControl::FubenList, &TeamFuBenControl::isBaoMing, &TeamFuBenControl::sendTeamFunbenBaoMing>
    teamDungeons;
// The setter lets scripts raise the flag that matched() reads and clears.
const OfferAs moreOfThem[] = {
    {"TeamFuBenControl.teamDic", Told{[] { return session<TeamFuBenControl>().FubenList(); }}},
    {"TeamFuBenControl.isBaoMing=", [](bool on) { session<TeamFuBenControl>().isBaoMing = on; }},
};

}  // namespace

#pragma once
#include "base/maps.h"
#include "config/GlobalConfig.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/Scenes.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"
#include "script/session.h"
#include "world/notices/messages.h"

#include <map>

// The battlegrounds on which players of several servers fight: the zombies' siege, duels, the battle of the camps and
// the season. This class signs the player up, enters and leaves battlegrounds, and keeps the scores of the fight. The
// messages about dungeons for teams are the same, but their state is kept by TeamFuBenControl.
class KuaFuDataControl : public BaseControl {
public:
    KuaFuDataControl();
    void start() override;
    void s_State(int32_t id) { con.Send(askBattleground, id); }
    void s_SangshiList() { con.Send(askBattleRanking, RankingOf{Map_SangShi}); }

    struct Battle : BattlegroundState {
        int32_t since = 0;             // when the player began to wait for a match, in seconds since 1970
        int32_t begins = 0, ends = 0;  // of the player's present fight, in seconds since 1970; 0 while unknown

        // Returns for how many seconds the player has been waiting for a match, or -1 if he isn't waiting.
        int32_t waited() const { return state ? -GlobalConfig::daojishi(since) : -1; }
        // The seconds until the fight begins and ends. They are 0 afterwards, and without a fight.
        int32_t toBegin() const { return std::max(GlobalConfig::daojishi(begins), 0); }
        int32_t toEnd() const { return std::max(GlobalConfig::daojishi(ends), 0); }
    };
    const Battle& battle(int32_t id) { return kuafuDic[id]; }
    // Returns how many fights on this battleground have brought the player a reward today.
    int32_t getAwardNum(int32_t id) const { return valueIn(kuafuDic, id).awardnum; }
    std::map<int32_t, Battle> kuafuDic;  // the state of each battleground, by its scene

    int32_t quxiao3V3Key = 0;        // the key of the last match that could be cancelled
    int32_t mateStage = 0;           // 1 while the player waits for a match on any battleground, otherwise 0
    int32_t intoBattID = 0;          // the battleground on which the player is, or 0
    int32_t continueMateBattID = 0;  // the player is signed up for this battleground when he leaves the present one

    // The scores of the present fight.
    struct Scores {
        int64_t jifen = 0;  // the player's own points
        int32_t index = 0;  // the player's place, from 1 on; 0 while unknown
        std::vector<BattleScore> list;
        int32_t one = 0, two = 0;  // the points of both camps; in the zombies' siege `one` counts the survivors
    };
    Here<Scores> sangShiData;
    Here<int32_t> winState;  // the number of the camp that has won, from 1 on; 0 until then

    // In the battle of the camps, players occupy stones, which bring points to their camp. This command occupies the
    // stone `npc`. With 0 it only asks who holds the stones.
    void s_zhanLing(int32_t npc = 0) { con.Send(occupyCamp, npc); }
    // Returns the number of the camp that holds a stone, or 0 if none does.
    int32_t getNpcState(int32_t npc) const { return valueIn(*zhanLingDic, npc); }
    Here<std::map<int32_t, int32_t>> zhanLingDic;

    // The treasure chest of the winning camp: the command asks for its state, or opens it. The event "pelmarbaodata"
    // follows when the server has answered.
    enum ChestWish : int32_t { Ask, Open };
    void openBaoXiang(ChestWish wish) { con.Send(openCampChest, wish); }
    ChestRecord baoxiangData;

private:
    void mate(int32_t id, int32_t stage);
    void cheakSate();
    void stateCame(const BattlegroundState& state);
    void mateCame(const BattlegroundMatch& match);
    void tellWaiting(int32_t id);
    void askForOthers(int32_t id);
    void found(int32_t id);
    void cancelled();
    void entered(const BattlegroundEntry& entry);
    void left(const BattlegroundLeave& leave);
    void scoresCame(const BattleScores& scores);
    void resultCame(const BattleResult& result);
    void rankingCame(const BattleRanking& ranking, int32_t division);

    int32_t mateBattlegroundID_ = 0;  // the battleground for which a match was requested last, or 0
    int32_t signedUp_ = 0;  // the battleground for which the player has signed up himself. His team can do it, too
};

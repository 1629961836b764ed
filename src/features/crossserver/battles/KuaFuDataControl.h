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

// Battlegrounds on which players of several servers meet: waiting for one, entering and leaving it, and how its fight
// stands. Dungeons for teams answer with the same messages; they are kept by TeamFuBenControl.
class KuaFuDataControl : public BaseControl {
public:
    KuaFuDataControl();
    void start() override;
    void s_State(int32_t id) { con.Send(askBattleground, id); }
    void s_SangshiList() { con.Send(askBattleRanking, RankingOf{Map_SangShi}); }

    struct Battle : BattlegroundState {
        int32_t since = 0;  // when he began to wait for it
        int32_t waited() const { return state ? -GlobalConfig::daojishi(since) : -1; }
        int32_t begins = 0, ends = 0;  // the fight in which he is, in seconds of the server; 0 until it tells
        int32_t toBegin() const { return std::max(GlobalConfig::daojishi(begins), 0); }
        int32_t toEnd() const { return std::max(GlobalConfig::daojishi(ends), 0); }
    };
    const Battle& battle(int32_t id) { return kuafuDic[id]; }
    int32_t getAwardNum(int32_t id) const { return valueIn(kuafuDic, id).awardnum; }
    std::map<int32_t, Battle> kuafuDic;

    int32_t quxiao3V3Key = 0;        // of the last match that could be cancelled
    int32_t mateStage = 0;           // other than 0 while he waits for any of them
    int32_t intoBattID = 0;          // where he is
    int32_t continueMateBattID = 0;  // for which he wants to wait again when he has left

    // How the fight stands in which he is.
    struct Scores {
        int64_t jifen = 0;  // his own, and his place
        int32_t index = 0;
        std::vector<BattleScore> list;
        int32_t one = 0, two = 0;  // of the camps
    };
    Here<Scores> sangShiData;
    Here<int32_t> winState;  // the camp that has won, from 1 on

    // Stones in the field of the camps, which bring points to the one that holds them: 0 for none, or its number.
    void s_zhanLing(int32_t npc = 0) { con.Send(occupyCamp, npc); }
    int32_t getNpcState(int32_t npc) const { return valueIn(*zhanLingDic, npc); }
    Here<std::map<int32_t, int32_t>> zhanLingDic;

    // The chest that it may open: "pelmarbaodata" tells that there is something new of it.
    enum ChestWish : int32_t { Ask, Open };
    void openBaoXiang(ChestWish wish) { con.Send(openCampChest, wish); }
    ChestRecord baoxiangData;

private:
    void mate(int32_t id, int32_t stage);
    void cheakSate();
    void stateCame(const BattlegroundState& state);
    void mateCame(const BattlegroundMatch& match);
    void askForOthers(int32_t id);
    void found(int32_t id);
    void cancelled();
    void entered(const BattlegroundEntry& entry);
    void left(const BattlegroundLeave& leave);
    void scoresCame(const BattleScores& scores);
    void resultCame(const BattleResult& result);
    void rankingCame(const BattleRanking& ranking, int32_t division);

    int32_t mateBattlegroundID_ = 0;  // for which he has wished to wait last
    int32_t signedUp_ = 0;            // and the one for which he does: others may have signed him up, too
};

#pragma once
#include "base/lists.h"
#include "features/dungeons/team/messages.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"

#include <map>

// Dungeons that a team enters together: signing up, waiting for others, and how the fight stands.
class TeamFuBenControl : public BaseControl {
public:
    TeamFuBenControl();
    void start() override {
        for (int32_t id : teamDic_) s_State(id);
    }

    const std::vector<int32_t>& FubenList() const { return teamDic_; }
    const BattlegroundState& stateOf(int32_t id) { return states_[id]; }
    bool isWaiting() const {
        return any(states_, [](const auto& dungeon) { return dungeon.second.state == 1; });
    }
    void sendTeamFunbenBaoMing(int32_t id, int32_t state, int32_t join);  // signs up, or no more
    void s_State(int32_t id) { con.Send(askBattleground, id); }
    void sendFubenPaiMing(int32_t id) { con.Send(askBattleRanking, RankingOf{id}); }
    void sendFuBenNpc() { con.Send(wakeTeam); }  // wakes the boss
    void ExitTuanDuiFuBen(int32_t id);           // he waits no more

    int32_t seconds() const;  // that the fight has lasted, also before he came

    Here<TeamScores> scores;  // of the fight that he is in
    bool isBaoMing = false;   // he goes with his own team, and needn't be told that he waits

private:
    bool isTeamDungeon(int32_t id) const { return has(teamDic_, id); }
    void matched(const BattlegroundMatch& match);

    std::vector<int32_t> teamDic_;
    std::map<int32_t, BattlegroundState> states_;
    int32_t since_ = 0;  // when the fight has begun, where the server tells it
};

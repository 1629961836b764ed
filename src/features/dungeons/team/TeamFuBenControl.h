#pragma once
#include "base/lists.h"
#include "features/dungeons/team/messages.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"

#include <map>

// Dungeons that a team enters together: signing up for them, waiting for team mates, and the scores of the fight.
class TeamFuBenControl : public BaseControl {
public:
    TeamFuBenControl();
    void start() override {
        for (int32_t id : teamDic_) s_State(id);
    }

    const std::vector<int32_t>& FubenList() const { return teamDic_; }  // all these dungeons
    const BattlegroundState& stateOf(int32_t id) { return states_[id]; }
    bool isWaiting() const {
        return any(states_, [](const auto& dungeon) { return dungeon.second.state == 1; });
    }
    // Signs the player up for a dungeon, or off with 0 as `state`. The parameters are explained in TeamSignUp.
    void sendTeamFunbenBaoMing(int32_t id, int32_t state, int32_t join);
    void s_State(int32_t id) { con.Send(askBattleground, id); }
    void sendFubenPaiMing(int32_t id) { con.Send(askBattleRanking, RankingOf{id}); }
    void sendFuBenNpc() { con.Send(wakeTeam); }  // wakes the boss
    void ExitTuanDuiFuBen(int32_t id);           // the player doesn't wait for this dungeon any more

    int32_t seconds() const;  // how long the present fight has lasted, also before the player came

    Here<TeamScores> scores;  // of the present fight
    bool isBaoMing = false;   // the player enters with his own team, so no message says that he waits for others

private:
    bool isTeamDungeon(int32_t id) const { return has(teamDic_, id); }
    void matched(const BattlegroundMatch& match);

    std::vector<int32_t> teamDic_;
    std::map<int32_t, BattlegroundState> states_;
    int32_t since_ = 0;  // when the present fight began, in seconds since 1970; 0 if the server hasn't sent it
};

#pragma once
#include "features/dungeons/abroad/events.h"
#include "features/dungeons/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Tower.h"
#include "net/Asked.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The demon tower, which has a ranking of the players of all servers. It is harder than the first tower, and each floor
// has a boss.
class KuaFuTongTianControl : public BaseControl {
public:
    KuaFuTongTianControl();
    void start() override { con.Send(Events::send_kuafutongtian_info); }

    TowerState tongGuan{};  // the player's progress
    static int32_t maxGuan() { return static_cast<int32_t>(table("kf_tongguan").fields().size()); }
    static const Value& row(int32_t floor) { return table("kf_tongguan")[floor]; }

private:
    void stateCame(const TowerState& state);
    void nextFloor(Asked<int32_t> cleared);
    void rankingCame(AbroadRanking ranking, const Asked<AbroadRankingAsk>& asked);
};

inline KuaFuTongTianControl& demonTower() { return session<KuaFuTongTianControl>(); }

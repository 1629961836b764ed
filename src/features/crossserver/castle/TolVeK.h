#pragma once
#include "features/crossserver/castle/messages.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"
#include "script/session.h"

#include <map>
#include <memory>

struct UsData;

// The castle of TolVeK, which guilds besiege: who holds it, its reward, and the state of the present siege.
class TolVeK : public BaseControl {
public:
    TolVeK();
    void start() override { requestTolvekinfo(); }

    void requestTolvekinfo() { con.Send(askCastle); }
    void sendReceive() { con.Send(claimCastleReward); }
    // Asks the server for the looks of an officer of the owner. The event "up_tolveka" brings the answer. With 0 it
    // does nothing.
    void sendLookOther(int64_t officer);

    GuoZhanTVKVO owner;
    bool isReceive = false;  // whether the player has claimed the reward for holding the castle
    int32_t applyTimer = 0;  // until when a guild may apply for a siege
    bool isOwn() const;      // whether the player's guild holds the castle

    std::map<int64_t, std::shared_ptr<UsData>> usDatas;  // the looks of the owner's officers, by the ids of their roles
    int32_t siegeEnds = 0;                               // in seconds since 1970; 0 while unknown
    int32_t siegeState = 0;                              // for scripts
    Here<bool> isTolvek;                                 // for scripts: the server has sent the state 0 in this scene
    Here<SiegeRanking> ranking;

private:
    void onTolvekinfo(const CastleRecord& record);
    void returnTolvekName(const std::string& name, int64_t guild);
    void lookother(std::shared_ptr<UsData> seen);
};

// Whether the player can claim rewards for the castle and for the throne.
class WangchengGan : public BaseControl {
public:
    WangchengGan();
    void start() override { con.Send(askThrone); }

    bool tolvekGanBoo() const;                      // the reward for holding the castle
    bool wangzuoGanBoo() const { return ganType; }  // a reward of the throne
    bool youshangGanBoo() const { return tolvekGanBoo() && wangzuoGanBoo(); }

    bool ganType = false;  // whether a reward of the throne can be claimed
};

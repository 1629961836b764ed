#pragma once
#include "features/crossserver/castle/messages.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"
#include "script/session.h"

#include <map>
#include <memory>

struct UsData;

// The castle of TolVeK: who holds it, and how the siege stands that the player is in.
class TolVeK : public BaseControl {
public:
    TolVeK();
    void start() override { requestTolvekinfo(); }

    void requestTolvekinfo() { con.Send(askCastle); }
    void sendReceive() { con.Send(claimCastleReward); }
    // "up_tolveka" comes back with how he looks.
    void sendLookOther(int64_t officer);

    GuoZhanTVKVO owner;
    bool isReceive = false;  // the player has had his reward for holding it
    int32_t applyTimer = 0;  // until when a guild may apply for a siege
    bool isOwn() const;      // his guild holds it

    std::map<int64_t, std::shared_ptr<UsData>> usDatas;  // officers of the owner, as they look
    int32_t siegeEnds = 0;                               // in seconds of the server; 0 until it tells
    int32_t siegeState = 0;                              // for scripts
    Here<bool> isTolvek;                                 // it is being fought for
    Here<SiegeRanking> ranking;

private:
    void onTolvekinfo(const CastleRecord& record);
    void returnTolvekName(const std::string& name, int64_t guild);
    void lookother(std::shared_ptr<UsData> seen);
};

// What waits for the player there.
class WangchengGan : public BaseControl {
public:
    WangchengGan();
    void start() override { con.Send(askThrone); }

    bool tolvekGanBoo() const;                      // the reward for holding the castle
    bool wangzuoGanBoo() const { return ganType; }  // one of the throne
    bool youshangGanBoo() const { return tolvekGanBoo() && wangzuoGanBoo(); }

    bool ganType = false;
};

#pragma once
#include "base/value.h"
#include "features/guild/city/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <optional>

// The city of the player's side in the guild city: what the server told of it last, and what he can ask for there.
class LongChengControl : public BaseControl {
public:
    enum Post { None, ViceLord, Lord };
    enum Appointment { HandOver, Appoint, Dismiss };
    enum Brick { Take, Change };
    static constexpr int32_t LongZhuId = 800502120;  // the pillar that the battle is about
    // When it begins next, or has begun today. The first one has a day of its own.
    static std::string openingText();

    LongChengControl();
    void start() override;

    void s_lvlup() { con.Send(raiseCity); }
    // A new lord or vice lord is asked about first.
    void s_renming(Appointment what, int64_t id, const std::string& name);
    void s_shop() { con.Send(askCityShop); }
    void s_data() { con.Send(askCity); }
    void s_buy(int32_t layer, int32_t index, int32_t count) { con.Send(buyInCity, layer, index, count); }
    void s_award() { con.Send(claimCitySalary); }
    void s_zhuanInfo() { con.Send(askCityBricks); }
    void s_chengZhuan(Brick what) { con.Send(fetchBrick, int32_t{what}); }
    void s_completeZhuan() { con.Send(deliverBrick); }
    void s_laiangcang() { con.Send(askGranary); }
    void s_fabu(int32_t row) { con.Send(publishCityTask, row); }
    void s_chengzhu() { con.Send(askCityMaster); }
    void s_zhanLing() { con.Send(occupyCity); }

    Post canExe(int64_t role) const;
    bool IsMyZhenYing() const;  // the master is of the player's side
    bool canFaBu() const;       // one task for the granary may be published each day
    int32_t showTaskTime() const;
    // The one that is published, as the tracker shows it, and how many must fall for it.
    int32_t fabuTaskID() const { return granaryRow().i("renwuid"); }
    int32_t maxnum() const { return granaryRow().i("kill_num"); }
    const CityData* getData();  // asks for it when there is none yet

    std::optional<CityData> dataObj;
    CityMaster chengzhuobj;
    CityShop shopObj;
    CityGranary liangcang;
    CityBricks zhuanInfo;

private:
    void listenForCity();
    void listenForWork();
    void entered(int32_t scene);
    void showBrick() const;
    void showHolder();
    const Value& granaryRow() const;
};

inline LongChengControl& city() { return session<LongChengControl>(); }

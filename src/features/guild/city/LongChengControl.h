#pragma once
#include "base/value.h"
#include "features/guild/city/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <optional>

// Keeps the data of the city of the player's side in the dragon city (龙城), and sends his orders there to the server.
// The functions that begin with s_ are called by scripts as well.
class LongChengControl : public BaseControl {
public:
    enum Post { None, ViceLord, Lord };
    enum Appointment { HandOver, Appoint, Dismiss };  // the lord gives his post to another player, or a vice lord's one
    enum Brick { Take, Change };
    static constexpr int32_t LongZhuId = 800502120;  // the dragon pillar (龙柱); its side wins the war for the city
    // The day and time of the next war, or of today's war while it is running: "今天20:00".
    static std::string openingText();

    LongChengControl();
    void start() override;

    void s_lvlup() { con.Send(raiseCity); }
    // Gives a post to another player, after a question, or dismisses him at once.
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

    Post canExe(int64_t role) const;  // the post of a player in the city
    bool IsMyZhenYing() const;        // whether the ruler of the dragon city belongs to the player's side
    // Whether a task for the granary can be published now: there is one each day, and only after the last one has
    // ended.
    bool canFaBu() const;
    int32_t showTaskTime() const;  // the seconds that are left for the published task
    // The id of the published task in the list of tasks, and how many monsters have to be killed for it.
    int32_t fabuTaskID() const { return granaryRow().i("renwuid"); }
    int32_t maxnum() const { return granaryRow().i("kill_num"); }
    // Returns the data of the city. If the server hasn't sent it yet, requests it and returns null.
    const CityData* getData();

    std::optional<CityData> dataObj;
    CityMaster chengzhuobj;
    CityShop shopObj;
    CityGranary liangcang;
    CityBricks zhuanInfo;

private:
    void listenForCity();
    void listenForWork();
    void requestIfInCity(int32_t scene);
    void showCarriedBrick() const;
    void markPillar();
    const Value& granaryRow() const;
};

inline LongChengControl& city() { return session<LongChengControl>(); }

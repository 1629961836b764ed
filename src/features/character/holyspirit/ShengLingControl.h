#pragma once
#include "base/value.h"
#include "features/character/holyspirit/messages.h"
#include "features/character/infusion/messages.h"
#include "gamedata/ZhuLingData.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The holy spirits: each place where equipment is worn has a level, which adds a share to what is worn there. Where
// there is one, a stone can be inlaid.
struct ShengLingControl : BaseControl {
    static constexpr int places = 11, without = 10;  // the medal has none

    ShengLingControl();
    void start() override { req_ShengLingInfo(); }
    void req_ShengLingInfo() { con.Send(listHolySpirits); }
    void req_ShengLingUpgrade(int32_t place) { con.Send(raiseHolySpirit, place); }

    int32_t levelOf(int32_t place) const { return place > 0 && place <= places ? levels_[place] : 0; }
    static const Value& rowOf(int32_t level);
    static std::string tierOf(int32_t level);  // the frame of a place, if it has one by now
    bool canRise(int32_t place) const;
    bool checkShengLingCanUpgrade() const;
    int32_t share() const;  // all places together, in per cent

    // Work on stones, by their slots.
    void s_xiexia(int32_t seq) { con.Send(takeOutInfusion, seq); }
    void hecheng(const OwnSlot& stone, const OwnSlot& other) { con.Send(composeInfusion, stone, other); }
    void s_zhuanyi(const EntryTransfer& wanted) { con.Send(transferInfusion, wanted); }
    Html getZhuLingPro() const;           // what all that are inlaid give
    Html getShengLingAddRateDec() const;  // with the share of all places

private:
    void setZhuLingEqVo(int32_t seq, const std::shared_ptr<PropsVO>& stone);
    void r_zhulingdata(const Infused& infused);

    ZhuLingData& infused_ = session<ZhuLingData>();
    std::array<int32_t, places + 1> levels_{};
    Value made_;  // a new stone: what it is, and its slot
};

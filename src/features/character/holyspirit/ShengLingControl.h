#pragma once
#include "base/value.h"
#include "features/character/holyspirit/messages.h"
#include "features/character/infusion/messages.h"
#include "gamedata/ZhuLingData.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The holy spirits (圣灵). Each part of the body has a spirit with a level, which strengthens the equipment that is
// worn there. An infused stone can be inlaid in a part whose spirit has at least level 1. `place` is the number of a
// part.
struct ShengLingControl : BaseControl {
    static constexpr int places = 11;
    static constexpr int without = 10;  // the place of the medal, which has no spirit

    ShengLingControl();
    void start() override { req_ShengLingInfo(); }
    void req_ShengLingInfo() { con.Send(listHolySpirits); }
    void req_ShengLingUpgrade(int32_t place) { con.Send(raiseHolySpirit, place); }

    int32_t levelOf(int32_t place) const { return place > 0 && place <= places ? levels_[place] : 0; }
    static const Value& rowOf(int32_t level);
    static std::string tierOf(int32_t level);  // the picture of the frame around a place; empty below level 10
    bool canRise(int32_t place) const;         // whether the player has enough material for the next level
    bool checkShengLingCanUpgrade() const;     // the same for any place
    int32_t share() const;                     // the sum by which all spirits strengthen the equipment, in per cent

    // Commands for infused stones: removing a stone from its place, merging two stones and transferring an entry.
    void s_xiexia(int32_t seq) { con.Send(takeOutInfusion, seq); }
    void hecheng(const OwnSlot& stone, const OwnSlot& other) { con.Send(composeInfusion, stone, other); }
    void transfer(const EntryTransfer& wanted) { con.Send(transferInfusion, wanted); }
    Html getZhuLingPro() const;           // a text with the entries of all inlaid stones
    Html getShengLingAddRateDec() const;  // a text with the result of share() and the entries of all inlaid stones

private:
    void setZhuLingEqVo(int32_t seq, const std::shared_ptr<PropsVO>& stone);
    void r_zhulingdata(const Infused& infused);

    ZhuLingData& infused_ = session<ZhuLingData>();
    std::array<int32_t, places + 1> levels_{};
    Value made_;  // the kind and the slot of a new stone, which is shown to the player
};

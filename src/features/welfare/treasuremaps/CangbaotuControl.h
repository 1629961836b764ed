#pragma once
#include "base/value.h"
#include "features/welfare/treasuremaps/messages.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/OwnSlot.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <set>

// Treasure maps. Each leads to a place where the player digs, and from there into a cave full of chests. Whoever shows
// the place hears "show_changbaopanel".
class CangbaotuControl : public BaseControl {
public:
    CangbaotuControl();

    // Maps can be read in one scene only.
    static bool isCanUser();
    bool isShowBtn() const { return isCanUser() && place(); }  // one is in use
    static bool priceBoo(int32_t opened);                      // the chest after so many costs nothing
    // Where he has to dig; nothing while no map is in use.
    std::optional<AutoRouteVO> place() const;
    bool isThere() const;
    void dig();

    void openChest(int32_t npc);
    int32_t opened() const { return opened_; }
    bool isHalfOpen() const;  // he has opened some chests, and others would cost nothing
    // Of the map that has led here; 0 when its cave has told of it.
    int32_t takeGrade() { return std::exchange(grade_, 0); }
    int32_t untold() const { return grade_ ? map_ : 0; }
    TreasureSpot pending;  // where the map in use has told him to dig

private:
    void use(const OwnSlot& slot);
    void spotCame(const TreasureSpot& spot, const Asked<OwnSlot>& slot, Asked<int32_t> map);
    void sceneChanged();
    const Value& nextPrice() const;
    void chestOpened(const TreasureChest& chest);
    void openLids() const;

    int32_t map_ = 0;  // the kind of the one that is in use: it may lie elsewhere by now
    int32_t grade_ = 0, opened_ = 0;
    std::set<int32_t> open_;
};

#pragma once
#include "base/value.h"
#include "features/welfare/treasuremaps/messages.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/OwnSlot.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <set>

// Treasure maps (藏宝图). When the player uses a map, the server tells him a place. There he digs, and gets into a cave
// with chests.
class CangbaotuControl : public BaseControl {
public:
    CangbaotuControl();

    // Whether the player is in the scene in which maps can be used.
    static bool isCanUser();
    // Whether the player is there and has used a map.
    bool isShowBtn() const { return isCanUser() && place(); }
    // Whether the next chest is free when the player has opened so many.
    static bool priceBoo(int32_t opened);
    // The place where the player has to dig. Nothing if he hasn't used a map.
    std::optional<AutoRouteVO> place() const;
    bool isThere() const;  // whether the player stands at this place
    void dig();

    void openChest(int32_t npc);
    int32_t opened() const { return opened_; }  // how many chests the player has opened in this cave
    // Whether the player has opened some chests, and can open more for free.
    bool isHalfOpen() const;
    // The quality of the map that has led into this cave, from 1 to 3. Returns 0 from the second call on.
    int32_t takeGrade() { return std::exchange(grade_, 0); }
    // The item id of this map, or 0 after takeGrade().
    int32_t unshownMap() const { return grade_ ? map_ : 0; }
    TreasureSpot pending;  // the place to which the used map leads

private:
    void use(const OwnSlot& slot);
    void keepSpot(const TreasureSpot& spot, const Asked<OwnSlot>& slot, Asked<int32_t> map);
    void changeScene();
    const Value& nextPrice() const;
    void keepChest(const TreasureChest& chest);
    void openLids() const;

    int32_t map_ = 0;    // the item id of the used map
    int32_t grade_ = 0;  // the quality of this map; see takeGrade()
    int32_t opened_ = 0;
    std::set<int32_t> openChests_;  // the NPCs of the opened chests
};

#pragma once
#include "base/value.h"
#include "features/companions/weapons/messages.h"
#include "gamedata/rowIds.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The divine weapons (神兵). The player activates them one after the other, and improves each by stars and by tiers. He
// carries one of them.
class ShenBingControl : public BaseControl {
public:
    ShenBingControl();
    void start() override { sendInfo(); }

    static const Value& starRow(int32_t id, int32_t star) { return table()["start"][id][star]; }
    static const Value& tierRow(int32_t id, int32_t tier) { return table()["class"][id][tier]; }
    static std::string getEfferName(int32_t id) { return tierRow(id, 1).s("effect"); }  // the name of its animation

    const WeaponRecord& record() const { return record_; }
    const DivineWeapon* haveShen(int32_t id) const;  // null if the player hasn't activated the weapon
    bool hasAllStars(int32_t id) const;
    bool canAddStar(const DivineWeapon& weapon) const;    // whether the player can give it the next star
    bool canRaiseTier(const DivineWeapon& weapon) const;  // whether he can give it the next tier
    // Whether the two requirements for activating a weapon are met. The weapon before it must have all stars. And the
    // player needs some ingots or a level, or he must have defeated some bosses.
    bool isPreviousReady(int32_t id) const;
    bool isConditionMet(int32_t id) const;
    bool isCanShow(int32_t id) const;  // whether the player can activate or improve this weapon
    bool ShenXingGan() const;          // the same for any weapon

    void sendInfo() { con.Send(listWeapons); }
    void sendJihuo(int32_t id) { con.Send(wakeWeapon, id); }
    void sendShengX(int32_t id) { con.Send(raiseWeaponStar, id); }
    void sendShengJ(int32_t id) { con.Send(raiseWeaponTier, id); }
    void sendChuanDai(int32_t id) { con.Send(wearWeapon, id); }

    const std::vector<int32_t> dataIdrr = rowIds(table()["start"]);  // the ids of all weapons
    int32_t shenbingId = 0;                                          // the weapon that the player carries, or 0

private:
    static const Value& table();
    void received(const WeaponRecord& record);
    void changed(int32_t id, const char* effect);  // plays the effect, and asks for the new state of the weapons
    void wear(int32_t id);

    WeaponRecord record_;
};

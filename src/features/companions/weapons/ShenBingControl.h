#pragma once
#include "base/value.h"
#include "features/companions/weapons/messages.h"
#include "gamedata/rowIds.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The divine weapons: which the player has woken, how far they have come, and which one goes with him.
class ShenBingControl : public BaseControl {
public:
    ShenBingControl();
    void start() override { sendInfo(); }

    static const Value& starRow(int32_t id, int32_t star) { return table()["start"][id][star]; }
    static const Value& tierRow(int32_t id, int32_t tier) { return table()["class"][id][tier]; }
    static std::string getEfferName(int32_t id) { return tierRow(id, 1).s("effect"); }

    const WeaponRecord& record() const { return record_; }
    const DivineWeapon* haveShen(int32_t id) const;
    bool isMaxXingBoo(int32_t id) const;  // no star is left
    // The bag holds what the next star or tier takes, and the tier allows it.
    bool SigleShenBing(const DivineWeapon& weapon) const;
    bool SigleShenBingJie(const DivineWeapon& weapon) const;
    // What one that sleeps asks for: the one before it, and a price, bosses or a level.
    bool isPreviousReady(int32_t id) const;
    bool isConditionMet(int32_t id) const;
    bool isCanShow(int32_t id) const;
    bool ShenXingGan() const;

    void sendInfo() { con.Send(listWeapons); }
    void sendJihuo(int32_t id) { con.Send(wakeWeapon, id); }
    void sendShengX(int32_t id) { con.Send(raiseWeaponStar, id); }
    void sendShengJ(int32_t id) { con.Send(raiseWeaponTier, id); }
    void sendChuanDai(int32_t id) { con.Send(wearWeapon, id); }

    const std::vector<int32_t> dataIdrr = rowIds(table()["start"]);  // all that there are
    int32_t shenbingId = 0;                                          // the one that goes with him

private:
    static const Value& table();
    void resInfo(const WeaponRecord& record);
    void changed(int32_t id, const char* effect);
    void wear(int32_t id);

    WeaponRecord record_;
};

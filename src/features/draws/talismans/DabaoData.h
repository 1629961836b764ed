#pragma once
#include "features/draws/talismans/events.h"
#include "features/draws/talismans/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "net/BaseControl.h"

#include <optional>

// Keeps the state of the talismans (摸金神符). Each has a tier. The player activates them by his level or privilege,
// and a higher talisman includes the lower ones. An active talisman makes monsters drop ingots and lucky packs.
class DabaoData : public BaseControl {
public:
    DabaoData();
    void start() override { con.Send(Events::send_xingdabaoinfo); }

    // The row of a talisman in the table "mojinshenfu".
    static const Value& sinleData(int32_t tier) { return table("mojinshenfu")[tier]; }
    int32_t tierOf(int32_t packs) const;  // the first tier with this kind of packs, or 0
    const Value& showbaodata(int32_t packs) const { return sinleData(tierOf(packs)); }        // the row of this tier
    bool isjihuoOver(int32_t tier) const { return XingDabao && XingDabao->mojinId >= tier; }  // it is active
    bool iscanjihuo(int32_t tier) const;  // the player can activate it
    bool isshowGan() const;               // the player can activate any talisman
    // Whether the player has reached the level for the first talisman and hasn't activated it. Then an arrow shows him
    // where.
    bool isCanZhiyin() const;
    bool jiHuoMax() const { return !getListarr.empty() && isjihuoOver(getListarr.back()); }  // all are active
    void tixingDabao();        // reports a change, unless all talismans are active
    int32_t getMax() const;    // how many packs monsters can drop in a day
    int32_t currMaxs() const;  // how many they have dropped today
    int32_t packsLeft() const { return std::max(0, getMax() - currMaxs()); }
    // The ingots that monsters have dropped today, and the most that they can drop. Nothing without an active talisman.
    std::optional<std::pair<int32_t, int32_t>> ingots() const;

    const std::vector<int32_t> getListarr = rowIds(table("mojinshenfu"));  // all tiers
    std::optional<Talismans> XingDabao;                                    // nothing until the server has answered
};

// Shows a pack that a monster has just dropped.
void showLuckyPack(const LuckyPack& pack);
// Opens the list of the packs that monsters have dropped today.
void showPackRecords();

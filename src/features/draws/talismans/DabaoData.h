#pragma once
#include "features/draws/talismans/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "net/BaseControl.h"

#include <optional>

// Talismans are woken one after the other, each with all below it. Then monsters bring ingots and lucky packs.
class DabaoData : public BaseControl {
public:
    DabaoData();
    void start() override { con.Send(103006); }

    // By the table "mojinshenfu", whose ids are the tiers.
    static const Value& sinleData(int32_t tier) { return table("mojinshenfu")[tier]; }
    const Value& showbaodata(int32_t packs) const;  // the first tier with packs of this kind, or null
    bool isjihuoOver(int32_t tier) const { return XingDabao && XingDabao->mojinId >= tier; }
    bool iscanjihuo(int32_t tier) const;
    bool isshowGan() const;
    bool isCanZhiyin() const;  // the first one can be had: whoever doesn't know is shown the way
    int32_t packsLeft() const;
    // Ingots that came, of those that can; nothing without a talisman.
    std::optional<std::pair<int32_t, int32_t>> ingots() const;

    const std::vector<int32_t> getListarr = rowIds(table("mojinshenfu"));
    std::optional<Talismans> XingDabao;  // nothing until the server has told
};

void showLuckyPack(const LuckyPack& pack);  // that came just now
void showPackRecords();

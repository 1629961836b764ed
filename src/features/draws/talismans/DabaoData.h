#pragma once
#include "features/draws/talismans/events.h"
#include "features/draws/talismans/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "net/BaseControl.h"

#include <optional>

// Talismans are woken one after the other, each with all below it. Then monsters bring ingots and lucky packs.
class DabaoData : public BaseControl {
public:
    DabaoData();
    void start() override { con.Send(Events::send_xingdabaoinfo); }

    // By the table "mojinshenfu", whose ids are the tiers.
    static const Value& sinleData(int32_t tier) { return table("mojinshenfu")[tier]; }
    int32_t tierOf(int32_t packs) const;  // the first with packs of this kind, or 0
    const Value& showbaodata(int32_t packs) const { return sinleData(tierOf(packs)); }
    bool isjihuoOver(int32_t tier) const { return XingDabao && XingDabao->mojinId >= tier; }
    bool iscanjihuo(int32_t tier) const;
    bool isshowGan() const;
    bool isCanZhiyin() const;  // the first one can be had: whoever doesn't know is shown the way
    bool jiHuoMax() const { return !getListarr.empty() && isjihuoOver(getListarr.back()); }
    void tixingDabao();        // there may be news of them, as long as one is left to wake
    int32_t getMax() const;    // packs that the awake ones can bring
    int32_t currMaxs() const;  // and that came
    int32_t packsLeft() const { return std::max(0, getMax() - currMaxs()); }
    // Ingots that came, of those that can; nothing without a talisman.
    std::optional<std::pair<int32_t, int32_t>> ingots() const;

    const std::vector<int32_t> getListarr = rowIds(table("mojinshenfu"));
    std::optional<Talismans> XingDabao;  // nothing until the server has told
};

void showLuckyPack(const LuckyPack& pack);  // that came just now
void showPackRecords();

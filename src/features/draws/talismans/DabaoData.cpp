/*
 * Keeps the latest state of the talismans from the server and answers what the views and scripts
 * ask about it. An answer replaces the whole of XingDabao, and up_xingdabaonums then lets the
 * views redraw. An activation, a lucky pack or a change of ingots leads to start(), which asks the
 * server again, so no count is adjusted here. The tables at the end offer the same queries to
 * scripts.
 */
#include "features/draws/talismans/DabaoData.h"

#include "base/lists.h"
#include "features/draws/talismans/events.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

DabaoData::DabaoData() {
    reply(Events::send_xingdabaoinfo, [this](const Talismans& state) {
        XingDabao = state;
        SendEvent(Events::up_xingdabaonums);
    });
    reply(Events::send_mojindabaojihuo, [this] {  // the player has activated a talisman
        // Listeners hear of the activation while XingDabao still has the old mojinId. The answer
        // to start() brings the new one.
        SendEvent(Events::return_mojindabaojihuo);
        start();
    });
    reply(luckyPackCame, [this](const LuckyPack& pack) {
        if (!XingDabao) return;
        showLuckyPack(pack);
        start();
    });
    // When the player's ingots change, a monster may have dropped them.
    follow(*this, [this] {
        // Gives 0 while no talisman is active, and the test below then sends no request.
        bool hasTalisman = XingDabao && XingDabao->mojinId;
        return hasTalisman ? myself().yb : 0;
    }).tell([this](int64_t ingots) {
        if (ingots) start();
    });
    // The player may be able to activate more talismans.
    addEvent({Events::updabaodata_tequanlvl, Events::playerlvlup}, &DabaoData::tixingDabao);
}

int32_t DabaoData::tierOf(int32_t packs) const {
    for (int32_t tier : getListarr)
        if (sinleData(tier).i("dabao_type") == packs) return tier;
    return 0;
}

// Level and privilege are alternatives, and 0 in the row closes that way instead of making it
// free. With level 0 and tequan 3, a player with tequanLvl 3 passes and one with 2 doesn't,
// whatever his level. Without a state isjihuoOver is false, so callers such as isshowGan test
// XingDabao first.
bool DabaoData::iscanjihuo(int32_t tier) const {
    const Value& row = sinleData(tier);
    int32_t level = row.i("level"), privilege = row.i("tequan");
    bool hasLevel = level > 0 && reachLvl(level, Silently);
    bool hasPrivilege = privilege > 0 && myself().tequanLvl >= privilege;
    return !isjihuoOver(tier) && (hasLevel || hasPrivilege);
}

bool DabaoData::isshowGan() const {
    return XingDabao && any(getListarr, [this](int32_t tier) { return iscanjihuo(tier); });
}

bool DabaoData::isCanZhiyin() const {
    // front() needs a list that isn't empty.
    if (getListarr.empty() || !XingDabao) return false;
    int32_t first = getListarr.front();
    return !isjihuoOver(first) && reachLvl(sinleData(first).i("level"), Silently);
}

void DabaoData::tixingDabao() {
    if (!jiHuoMax()) SendEvent(Events::up_xingdabaonums);
}

// The active tiers add up: with mojinId 2 and a dabao_num of 3, 5 and 9 for tiers 1 to 3, the
// result is 8.
int32_t DabaoData::getMax() const {
    int32_t packs = 0;
    for (int32_t tier : getListarr)
        if (isjihuoOver(tier)) packs += sinleData(tier).i("dabao_num");
    return packs;
}
int32_t DabaoData::currMaxs() const {
    int32_t packs = 0;
    if (XingDabao)
        for (const Talismans::Count& kind : XingDabao->listrr) packs += kind.dnums;
    return packs;
}

// The limit comes from the highest active tier alone, while getMax adds up the tiers.
std::optional<std::pair<int32_t, int32_t>> DabaoData::ingots() const {
    if (!XingDabao || !XingDabao->mojinId) return {};
    return std::pair(XingDabao->mojinum, sinleData(XingDabao->mojinId).i("maxgold"));
}

// For scripts, which use the row of a talisman in place of its tier. `mid` is the tier.
static const Offer<&DabaoData::isshowGan, &DabaoData::isCanZhiyin, &DabaoData::jiHuoMax, &DabaoData::tixingDabao,
                   &DabaoData::getMax, &DabaoData::currMaxs>
    talismans;
struct Tier {
    int32_t mid;
};
// Adds the tier as `mid`, so that a script can pass the row back to isjihuoOver or iscanjihuo. A
// null row stays null.
static Value rowOf(int32_t tier) {
    Value row = DabaoData::sinleData(tier);
    if (!row.isNull()) row.set("mid", tier);
    return row;
}
static const OfferAs tiers[] = {
    {"DabaoData.getListarr", Told{[] {
         std::vector<Value> rows;
         for (int32_t tier : session<DabaoData>().getListarr) rows.push_back(rowOf(tier));
         return rows;
     }}},
    {"DabaoData.sinleData", rowOf},
    {"DabaoData.showbaodata", [](int32_t packs) { return rowOf(session<DabaoData>().tierOf(packs)); }},
    {"DabaoData.getXindata", Told{[] { return session<DabaoData>().XingDabao; }}},
    {"DabaoData.isjihuoOver", [](Tier tier) { return session<DabaoData>().isjihuoOver(tier.mid); }},
    {"DabaoData.iscanjihuo", [](Tier tier) { return session<DabaoData>().iscanjihuo(tier.mid); }},
    {"DabaoJiluView.setdata", showPackRecords},
    {"XingDabaoShow.showdata",
     [](int32_t cid, int32_t packs, int32_t count) {
         showLuckyPack({cid, packs, count});
     },
     1},
};

static const Controller<DabaoData> dabaoData;

static const Offer<&DabaoData::XingDabao> onBlackboard("GlobalVar");

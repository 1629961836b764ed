#include "features/forge/washing/XiLianMange.h"

#include "base/lists.h"
#include "features/forge/inheritance/messages.h"
#include "features/forge/washing/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/attributes.h"
#include "script/Offer.h"

// Copies the locks of all attributes that haven't changed. The server doesn't know the present locks, because the
// client only sends them when the player washes a part.
static void keepLocks(const std::vector<WashRow>& oldRows, std::vector<WashRow>& newRows) {
    for (size_t i = 0; i < std::min(oldRows.size(), newRows.size()); ++i) {
        const WashRow& oldRow = oldRows[i];
        WashRow& newRow = newRows[i];
        bool isSame = oldRow.zsuo == newRow.zsuo && oldRow.zzhi == newRow.zzhi;
        if (isSame) newRow.jia = oldRow.jia;
    }
}

XiLianMange::XiLianMange() {
    constexpr int32_t washed = 215277, replaced = 215270;
    addEvent(Events::send_xilianinfos, &XiLianMange::start);
    reply(Events::send_xilian, [] { AlertCode(washed); });
    reply(Events::send_xiliantihuan, [] { AlertCode(replaced); });
    // The answers to these commands don't contain the new attributes, so the client asks for them.
    reply({Events::send_xilian, Events::send_xiliantihuan, inheritWashing}, *this, &XiLianMange::start);
    reply(listWashedParts, [this](const std::vector<WashedPart>& parts) {
        auto oldRows = std::exchange(rowsByPart_, {});
        for (const WashedPart& part : parts) {
            rowsByPart_[part.part] = part.datarr;
            keepLocks(oldRows[part.part], rowsByPart_[part.part]);
        }
        SendEvent(Events::XiLiang_updatainfo);
    });
}

const Value& XiLianMange::table() { return ::table("xilian"); }

std::vector<int32_t> XiLianMange::getPartArr() {
    std::vector<int32_t> parts;
    for (const Value::Field& field : table().fields()) parts.push_back(Value(field.name()).i());
    std::ranges::sort(parts);
    return parts;
}

std::vector<Washed> XiLianMange::chongzhu(int32_t part) {
    const auto* rows = getPartPropose(part);
    if (!rows) return {};
    std::vector<Washed> attributes;
    for (const WashRow& row : *rows)
        if (row.zzhi > 0) attributes.push_back({row.zsuo, row.zzhi});
    return attributes;
}

std::string XiLianMange::nameOf(int32_t kind) { return languageList(1012483, kind); }

std::string XiLianMange::valueOf(int32_t kind, int32_t value) {
    return BaiFenBi(kind) ? shortPercent(value) : std::to_string(value);
}

bool XiLianMange::isListed(const char* list, int32_t kind) {
    auto parts = getPartArr();
    if (parts.empty()) return false;
    return any(getSingData(parts[0])[list].items(), [=](const Value& listed) { return listed.i() == kind; });
}

int32_t XiLianMange::maximum(int32_t part, int32_t kind) {
    const Value &kinds = getSingData(part)["index"], &ranges = getSingData(part)["value"];
    for (size_t i = 0; i < kinds.size(); ++i)
        if (kinds.items()[i].i() == kind) return ranges[static_cast<int64_t>(i)][1].i();
    return 0;
}

ItemDataManager::Items XiLianMange::washedPieces() {
    auto& store = session<ItemDataManager>();
    ItemDataManager::Items items = store.getEQarrByIndex(0);
    items.insert(items.end(), store.itemarr().begin(), store.itemarr().end());
    drop(items, [](const ItemDataManager::Item& item) {
        auto equip = asEquip(item);
        return !equip || !isWashed(*equip) || !isWashable(*equip);
    });
    return items;
}

namespace {

const Controller<XiLianMange> xiLianMange;

// Everything below is for scripts.

// The name and the value of an attribute, as texts.
struct WashedLine {
    std::string name, value;
};
const OfferAs washedLines("TooTipsUtil.getXiLianPartValue", [](std::vector<Washed> attributes) {
    std::vector<WashedLine> lines;
    for (auto [kind, value] : attributes)
        lines.push_back({XiLianMange::nameOf(kind) + ":", XiLianMange::valueOf(kind, value)});
    return lines;
});
using Wash = XiLianMange;
// A piece of equipment. `wei` is 1 if the player wears it, and 2 if it is in his bag.
struct LocatedEquip {
    ItemDataManager::Item data;
    int32_t wei;
};
// The washable equipment among `items`. With `needsWash` only the pieces that have washed attributes already.
std::vector<LocatedEquip> washable(const ItemDataManager::Items& items, int32_t wei, bool needsWash) {
    std::vector<LocatedEquip> found;
    for (const auto& item : items) {
        auto equip = asEquip(item);
        if (!equip || !Wash::isWashable(*equip)) continue;
        if (!needsWash || Wash::isWashed(*equip)) found.push_back({item, wei});
    }
    return found;
}
std::vector<LocatedEquip> getBodyEquip() { return washable(session<ItemDataManager>().getEQarrByIndex(0), 1, true); }
std::vector<LocatedEquip> inBag(bool needsWash) { return washable(session<ItemDataManager>().itemarr(), 2, needsWash); }
template <bool needsWash> std::vector<LocatedEquip> wornAndInBag() {
    std::vector<LocatedEquip> equipment = getBodyEquip();
    for (const LocatedEquip& piece : inBag(needsWash)) equipment.push_back(piece);
    return equipment;
}
// A record with all rows of a part in `datarr`, and its present attributes in `chongzhu`. Null until the server has
// sent the part.
ScriptValue partOf(int32_t part) {
    auto* rows = session<Wash>().getPartPropose(part);
    if (!rows) return nullptr;
    ScriptValue datarr = toScript(*rows);
    for (size_t i = 0; i < rows->size(); ++i) {
        const WashRow& row = (*rows)[i];
        ScriptObject& scriptRow = *shapes::listOf(datarr)->items[i].object();
        scriptRow.set("index", static_cast<double>(i));
        scriptRow.set("maxnum", Wash::maximum(part, row.zsuo));
        scriptRow.set("ymaxnum", Wash::maximum(part, row.ysuo));
    }
    auto record = std::make_shared<ScriptMap>();
    record->set("datarr", datarr);
    record->set("chongzhu", toScript(session<Wash>().chongzhu(part)));
    return ScriptValue(std::move(record));
}
// The washed attributes of the other player whose equipment has been viewed last. Empty if the part has none.
struct OtherPart {
    std::vector<Washed> chongzhu;
};
std::optional<OtherPart> getOtherXilian(int32_t part) {
    const auto& otherPlayer = session<LastViewed>().player;
    if (!otherPlayer || !otherPlayer->otherXilian.contains(part)) return {};
    return OtherPart{otherPlayer->otherXilian.at(part)};
}
const Offer<&Wash::getSingData, &Wash::getPartArr, &Wash::WeiYiArr, &Wash::BaiFenBi> washRules;
const OfferAs moreWashRules[] = {
    {"XiLianMange.getItemId", &Wash::getPartArr},
    {"XiLianMange.byCidCan", [](int32_t part) { return !Wash::getSingData(part).isNull(); }},
    {"XiLianMange.getPartPropose", partOf},
    {"XiLianMange.XilianObjs", Told{[] {
         auto parts = std::make_shared<ScriptMap>();
         for (int32_t part : Wash::getPartArr()) parts->set(std::to_string(part), partOf(part));
         return ScriptValue(std::move(parts));
     }}},
    {"XiLianMange.getOtherXilian", getOtherXilian},
    {"XiLianMange.otherXilian", Told{[] {
         auto parts = std::make_shared<ScriptMap>();
         const auto& otherPlayer = session<LastViewed>().player;
         if (otherPlayer)
             for (const auto& [part, attributes] : otherPlayer->otherXilian)
                 parts->set(std::to_string(part), toScript(OtherPart{attributes}));
         return ScriptValue(std::move(parts));
     }}},
    {"XiLianMange.getBodyEquip", getBodyEquip},
    {"XiLianMange.getBagEquip", [] { return inBag(false); }},
    {"XiLianMange.listdataArrs", wornAndInBag<false>},
    {"XiLianMange.chuanXilianListrr", wornAndInBag<true>},
};

}  // namespace

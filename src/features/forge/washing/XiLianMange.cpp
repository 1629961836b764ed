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

// The server hears of them only when he washes.
static void keepLocks(const std::vector<WashRow>& before, std::vector<WashRow>& now) {
    for (size_t i = 0; i < std::min(before.size(), now.size()); ++i)
        if (before[i].zsuo == now[i].zsuo && before[i].zzhi == now[i].zzhi) now[i].jia = before[i].jia;
}

XiLianMange::XiLianMange() {
    addEvent(Events::send_xilianinfos, &XiLianMange::start);
    reply(Events::send_xilian, [] { AlertCode(215277); });
    reply(Events::send_xiliantihuan, [] { AlertCode(215270); });
    reply({Events::send_xilian, Events::send_xiliantihuan, inheritWashing}, *this,
          &XiLianMange::start);  // washed, replaced, handed over
    reply(listWashedParts, [this](const std::vector<WashedPart>& all) {
        auto before = std::exchange(XilianObjs_, {});
        for (const WashedPart& part : all) {
            XilianObjs_[part.part] = part.datarr;
            keepLocks(before[part.part], XilianObjs_[part.part]);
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
    std::vector<Washed> all;
    if (const auto* rows = getPartPropose(part))
        for (const WashRow& row : *rows)
            if (row.zzhi > 0) all.push_back({row.zsuo, row.zzhi});
    return all;
}

std::string XiLianMange::nameOf(int32_t kind) { return languageList(1012483, kind); }

std::string XiLianMange::valueOf(int32_t kind, int32_t value) {
    return BaiFenBi(kind) ? shortPercent(value) : std::to_string(value);
}

bool XiLianMange::isListed(const char* list, int32_t kind) {
    auto parts = getPartArr();
    return !parts.empty() &&
           any(getSingData(parts[0])[list].items(), [=](const Value& one) { return one.i() == kind; });
}

int32_t XiLianMange::maximum(int32_t part, int32_t kind) {
    const Value& row = getSingData(part);
    for (size_t i = 0; i < row["index"].size(); ++i)
        if (row["index"].items()[i].i() == kind) return row["value"][static_cast<int64_t>(i)][1].i();
    return 0;
}

ItemDataManager::Items XiLianMange::chuanXilianListrr() {
    auto& store = session<ItemDataManager>();
    ItemDataManager::Items all = store.getEQarrByIndex(0);
    all.insert(all.end(), store.itemarr().begin(), store.itemarr().end());
    drop(all, [](const ItemDataManager::Item& item) {
        auto equip = asEquip(item);
        return !equip || !isWashed(*equip) || !isWashable(*equip);
    });
    return all;
}

namespace {

const Controller<XiLianMange> xiLianMange;

struct WashedLine {
    std::string name, value;
};
const OfferAs washedLines("TooTipsUtil.getXiLianPartValue", [](std::vector<Washed> washed) {
    std::vector<WashedLine> lines;
    for (const Washed& one : washed)
        lines.push_back({XiLianMange::nameOf(one.part) + ":", XiLianMange::valueOf(one.part, one.value)});
    return lines;
});
using Wash = XiLianMange;
// Equipment with the place where it is: 1 is worn, 2 lies in the bag.
struct Candidate {
    ItemDataManager::Item data;
    int32_t wei;
};
std::vector<Candidate> candidates(const ItemDataManager::Items& items, int32_t wei, bool needsWash) {
    std::vector<Candidate> all;
    for (const auto& item : items)
        if (auto equip = asEquip(item); equip && Wash::isWashable(*equip) && (!needsWash || Wash::isWashed(*equip)))
            all.push_back({item, wei});
    return all;
}
std::vector<Candidate> getBodyEquip() { return candidates(session<ItemDataManager>().getEQarrByIndex(0), 1, true); }
std::vector<Candidate> inBag(bool needsWash) { return candidates(session<ItemDataManager>().itemarr(), 2, needsWash); }
template <bool needsWash> std::vector<Candidate> everywhere() {
    std::vector<Candidate> all = getBodyEquip();
    for (const Candidate& one : inBag(needsWash)) all.push_back(one);
    return all;
}
// What a part has, and the attributes among it that count.
ScriptValue partOf(int32_t part) {
    auto* rows = session<Wash>().getPartPropose(part);
    if (!rows) return nullptr;
    ScriptValue datarr = toScript(*rows);
    for (size_t i = 0; i < rows->size(); ++i) {
        const WashRow& row = (*rows)[i];
        ScriptObject& record = *shapes::listOf(datarr)->items[i].object();
        record.set("index", static_cast<double>(i));
        record.set("maxnum", Wash::maximum(part, row.zsuo));
        record.set("ymaxnum", Wash::maximum(part, row.ysuo));
    }
    auto record = std::make_shared<ScriptMap>();
    record->set("datarr", datarr);
    record->set("chongzhu", toScript(session<Wash>().chongzhu(part)));
    return ScriptValue(std::move(record));
}
struct Seen {
    std::vector<Washed> chongzhu;
};
std::optional<Seen> getOtherXilian(int32_t part) {
    const auto& other = session<LastViewed>().player;
    if (!other || !other->otherXilian.contains(part)) return {};
    return Seen{other->otherXilian.at(part)};
}
const Offer<&Wash::getSingData, &Wash::getPartArr, &Wash::WeiYiArr, &Wash::BaiFenBi> washRules;
const OfferAs moreWashRules[] = {
    {"XiLianMange.getItemId", &Wash::getPartArr},
    {"XiLianMange.byCidCan", [](int32_t part) { return !Wash::getSingData(part).isNull(); }},
    {"XiLianMange.getPartPropose", partOf},
    {"XiLianMange.XilianObjs", Told{[] {
         auto all = std::make_shared<ScriptMap>();
         for (int32_t part : Wash::getPartArr()) all->set(std::to_string(part), partOf(part));
         return ScriptValue(std::move(all));
     }}},
    {"XiLianMange.getOtherXilian", getOtherXilian},
    {"XiLianMange.otherXilian", Told{[] {
         auto all = std::make_shared<ScriptMap>();
         if (const auto& other = session<LastViewed>().player)
             for (const auto& [part, washed] : other->otherXilian)
                 all->set(std::to_string(part), toScript(Seen{washed}));
         return ScriptValue(std::move(all));
     }}},
    {"XiLianMange.getBodyEquip", getBodyEquip},
    {"XiLianMange.getBagEquip", [] { return inBag(false); }},
    {"XiLianMange.listdataArrs", everywhere<false>},
    {"XiLianMange.chuanXilianListrr", everywhere<true>},
};

}  // namespace

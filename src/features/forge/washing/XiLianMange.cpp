#include "features/forge/washing/XiLianMange.h"

#include "base/lists.h"
#include "features/forge/washing/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/widgets/attributes.h"
#include "script/Offer.h"

// The server hears of them only when he washes.
static void keepLocks(const std::vector<WashRow>& before, std::vector<WashRow>& now) {
    for (size_t i = 0; i < std::min(before.size(), now.size()); ++i)
        if (before[i].zsuo == now[i].zsuo && before[i].zzhi == now[i].zzhi) now[i].jia = before[i].jia;
}

XiLianMange::XiLianMange() {
    addEvent(Events::send_xilianinfos, &XiLianMange::start);
    for (int32_t id : {500267, 500268, 500269}) reply(id, *this, &XiLianMange::start);  // washed, replaced, handed over
    reply(500266, [this](const std::vector<WashedPart>& all) {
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

bool XiLianMange::isWashed(int32_t part) {
    auto* rows = getPartPropose(part);
    return rows && any(*rows, [](const WashRow& row) { return row.zzhi > 0; });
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
        auto* equip = dynamic_cast<const EquipVO*>(item.get());
        bool isWashed = equip && !equip->chongzhu.empty() && equip->chongzhu[0].value > 0;
        return !isWashed || getSingData(equip->part).isNull();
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

}  // namespace

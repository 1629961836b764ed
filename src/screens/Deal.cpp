#include "screens/Deal.h"

#include "base/number.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"
#include "screens/whyDear.h"

namespace {

void addTo(std::string& all, const std::string& one) { all += (all.empty() ? "" : "、") + one; }

// He knows what a kind is worth, but not which ones go: what he has worked on goes last.
std::string workIn(const Price& kind) {
    if (!kind.isThing()) return "";
    auto last = session<ItemDataManager>().lastToGo(kind.currency, static_cast<int64_t>(kind.amount));
    std::string why = last ? whyThisOne(*last) : "";
    return why.empty() ? "" : "（" + why + "）";
}

}  // namespace

Asking Deal::asking(const std::string& words, const Order& yes) const {
    Asking asking{.yes = yes};
    Cost& cost = asking.cost;
    std::string inVain, goes, number, what;  // the latter two of the last one
    bool asks = !note.empty();
    for (const ItemCount& one : brings) inVain += whyInVain(one.cid);
    for (const Price& one : Cost(costs).sums_) {
        std::string work = workIn(one);
        addTo(goes, one.text() + work);
        number = numberText(one.amount), what = one.name() + work;
        asks |= !isEveryday || one.currency == MoneyUtil::Yuanbao || !work.empty();
        cost.isEachTime_ |= !work.empty();
        if (!isEveryday || !one.isThing() || isRare(PropsVO(one.currency))) cost.add(one);
    }
    for (const OwnSlot& slot : things) {
        auto item = slot.find();
        if (!item) return {};
        if (!namesAll && whyDear(*item).empty()) continue;
        addTo(goes, withReason(*item, slot.count()));
        asks = true;
        cost.isEachTime_ |= !whyThisOne(*item).empty();
        cost.add({slot.count(), item->cid});
    }
    for (const OwnSlot& slot : changes) {
        auto item = slot.find();
        if (!item) return {};
        cost.add({1, item->cid});
    }
    if (!asks && inVain.empty()) return asking;
    cost.isEachTime_ |= !note.empty() || !inVain.empty();
    if (words.find(name) != words.npos) {
        asking.text = inVain + note + replaceAll(replaceAll(words, sum, number), name, what);
        return asking;
    }
    std::string text = replaceAll(words, sum + MoneyUtil::getMoneyStr(0, MoneyUtil::Yuanbao, false), sum);
    if (text.find(sum) == text.npos && !goes.empty()) text = "花费" + goes + "，" + text;
    asking.text = inVain + note + replaceAll(text, sum, goes);
    return asking;
}

Asking Deal::buying(const Order& yes) const {
    const ItemCount& ware = brings.at(0);
    return asking(language(Texts::askToBuy, sum, ware.count, table("item")[ware.cid].s("name")), yes);
}

Asking Deal::exchanging(const Order& yes) const {
    std::string award;
    for (const ItemCount& one : brings) addTo(award, Price(one.count, one.cid).text());
    return asking("确定花费{0}兑换" + award + "吗？", yes);
}

std::string Deal::price() const {
    std::string all;
    for (const Price& one : Cost(costs).sums_) addTo(all, one.text());
    return all;
}

Asking paying(const Price& price, const std::string& words, const Order& yes) {
    return Deal{{price}}.asking(words, yes);
}
void giveAway(const PropsVO& item, FixedText words, const Order& give) {
    auto giving = [](const OwnSlot& item, FixedText words, const Order& give) {
        return Deal{.things = {item}}.asking(words.read(), give);
    };
    MessageAlert({giving, OwnSlot(item), words, give}, {.cancel = true});
}

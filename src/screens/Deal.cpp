#include "screens/Deal.h"

#include "base/lists.h"
#include "base/number.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"
#include "screens/whyDear.h"

Price::Price(const Value& listed) : Price(listed[0].i(), listed[1].d()) {}
bool Price::isThing() const {
    constexpr int32_t first = 50;
    return currency >= first;
}
// Who asks for things has seen that they are there.
bool Price::checkMoney() const {
    if (amount <= 0 || isThing()) return true;
    return takesVouchers ? MoneyUtil::haveMoenyByType(amount, currency, Aloud) : MoneyUtil::haveNeedb(amount);
}
std::string Price::name() const {
    return isThing() ? table("item")[currency].s("name") : MoneyUtil::getMoneyStr(0, currency, false);
}
std::string Price::text() const { return isThing() ? name() + "x" + numberText(amount) : numberText(amount) + name(); }

Cost::Cost(const std::vector<Price>& all) {
    for (const Price& one : all) add(one);
}
void Cost::add(const Price& one) {
    if (one.amount <= 0) return;
    if (Price* same = findIn(sums_, one.currency, &Price::currency)) same->amount += one.amount;
    else sums_.push_back(one);
}
bool Cost::checkMoney() const { return std::ranges::all_of(sums_, &Price::checkMoney); }
double Cost::of(int32_t currency) const {
    const Price* sum = findIn(sums_, currency, &Price::currency);
    return sum ? sum->amount : 0;
}
bool Cost::isWithin(const Cost& ticked) const {
    return std::ranges::all_of(sums_, [&](const Price& sum) { return sum.amount <= 2 * ticked.of(sum.currency); });
}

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

struct Deal::Reading {
    Cost cost = {};                                 // as far as his tick is good for it
    std::string goes = {}, number = {}, name = {};  // the latter two of the last kind
    bool isAsked = false;
};

void Deal::readCosts(Reading& read) const {
    for (const Price& one : Cost(costs).sums_) {
        std::string work = workIn(one);
        addTo(read.goes, one.text() + work);
        read.number = numberText(one.amount);
        read.name = one.name() + work;
        read.isAsked |= !isEveryday || one.currency == MoneyUtil::Yuanbao || !work.empty();
        read.cost.isEachTime_ |= !work.empty();
        if (!isEveryday || !one.isThing() || isRare(PropsVO(one.currency))) read.cost.add(one);
    }
}

// False when something is gone, which he is told.
bool Deal::readThings(Reading& read) const {
    Several named;
    for (const OwnSlot& slot : things) {
        auto item = slot.find();
        if (!item) return false;
        if (!namesAll && whyDear(*item).empty()) continue;
        named.push_back({item, slot.count()});
        read.isAsked = true;
        read.cost.isEachTime_ |= !whyThisOne(*item).empty();
        read.cost.add({item->cid, slot.count()});
    }
    if (!named.empty()) addTo(read.goes, withReason(named));
    for (const OwnSlot& slot : changes) {
        auto item = slot.find();
        if (!item) return false;
        read.cost.add({item->cid, 1});
    }
    return true;
}

std::string Deal::fillIn(const std::string& words, const Reading& read) {
    if (words.find(name) != words.npos) return replaceAll(replaceAll(words, sum, read.number), name, read.name);
    std::string text = replaceAll(words, sum + MoneyUtil::getMoneyStr(0, MoneyUtil::Yuanbao, false), sum);
    if (read.goes.empty()) text = replaceAll(text, std::string("花费") + sum, "");
    else if (text.find(sum) == text.npos) text = "花费{0}，" + text;
    return replaceAll(text, sum, read.goes);
}

Asking Deal::asking(const std::string& words, const Order& yes) const {
    Reading read;
    readCosts(read);
    if (!readThings(read)) return {};
    std::string why;
    for (const ItemCount& one : brings) why += whyInVain(one.cid);
    why += note;
    read.cost.isEachTime_ |= !why.empty();
    return {read.isAsked || !why.empty() ? why + fillIn(words, read) : "", yes, read.cost};
}

Asking Deal::buying(const Order& yes) const {
    const ItemCount& ware = brings.at(0);
    return asking(language(Texts::askToBuy, sum, ware.count, table("item")[ware.cid].s("name")), yes);
}

Asking Deal::exchanging(const Order& yes) const {
    std::string award;
    for (const ItemCount& one : brings) addTo(award, Price(one.cid, one.count).text());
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

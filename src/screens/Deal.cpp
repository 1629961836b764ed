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
    constexpr int32_t firstItem = 50;  // smaller numbers are currencies
    return currency >= firstItem;
}
// Returns whether the player has enough money for the price, and tells him if he hasn't. Returns true for a price in
// items, because the callers check themselves whether he has enough of them.
bool Price::checkMoney() const {
    if (amount <= 0 || isThing()) return true;
    return takesVouchers ? MoneyUtil::haveMoenyByType(amount, currency, Aloud) : MoneyUtil::haveNeedb(amount);
}
std::string Price::name() const {
    return isThing() ? table("item")[currency].s("name") : MoneyUtil::getMoneyStr(0, currency, false);
}
std::string Price::text() const { return isThing() ? name() + "x" + numberText(amount) : numberText(amount) + name(); }

Cost::Cost(const std::vector<Price>& all) {
    for (const Price& price : all) add(price);
}
void Cost::add(const Price& price) {
    if (price.amount <= 0) return;
    if (Price* same = findIn(sums_, price.currency, &Price::currency)) same->amount += price.amount;
    else sums_.push_back(price);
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

void addToList(std::string& list, const std::string& text) { list += (list.empty() ? "" : "、") + text; }

// Warns the player in brackets when an order would take an item that he has improved. The price names only the kind of
// item, and improved items are taken last, so it is enough to look at the last one that would be taken.
std::string warningOf(const Price& price) {
    if (!price.isThing()) return "";
    auto lastTaken = session<ItemDataManager>().lastToGo(price.currency, static_cast<int64_t>(price.amount));
    std::string why = lastTaken ? whyThisOne(*lastTaken) : "";
    return why.empty() ? "" : "（" + why + "）";
}

}  // namespace

// The parts of a question, while it is being put together.
struct Deal::Draft {
    Cost cost = {};                              // what the player agrees to when he ticks 不再提示
    std::string losses = {};                     // all that the player loses, as a list
    std::string lastNumber = {}, lastName = {};  // of the last price
    bool mustAsk = false;                        // the order isn't carried out without a question
};

void Deal::addCosts(Draft& draft) const {
    for (const Price& price : Cost(costs).sums_) {
        std::string warning = warningOf(price);
        addToList(draft.losses, price.text() + warning);
        draft.lastNumber = numberText(price.amount);
        draft.lastName = price.name() + warning;
        draft.mustAsk |= !isEveryday || price.currency == MoneyUtil::Yuanbao || !warning.empty();
        draft.cost.isEachTime_ |= !warning.empty();
        bool isCommonMaterial = price.isThing() && !isRare(PropsVO(price.currency));
        if (!isEveryday || !isCommonMaterial) draft.cost.add(price);
    }
}

// Adds the player's own items to the question: `things`, which he loses, and `changes`, which he keeps in a changed
// form. Returns false when he doesn't have one of them any more; then `find` has told him so.
bool Deal::addThings(Draft& draft) const {
    Several namedItems;  // the question names only valuable items, or with `namesAll` every item that he loses
    for (const OwnSlot& slot : things) {
        auto item = slot.find();
        if (!item) return false;
        bool isValuable = !whyDear(*item).empty();
        if (!isValuable && !namesAll) continue;
        namedItems.push_back({item, slot.count()});
        draft.mustAsk = true;
        draft.cost.add({item->cid, slot.count()});
        bool isImproved = !whyThisOne(*item).empty();
        if (isImproved) draft.cost.isEachTime_ = true;  // the player can't tick "don't ask again"
    }
    if (!namedItems.empty()) addToList(draft.losses, withReason(namedItems));
    for (const OwnSlot& slot : changes) {
        auto item = slot.find();
        if (!item) return false;
        draft.cost.add({item->cid, 1});
    }
    return true;
}

std::string Deal::fillIn(const std::string& words, const Draft& draft) {
    bool hasNameApart = words.find(name) != words.npos;
    if (hasNameApart) return replaceAll(replaceAll(words, sum, draft.lastNumber), name, draft.lastName);
    // Some texts say "{0}元宝", but the list of losses already names the currency.
    std::string text = replaceAll(words, sum + MoneyUtil::getMoneyStr(0, MoneyUtil::Yuanbao, false), sum);
    if (draft.losses.empty()) text = replaceAll(text, std::string("花费") + sum, "");
    else if (text.find(sum) == text.npos) text = "花费{0}，" + text;
    return replaceAll(text, sum, draft.losses);
}

Asking Deal::asking(const std::string& words, const Order& yes) const {
    Draft draft;
    addCosts(draft);
    if (!addThings(draft)) return {};
    std::string warnings;
    for (const ItemCount& item : brings) warnings += whyInVain(item.cid);
    warnings += note;
    draft.cost.isEachTime_ |= !warnings.empty();
    bool isAsked = draft.mustAsk || !warnings.empty();
    return {isAsked ? warnings + fillIn(words, draft) : "", yes, draft.cost};
}

Asking Deal::buying(const Order& yes) const {
    const ItemCount& ware = brings.at(0);
    return asking(language(Texts::askToBuy, sum, ware.count, table("item")[ware.cid].s("name")), yes);
}

Asking Deal::exchanging(const Order& yes) const {
    std::string award;
    for (const ItemCount& item : brings) addToList(award, Price(item.cid, item.count).text());
    return asking("确定花费{0}兑换" + award + "吗？", yes);
}

std::string Deal::price() const {
    std::string all;
    for (const Price& price : Cost(costs).sums_) addToList(all, price.text());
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

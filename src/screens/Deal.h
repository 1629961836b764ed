#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/OwnSlot.h"
#include "screens/alerts/alerts.h"

// The costs of an order, and the items that it brings the player. The game uses them to write the question that it asks
// him before the order:
//
//   return Deal{.costs = {{stone, 3}, {MoneyUtil::Yuanbao, 20}}, .brings = {{better, 1}}}.exchanging(order);
//
// The Deal decides whether there is a question at all, and whether it warns the player, for example because he owns the
// item already. If he ticks 不再提示, he isn't asked again as long as the price is at most twice as high. The tick
// isn't offered when he would lose an item that he has improved, or when the order would bring him nothing.
struct Deal {
    std::vector<Price> costs = {};  // money, and items by their kind
    std::vector<ItemCount> brings = {};
    std::vector<OwnSlot> things =
        {};  // items that the player has chosen and loses; the question names the valuable ones
    std::vector<OwnSlot> changes = {};  // items that are changed; the text of the question says how
    std::string note = {};              // begins the question, which is then always asked
    bool isEveryday = false;            // no question when the order costs only coins and materials
    bool namesAll = false;              // the question names all `things`: the player hasn't chosen them one by one

    // The question before the order `yes`. Its text is empty when the order can be carried out at once. In `words` the
    // costs take the place of "{0}", as in "确定花费{0}刷新吗？", or else are put in front. If `words` also has "{1}",
    // the number and the name are filled in separately: "花费{0}个{1}兑换，确定吗？"
    Asking asking(const std::string& words, const Order& yes) const;
    Asking buying(const Order& yes) const;  // the usual question of shops, for the first item in `brings`
    Asking exchanging(const Order& yes) const;
    // All costs as a text for the screen: "520金币、金创药x78".
    std::string price() const;

    // Leave the places for the costs open in a text that has other values as well: language(askToBuy, Deal::sum, count)
    static constexpr const char *sum = "{0}", *name = "{1}";

private:
    struct Draft;
    void addCosts(Draft& draft) const;
    bool addThings(Draft& draft) const;
    static std::string fillIn(const std::string& words, const Draft& draft);
};
// The question before an order that costs one price.
Asking paying(const Price& price, const std::string& words, const Order& yes);
// Carries out an order that takes an item from the player. If the item is valuable to him, he is asked first.
void giveAway(const PropsVO& item, FixedText words, const Order& give);

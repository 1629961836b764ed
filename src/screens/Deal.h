#pragma once
#include "gamedata/ItemCount.h"
#include "gamedata/OwnSlot.h"
#include "screens/alerts/alerts.h"

// What an order takes from the player, and what it brings him. A place says only that, and what he reads follows:
//
//   return Deal{.costs = {{stone, 3}, {MoneyUtil::Yuanbao, 20}}, .brings = {{better, 1}}}.exchanging(order);
//
// Namely the question and whether there is one, why he had better not, and how far 不再提示 reaches: up to twice of
// what he has read. There is no such tick where he would lose his own work, or get nothing.
struct Deal {
    std::vector<Price> costs = {};  // money, and so many things of a kind
    std::vector<ItemCount> brings = {};
    std::vector<OwnSlot> things = {};   // those that he has chosen: he reads of what he would miss
    std::vector<OwnSlot> changes = {};  // what isn't the same any more; the words say how
    std::string note = {};              // what he reads in any case
    bool isEveryday = false;            // he sees the price and pays it all day: coins and material alone ask nobody
    bool namesAll = false;              // he hasn't put in the things one by one, and reads of each

    // The words get what goes in the place of "{0}", or in front: "确定花费{0}刷新吗？" Some have its number and its
    // name apart: "花费{0}个{1}兑换，确定吗？"
    Asking asking(const std::string& words, const Order& yes) const;
    Asking buying(const Order& yes) const;  // the first of what it brings, in the usual words
    Asking exchanging(const Order& yes) const;
    // Below a number that he chooses, or beside a box: "520金币、金创药x78".
    std::string price() const;

    // For words with other values, too: language(askToBuy, Deal::sum, count)
    static constexpr const char *sum = "{0}", *name = "{1}";

private:
    struct Reading;
    void readCosts(Reading& read) const;
    bool readThings(Reading& read) const;
    static std::string fillIn(const std::string& words, const Reading& read);
};
// Where one price is all.
Asking paying(const Price& price, const std::string& words, const Order& yes);
// Orders what takes this one, and asks him first if he would miss it.
void giveAway(const PropsVO& item, FixedText words, const Order& give);

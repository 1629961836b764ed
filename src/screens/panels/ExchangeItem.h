#pragma once
#include "base/order.h"
#include "gamedata/ItemCount.h"
#include "kaifu_washi_listUI.h"

class Basebox;
struct Asking;

// A row of a list with an exchange: the player gives up to four kinds of items and gets a better one.
class ExchangeItem : public kaifu_washi_listUI {
public:
    ExchangeItem();

protected:
    static constexpr int32_t unlimited = INT32_MAX;
    // `left` is how often the player can still make this exchange, or `unlimited`. `isDue` means that he has all items
    // for it.
    void showExchange(const std::vector<ItemCount>& wanted, ItemCount award, int32_t left, bool isDue,
                      const Order& exchange);

    static Asking exchanging(const std::vector<ItemCount>& wanted, ItemCount award, const Order& exchange);

private:
    void showWanted(size_t slot, ItemCount wanted);
    void placeAward(size_t count);

    std::vector<Basebox*> slots_;
    std::vector<ItemCount> wanted_;
    ItemCount brings_;
    Order exchange_;
};

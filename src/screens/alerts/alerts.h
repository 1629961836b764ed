#pragma once
#include "base/order.h"

#include <string>
#include <vector>

class Dialog;
class Value;

// Shows a message for some seconds. AlertCode shows the text of an error code from the server, alertLanguage a text of
// the game by its id.
void Alert(const std::string& text);
void AlertCode(int32_t code);
void alertLanguage(int32_t id);

// An amount of money or a number of items: Price(MoneyUtil::Yuanbao, 50).
struct Price {
    Price() = default;
    // The amount must be a number: without this an enumerator for a currency could be passed in its place.
    Price(int32_t currency, auto amount, bool takesVouchers = true) requires std::is_arithmetic_v<decltype(amount)>
        : currency(currency), amount(static_cast<double>(amount)), takesVouchers(takesVouchers) {}
    Price(const Value& listed);  // from a table, which has it as [currency, amount]
    bool isThing() const;
    bool checkMoney() const;  // whether the player has enough money; if not, he is told what is missing
    std::string name() const;
    std::string text() const;  // "50元宝", "金创药x3"

    int32_t currency = 0;  // or the catalogue id of an item
    double amount = 0;
    bool takesVouchers = true;  // vouchers can be used in place of ingots
};
// The money and the items that the player pays when he answers a question with yes. A Deal (screens/Deal.h) creates the
// Cost.
class Cost {
public:
    Cost() = default;
    bool isFree() const { return sums_.empty(); }
    bool checkMoney() const;
    double of(int32_t currency) const;
    Price price() const { return isFree() ? Price() : sums_[0]; }
    // Whether the player needn't be asked about this cost, because he has ticked 不再提示 at the cost `ticked`: each
    // sum may be up to twice as high, and there may be no other kind of money or item.
    bool isWithin(const Cost& ticked) const;
    bool mayBeTicked() const { return !isEachTime_; }

private:
    friend struct Deal;
    explicit Cost(const std::vector<Price>& all);  // adds up prices of the same kind
    void add(const Price& price);

    std::vector<Price> sums_;
    bool isEachTime_ = false;  // the player is asked each time, and can't tick 不再提示
};
// A question to the player: its text, what happens when he answers yes, and what that costs. With an empty text the
// order is carried out without a question. Without an order there is nothing to ask, and the player has been told why.
struct Asking {
    std::string text = {};
    Order yes = {};
    Cost cost = {};
};
// A function that makes the question from the present state of the game. The game goes on while the question is shown,
// so the function is called again and again, and once more when the player answers yes. If the question has changed by
// then, the player has to read the new one first. If there is nothing to ask any more, the window closes.
//   MessageAlert({[](int32_t page) -> Asking { return {language(20083, page), {Events::turn, page}}; }, 5});
using Rule = Finished<Asking>;

// A text that never changes: the id of a text of the game, or a literal in the code.
struct FixedText {
    FixedText(int32_t number) : number(number) {}
    consteval FixedText(const char* text) : text(text) {}
    std::string read() const;

    int32_t number = 0;
    const char* text = nullptr;
};

// The questions that have the tick box 不再提示 ("don't ask again"). Scripts of packages use the same numbers.
namespace Again {
enum : int {
    Draw = 1,
    Board = 21,
    Grab = 26,
    Rise = 111,
    CallHero = 221,
    Bounties,
    DailyRound = 555,
    Cell = 800,
    GrandPrize = 808,
    Reset,
    Escort = 996,
    Synthesis,
    Missing,
    Shop,
    Ruins = 1031,
    Transfer = 2581,
    Infusion,
    Exchange = 2605,
    Renewal,
    Furnace,
    Travel,
    Prayer,
    SoulStone,
    Insurance = 5566,
    FallenHero = 215217
};
}
// How the window of a question looks and behaves: MessageAlert(text, ok, {.cancel = true, .id = Again::Shop}).
struct Question {
    std::string ok = {};  // the labels of the buttons; empty for the usual ones
    std::string no = {};
    bool cancel = false;   // there is a second button, which means no
    Order refused = {};    // what the second button does besides closing the window
    int id = 0;            // one of Again shows the tick box; from then on this question is answered with yes at once
    bool closable = true;  // there is a cross
    bool modal = true;
    int seconds =
        0;  // then the question answers itself: with no if there is a second button, else with OK; 0 for never
};

// Asks the player a question and carries out the order when he agrees. The question replaces an earlier one that is
// still shown.
void MessageAlert(const Rule& rule, const Question& question = {});
void MessageAlert(FixedText text, const Order& yes = {}, const Question& question = {});
// Asks the player a question like MessageAlert(), but in a second window, which always has a button for no. A question
// that the player hasn't caused by a tap, such as an invitation by another player, waits until he has answered the one
// that is shown.
void MyAlert(const Rule& rule, Question question = {});
void MyAlert(FixedText text, const Order& yes = {}, const Question& question = {});
// Shows the player news in the same window as MyAlert, with only an OK button.
void NoticeAlert(const Rule& rule, const Question& question = {});
void NoticeAlert(FixedText text);

// Carries out the order of a rule after the player has agreed to its question in a feature's own window. `read` is the
// text that he has seen. If the question has changed since, he is asked again.
void agree(const std::string& read, const Rule& rule);

// Asks the player before a draw that costs something. All draws share one tick box 不再提示.
void MoneyTishi(const Rule& rule);

// The window with the question of MessageAlert or MyAlert, or null when none is shown.
Dialog* shownMessageAlert();
Dialog* shownMyAlert();
// Whether the player has ticked 不再提示 for this question when it cost this currency. Without a currency: when it cost
// no ingots.
bool noTishi(int id, int32_t currency = 0);

// Shows a notice with one button at the edge of the screen, so that the player can go on playing. With `glows` the
// button has an effect around it. When the player taps the cross, `closed` is called in place of closing the notice.
void HuiMangestAlert(const std::string& text, Order ok = {}, Order closed = {}, const std::string& label = {},
                     bool glows = false);
Dialog* shownHuiMangestAlert();

// Shows a banner for a while. There is only the one that announces a boss.
enum class Banner { WL_Boss = 1 };
void alertView(Banner kind, int y, int milliseconds = 3000);

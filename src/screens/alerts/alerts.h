#pragma once
#include "base/order.h"

#include <string>
#include <vector>

class Dialog;
class Value;

// Short texts that pass by: AlertCode(code) for an error of the server, alertLanguage(id) for a text of the game.
void Alert(const std::string& text);
void AlertCode(int32_t code);
void alertLanguage(int32_t id);

// So much money of a kind, or so many things: first what, then how much, as everywhere.
struct Price {
    Price() = default;
    Price(int32_t currency, auto amount,
          bool takesVouchers = true) requires std::is_arithmetic_v<decltype(amount)>  // a kind of money is none
        : currency(currency), amount(static_cast<double>(amount)), takesVouchers(takesVouchers) {}
    Price(const Value& listed);  // as tables have it
    bool isThing() const;
    bool checkMoney() const;  // else he is told what he lacks
    std::string name() const;
    std::string text() const;  // "50元宝", "金创药x3"

    int32_t currency = 0;  // or the thing's id in the catalogue
    double amount = 0;
    bool takesVouchers = true;  // for ingots
};
// What a yes costs him, as he has read it. Only a Deal says that (screens/Deal.h).
class Cost {
public:
    Cost() = default;
    bool isFree() const { return sums_.empty(); }
    bool checkMoney() const;
    double of(int32_t currency) const;
    Price price() const { return isFree() ? Price() : sums_[0]; }
    // Whether a tick for that one holds for this, too: up to twice of each sum, and of nothing else.
    bool isWithin(const Cost& ticked) const;
    bool mayBeTicked() const { return !isEachTime_; }

private:
    friend struct Deal;
    explicit Cost(const std::vector<Price>& all);  // together, by their kinds
    void add(const Price& one);

    std::vector<Price> sums_;
    bool isEachTime_ = false;
};
// A question as things stand: what he reads, what his yes does, and what it costs. Without a text that is done at once.
// Nothing at all when there is nothing to ask, and he has been told why.
struct Asking {
    std::string text = {};
    Order yes = {};
    Cost cost = {};
};
// The game goes on behind a question. So a rule says what there is to ask, as long as it stands there and again when he
// has said yes: if that is another one by now, he reads it first; if there is nothing any more, it goes.
//   MessageAlert({[](int32_t page) -> Asking { return {language(20083, page), {Events::turn, page}}; }, 5});
using Rule = Finished<Asking>;

// A text without any value in it: its number, or as it stands in the code.
struct FixedText {
    FixedText(int32_t number) : number(number) {}
    consteval FixedText(const char* text) : text(text) {}
    std::string read() const;

    int32_t number = 0;
    const char* text = nullptr;
};

// What he may tick not to be asked again. Packages use the numbers, too.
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
// What a question has besides its text and what yes does: MessageAlert(text, ok, {.cancel = true, .id = Again::Shop}).
struct Question {
    std::string ok = {};  // what the buttons say, if not the usual
    std::string no = {};
    bool cancel = false;   // has a second button
    Order refused = {};    // what that one does besides closing
    int id = 0;            // one of Again: he may tick not to be asked this again, then it is yes at once
    bool closable = true;  // has a cross
    bool modal = true;
    int seconds = 0;  // a second after so many it ends by itself: silence is a no, and where there is none an OK
};

// Asks, and does what the player agrees to. A new question takes the place of the one before.
void MessageAlert(const Rule& rule, const Question& question = {});
void MessageAlert(FixedText text, const Order& yes = {}, const Question& question = {});
// In a window of its own, and with a second button in any case. What nobody has tapped for, such as what others ask,
// waits until he has answered what he reads.
void MyAlert(const Rule& rule, Question question = {});
void MyAlert(FixedText text, const Order& yes = {}, const Question& question = {});
// The same with an OK alone: news that he has to read.
void NoticeAlert(const Rule& rule, const Question& question = {});
void NoticeAlert(FixedText text);

// For a window of its own that shows a rule's question: he has agreed to what he has read there.
void agree(const std::string& read, const Rule& rule);

// Before a draw that costs something: the player may tick that he needn't be asked before any of them again.
void MoneyTishi(const Rule& rule);

// The question that is on the screen, or nothing.
Dialog* shownMessageAlert();
Dialog* shownMyAlert();
// Whether this character doesn't want to be asked this again, when it costs that.
bool noTishi(int id, int32_t currency = 0);

// A notice with one button, beside the world and not before it; `glows` draws the eye to the button. The cross calls
// `closed`, which then closes the notice or leaves it.
void HuiMangestAlert(const std::string& text, Order ok = {}, Order closed = {}, const std::string& label = {},
                     bool glows = false);
Dialog* shownHuiMangestAlert();

// A banner for some seconds: the only kind is that of a boss that appears.
enum class Banner { WL_Boss = 1 };
void alertView(Banner kind, int y, int milliseconds = 3000);

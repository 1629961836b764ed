#pragma once
#include "base/order.h"

#include <string>

class Dialog;
class Value;

// Short texts that pass by: AlertCode(code) for an error of the server, alertLanguage(id) for a text of the game.
void Alert(const std::string& text);
void AlertCode(int32_t code);
void alertLanguage(int32_t id);

struct Price {
    Price() = default;
    Price(auto amount, int32_t currency, bool takesVouchers = true)
        : amount(static_cast<double>(amount)), currency(currency), takesVouchers(takesVouchers) {}
    Price(const Value& listed);  // as tables have it: the currency, then the amount
    bool isPaid() const;         // else he is told what he lacks
    std::string text() const;    // "50元宝"

    double amount = 0;
    int32_t currency = 0;
    bool takesVouchers = true;  // for ingots
};
// A question as things stand: what he reads, what his yes does, and what it costs. Without a text that is done at once.
// Nothing at all when there is nothing to ask, and he has been told why.
struct Asking {
    std::string text = {};
    Order yes = {};
    Price price = {};
};
// The game goes on behind a question. So a rule says what there is to ask, when the question comes and again when he
// has said yes: if that is another one by now, he reads it first.
//   MessageAlert({[](int32_t row) -> Asking { return {language(20083, priceOf(row)), {Events::draw, row}}; }, 5});
using Rule = Finished<Asking>;
// Whether it may cost so many ingots, which the text names: {forIngots, price, 15001, order}. For none it is done at
// once.
Asking forIngots(int32_t ingots, int32_t text, const Order& yes);
Asking alertYuBaoText(int32_t ingots, const Order& yes);  // in the usual words

// A text without any value in it: its number, or as it stands in the code.
struct FixedText {
    FixedText(int32_t number) : number(number) {}
    consteval FixedText(const char* text) : text(text) {}
    std::string read() const;

    int32_t number = 0;
    const char* text = nullptr;
};

// What a question has besides its text and what yes does: MessageAlert(text, ok, {.id = 999, .cancel = true}).
struct Question {
    std::string ok = {};  // what the buttons say, if not the usual
    std::string no = {};
    bool cancel = false;   // has a second button
    Order refused = {};    // what that one does besides closing
    int id = 0;            // he may tick not to be asked this again in that currency: then it is yes at once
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

#pragma once
#include "base/order.h"

#include <string>

class Dialog;
struct DragVO;

// Short texts that pass by: AlertCode(code) for an error of the server, alertLanguage(id) for a text of the game.
void Alert(const std::string& text);
void AlertCode(int32_t code);
void alertLanguage(int32_t id);

// What a question has besides its text and what OK does: MessageAlert(text, ok, {.id = 999, .cancel = true}).
struct Question {
    std::string ok = {};  // what the buttons say, if not the usual
    std::string no = {};
    bool cancel = false;   // has a second button
    Order refused = {};    // what that one does besides closing
    int id = 0;            // the player may tick not to be asked this again: then it is OK at once
    bool closable = true;  // has a cross
    bool modal = true;
    int seconds = 0;  // a second after so many it is OK by itself
};

// Asks, and calls when the player says OK. A new question takes the place of the one before.
void MessageAlert(const std::string& text, Order ok = {}, Question question = {});
// The same with a second button in any case, in a window of its own.
void MyAlert(const std::string& text, Order ok = {}, Question question = {});
// An order that costs something: it is carried out when the player can pay by then, else he is told what he lacks.
Order ifPaid(double price, int32_t currency, Order order);
// An order about an item: it is carried out when the item still lies where it lay, else he is told that it is gone.
Order ifThere(const DragVO& item, Order order);
// Asks whether it may cost so many ingots.
void alertYuBaoText(int32_t ingots, Order ok);

// Before a draw that costs something: the player may tick that he needn't be asked before any of them again.
void MoneyTishi(const std::string& text, Order ok, const std::string& label = {});

// The question that is on the screen, or nothing.
Dialog* shownMessageAlert();
Dialog* shownMyAlert();
// Whether the player doesn't want to be asked this again.
bool noTishi(int id);

// A notice with one button, beside the world and not before it; `glows` draws the eye to the button. The cross calls
// `closed`, which then closes the notice or leaves it.
void HuiMangestAlert(const std::string& text, Order ok = {}, Order closed = {}, const std::string& label = {},
                     bool glows = false);
Dialog* shownHuiMangestAlert();

// A banner for some seconds: the only kind is that of a boss that appears.
enum class Banner { WL_Boss = 1 };
void alertView(Banner kind, int y, int milliseconds = 3000);

#pragma once
#include "base/Rows.h"
#include "base/value.h"
#include "net/BaseControl.h"

// An order of a developer: he types it into the chat, behind an "@". Each stands beside what it reaches:
//   const GMWord setfps("setfps", [](const Value& rest) { App::changeframeRate(rest[0].i()); });
struct GMOrder {
    // What could do harm is for developers only: nothing happens unless the game was started with debug=1.
    // In the edition that we sell some are no orders at all: the server gets them.
    enum Whose : uint8_t { Everybody, Developers, OtherEditions };

    void (*run)(const Value& rest);  // what was typed behind the word, as a list of texts
    Whose whose;
};
struct GMWord : Rows<GMWord, std::string_view, GMOrder> {
    GMWord(std::string_view word, void (*run)(const Value& rest), GMOrder::Whose whose = GMOrder::Everybody,
           std::source_location at = std::source_location::current())
        : Rows(word, {run, whose}, at) {}
};

// Hears what is typed behind an "@". None of it is ever said in the chat: what the client doesn't know is for the
// server.
class GMControl : public BaseControl {
public:
    GMControl();

    // First the client's own words. What is left, and may be said where the player is, goes to the server in a second
    // pass. True when nothing is left.
    bool Cheek(const std::string& typed, bool isClient);
};

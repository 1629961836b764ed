#pragma once
#include "base/Rows.h"
#include "base/value.h"
#include "net/BaseControl.h"

// A developer's command: the function that carries it out, and who may use it. Developers type these commands into the
// chat after an "@". Each command is defined in the file of the feature that it controls:
//   const GMWord setfps("setfps", [](const Value& rest) { App::changeframeRate(rest[0].i()); });
struct GMOrder {
    enum Whose : uint8_t {
        Everybody,
        Developers,    // could do harm, so it works only when the game was started with debug=1
        OtherEditions  // unknown to the client of the edition that we sell, which sends the text to the server
    };

    void (*run)(const Value& rest);  // `rest` is the list of words that were typed after the command
    Whose whose;
};
// Defines a command. `word` is what the developer types after the "@", and `run` carries the command out.
struct GMWord : Rows<GMWord, std::string_view, GMOrder> {
    GMWord(std::string_view word, void (*run)(const Value& rest), GMOrder::Whose whose = GMOrder::Everybody,
           std::source_location at = std::source_location::current())
        : Rows(word, {run, whose}, at) {}
};

// Carries out what is typed into the chat after an "@". Commands that the client doesn't know are sent to the server as
// orders. Other players never read them.
class GMControl : public BaseControl {
public:
    GMControl();

    // Called twice for each line. At first, with `isClient`, it carries out the client's own commands. Then, if the
    // player may write in this chat channel, the other commands are sent to the server. Returns true when the line is
    // done.
    bool Cheek(const std::string& typed, bool isClient);
};

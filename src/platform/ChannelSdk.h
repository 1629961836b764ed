#pragma once
#include "base/callback.h"
#include "base/value.h"

#include <string>

// A channel is a company that sells the game, and that has its own accounts, checks real names and offers customer
// service. On a phone the channel's module does this. Here is a replacement for such a module, which gives fixed
// answers.
struct ChannelSdk {
    // Calls a function of the module by its name. The function "ANEUtils" takes a JSON text with an "action" and its
    // "params". The module answers later, by calling the callback of listen().
    static void call(const std::string& function, const std::string& argument);
    // Sets the callback for all answers. It gets the name of the answer, such as "PayLogin", and a JSON text, whose
    // "code" is "1" if the action has succeeded.
    static void listen(const Callback& status);
    // Has to be called once a frame: sends the answers that are due.
    static void poll();
    // Lets the module log in with this account. The player of the account hasn't given his real name yet.
    static void setAccount(const std::string& account);

    // Asks the player whether he wants to leave the game. If he does, leave() has to be called.
    static inline Callback question;
    // Called when the player wants to talk to customer service.
    static inline Callback service;
    static void leave();

    // The answers by their names. For tests: with a "code" other than "1" the action fails, and null means no answer.
    static Value answers;
    static inline int delay = 0;  // milliseconds until an answer is sent
    // For tests: called with each action that the game asks for.
    static inline void (*asked)(const Value& action) = nullptr;
};

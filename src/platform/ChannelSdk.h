#pragma once
#include "base/callback.h"
#include "base/value.h"

#include <string>

// The module of the channel that sells the game: accounts, real names, customer service. This machine has none, so one
// of our own gives the answers that are set here. It has two pages: the question before one leaves, and what stands in
// for the service.
struct ChannelSdk {
    // Calls a function of the module by its name: "ANEUtils" takes JSON with an "action" and its "params". The answer
    // comes as a status, between frames.
    static void call(const std::string& function, const std::string& argument);
    // Takes the name of each status and a JSON text, whose "code" is "1" when all went well.
    static void listen(const Callback& status);
    static void poll();
    // From now on the module knows this player, who hasn't given his real name yet.
    static void sell(const std::string& account);

    // Asks the player whether he wants to leave; who does calls leave().
    static inline Callback question;
    static inline Callback service;
    static void leave();

    // What comes with each status. Another "code" refuses, null leaves it out.
    static Value answers;
    static inline int delay = 0;  // milliseconds until an answer comes
    // Sees each action that the module was asked for.
    static inline void (*asked)(const Value& action) = nullptr;
};

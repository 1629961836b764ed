#pragma once
#include "config/Setting.h"

// The player's settings as the server has stored them. One without its numbers says nothing of them, and nothing is
// written before they were read.
struct StoredSettings {
    SettingsReply numbers;
    static constexpr bool strict = true;

    // An account's own will come.
    static void expect();
    // What he has set since then stays: false when it should be written back. Later on the client's own count.
    bool take() const;
};

#pragma once
#include "config/Setting.h"

// The message with the player's settings from the server.
struct StoredSettings {
    SettingsReply numbers;
    static constexpr bool strict = true;  // a message that is too short is ignored, or all settings would become 0

    // Called when the client asks the server for the settings, so that take() applies the answer.
    static void expect();
    // Called when the server has answered with its settings. Applies them, except for those that the player has changed
    // since expect(). Returns false if there are such changes, because the caller must send them to the server. If an
    // earlier answer was already applied, this one changes nothing and the result is true.
    bool take() const;
};

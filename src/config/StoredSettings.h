#pragma once
#include "config/Setting.h"

// The message with the player's settings from the server.
struct StoredSettings {
    SettingsReply numbers;
    static constexpr bool strict = true;  // a message that is too short is ignored, or all settings would become 0

    // Called when the client asks the server for the settings.
    static void expect();
    // Applies the settings from the server, except for those that the player has changed since expect(). Returns false
    // if there are such changes, which must be sent to the server. Later messages are ignored, because the client's
    // settings are newer.
    bool take() const;
};

#pragma once
#include "config/Setting.h"

// The message with the player's settings from the server.
struct StoredSettings {
    SettingsReply numbers;
    static constexpr bool strict = true;  // a message that is too short is ignored, or all settings would become 0

    // Called when the client asks the server for the settings. take() then accepts one message.
    static void expect();
    // Applies the settings in this message, which is the answer to the request before which expect() was called. A
    // setting that the player has changed since then keeps his value. Returns false if there are such settings, because
    // the caller must send them to the server. If the answer has arrived before, this message changes nothing and the
    // result is true.
    bool take() const;
};

#pragma once
#include <cstdint>

// The player's settings. The game server stores them: the client receives them during the login, and sends them back
// when the player changes one.
struct Setting {
    static inline int32_t level = 1;
    static inline bool commonFight = true;  // only kept for the server
    static inline int32_t team = 1;         // invitations to a team: 1 accepts them, 0 refuses them, 2 asks the player
    static inline int32_t deal = 1;         // 1: other players may ask for a trade
    // The player's heroes can fall in a fight. This is how many of them must be gone until the game summons them again
    // automatically. 0 turns this off.
    static inline int32_t challenge = 0;
    static inline int32_t volume = 1;
    static inline int32_t musicVolume = 50, soundVolume = 50;  // in percent
    static inline bool otherHp = true, selfHp = true;          // health bars above other players and the own character
    static inline bool effect = true, otherBody = true;        // visual effects, and the models of other players
    static inline int32_t soundOpen = 1;
    static inline bool loaded = false;  // the server's settings have arrived
    static inline int32_t lineNum = 0;  // the number of lines (parallel copies) of the scene
};

// The settings as the server sends them. The client sends them back without `level` and mostly without `soundOpen`.
struct SettingsReply {
    int32_t level = 0, commonFight = 0, team = 0, deal = 0, challenge = 0, volume = 0, musicVolume = 0, soundVolume = 0,
            otherHp = 0, selfHp = 0, effect = 0, otherBody = 0, soundOpen = 0;
    void apply() const;
};
// The settings in the command 100007, by which the client sends them back. `level` is never sent, and `soundOpen` only
// by the login, behind these.
struct SettingsUpdate {
    int32_t commonFight = 0, team = 0, deal = 0, challenge = 0, volume = 0, musicVolume = 0, soundVolume = 0,
            otherHp = 0, selfHp = 0, effect = 0, otherBody = 0;
    static SettingsUpdate current();
};

#pragma once
#include <cstdint>

// The player's settings. They live on the game server: read after the role list, written back when one changes.
struct Setting {
    static inline int32_t level = 1;
    static inline bool commonFight = true;
    static inline int32_t team = 1;       // invitations: 1 accept, 0 refuse, 2 ask
    static inline int32_t deal = 1;       // 1: others may ask for a trade
    static inline int32_t challenge = 0;  // summoning the hero by itself: 0 off, else the count
    static inline int32_t volume = 1;
    static inline int32_t musicVolume = 50, soundVolume = 50;  // percent
    static inline bool otherHp = true, selfHp = true, effect = true, otherBody = true;
    static inline int32_t soundOpen = 1;
    static inline bool loaded = false;
    static inline int32_t lineNum = 0;
};

// The settings as they travel: the server sends all of them, and gets them back without `level` and mostly without
// `soundOpen`.
struct SettingsReply {
    int32_t level = 0, commonFight = 0, team = 0, deal = 0, challenge = 0, volume = 0, musicVolume = 0, soundVolume = 0,
            otherHp = 0, selfHp = 0, effect = 0, otherBody = 0, soundOpen = 0;
    void apply() const;
};
struct SettingsUpdate {
    int32_t commonFight = 0, team = 0, deal = 0, challenge = 0, volume = 0, musicVolume = 0, soundVolume = 0,
            otherHp = 0, selfHp = 0, effect = 0, otherBody = 0;
    static SettingsUpdate current();
};

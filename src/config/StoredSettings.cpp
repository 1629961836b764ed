#include "config/StoredSettings.h"

#include <array>
#include <bit>

namespace {

// All settings as a list of numbers, in the order of the fields of SettingsReply. So they can be compared in a loop.
using Numbers = std::array<int32_t, sizeof(SettingsReply) / sizeof(int32_t)>;

Numbers current() {
    SettingsUpdate now = SettingsUpdate::current();
    return {Setting::level,  now.commonFight, now.team,   now.deal,   now.challenge, now.volume,        now.musicVolume,
            now.soundVolume, now.otherHp,     now.selfHp, now.effect, now.otherBody, Setting::soundOpen};
}

Numbers expected;  // the settings at the time of expect()

}  // namespace

void StoredSettings::expect() {
    expected = current();
    Setting::loaded = false;
}

bool StoredSettings::take() const {
    if (Setting::loaded) return true;
    auto stored = std::bit_cast<Numbers>(numbers);
    auto merged = current();
    for (size_t i = 0; i < merged.size(); ++i) {
        bool hasChanged = merged[i] != expected[i];
        if (!hasChanged) merged[i] = stored[i];
    }
    std::bit_cast<SettingsReply>(merged).apply();
    return merged == stored;
}

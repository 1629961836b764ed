#include "config/StoredSettings.h"

#include <array>
#include <bit>

namespace {

using Numbers = std::array<int32_t, sizeof(SettingsReply) / sizeof(int32_t)>;

Numbers current() {
    SettingsUpdate now = SettingsUpdate::current();
    return {Setting::level,  now.commonFight, now.team,   now.deal,   now.challenge, now.volume,        now.musicVolume,
            now.soundVolume, now.otherHp,     now.selfHp, now.effect, now.otherBody, Setting::soundOpen};
}

Numbers before;

}  // namespace

void StoredSettings::expect() {
    before = current();
    Setting::loaded = false;
}

bool StoredSettings::take() const {
    if (Setting::loaded) return true;
    auto now = current(), stored = std::bit_cast<Numbers>(numbers);
    for (size_t i = 0; i < now.size(); ++i)
        if (now[i] == before[i]) now[i] = stored[i];
    std::bit_cast<SettingsReply>(now).apply();
    return now == stored;
}

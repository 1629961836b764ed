/*
 * Copies settings between the static fields of Setting and the messages, where switches travel as
 * numbers.
 */
#include "config/Setting.h"

void SettingsReply::apply() const {
    Setting::level = level;
    Setting::commonFight = commonFight == 1;
    Setting::team = team;
    Setting::deal = deal;
    Setting::challenge = challenge;
    Setting::volume = volume;
    Setting::musicVolume = musicVolume;
    Setting::soundVolume = soundVolume;
    Setting::otherHp = otherHp == 1;
    Setting::selfHp = selfHp == 1;
    Setting::effect = effect == 1;
    Setting::otherBody = otherBody == 1;
    Setting::soundOpen = soundOpen;
    // From now on StoredSettings::take() ignores further answers, until expect() clears this.
    Setting::loaded = true;
}

SettingsUpdate SettingsUpdate::current() {
    // Values are matched by position, so they must keep the order of the fields.
    return {Setting::commonFight, Setting::team,        Setting::deal,        Setting::challenge,
            Setting::volume,      Setting::musicVolume, Setting::soundVolume, Setting::otherHp,
            Setting::selfHp,      Setting::effect,      Setting::otherBody};
}

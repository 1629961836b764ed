#include "world/player/FuzhuDatacontrol.h"

#include "base/lists.h"
#include "config/Setting.h"
#include "gamedata/Definitions.h"
#include "platform/KeyValueStore.h"
#include "screens/NewSoundControl.h"
#include "script/registry.h"
#include "script/ScriptEvents.h"
#include "world/player/events.h"
#include "world/player/messages.h"

namespace {

const Refusal assist(Silent, {Events::s_fuzhudata});

constexpr int32_t everything = 0xFFFFFF;  // all bits
constexpr int32_t leastChosen = 2;  // lower values of `xianDuixiang` mean that the player hasn't chosen what is shown

// The events that scripts hear when the player shows or hides something.
struct SightEvent {
    FuzhuDatacontrol::Sight what;
    ScriptEvent<> event;
};
const SightEvent sightEvents[] = {
    {FuzhuDatacontrol::others, ScriptEvent<>("show_userVis")},
    {FuzhuDatacontrol::guildMates, ScriptEvent<>("showfactionplayer")},
    {FuzhuDatacontrol::monsters, ScriptEvent<>("showmoster")},
    {FuzhuDatacontrol::wings, ScriptEvent<>("showchibang")},
    {FuzhuDatacontrol::effects, ScriptEvent<>("showtejie")},
    {FuzhuDatacontrol::effects, ScriptEvent<>("shenbing_texiao")},
    {FuzhuDatacontrol::titles, ScriptEvent<>("showchenghao")},
    {FuzhuDatacontrol::companions, ScriptEvent<>("showyingxiong")},
};
// The events that scripts hear when the settings have come from the server.
const ScriptEvent<> eventsWhenLoaded[] = {
    ScriptEvent<>("showchibang"), ScriptEvent<>("showmoster"),    ScriptEvent<>("showpet"),
    ScriptEvent<>("showjineng"),  ScriptEvent<>("showchangjing"), ScriptEvent<>("showchenghao"),
    ScriptEvent<>("showtejie"),   ScriptEvent<>("showdouli"),     ScriptEvent<>("showyingxiong")};

}  // namespace

const std::vector<int32_t> FuzhuDatacontrol::usual = {
    1, 75, 1, 75, 0, 30, 0, 30, 1, 1, 0, 1, 0, 1, 1, 0, 30, 1, 0, 1, 30, everything, 0, 0, 0, 0, 0, 1, everything, 0};

std::vector<int32_t> FuzhuDatacontrol::arr = usual;

FuzhuDatacontrol::FuzhuDatacontrol() {
    reply(Events::s_fuzhudata, *this, &FuzhuDatacontrol::loaded);
    addEvent(Events::s_savefuzhudata, [this] {
        if (!isLoaded_) return con.Send(Events::s_fuzhudata);
        storeVolumes();
        con.Save(saveAssist, arr);
    });
}

void FuzhuDatacontrol::start() {
    if (isLoaded_) before_ = arr;
    isLoaded_ = false;
    SendEvent(Events::s_fuzhudata);
}

// Called when the server has sent the settings that it has stored. A player who has never changed a setting gets the
// usual ones, and the usual skills of all three classes.
void FuzhuDatacontrol::loaded(std::vector<int32_t> stored) {
    constexpr int32_t leastBits = 5;  // lower values come from an older version, which had fewer kinds of equipment
    bool isNew = stored.size() <= firstSkill;
    for (size_t i = stored.size(); i < firstSkill; ++i) stored.push_back(usual[i]);
    if (stored[autoPickOther] < leastBits) stored[autoPickOther] = everything;
    for (int32_t faction = 1; isNew && faction <= 3; ++faction)
        for (const Value& skill : table("init")[faction]["hook_skill"].items()) stored.push_back(skill.i());
    arr = merged(stored);
    isLoaded_ = true;
    bool isDifferent = isNew || arr != stored;
    if (isDifferent) SendEvent(Events::s_savefuzhudata);  // stores the new settings on the server
    SendEvent(Events::setfuzhudata);
    for (const ScriptEvent<>& event : eventsWhenLoaded) SendEvent(event);
    setSound();
    storeVolumes();
}

// Returns the stored settings, with the changes that the player has made since the client has asked for them. Behind
// the single values, the list contains the ids of skills, which the player can have added or removed.
std::vector<int32_t> FuzhuDatacontrol::merged(const std::vector<int32_t>& stored) const {
    std::vector<int32_t> settings;
    for (size_t i = 0; i < firstSkill; ++i) {
        bool hasChanged = arr[i] != before_[i];
        settings.push_back(hasChanged ? arr[i] : stored[i]);
    }
    for (size_t i = firstSkill; i < stored.size(); ++i) {
        bool wasRemoved = has(before_, stored[i]) && !has(arr, stored[i]);
        if (!wasRemoved) settings.push_back(stored[i]);
    }
    for (size_t i = firstSkill; i < arr.size(); ++i) {
        bool wasAdded = !has(before_, arr[i]);
        if (wasAdded && !has(settings, arr[i])) settings.push_back(arr[i]);
    }
    return settings;
}

void FuzhuDatacontrol::setPickValue(PickBit bit) {
    arr[autoPickOther] ^= 1 << bit;
    SendEvent(Events::s_savefuzhudata);
}

bool FuzhuDatacontrol::isShown(Sight what) {
    bool hasChosen = arr[xianDuixiang] >= leastChosen;
    return !hasChosen || arr[xianDuixiang] >> what & 1;
}

void FuzhuDatacontrol::show(Sight what, bool on) {
    int32_t& shown = arr[xianDuixiang];
    if (shown < leastChosen) shown = everything;
    shown = on ? shown | 1 << what : shown & ~(1 << what);
    for (const SightEvent& row : sightEvents)
        if (row.what == what) SendEvent(row.event);
}

int32_t FuzhuDatacontrol::autoSkillIndex(int32_t skill) {
    for (size_t i = arr.size(); i-- > firstSkill;)
        if (arr[i] == skill) return static_cast<int32_t>(i);
    return -1;
}

void FuzhuDatacontrol::addAutoSkill(int32_t skill, bool add) {
    int32_t index = autoSkillIndex(skill);
    if (add && index < 0) arr.push_back(skill);
    if (!add && index >= 0) arr.erase(arr.begin() + index);
    SendEvent(Events::s_savefuzhudata);
}

void FuzhuDatacontrol::setSound() {
    ::Setting::musicVolume = arr[musicOpen];
    ::Setting::soundVolume = arr[soundOpen];
    NewSoundControl::getInstance().changeMusicVal();
}

// Stores the volumes on the device too, because the login screen plays music before the server's settings are there.
void FuzhuDatacontrol::storeVolumes() {
    KeyValueStore::set("volumes", Value::object({{"music", arr[musicOpen]}, {"sound", arr[soundOpen]}}));
}

const Controller<FuzhuDatacontrol> fuzhuDatacontrol;

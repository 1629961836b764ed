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

constexpr int32_t everything = 0xFFFFFF;
constexpr int32_t leastChosen = 2;  // of what is shown

// What scripts hear when something else is hidden, and when the settings have come.
struct Noted {
    FuzhuDatacontrol::Sight what;
    ScriptEvent<> event;
};
const Noted told[] = {
    {FuzhuDatacontrol::others, ScriptEvent<>("show_userVis")},
    {FuzhuDatacontrol::guildMates, ScriptEvent<>("showfactionplayer")},
    {FuzhuDatacontrol::monsters, ScriptEvent<>("showmoster")},
    {FuzhuDatacontrol::wings, ScriptEvent<>("showchibang")},
    {FuzhuDatacontrol::effects, ScriptEvent<>("showtejie")},
    {FuzhuDatacontrol::effects, ScriptEvent<>("shenbing_texiao")},
    {FuzhuDatacontrol::titles, ScriptEvent<>("showchenghao")},
    {FuzhuDatacontrol::companions, ScriptEvent<>("showyingxiong")},
};
const ScriptEvent<> toldWhenLoaded[] = {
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
    if (std::exchange(isLoaded_, false)) before_ = arr;
    SendEvent(Events::s_fuzhudata);
}

// One who has never changed anything gets the skills that suit his class. What he has set since he asked stays.
void FuzhuDatacontrol::loaded(std::vector<int32_t> list) {
    constexpr int32_t leastBits = 5;
    bool isNew = list.size() <= firstSkill;
    for (size_t i = list.size(); i < firstSkill; ++i) list.push_back(usual[i]);
    if (list[autoPickOther] < leastBits) list[autoPickOther] = everything;
    for (int32_t faction = 1; isNew && faction <= 3; ++faction)
        for (const Value& skill : table("init")[faction]["hook_skill"].items()) list.push_back(skill.i());
    std::vector<int32_t> now;
    for (size_t i = 0; i < firstSkill; ++i) now.push_back(arr[i] == before_[i] ? list[i] : arr[i]);
    for (size_t i = firstSkill; i < list.size(); ++i)
        if (has(arr, list[i]) || !has(before_, list[i])) now.push_back(list[i]);
    for (size_t i = firstSkill; i < arr.size(); ++i)
        if (!has(before_, arr[i]) && !has(now, arr[i])) now.push_back(arr[i]);
    isLoaded_ = true;
    arr = std::move(now);
    if (isNew || arr != list) SendEvent(Events::s_savefuzhudata);
    SendEvent(Events::setfuzhudata);
    for (const ScriptEvent<>& event : toldWhenLoaded) SendEvent(event);
    setSound();
    storeVolumes();
}

void FuzhuDatacontrol::setPickValue(PickBit bit) {
    arr[autoPickOther] ^= 1 << bit;
    SendEvent(Events::s_savefuzhudata);
}

bool FuzhuDatacontrol::isShown(Sight what) { return arr[xianDuixiang] < leastChosen || arr[xianDuixiang] >> what & 1; }

void FuzhuDatacontrol::show(Sight what, bool on) {
    int32_t& shown = arr[xianDuixiang];
    if (shown < leastChosen) shown = everything;
    shown = on ? shown | 1 << what : shown & ~(1 << what);
    for (const Noted& one : told)
        if (one.what == what) SendEvent(one.event);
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

// The device keeps them as well, for the music of the next login.
void FuzhuDatacontrol::storeVolumes() {
    KeyValueStore::set("volumes", Value::object({{"music", arr[musicOpen]}, {"sound", arr[soundOpen]}}));
}

const Controller<FuzhuDatacontrol> fuzhuDatacontrol;

#include "animations/AnmationdataManger.h"

#include "base/clock.h"
#include "engine/core/OS.h"
#include "engine/io/IO.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "script/Offer.h"

namespace {

constexpr int DELETEtimer = 120000;  // milliseconds

std::shared_ptr<AnmationdataManger> instance;

// Clips share the ownership of the animations that they show.
bool isShown(const std::shared_ptr<ActionData>& data) {
    constexpr int storedHere = 1;
    return data.use_count() > storedHere;
}

bool isBaseBody(const ActionData& data) {
    return data.category == "player" && (data.name == "u1" || data.name == "u2");
}

}  // namespace

AnmationdataManger& AnmationdataManger::Instance() {
    if (!instance) instance = make<AnmationdataManger>();
    return *instance;
}

void AnmationdataManger::dispose() { instance.reset(); }

AnmationdataManger::AnmationdataManger() { doLoop(DELETEtimer, &AnmationdataManger::disposeActionObj); }

std::shared_ptr<ActionData> AnmationdataManger::getAnmationData(const std::string& category, const std::string& id,
                                                                int action) {
    if (category.empty() || id.empty()) return nullptr;
    bool isPicture = action < 0;
    std::string name = isPicture ? id : AnCategory::getjid(table("robot")[id], id);  // several ids may share a model
    std::shared_ptr<ActionData>& data = all_[category + "_" + name + "_" + std::to_string(action)];
    if (!data) data = make<ActionData>(category, name, action);
    return data;
}

std::shared_ptr<ActionData> AnmationdataManger::getActionData(int gender, int action) {
    bool isGender = gender == 1 || gender == 2;
    return isGender ? getAnmationData("player", "u" + std::to_string(gender), action) : nullptr;
}

// Deletes the animations that haven't been shown for two minutes.
void AnmationdataManger::disposeActionObj() {
    std::erase_if(all_, [](const auto& entry) {
        const std::shared_ptr<ActionData>& data = entry.second;
        if (isShown(data) || isBaseBody(*data)) data->usedTime = CacheTimer::time;
        bool isUnused = CacheTimer::time - data->usedTime > DELETEtimer;
        if (isUnused) IO::current->disposeAsset(data->keyName);
        return isUnused;
    });
}

void AnmationdataManger::purge() {
    std::erase_if(all_, [](const auto& entry) {
        const std::shared_ptr<ActionData>& data = entry.second;
        bool isEffect = data->category == "effect", isForWindows = data->category == "neiguan";
        bool isKept = isShown(data) || isBaseBody(*data) || isEffect || isForWindows;
        if (!isKept) IO::current->disposeAsset(data->keyName);
        return !isKept;
    });
}

bool AnmationdataManger::isBigAssets(const std::string& id) {
    for (const Value& known : table("fight_sundry")[19].items())
        if (known.s() == id) return true;
    return false;
}

// Turns the smooth animations, which have twice as many frames, on or off. They stay off on iPhones: the game can't
// tell how old an iPhone is, and old ones have too little memory.
void AnmationdataManger::changeRunNum(bool on) { run_16 = on && !OS::isIphone; }

static const Offer<&AnmationdataManger::run_16, &AnmationdataManger::changeRunNum, &AnmationdataManger::isBigAssets>
    animationsForScripts;

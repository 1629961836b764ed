#include "gamedata/CoolManager.h"

#include "base/clock.h"
#include "base/maps.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "script/Offer.h"

// Returns the id under which the cooldown of an item or skill is stored. It is usually `cid` itself, but all combined
// skills share one cooldown.
int32_t CoolManager::keyOf(int32_t cid) { return SkillConst::isHeJi(cid) ? SkillConst::ZhenBaoSkill : cid; }

bool CoolManager::autoHuifu(int32_t cid) { return table("prop")[cid]["effect"]["name"].view() == "blood_magic"; }

void CoolManager::StartCool(int32_t cid, double milliseconds) {
    if (milliseconds <= 0) return clearCool(cid);
    running_[keyOf(cid)] = {CacheTimer::GetTimer(), milliseconds, {}};
    doFrameLoop(1, &CoolManager::step);
}

bool CoolManager::show(int32_t cid, Callback draw) {
    Cooling* found = findIn(running_, keyOf(cid));
    if (found) found->draw = std::move(draw);
    return found;
}

void CoolManager::clearCool(int32_t cid) {
    if (auto ended = running_.extract(keyOf(cid))) ended.mapped().draw(1);
}

bool CoolManager::isCool1() const {
    for (const auto& [cid, cooling] : running_)
        if (autoHuifu(cid)) return true;
    return false;
}

double CoolManager::timeover(int32_t cid) const {
    const Cooling* found = findIn(running_, keyOf(cid));
    return found ? std::max(found->start + found->length - CacheTimer::GetTimer(), 0.0) : 0;
}

std::optional<CoolManager::Progress> CoolManager::isCoolobjs(int32_t cid) const {
    const Cooling* found = findIn(running_, keyOf(cid));
    if (!found) return {};
    double left = timeover(cid);
    return Progress{keyOf(cid), found->start, found->length, 1 - left / found->length, left};
}

// Runs in each frame: shows the elapsed part of each cooldown, and removes the cooldowns that are over.
void CoolManager::step() {
    // The callbacks run after the loop, because they may start or end other cooldowns.
    std::vector<std::pair<Cooling, double>> toDraw;
    for (auto entry = running_.begin(); entry != running_.end();) {
        const Cooling& cooling = entry->second;
        double elapsed = (CacheTimer::GetTimer() - cooling.start) / cooling.length;
        toDraw.emplace_back(cooling, elapsed);
        bool isOver = elapsed >= 1 || elapsed < 0;
        entry = isOver ? running_.erase(entry) : std::next(entry);
    }
    if (running_.empty()) clearTimer(&CoolManager::step);
    for (const auto& [cooling, elapsed] : toDraw) cooling.draw(elapsed);
}

static const Offer<&CoolManager::isCool, &CoolManager::isCool1, &CoolManager::clearCool, &CoolManager::isCoolobjs,
                   &CoolManager::timeover>
    coolingThings;
// A script can start a cooldown with a button: coolManager.StartCool(id, 60000, button). Then the button's function
// showCool is called in each frame with the elapsed part.
static const OfferAs startsCooling(
    "CoolManager.StartCool",
    [](int32_t cid, double milliseconds, ScriptValue button) {
        auto& cooling = session<CoolManager>();
        cooling.StartCool(cid, milliseconds);
        if (button.object()) cooling.show(cid, fromScript<Callback>(button.get("showCool")));
    },
    nullptr);

#include "gamedata/CoolManager.h"

#include "base/clock.h"
#include "base/maps.h"
#include "gamedata/Definitions.h"
#include "gamedata/SkillConst.h"
#include "script/Offer.h"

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
    if (auto gone = running_.extract(keyOf(cid))) gone.mapped().draw(1);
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

void CoolManager::step() {
    std::vector<std::pair<Cooling, double>> shown;  // who draws one may start another
    for (auto at = running_.begin(); at != running_.end();) {
        double part = (CacheTimer::GetTimer() - at->second.start) / at->second.length;
        shown.emplace_back(at->second, part);
        at = part >= 1 || part < 0 ? running_.erase(at) : std::next(at);
    }
    if (running_.empty()) clearTimer(&CoolManager::step);
    for (const auto& [cooling, part] : shown) cooling.draw(part);
}

static const Offer<&CoolManager::isCool, &CoolManager::isCool1, &CoolManager::clearCool, &CoolManager::isCoolobjs,
                   &CoolManager::timeover>
    coolingThings;
// A button of their own hears in each frame which part is over: coolManager.StartCool(id, 60000, button).
static const OfferAs startsCooling(
    "CoolManager.StartCool",
    [](int32_t cid, double milliseconds, ScriptValue button) {
        auto& cooling = session<CoolManager>();
        cooling.StartCool(cid, milliseconds);
        if (button.object()) cooling.show(cid, fromScript<Callback>(button.get("showCool")));
    },
    nullptr);

#include "login/SceneLine.h"

#include "script/Offer.h"

namespace {

constexpr int32_t crowded = 500;

int64_t keyOf(int32_t scene, int32_t line) { return int64_t{scene} << 32 | (scene < 20000 ? line : 0); }

}  // namespace

SceneLine& SceneLine::getInstance() {
    static SceneLine one;
    return one;
}

void SceneLine::add(const std::vector<SceneLineVO>& more) {
    for (const SceneLineVO& entry : more) dic_[keyOf(entry.scene, entry.line)] = entry;
}

std::optional<SceneLineVO> SceneLine::get(int32_t scene) const {
    for (int32_t line : {lastEnterLine, 0})
        if (auto entry = dic_.find(keyOf(scene, line)); entry != dic_.end()) return entry->second;
    return {};
}

int32_t SceneLine::getEnterLine() {
    std::ranges::sort(lineData, {}, &Line::id);
    auto chosen = std::ranges::find_if(lineData, [](const Line& line) { return line.num < crowded; });
    if (chosen == lineData.end()) chosen = std::ranges::min_element(lineData, {}, &Line::num);
    return lastEnterLine = chosen == lineData.end() ? 1 : chosen->id;
}

static const OfferAs worldsLines[] = {
    {"SceneLine.lineData", Told{[] { return SceneLine::getInstance().lineData; }}},
    {"SceneLine.lastEnterLine", Told{[] { return SceneLine::getInstance().lastEnterLine; }}},
    {"SceneLine.lastEnterLine=", [](int32_t line) { SceneLine::getInstance().lastEnterLine = line; }},
    {"SceneLine.getEnterLine", [] { return SceneLine::getInstance().getEnterLine(); }},
    {"SceneLine.get", [](int32_t scene) { return SceneLine::getInstance().get(scene); }},
};

/*
 * Keeps a table of server addresses by scene and line. getEnterLine() stores its choice in
 * lastEnterLine, which get() reads, so the line must be chosen or set before addresses are looked
 * up for it.
 */
#include "login/SceneLine.h"

#include "script/Offer.h"

namespace {

constexpr int32_t crowded = 500;              // players in a line
constexpr int32_t firstWithoutLines = 20000;  // scenes from this number on exist only once

// The key of an address. It contains both numbers.
int64_t keyOf(int32_t scene, int32_t line) {
    bool hasLines = scene < firstWithoutLines;
    return int64_t{scene} << 32 | (hasLines ? line : 0);
}

}  // namespace

SceneLine& SceneLine::getInstance() {
    static SceneLine instance;
    return instance;
}

void SceneLine::add(const std::vector<SceneLineVO>& more) {
    for (const SceneLineVO& entry : more) dic_[keyOf(entry.scene, entry.line)] = entry;
}

std::optional<SceneLineVO> SceneLine::get(int32_t scene) const {
    constexpr int32_t allOtherLines = 0;  // see SceneLineVO
    // The player's own line comes first, so that the general entry is only a fallback.
    for (int32_t line : {lastEnterLine, allOtherLines})
        if (auto entry = dic_.find(keyOf(scene, line)); entry != dic_.end()) return entry->second;
    return {};
}

int32_t SceneLine::getEnterLine() {
    std::ranges::sort(lineData, {}, &Line::id);
    auto chosen = std::ranges::find_if(lineData, [](const Line& line) { return line.num < crowded; });
    if (chosen == lineData.end()) chosen = std::ranges::min_element(lineData, {}, &Line::num);
    // Without any lines, the result is 1.
    lastEnterLine = chosen == lineData.end() ? 1 : chosen->id;
    return lastEnterLine;
}

static const OfferAs worldsLines[] = {
    {"SceneLine.lineData", Told{[] { return SceneLine::getInstance().lineData; }}},
    {"SceneLine.lastEnterLine", Told{[] { return SceneLine::getInstance().lastEnterLine; }}},
    {"SceneLine.lastEnterLine=", [](int32_t line) { SceneLine::getInstance().lastEnterLine = line; }},
    {"SceneLine.getEnterLine", [] { return SceneLine::getInstance().getEnterLine(); }},
    {"SceneLine.get", [](int32_t scene) { return SceneLine::getInstance().get(scene); }},
};

#pragma once
#include <cstdint>
#include <initializer_list>
#include <vector>

// A list of scenes that is called like a function. `MapUtil::isDuplicate()` returns whether the current scene is in the
// list, and `MapUtil::isDuplicate(20600)` whether the scene 20600 is.
class SceneRule {
public:
    struct Range {
        Range(int32_t scene) : first(scene), last(scene) {}
        Range(int32_t first, int32_t last) : first(first), last(last) {}
        int32_t first, last;
    };
    SceneRule(std::initializer_list<Range> scenes) : scenes_(scenes) {}

    bool operator()() const;
    bool operator()(int32_t scene) const;

private:
    std::vector<Range> scenes_;
};

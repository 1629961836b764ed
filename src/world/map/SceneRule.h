#pragma once
#include <cstdint>
#include <initializer_list>
#include <vector>

// Scenes for which something holds. isDaojishi() asks about the scene that the player is in, isDaojishi(30100) about
// that one.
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

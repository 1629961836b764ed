#pragma once
#include "login/messages.h"

#include <optional>
#include <unordered_map>

// Which server shows which scene. The world has several copies, its lines; scenes from 20000 on are there only once.
class SceneLine {
public:
    static SceneLine& getInstance();

    // Addresses of the game server that was chosen; they may come in several messages.
    void add(const std::vector<SceneLineVO>& more);
    void clear() { dic_.clear(); }
    std::optional<SceneLineVO> get(int32_t scene) const;
    // Chooses the line to enter: the first that isn't crowded, or else the emptiest.
    int32_t getEnterLine();

    std::vector<Line> lineData;
    int32_t lastEnterLine = 1;

private:
    std::unordered_map<int64_t, SceneLineVO> dic_;
};

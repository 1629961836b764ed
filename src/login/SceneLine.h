#pragma once
#include "login/messages.h"

#include <optional>
#include <unordered_map>

// Which server shows which scene. The world has several copies, its lines; scenes from 20000 on are there only once.
class SceneLine {
public:
    static SceneLine& getInstance();

    // All addresses of the game server that was chosen.
    void replace(const std::vector<SceneLineVO>& all);
    std::optional<SceneLineVO> get(int32_t scene) const;
    // Chooses the line to enter: the first that isn't crowded, or else the emptiest.
    int32_t getEnterLine();

    std::vector<Line> lineData;
    int32_t lastEnterLine = 1;

private:
    std::unordered_map<int64_t, SceneLineVO> dic_;
};

#pragma once
#include "login/messages.h"

#include <optional>
#include <unordered_map>

// Knows the addresses of the servers on which the scenes run. The world exists in several copies, which are called
// lines, so that the players are distributed. Scenes with a number from 20000 on exist only once.
class SceneLine {
public:
    static SceneLine& getInstance();

    // Adds addresses. The game server sends them at the login, perhaps in several messages.
    void add(const std::vector<SceneLineVO>& more);
    void clear() { dic_.clear(); }
    // Returns the address for a scene in the player's line, or nothing if it is unknown.
    std::optional<SceneLineVO> get(int32_t scene) const;
    // Chooses the line that the player enters: the first one that isn't crowded, or else the one with the fewest
    // players.
    int32_t getEnterLine();

    std::vector<Line> lineData;  // all lines, with the numbers of their players
    int32_t lastEnterLine = 1;   // the player's line

private:
    std::unordered_map<int64_t, SceneLineVO> dic_;
};

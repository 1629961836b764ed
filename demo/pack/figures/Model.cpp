#include "figures/Model.h"

#include "figures/Clip.h"

const std::vector<int> Model::allRound{2, 3, 4, 5, 6};
const std::vector<Action> Model::playerActions{
    {"idle", "stance", {0, 0, 1, 1, 2, 2, 3, 3, 2, 2, 1, 1}},
    {"fight", "stance", {0, 0, 1, 1, 2, 2, 3, 3, 2, 2, 1, 1}},
    {"run", "run", {0, 1, 2, 3, 4, 5, 6, 7}},
    {"run_m", "run", {0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7}},
    {"chong", "run", {2, 3}},
    {"attack", "swing", {0, 0, 1, 2, 2, 3}},
    {"magic", "cast", {0, 1, 2, 2, 3}},
    {"hit", "hit", {0, 1}},
    {"vertigo", "hit", {1, 0}},
    {"die", "die", {0, 1, 2, 3, 4, 5}},
};

static Pose posing(const char* flare, const std::vector<int>& frames, int direction) {
    return {{{"idle", flare, frames}, {"attack", "swing", {0, 0, 1, 2, 2, 3}}}, {direction}};
}
static const std::vector<int> breathing{0, 0, 1, 1, 2, 2, 3, 3, 2, 2, 1, 1};

const Pose Pose::ofMen{
    {{"idle", "cast", std::vector(breathing.size(), 0)}, {"attack", "swing", {0, 0, 1, 2, 2, 3}, -1}}, {6}, .88};
const Pose Pose::ofPeople = posing("stance", breathing, 5);
const Pose Pose::ofBones = posing("run", std::vector(breathing.size(), 0), 6);
const Pose Pose::ofBeasts = posing("stance", breathing, 6);
const Pose Pose::ofDragons = posing("run", {0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7}, 7);

void Model::write(const std::string& out) const {
    Figure figure(look);
    ClipWriter writer;
    for (const Action& action : *actions) {
        if (!figure.has(action.flare)) continue;
        Clip clip{.scale = drawnAt};
        int stored = 0;
        for (int direction : *directions) {
            for (int index : action.frames)
                clip.frames.push_back({&figure.frame(action.flare, index, direction + action.turned), stored});
            if (!figure.turns()) break;
            ++stored;
        }
        writer.write(out + "/assets/" + path + '/' + action.name, clip);
    }
}

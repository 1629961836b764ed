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

Figure::Look Pose::inCircle(Figure::Look look) const {
    constexpr double height = 195, width = 290;  // over the feet, where the circle is 260 wide
    constexpr int flight = 8;                    // whoever flies does so close to the ground, over his shadow
    Figure::Look bare = look;
    bare.scale = 1;
    bare.shadow = 0;
    bare.lift = 0;
    Figure figure(bare);
    const Action& idle = actions.front();
    int high = 0, low = 1000, left = 0, right = 0;
    for (int index : idle.frames) {  // wings reach further in some than in others
        const Sprite& frame = figure.frame(idle.flare, index, directions.front());
        Box shown = frame.picture.content();
        high = std::max(high, frame.y - shown.y);
        low = std::min(low, frame.y - shown.y - shown.height);
        left = std::max(left, frame.x - shown.x);
        right = std::max(right, shown.x + shown.width - frame.x);
    }
    look.lift = std::min(flight - low, 0);
    if (look.lift) look.aside = (left - right) / 2;
    look.scale = std::min({look.scale * Model::closeUp, height / (high + look.lift), width / (left + right)});
    return look;
}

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

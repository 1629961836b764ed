#include "figures/Model.h"

#include "figures/Clip.h"

const std::vector<int> Model::allRound{Facing::Up, Facing::UpRight, Facing::Right, Facing::DownRight, Facing::Down};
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

// A pose in which the figure repeats the frames of an action while it rests, and sometimes swings its weapon.
static Pose restingPose(const char* flare, const std::vector<int>& frames, int direction) {
    return {{{"idle", flare, frames}, {"attack", "swing", {0, 0, 1, 2, 2, 3}}}, {direction}};
}
static const std::vector<int> breathing{0, 0, 1, 1, 2, 2, 3, 3, 2, 2, 1, 1};
static const std::vector<int> still(breathing.size(), 0);

// Men face the player, and turn aside to strike.
const Pose Pose::ofMen{{{"idle", "cast", still}, {"attack", "swing", {0, 0, 1, 2, 2, 3}, -1}}, {Facing::Down}, .88};
const Pose Pose::ofPeople = restingPose("stance", breathing, Facing::DownRight);
const Pose Pose::ofBones = restingPose("run", still, Facing::Down);  // skeletons, with their long swords held down
const Pose Pose::ofBeasts = restingPose("stance", breathing, Facing::Down);
const Pose Pose::ofDragons = restingPose("run", {0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7}, Facing::DownLeft);

Figure::Look Pose::inCircle(Figure::Look look) const {
    constexpr double availableHeight = 195, availableWidth = 290;  // above the feet, on a circle of 260 pixels
    constexpr int flyingHeight = 8;  // dragons are moved down to this height, so that they fly close above their shadow
    Figure::Look original = look;
    original.scale = 1;
    original.shadow = 0;
    original.lift = 0;
    Figure figure(original);
    const Action& idle = actions.front();
    // The space around the feet that the frames need all together. Wings reach further in some of them.
    int top = 0, bottom = 1000, left = 0, right = 0;
    for (int index : idle.frames) {
        const Sprite& frame = figure.frame(idle.flare, index, directions.front());
        Box visible = frame.picture.visibleBox();
        top = std::max(top, frame.y - visible.y);
        bottom = std::min(bottom, frame.y - visible.y - visible.height);
        left = std::max(left, frame.x - visible.x);
        right = std::max(right, visible.x + visible.width - frame.x);
    }
    look.lift = std::min(flyingHeight - bottom, 0);
    if (look.lift) look.aside = (left - right) / 2;
    double highestScale = availableHeight / (top + look.lift), widestScale = availableWidth / (left + right);
    look.scale = std::min({look.scale * Model::closeUp, highestScale, widestScale});
    return look;
}

// Writes a clip for each action. Actions that the animation doesn't have are left out.
void Model::write(const std::string& out) const {
    Figure figure(look);
    ClipWriter writer;
    for (const Action& action : *actions) {
        if (!figure.has(action.flare)) continue;
        Clip clip{.scale = drawnAt};
        int clipDirection = 0;  // the client numbers them from 0
        for (int direction : *directions) {
            for (int index : action.frames)
                clip.frames.push_back({&figure.frame(action.flare, index, direction + action.turned), clipDirection});
            if (!figure.turns()) break;  // it looks the same from all sides, so one direction is enough
            ++clipDirection;
        }
        writer.write(out + "/assets/" + path + '/' + action.name, clip);
    }
}

// Makes the animations of the mounts: large ants, and dragons. The client draws a mount in two parts, because a rider
// who comes towards the player sits behind the head of his mount.
#include "figures/Model.h"
#include "figures/thumbnail.h"
#include "Step.h"

namespace {

struct Mount {
    const char *name, *creature;
    double scale;
    int lift;          // moves the mount so that its back is at the height of the rider's saddle
    float shadow;      // half the width of the shadow
    const char* rest;  // the action that it shows while the rider stands still
    Colour tint = {};

    bool isFlying() const { return rest == std::string_view("run"); }
};
const Mount mounts[] = {
    {"mount_antlion", "antlion", 2.7, 0, 24, "stance", rgb(0x7C90C8, .5f)},
    {"mount_fire", "fire_ant", 2.7, 0, 24, "stance"},
    {"mount_ice", "ice_ant", 2.7, 0, 24, "stance"},
    {"mount_dragon", "wyvern_adult", 1.7, -43, 48, "run"},
    {"mount_gold", "wyvern_adult", 1.8, -43, 48, "run", rgb(0xFFC040, .7f)},
    {"mount_royal", "wyvern_adult", 1.8, -43, 48, "run", rgb(0xD03828, .6f)},
};

// The client asks for the same actions as for the rider. The mount either rests or runs in all of them.
std::vector<Action> actionsOf(const Mount& mount) {
    const std::vector<int> running{0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7};
    const std::vector<int> standing{0, 0, 0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 2, 2, 1, 1};
    std::vector<Action> actions;
    for (const char* name : {"idle", "idle_r", "fight", "attack", "magic", "hit", "vertigo", "die"})
        actions.push_back({name, mount.rest, mount.isFlying() ? running : standing});
    for (const char* name : {"run", "run_r", "run_m", "chong"}) actions.push_back({name, "run", running});
    actions.push_back({"run_t", "run", {0, 1, 2, 3, 4, 5, 6, 7}});
    return actions;
}

// Writes the mount as windows show it. The mall asks for it by the name of the model, other windows by the id of the
// item.
void writeForWindows(const std::string& out, const Mount& mount, const Figure::Look& look, const Value& items) {
    std::vector<std::string> names{mount.name};
    for (const auto& [id, item] : items.fields())
        if (item.s("jid") == mount.name) names.push_back(id.s());
    const Action idle = actionsOf(mount).front();
    Pose pose{{{"idle", idle.flare, idle.frames}, {"attack", "run", idle.frames}},
              (mount.isFlying() ? Pose::ofDragons : Pose::ofBeasts).directions};
    for (const std::string& name : names) {
        Model model{"icon/neiguan/android/" + name, pose.inCircle(look), &pose.actions, &pose.directions,
                    Model::inPanels};
        model.write(out);
    }
}

// Writes a mount for the world, for windows and as an item.
void write(const std::string& out, const Mount& mount, const Value& items) {
    const std::vector<Action> actions = actionsOf(mount);
    const std::string name = mount.name;
    const Figure::Look look{.layers = {std::string("enemies/") + mount.creature},
                            .scale = mount.scale,
                            .shadow = mount.shadow,
                            .lift = mount.lift,
                            .tint = mount.tint};
    Model{"player/android/" + name, look, &actions}.write(out);
    writeForWindows(out, mount, look, items);
    Figure::Look withoutShadow = look;
    withoutShadow.shadow = 0;
    writeThumbnail(out, name, Figure(withoutShadow).frame(mount.rest, 0, Facing::DownRight).picture);
    // The part that the client draws in front of the rider.
    Figure::Look frontPart = withoutShadow;
    frontPart.to = 12;
    Model{"player/android/" + name + "_t", frontPart, &actions}.write(out);
}

void make(const std::string& out, const Value& items) {
    runInParallel(std::size(mounts), [&](size_t i) { write(out, mounts[i], items); });
}

const Step step("mounts", {"demo/pack/figures", "demo/pack/art", Flare::root}, {"item", {"jid"}}, make);

}  // namespace

// Creatures that carry a rider. Their backs are as high as the riders sit, and what lies in front of a rider who comes
// towards the player is a model of its own.
#include "figures/Model.h"
#include "figures/thumbnail.h"
#include "Step.h"

namespace {

struct Mount {
    const char *name, *creature;
    double scale;
    int lift;  // so that its back is at the right height
    float shadow;
    const char* rest;  // what it does while the rider waits
    Colour tint = {};

    bool flies() const { return rest == std::string_view("run"); }
};
const Mount mounts[] = {
    {"mount_antlion", "antlion", 2.7, 0, 24, "stance", rgb(0x7C90C8, .5f)},
    {"mount_fire", "fire_ant", 2.7, 0, 24, "stance"},
    {"mount_ice", "ice_ant", 2.7, 0, 24, "stance"},
    {"mount_dragon", "wyvern_adult", 1.7, -43, 48, "run"},
    {"mount_gold", "wyvern_adult", 1.8, -43, 48, "run", rgb(0xFFC040, .7f)},
    {"mount_royal", "wyvern_adult", 1.8, -43, 48, "run", rgb(0xD03828, .6f)},
};

// Whatever its rider does, it stands or it runs.
std::vector<Action> actionsOf(const Mount& mount) {
    const std::vector<int> all{0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7};
    std::vector<int> slow = mount.flies() ? all : std::vector{0, 0, 0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 2, 2, 1, 1};
    std::vector<Action> actions;
    for (const char* name : {"idle", "idle_r", "fight", "attack", "magic", "hit", "vertigo", "die"})
        actions.push_back({name, mount.rest, slow});
    for (const char* name : {"run", "run_r", "run_m", "chong"}) actions.push_back({name, "run", all});
    actions.push_back({"run_t", "run", {0, 1, 2, 3, 4, 5, 6, 7}});
    return actions;
}

// The mall asks by the model, other panels by the item's id.
void make(const std::string& out, const Value& items) {
    together(std::size(mounts), [&](size_t i) {
        const Mount& mount = mounts[i];
        std::vector<Action> actions = actionsOf(mount);
        std::string name = mount.name;
        Figure::Look look{.layers = {std::string("enemies/") + mount.creature},
                          .scale = mount.scale,
                          .shadow = mount.shadow,
                          .lift = mount.lift,
                          .tint = mount.tint};
        Model{"player/android/" + name, look, &actions}.write(out);
        std::vector<std::string> shownAs{name};
        for (const auto& [id, item] : items.fields())
            if (item.s("jid") == name) shownAs.push_back(id.s());
        for (const std::string& panel : shownAs) {
            Pose pose{{{"idle", actions[0].flare, actions[0].frames}, {"attack", "run", actions[0].frames}},
                      (mount.flies() ? Pose::ofDragons : Pose::ofBeasts).directions};
            Model{"icon/neiguan/android/" + panel, pose.inCircle(look), &pose.actions, &pose.directions,
                  Model::inPanels}
                .write(out);
        }
        Figure::Look bare = look;
        bare.shadow = 0;
        writeThumbnail(out, name, Figure(bare).frame(mount.rest, 0, 5).picture);
        look.shadow = 0;
        look.to = 12;
        Model{"player/android/" + name + "_t", look, &actions}.write(out);
    });
}

const Step step("mounts", {"demo/pack/figures", "demo/pack/art", Flare::root}, {"item", {"jid"}}, make);

}  // namespace

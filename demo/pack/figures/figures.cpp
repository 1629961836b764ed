// Everyone who walks the world, and what they wear and carry.
#include "figures/clothes.h"
#include "figures/Model.h"
#include "Step.h"

#include <filesystem>

namespace {

const std::vector<Action> monsterActions{
    {"idle", "stance", {0, 1, 2, 3, 2, 1}},
    {"fight", "stance", {0, 0, 1, 1, 2, 2, 3, 3, 2, 2, 1, 1}},
    {"run", "run", {0, 2, 4, 6}},
    {"walk", "run", {0, 2, 4, 6}},
    {"attack", "swing", {0, 0, 1, 2, 2, 3}},
    {"magic", "cast", {0, 1, 2, 2, 3}},
    {"hit", "hit", {0, 1}},
    {"vertigo", "hit", {1, 0}},
    {"chu", "spawn", {0, 1, 2, 3, 4, 5}},
    {"die", "die", {0, 1, 2, 3, 4, 5}},
};

// Who is cursed looks like a goblin, and moves as players do.
const std::vector<Action>& cursedActions() {
    static const std::vector<Action> made = [] {
        std::vector<Action> all = monsterActions;
        for (const Action& action : Model::playerActions)
            if (std::ranges::find(all, std::string_view(action.name), &Action::name) == all.end())
                all.push_back(action);
        return all;
    }();
    return made;
}

const std::vector<Action> statueActions{{"idle", "stance", {0}}};
const std::vector<Action> minerActions{{"idle", "swing", {0, 0, 1, 1, 2, 3, 3, 2, 1, 0}}};

// Drawn over the body, as weapons, shields and hats are.
constexpr const char* carried[] = {
    "longsword",      "shortsword",   "greatsword",   "zweihander", "dagger",     "battle_axe", "hand_axe",
    "infantry_axe",   "club",         "mace",         "maul",       "war_hammer", "staff",      "greatstaff",
    "wand",           "rod",          "shortbow",     "longbow",    "greatbow",   "slingshot",  "shield",
    "buckler",        "iron_buckler", "leather_hood", "chain_coif", "plate_helm", "mage_hood",  "mage_hood_alt1",
    "mage_hood_alt2",
};

struct Monster {
    const char* name;
    float shadow;  // half its width
    const Pose* pose = &Pose::ofBeasts;
    Colour scales = {};  // small dragons are shown in panels as the large one, in their own colour
    bool isCurse = false;
};
const Monster monsters[] = {
    {"goblin", 13, &Pose::ofPeople, {}, true},
    {"goblin_elite", 15, &Pose::ofPeople},
    {"hobgoblin", 17, &Pose::ofPeople},
    {"hobgoblin_archer", 17, &Pose::ofPeople},
    {"skeleton_weak", 14, &Pose::ofBones},
    {"skeleton", 15, &Pose::ofBones},
    {"skeleton_archer", 15, &Pose::ofBones},
    {"skeleton_mage", 15, &Pose::ofBones},
    {"zombie", 15},
    {"zombie_dark", 15},
    {"antlion_small", 14},
    {"antlion", 24},
    {"fire_ant", 24},
    {"ice_ant", 24},
    {"minotaur", 22},
    {"wyvern", 26, &Pose::ofDragons, rgb(0x7AA060, .6f)},
    {"wyvern_fire", 26, &Pose::ofDragons, rgb(0xE0603A, .6f)},
    {"wyvern_water", 26, &Pose::ofDragons, rgb(0x5A9AD8, .6f)},
    {"wyvern_air", 26, &Pose::ofDragons, rgb(0xD8D0F0, .6f)},
    {"wyvern_adult", 48, &Pose::ofDragons},
    {"skeleton_knight_boss", 24, &Pose::ofBones},
    {"skeleton_mage_boss", 22, &Pose::ofBones},
};

constexpr const char* people[] = {
    "peasant_man1", "peasant_man2",      "peasant_woman1",    "peasant_woman2", "guild_man1",
    "guild_man2",   "wandering_trader1", "wandering_trader2", "knight",         "peddler_goblin",
};

// Who offers to come along, and shows what he is able to.
struct Hero {
    Fashion look;
    bool isWoman;
};
const Hero heroes[] = {
    {{"hero_warrior", "plate", nullptr, "greatsword"}, false},
    {{"hero_mage", "mage", nullptr, "staff"}, true},
    {{"hero_taoist", "mage_alt1", nullptr, "longsword"}, false},
};

Figure::Look inPanels(const Monster& monster) {
    bool isSmallDragon = monster.scales[3] > 0;
    return monster.pose->inCircle(
        {.layers = {std::string("enemies/") + (isSmallDragon ? "wyvern_adult" : monster.name)},
         .shadow = isSmallDragon ? 48 : monster.shadow,
         .tint = monster.scales});
}

// On a mount, which hides his feet. All mounts are as high, and move in as many frames.
const std::vector<Action> ridingActions{
    {"idle_r", "stance", {0, 0, 0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 2, 2, 1, 1}},
    {"run_r", "stance", {0, 0, 0, 0, 1, 1, 1, 1, 2, 2, 2, 2, 1, 1, 1, 1}},
    {"run_t", "stance", {0, 0, 1, 1, 2, 2, 1, 1}},
};
constexpr int saddle = 13, hidden = 19;

// The same model for the world and for panels.
void addWorn(std::vector<Model>& all, const std::string& name, Figure::Look look, bool isWoman) {
    const Pose& pose = Pose::of(isWoman);
    all.push_back({"player/android/" + name, look, &Model::playerActions});
    look.scale *= Model::closeUp;
    all.push_back({"icon/neiguan/android/" + name, look, &pose.actions, &pose.directions, Model::inPanels * pose.size});
}

void addClothes(std::vector<Model>& all, const std::string& name, Figure::Look look, bool isWoman) {
    addWorn(all, name, look, isWoman);
    look.shadow = 0;
    look.lift = saddle;
    look.from = hidden;
    all.push_back({"player/android/" + name, look, &ridingActions});
}

Figure::Look lookOf(const Fashion& fashion, bool isWoman) {
    const Outfit& outfit = *std::ranges::find(outfits, std::string_view(fashion.outfit), &Outfit::name);
    std::string art = isWoman ? "avatar/female/" : "avatar/male/";
    Figure::Look look = dressed(outfit, isWoman);
    for (const char* more : {fashion.hat, fashion.blade})
        if (more) look.layers.push_back(art + more);
    look.tint = fashion.tint;
    return look;
}

std::vector<Model> models() {
    std::vector<Model> all;
    for (bool isWoman : {false, true}) {
        std::string sex = isWoman ? "_2" : "", art = isWoman ? "avatar/female/" : "avatar/male/";
        addClothes(all, isWoman ? "u2" : "u1", dressed(outfits[0], isWoman), isWoman);
        for (const Outfit& outfit : outfits) addClothes(all, outfit.name + sex, dressed(outfit, isWoman), isWoman);
        for (const Fashion& fashion : fashions) addClothes(all, fashion.name + sex, lookOf(fashion, isWoman), isWoman);
        for (const char* thing : carried) addWorn(all, thing + sex, {.layers = {art + thing}, .shadow = 0}, isWoman);
        // In the hands of miners.
        addWorn(all, "999999999" + sex, {.layers = {art + "smith_hammer"}, .shadow = 0}, isWoman);
    }
    for (const Monster& monster : monsters) {
        std::string name = monster.name;
        all.push_back({"icon/npc/android/" + name,
                       {.layers = {"enemies/" + name}, .shadow = monster.shadow},
                       monster.isCurse ? &cursedActions() : &monsterActions});
        all.push_back({"icon/neiguan/android/" + name, inPanels(monster), &monster.pose->actions,
                       &monster.pose->directions, Model::inPanels});
    }
    // Who digs for the player, and rests when he is back.
    Figure::Look miner = dressed(outfits[1], false);
    miner.layers.push_back("avatar/male/smith_hammer");
    miner.scale *= Model::closeUp;
    all.push_back(
        {"icon/neiguan/android/npc_wakuang", miner, &minerActions, &Pose::ofPeople.directions, Model::inPanels});
    all.push_back({"icon/neiguan/android/stand_wakuang", miner, &Pose::ofMen.actions, &Pose::ofMen.directions,
                   Model::inPanels * Pose::ofMen.size});
    all.push_back({"icon/npc/android/shibei", {.layers = {"enemies/cursed_grave"}}, &monsterActions});
    const Colour marble = rgb(0xC8CCD0, .95f) * Colour{1.7f, 1.7f, 1.7f, 1};  // their clothes are dark
    for (std::string name : people)
        for (bool isStatue : {false, true})
            all.push_back({"icon/npc/android/" + name + (isStatue ? "_statue" : ""),
                           {.layers = {"npcs/" + name}, .tint = isStatue ? marble : Colour{}},
                           isStatue ? &statueActions : &monsterActions});
    for (const auto& [look, isWoman] : heroes)
        all.push_back({std::string("icon/npc/android/") + look.name, lookOf(look, isWoman), &monsterActions});
    return all;
}

void make(const std::string& out) {
    std::vector<Model> all = models();
    eachTogether(all, [&](const Model& model) { model.write(out); });
}

// Panels ask for what is worn by the item's id. Of those that look alike the first is drawn, the others are its copies.
void makeItems(const std::string& out, const Value& items) {
    const std::string panels = "icon/neiguan/android/";
    std::map<std::string, std::vector<std::string>> alike;
    for (const auto& [id, item] : items.fields())
        for (const char* sex : {"", "_2"}) alike[panels + item.s("jid") + sex].push_back(panels + id.s() + sex);
    std::vector<Model> all = models();
    std::erase_if(all, [&](const Model& model) { return !alike.contains(model.path); });
    eachTogether(all, [&](Model& model) {
        const auto& paths = alike.at(model.path);
        model.path = paths[0];
        model.write(out);
        for (size_t i = 1; i < paths.size(); ++i)
            std::filesystem::copy(out + "/assets/" + paths[0], out + "/assets/" + paths[i]);
    });
}

const Step figures("figures", {"demo/pack/figures", "demo/pack/art", Flare::root}, make);
const Step worn("worn", {"demo/pack/figures", "demo/pack/art", Flare::root}, {"item", {"jid"}}, makeItems);

}  // namespace

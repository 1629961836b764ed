// Makes the animations of all characters, monsters and NPCs, and of the clothes and weapons that characters wear.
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

// The actions of the goblin. A cursed player looks like a goblin, so it also needs all actions of players.
const std::vector<Action>& cursedActions() {
    static const std::vector<Action> actions = [] {
        std::vector<Action> combined = monsterActions;
        for (const Action& action : Model::playerActions) {
            bool isKnown = std::ranges::find(combined, std::string_view(action.name), &Action::name) != combined.end();
            if (!isKnown) combined.push_back(action);
        }
        return combined;
    }();
    return actions;
}

const std::vector<Action> statueActions{{"idle", "stance", {0}}};
const std::vector<Action> minerActions{{"idle", "swing", {0, 0, 1, 1, 2, 3, 3, 2, 1, 0}}};

// Weapons, shields and hats. They are separate animations, which the client draws over the body.
constexpr const char* carried[] = {
    "longsword",      "shortsword",   "greatsword",   "zweihander", "dagger",     "battle_axe", "hand_axe",
    "infantry_axe",   "club",         "mace",         "maul",       "war_hammer", "staff",      "greatstaff",
    "wand",           "rod",          "shortbow",     "longbow",    "greatbow",   "slingshot",  "shield",
    "buckler",        "iron_buckler", "leather_hood", "chain_coif", "plate_helm", "mage_hood",  "mage_hood_alt1",
    "mage_hood_alt2",
};

struct Monster {
    const char* name;
    float shadow;  // half the width of the shadow
    const Pose* pose = &Pose::ofBeasts;
    // The colour of a small dragon. Windows show it as the large dragon in this colour.
    Colour scales = {};
    bool isCurse = false;  // cursed players look like this monster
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

// Heroes whom the player can hire. They show their abilities in the world.
struct Hero {
    Fashion look;
    bool isWoman;
};
const Hero heroes[] = {
    {{"hero_warrior", "plate", nullptr, "greatsword"}, false},
    {{"hero_mage", "mage", nullptr, "staff"}, true},
    {{"hero_taoist", "mage_alt1", nullptr, "longsword"}, false},
};

// How the monster looks in a window.
Figure::Look inPanels(const Monster& monster) {
    bool isSmallDragon = monster.scales[3] > 0;
    return monster.pose->inCircle(
        {.layers = {std::string("enemies/") + (isSmallDragon ? "wyvern_adult" : monster.name)},
         .shadow = isSmallDragon ? 48 : monster.shadow,
         .tint = monster.scales});
}

// A character on a mount. Only the part above the saddle is drawn. All mounts have the same height and number of
// frames.
const std::vector<Action> ridingActions{
    {"idle_r", "stance", {0, 0, 0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 2, 2, 1, 1}},
    {"run_r", "stance", {0, 0, 0, 0, 1, 1, 1, 1, 2, 2, 2, 2, 1, 1, 1, 1}},
    {"run_t", "stance", {0, 0, 1, 1, 2, 2, 1, 1}},
};
constexpr int saddleHeight = 13;  // how much higher a rider is drawn than a character on foot
constexpr int hiddenHeight = 19;  // the lowest part of the rider is hidden by the mount

// Adds the models of a thing that characters wear: one for the world, and a larger one for windows.
void addWorn(std::vector<Model>& models, const std::string& name, Figure::Look look, bool isWoman) {
    const Pose& pose = Pose::of(isWoman);
    models.push_back({"player/android/" + name, look, &Model::playerActions});
    look.scale *= Model::closeUp;
    double drawnAt = Model::inPanels * pose.size;
    models.push_back({"icon/neiguan/android/" + name, look, &pose.actions, &pose.directions, drawnAt});
}

// Clothes include the body of the character, so they also have the actions of a rider.
void addClothes(std::vector<Model>& models, const std::string& name, Figure::Look look, bool isWoman) {
    addWorn(models, name, look, isWoman);
    look.shadow = 0;
    look.lift = saddleHeight;
    look.from = hiddenHeight;
    models.push_back({"player/android/" + name, look, &ridingActions});
}

Figure::Look lookOf(const Fashion& fashion, bool isWoman) {
    const Outfit& outfit = *std::ranges::find(outfits, std::string_view(fashion.outfit), &Outfit::name);
    std::string folder = isWoman ? "avatar/female/" : "avatar/male/";
    Figure::Look look = dressed(outfit, isWoman);
    if (fashion.hat) look.layers.push_back(folder + fashion.hat);
    if (fashion.blade) look.layers.push_back(folder + fashion.blade);
    look.tint = fashion.tint;
    return look;
}

void addCharacters(std::vector<Model>& models, bool isWoman) {
    std::string sex = isWoman ? "_2" : "", folder = isWoman ? "avatar/female/" : "avatar/male/";
    addClothes(models, isWoman ? "u2" : "u1", dressed(outfits[0], isWoman),
               isWoman);  // without any clothes of their own
    for (const Outfit& outfit : outfits) addClothes(models, outfit.name + sex, dressed(outfit, isWoman), isWoman);
    for (const Fashion& fashion : fashions) addClothes(models, fashion.name + sex, lookOf(fashion, isWoman), isWoman);
    for (const char* thing : carried) addWorn(models, thing + sex, {.layers = {folder + thing}, .shadow = 0}, isWoman);
    // The hammer that a player holds while he digs for ore.
    addWorn(models, "999999999" + sex, {.layers = {folder + "smith_hammer"}, .shadow = 0}, isWoman);
}

void addMonsters(std::vector<Model>& models) {
    for (const Monster& monster : monsters) {
        std::string name = monster.name;
        models.push_back({"icon/npc/android/" + name,
                          {.layers = {"enemies/" + name}, .shadow = monster.shadow},
                          monster.isCurse ? &cursedActions() : &monsterActions});
        models.push_back({"icon/neiguan/android/" + name, inPanels(monster), &monster.pose->actions,
                          &monster.pose->directions, Model::inPanels});
    }
}

// The miner who works for the player. A window shows him at work, and resting after his return.
void addMiner(std::vector<Model>& models) {
    Figure::Look miner = dressed(outfits[1], false);
    miner.layers.push_back("avatar/male/smith_hammer");
    miner.scale *= Model::closeUp;
    models.push_back(
        {"icon/neiguan/android/npc_wakuang", miner, &minerActions, &Pose::ofPeople.directions, Model::inPanels});
    models.push_back({"icon/neiguan/android/stand_wakuang", miner, &Pose::ofMen.actions, &Pose::ofMen.directions,
                      Model::inPanels * Pose::ofMen.size});
}

// NPCs, and a marble statue of each.
void addPeople(std::vector<Model>& models) {
    const Colour marble = rgb(0xC8CCD0, .95f) * Colour{1.7f, 1.7f, 1.7f, 1};  // lighter, because their clothes are dark
    for (std::string name : people) {
        Figure::Look look{.layers = {"npcs/" + name}}, statue = look;
        statue.tint = marble;
        models.push_back({"icon/npc/android/" + name, look, &monsterActions});
        models.push_back({"icon/npc/android/" + name + "_statue", statue, &statueActions});
    }
}

std::vector<Model> allModels() {
    std::vector<Model> models;
    for (bool isWoman : {false, true}) addCharacters(models, isWoman);
    addMonsters(models);
    addMiner(models);
    models.push_back(
        {"icon/npc/android/shibei", {.layers = {"enemies/cursed_grave"}}, &monsterActions});  // a gravestone
    addPeople(models);
    for (const auto& [look, isWoman] : heroes)
        models.push_back({std::string("icon/npc/android/") + look.name, lookOf(look, isWoman), &monsterActions});
    return models;
}

void make(const std::string& out) {
    std::vector<Model> models = allModels();
    forEachInParallel(models, [&](const Model& model) { model.write(out); });
}

// Writes the models for windows once more under the ids of the items, because windows that offer an item ask for its
// id. Items that look the same get copies of one model.
void makeItems(const std::string& out, const Value& items) {
    const std::string folder = "icon/neiguan/android/";
    std::map<std::string, std::vector<std::string>> itemsOfModel;  // paths of the items by the path of their model
    for (const auto& [id, item] : items.fields())
        for (const char* sex : {"", "_2"}) itemsOfModel[folder + item.s("jid") + sex].push_back(folder + id.s() + sex);
    std::vector<Model> models = allModels();
    std::erase_if(models, [&](const Model& model) { return !itemsOfModel.contains(model.path); });
    forEachInParallel(models, [&](Model& model) {
        const std::vector<std::string>& paths = itemsOfModel.at(model.path);
        model.path = paths[0];
        model.write(out);
        for (size_t i = 1; i < paths.size(); ++i)
            std::filesystem::copy(out + "/assets/" + paths[0], out + "/assets/" + paths[i]);
    });
}

const Step figures("figures", {"demo/pack/figures", "demo/pack/art", Flare::root}, make);
const Step worn("worn", {"demo/pack/figures", "demo/pack/art", Flare::root}, {"item", {"jid"}}, makeItems);

}  // namespace

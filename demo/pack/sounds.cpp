// Copies music and sounds into the package, under the names that the game asks for. The files end in .mp3, but contain
// Ogg Vorbis. The player recognises the format by the content.
#include "art/Flare.h"
#include "base/files.h"
#include "Step.h"

#include <filesystem>

namespace {

// The name in the game, and the file of the free art.
const std::pair<const char*, const char*> soundFiles[] = {
    {"bg", "music/title_theme"},
    {"village", "music/town_theme"},
    {"wood", "music/overworld_theme"},
    {"boss", "music/boss_theme"},

    // screens
    {"audio/open", "soundfx/inventory/inventory_page"},
    {"audio/close", "soundfx/inventory/inventory_cloth"},
    {"audio/tabclick", "soundfx/inventory/inventory_book"},
    {"audio/taskclick", "soundfx/inventory/inventory_page"},
    {"audio/gnopen", "soundfx/level_up"},
    {"audio/jihuo", "soundfx/level_up"},
    {"audio/buy", "soundfx/inventory/inventory_coins"},
    {"audio/zhengli", "soundfx/inventory/inventory_leather"},
    {"audio/incangku", "soundfx/inventory/inventory_object"},
    {"audio/bodyClick", "soundfx/inventory/inventory_metal"},
    {"audio/qhcg", "soundfx/inventory/inventory_heavy"},
    {"audio/regok", "soundfx/inventory/inventory_heavy"},
    {"audio/qhsb", "soundfx/no_mana"},
    {"audio/bsup", "soundfx/inventory/inventory_gem"},
    {"audio/bsxq", "soundfx/inventory/inventory_gem"},
    {"audio/huishou", "soundfx/inventory/inventory_coins"},

    // the world
    {"audio/shiqu", "soundfx/flying_loot"},
    {"audio/wakuang", "soundfx/environment/anvil_loop"},
    {"audio/heartbeat", "soundfx/heartbeat"},
    {"audio/fly", "soundfx/powers/teleport"},
    {"audio/chuansong", "soundfx/powers/teleport"},
    {"audio/421000010", "soundfx/powers/teleport"},
    {"audio/shengji", "soundfx/level_up"},
    {"audio/run1", "soundfx/steps/step_leather1"},
    {"audio/run2", "soundfx/steps/step_leather2"},

    // skills
    {"audio/akt1", "soundfx/melee_attack"},
    {"audio/akt2", "soundfx/melee_attack"},
    {"audio/411000003", "soundfx/melee_attack"},
    {"audio/411000004_1", "soundfx/male_hit"},
    {"audio/411000004_2", "soundfx/female_hit"},
    {"audio/411000005", "soundfx/powers/arrow_wall"},
    {"audio/411000006", "soundfx/powers/burn"},
    {"audio/421000001", "soundfx/powers/fireball"},
    {"audio/421000002", "soundfx/powers/thunder"},
    {"audio/421000003", "soundfx/powers/shield"},
    {"audio/421000008", "soundfx/powers/freeze"},
    {"audio/431000001", "soundfx/powers/fireball"},
    {"audio/431000002", "soundfx/powers/burn"},
    {"audio/431000004", "soundfx/powers/heal"},
    {"audio/431000005", "soundfx/powers/shield"},
    {"audio/potion", "soundfx/powers/potion"},
};

// Folders whose sounds are all copied, and keep their names.
constexpr std::pair<const char*, const char*> folders[] = {
    {"audio/", "soundfx/enemies"}, {"npc_sound/", "soundfx/npcs"}, {"mokuai/", "soundfx/inventory"}};

// The name may contain a slash, so "audio/open" ends up as assets/sound/audio/open.mp3 below the
// output folder. Only the name changes to .mp3; the bytes are copied as they are, without
// conversion.
void save(const std::string& out, const std::string& name, const std::string& file) {
    // If the source can't be read, the sound is still written, as an empty file, and the step goes
    // on with the next one.
    writeFile(out + "/assets/sound/" + name + ".mp3", readFile(file).value_or(""));
}

// Both loops end in save(). The table comes first, so a file from the folders that gets the same
// name as an entry of the table is written later and takes its place.
void make(const std::string& out) {
    // The table leaves out the ending, which is added here: "bg" is looked up as
    // music/title_theme.ogg and saved as bg.mp3. Several names may share one source, and each gets
    // its own copy.
    for (const auto& [name, source] : soundFiles) save(out, name, Flare::find(std::string(source) + ".ogg"));
    // The target is put directly before the file name, so it has to end with a slash. stem() drops
    // the old ending: x.ogg from soundfx/npcs becomes npc_sound/x.mp3. Subfolders aren't searched,
    // and a folder that doesn't exist throws an exception.
    for (const auto& [target, source] : folders)
        for (const auto& entry : std::filesystem::directory_iterator(Flare::root + "/fantasycore/" + source))
            save(out, target + entry.path().stem().string(), entry.path());
}

// Nothing here calls make() directly; it is handed to the step when this object is constructed,
// before main() starts. The list names what the result depends on: the tables in this source and
// the folder of the art.
const Step sounds("sounds", {"demo/pack/sounds.cpp", Flare::root}, make);

}  // namespace

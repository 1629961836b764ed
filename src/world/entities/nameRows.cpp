#include "base/lists.h"
#include "base/number.h"
#include "config/GlobalConfig.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/WarVar.h"

namespace {

constexpr uint32_t USERNAME = 0xF0EDD1, NPCNAME = 0x00FF00, PETNAME = 0xE8D382, HUI = 0x666666, white = 0xFFFFFF;
constexpr uint32_t red = 0xFF0000, yellow = 0xFFFF00, blue = 0x1E90FF, sky = 0x34BFFE, orange = 0xFF9900;

constexpr int32_t puppet = 11, siegeBoss = 12;       // kinds of bosses
constexpr int32_t murderer = 200;                    // crime points from which on the name is red
constexpr int32_t greyName = 28;                     // a debuff
constexpr int32_t amongGuilds = 3, amongWorlds = 5;  // values of `fightState`: fights other guilds, other servers

namespace NameTexts {
constexpr int32_t puppet = 21488, siegeBoss = 21489;
constexpr int32_t heroes[] = {18018, 18019, 180021};  // by their classes
constexpr int32_t untilRevival = 20067, warFlag = 215254;
}  // namespace NameTexts

using NameRows = std::vector<NameRow>;

bool isAtCastle() { return MapUtil::here() == MAP_TOLVEK || MapUtil::here() == MAP_TOLVEK_B; }
uint32_t colorOfGuild(const UsData& user) { return user.familyId == myself().familyId ? sky : orange; }

// The name of a boss has a warning colour that depends on how many levels the boss is above the player.
uint32_t colorOfMonster(const AnData& monster) {
    constexpr int32_t warningRow = 18;
    if (MapUtil::here() == MAP_INVASION) return red;
    uint32_t color = USERNAME;
    bool isRankedBoss = monster.boss > 0 && monster.boss < puppet;
    int32_t levelsAbove = monster.lvl - myself().lvl;
    if (!isRankedBoss || levelsAbove <= 0) return color;
    // The table lists the colours, and for each colour how many levels above the player the boss must at least be.
    const Value& warnings = table("fight_sundry")[warningRow];
    std::span<const Value> firstLevels = warnings["level"].items();
    for (size_t i = 0; i < firstLevels.size() && levelsAbove >= firstLevels[i].i(); ++i)
        color = static_cast<uint32_t>(warnings["color"][static_cast<int64_t>(i)].i());
    return color;
}

NameRows rowsOfMonster(const AnData& monster) {
    NameRows rows{{monster.nickname, colorOfMonster(monster)}};
    if (monster.boss == puppet) rows.push_back({language(NameTexts::puppet), sky});
    if (monster.boss == siegeBoss) rows.push_back({language(NameTexts::siegeBoss), orange});
    return rows;
}

// The name of an NPC and his title. A title that is a number is shown as a picture instead.
NameRows rowsOfNpc(const AnData& npc) {
    NameRows rows{{npc.nickname, NPCNAME}};
    const std::string& title = npc.npcKind;
    bool isPicture = toInt(toNumber(title)) != 0;
    if (!title.empty() && !isPicture) rows.push_back({title, white});
    return rows;
}

// Whether the player has chosen to attack only players of other servers, in a scene that several servers share.
bool isAgainstServers() { return MapUtil::isKFmap() && myself().fightState == amongWorlds; }

// The colour of the side for which a player fights in the current scene: in the battle of two camps, or in the guild
// city. In other scenes there are no sides, and the name has the usual colour.
uint32_t colorOfSide(const UsData& user) {
    if (MapUtil::here() == MAP_PELMAR_WAR) return session<WarVar>().getCamp(user.id) == 1 ? red : blue;
    if (!MapUtil::isLongcheng()) return USERNAME;
    return user.getLongChengIndex() == myself().getLongChengIndex() ? blue : red;
}

// The colour of a player's name. At the castle it shows his guild, and in fights against other servers his server.
// Elsewhere it shows his side. But players with crimes or with a certain debuff have another colour, and only the
// player himself always sees his own side.
uint32_t colorOfUser(const Animal& animal, const UsData& user) {
    if (isAtCastle()) return colorOfGuild(user);
    if (isAgainstServers()) return user.worldLevel == myself().worldLevel ? blue : yellow;
    bool hasSides = MapUtil::here() == MAP_PELMAR_WAR || MapUtil::isLongcheng();
    if (hasSides && user.self) return colorOfSide(user);
    if (user.crime > 0) return user.crime >= murderer ? red : yellow;
    if (has(animal.states, greyName)) return HUI;
    return colorOfSide(user);
}

// The name of a player, with his server in fights against other servers, and otherwise with the number of his rebirths
// (转).
std::string nameOfUser(const UsData& user) {
    std::string name = MapUtil::masked(user.nickname);
    if (isAgainstServers())
        return user.self ? MapUtil::getKfName(user.id, name) : "s" + std::to_string(user.worldLevel) + "." + name;
    return user.trangeLvl > 0 ? name + "[" + std::to_string(user.trangeLvl) + "转]" : name;
}

// The name of a player and that of his guild, with a mark if the guild holds the castle.
NameRows rowsOfUser(const Animal& animal) {
    const auto& user = static_cast<const UsData&>(animal.data());
    NameRows rows{{nameOfUser(user), colorOfUser(animal, user)}};
    bool isGuildHidden = MapUtil::here() == Map_SangShi || MapUtil::here() == MAP_BRAWL;
    if (user.familyName.empty() || isGuildHidden) return rows;
    std::string guild = user.familyName;
    if (Hooks::holdsCastle(user.familyId)) guild += "(托维克)";
    bool isAmongGuilds = isAtCastle() || myself().fightState == amongGuilds;
    rows.push_back({guild, isAmongGuilds ? colorOfGuild(user) : NPCNAME});
    return rows;
}

// The name of a pet begins with that of its owner.
std::string nameOfPet(const PetData& pet) {
    bool isHero = pet.PetType == PetData::Type_zhanshen && pet.faction >= 1 && pet.faction <= 3;
    std::string name = isHero ? language(NameTexts::heroes[pet.faction - 1]) : pet.nickname;
    return MapUtil::masked(pet.ownerName) + "的" + name;
}

// Over the stele of a dead boss: the name of the boss, an empty line, and the time until the boss comes back.
NameRows rowsOfStele(const AnData& stele) {
    int32_t secondsLeft = GlobalConfig::daojishi(static_cast<int64_t>(stele.shibeistate));
    std::string countdown = language(NameTexts::untilRevival) + ":" + DateUtil::getPeriodTimes(secondsLeft);
    return {{stele.shibeiname, USERNAME}, {}, {countdown, red}};
}

// The name of a pet. Over a player's warrior hero it is followed by the stage and the level of his war flag (战旗).
NameRows rowsOfPet(const PetData& pet) {
    constexpr int32_t warrior = 1;
    NameRows rows{{nameOfPet(pet), PETNAME}};
    bool hasFlag = pet.PetType == PetData::Type_zhanshen && pet.faction == warrior && pet.hrwinid > 0;
    if (!hasFlag || !areRanksShown()) return rows;
    auto isReached = [&](const Value::Field& flag) { return flag.key.i() <= pet.hrwinid; };
    auto stage = std::ranges::count_if(table("pet_quality").fields(), isReached);
    rows.push_back({language(NameTexts::warFlag, stage, pet.hrwinlvl), yellow});
    return rows;
}

// The treasure that players take from each other has a green name while it carries the name of the player who holds it.
uint32_t colorOfPlant(const ThingData& plant) {
    constexpr int32_t treasure = 509010006;
    bool hasHolder = plant.cid == treasure && plant.nickname != table("grass")[plant.cid].s("name");
    return hasHolder ? NPCNAME : USERNAME;
}

}  // namespace

bool areRanksShown() {
    constexpr int32_t row = 23;
    return table("fight_sundry")[row].truthy();
}

// Returns the lines of text that are shown over a thing. Each kind of thing has its own.
NameRows nameRows(const Thing& thing) {
    const ThingData& data = thing.data();
    switch (data.kind) {
        case AnKind::MONSTER:
            if (static_cast<const Animal&>(thing).isDied()) return {};  // the stele of a dead boss shows the name
            return rowsOfMonster(static_cast<const AnData&>(data));
        case AnKind::NPC: return rowsOfNpc(static_cast<const AnData&>(data));
        case AnKind::PLAYER:
        case AnKind::USER: return rowsOfUser(static_cast<const Animal&>(thing));
        case AnKind::PET: return rowsOfPet(static_cast<const PetData&>(data));
        case AnKind::DART: return {{static_cast<const DartData&>(data).ownerName + "的" + data.nickname, USERNAME}};
        case AnKind::SHIBEI: return rowsOfStele(static_cast<const AnData&>(data));
        case AnKind::EXIT: return {{data.nickname, NPCNAME}};
        case AnKind::PRODUCE: return {{data.nickname, colorOfPlant(data)}};
        case AnKind::TOOL: return {{data.nickname, ColorUtil::getStrByColor(table("item")[data.cid].i("color"))}};
        default: return {{data.nickname, USERNAME}};
    }
}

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

constexpr int32_t puppet = 11, siegeBoss = 12;       // classes of bosses
constexpr int32_t murder = 200, greyName = 28;       // points of crime, and a state
constexpr int32_t amongGuilds = 3, amongWorlds = 5;  // whom the player fights

using NameRows = std::vector<NameRow>;

bool isAtCastle() { return MapUtil::here() == MAP_TOLVEK || MapUtil::here() == MAP_TOLVEK_B; }
uint32_t colorOfGuild(const UsData& user) { return user.familyId == myself().familyId ? sky : orange; }

// The further it is above the player, the more its name warns.
uint32_t colorOfMonster(const AnData& monster) {
    if (MapUtil::here() == MAP_INVASION) return red;
    uint32_t color = USERNAME;
    int32_t above = monster.lvl - myself().lvl;
    if (monster.boss <= 0 || monster.boss >= puppet || above <= 0) return color;
    const Value& warnings = table("fight_sundry")[18];
    std::span<const Value> levels = warnings["level"].items();
    for (size_t i = 0; i < levels.size() && above >= levels[i].i(); ++i)
        color = static_cast<uint32_t>(warnings["color"][static_cast<int64_t>(i)].i());
    return color;
}

NameRows rowsOfMonster(const AnData& monster) {
    NameRows rows{{monster.nickname, colorOfMonster(monster)}};
    if (monster.boss == puppet) rows.push_back({language(21488), sky});
    if (monster.boss == siegeBoss) rows.push_back({language(21489), orange});
    return rows;
}

// A title that is a number is a picture.
NameRows rowsOfNpc(const AnData& npc) {
    NameRows rows{{npc.nickname, NPCNAME}};
    if (!npc.npcKind.empty() && !toInt(toNumber(npc.npcKind))) rows.push_back({npc.npcKind, white});
    return rows;
}

uint32_t colorOfCamp(const UsData& user) { return session<WarVar>().getCamp(user.id) == 1 ? red : blue; }

// Of several reasons the first counts.
uint32_t colorOfUser(const Animal& animal, const UsData& user) {
    bool isOfCamp = MapUtil::here() == MAP_PELMAR_WAR;
    bool isSiege = MapUtil::isLongcheng(), isFriend = user.getLongChengIndex() == myself().getLongChengIndex();
    if (isAtCastle()) return colorOfGuild(user);
    if (MapUtil::isKFmap() && myself().fightState == amongWorlds)
        return user.worldLevel == myself().worldLevel ? blue : yellow;
    if (isSiege && user.self) return isFriend ? blue : red;
    if (isOfCamp && user.self) return colorOfCamp(user);
    if (user.crime > 0) return user.crime >= murder ? red : yellow;
    if (has(animal.states, greyName)) return HUI;
    if (isOfCamp) return colorOfCamp(user);
    return !isSiege ? USERNAME : isFriend ? blue : red;
}

std::string nameOfUser(const UsData& user) {
    std::string name = MapUtil::masked(user.nickname);
    if (MapUtil::isKFmap() && myself().fightState == amongWorlds)
        return user.self ? MapUtil::getKfName(user.id, name) : "s" + std::to_string(user.worldLevel) + "." + name;
    return user.trangeLvl > 0 ? name + "[" + std::to_string(user.trangeLvl) + "转]" : name;
}

NameRows rowsOfUser(const Animal& animal) {
    const auto& user = static_cast<const UsData&>(animal.data());
    NameRows rows{{nameOfUser(user), colorOfUser(animal, user)}};
    bool isAmongGuilds = isAtCastle() || myself().fightState == amongGuilds;
    bool isHidden = MapUtil::here() == Map_SangShi || MapUtil::here() == MAP_BRAWL;
    if (!user.familyName.empty() && !isHidden)
        rows.push_back({user.familyName + (Hooks::holdsCastle(user.familyId) ? "(托维克)" : ""),
                        isAmongGuilds ? colorOfGuild(user) : NPCNAME});
    return rows;
}

std::string nameOfPet(const PetData& pet) {
    constexpr int32_t heroes[] = {18018, 18019, 180021};
    bool isHero = pet.PetType == PetData::Type_zhanshen && pet.faction >= 1 && pet.faction <= 3;
    return MapUtil::masked(pet.ownerName) + "的" + (isHero ? language(heroes[pet.faction - 1]) : pet.nickname);
}

// Who will stand there again, and above it in how long.
NameRows rowsOfStele(const AnData& stele) {
    constexpr int32_t untilBack = 20067;
    int32_t left = GlobalConfig::daojishi(static_cast<int64_t>(stele.shibeistate));
    return {{stele.shibeiname, USERNAME}, {}, {language(untilBack) + ":" + DateUtil::getPeriodTimes(left), red}};
}

// The first hero also tells of his war flag.
NameRows rowsOfPet(const PetData& pet) {
    constexpr int32_t flagText = 215254;
    NameRows rows{{nameOfPet(pet), PETNAME}};
    bool hasFlag = pet.PetType == PetData::Type_zhanshen && pet.faction == 1 && pet.hrwinid > 0;
    if (!hasFlag || !table("fight_sundry")[23].truthy()) return rows;
    auto stage = std::ranges::count_if(table("pet_quality").fields(),
                                       [&](const Value::Field& flag) { return flag.key.i() <= pet.hrwinid; });
    rows.push_back({language(flagText, stage, pet.hrwinlvl), yellow});
    return rows;
}

// One of them stands under the name of whoever has it now.
uint32_t colorOfPlant(const ThingData& plant) {
    return plant.cid == 509010006 && plant.nickname != table("grass")[plant.cid].s("name") ? NPCNAME : USERNAME;
}

}  // namespace

NameRows nameRows(const Thing& thing) {
    const ThingData& data = thing.data();
    switch (data.kind) {
        case AnKind::MONSTER:
            if (static_cast<const Animal&>(thing).isDied()) return {};  // a boss's stele has it now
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

#pragma once
#include <cstdint>

// The numbers of the scenes for which the game has special rules. The comments say what happens in each. MIN and MAX
// are the first and the last scene of a group. The number of a dungeon is a multiple of 100, and its scenes have the
// following numbers: 24301 belongs to the dungeon 24300.
inline constexpr int32_t
    // The open world
    MAP_VILLAGE = 10100,    // the village in which new players begin
    HeroMapId = 10102,      // a stage on which the heroes of the story fight
    MAP_WOOD = 10110,       // the wood behind the village, with the first monsters
    MAP_CAMP = 10200,       // the camp of the adventurers, to which players return from dungeons and battles
    MAP_STATION = 10201,    // the station for travelling to the far lands
    MAP_DRAVECUN = 10203,   // the village to which players return from the zombies' siege
    MAP_SQUARE = 10204,     // the square in front of the divine domains
    MAP_THRONE = 10300,     // the throne room, in which players worship the lord of the castle
    MAP_TOLVEK_B = 10800,   // the field in front of the castle, on which guilds gather for the siege
    MAP_DABAO_MIN = 10900,  // the temple of treasure, with bosses on each floor
    MAP_DABAO_MAX = 10902,
    MAP_TESHU = 10903,  // special floors of this temple
    MAP_TESHU1 = 10904,
    MAP_BAOSHISHOP = 11205,   // the shop for gems
    MAP_BENYUAN_MIN = 11300,  // the temple of origin, with bosses on each floor
    MAP_BENYUAN_MAX = 11309,
    MAP_SHENWEI = 11600,     // the divine domains, one above the other
    MAP_SHOUREN = 11800,     // the tomb of the beast men
    MAP_JIDOUBOSS = 11900,   // all players compete for a boss
    MAP_HFJIDOU = 11901,     // the same on merged servers
    MAP_XIULUO_MIN = 12300,  // the temple of asuras, with bosses on each floor
    MAP_XIULUO_MAX = 12305,
    MAP_GUOZHAN_MIN = 12500,  // the war of the leagues
    MAP_GUOZHAN_MAX = 12509,
    MAP_LONGZANG = 12800,  // the treasure of the dragons
    MAP_LONGZANG_MAX = 12802,
    MAP_XINGCHEN = 12900,        // the sea of stars, in which players get experience by bathing
    MAP_BOSSZHIJIA_MIN = 13000,  // the home of bosses
    MAP_BOSSZHIJIA_MAX = 13002,
    Map_BIRNAL = 13500,     // an island with a chest that changes its place. The island's realms have the next numbers
    MAP_PELMAR = 13600,     // a villa with beasts, whose corpses are searched for souls
    MAP_LONGCHENG = 13700,  // the dragon city, in which each guild belongs to one of eight sides
    MAP_CUBE = 14501,       // a giant who guards the content of a cube
    MAP_SEASON_CAMP = 15100,  // the camp in which players wait for the season's matches
    MAP_VIPWAKUANG = 16002,   // a mine for players with a privilege
    MAP_WAKUANG = 16003,      // a mine
    MAP_TIANKONG = 17100,     // the sky, with bosses on each floor
    MAP_TIANKONG_MAX = 17104,
    MAP_JIALAN = 17200,  // the halls of Jialan, with bosses in each
    MAP_JIALAN_MAX = 17202,
    Map_WKTTT = 19400,      // the miners' tower
    MAP_LUDRA_MIN = 19700,  // Ludra's temple, with bosses on each floor
    MAP_LUDRA_MAX = 19706,
    MAP_ZHUANSHENG_MIN = 19800,  // the temple of the reborn, with bosses on each floor
    MAP_ZHUANSHENG_MAX = 19806,
    MAP_TONGTIAN = 19900,    // the tower that each player climbs alone
    MAP_KFTONGTIAN = 19909,  // the tower with a ranking of the players of all servers

    // Dungeons
    MAP_KELUMEN = 20701,      // a gate that is defended against monsters
    MAP_TASKFENGMO = 20800,   // the seal of the demons, as a part of a task
    MAP_FENGMO = 20900,       // the seal of the demons, which they attack in waves
    MAP_CANGBAOTU = 21001,    // the place to which a treasure map leads
    MAP_INVASION = 21201,     // the second gate, in which players can attack each other
    Map_TOLVEK = 21800,       // the castle's gate
    MAP_HANGHUIBOSS = 23600,  // the bosses of a guild
    MAP_SHOUWEI = 23700,      // a guild's defence against waves of monsters
    MAP_XIULUO = 24301,       // a guard with a treasure chest
    Map_AI1v1 = 24400,        // duels against players who are offline, controlled by the game
    Map_AI1v1_MAX = 24899,
    MAP_RUINS = 25100,  // the ruins, in which the player improves his bloodline

    // Battles
    MAP_DUOBAO = 30100,      // players take treasure from each other
    MAP_RUQIN = 30200,       // an invasion
    MAP_ZHENGFENG = 30400,   // a contest for points in the water
    MAP_MOFANG = 30501,      // the first floor of a maze. Only the right cells lead to the next floor
    MAP_MOFANGSHI = 30510,   // the last floor but one of the maze
    MAP_MOFANGBOSS = 30511,  // the last floor, with a boss
    Map_SangShi = 30600,     // the zombies' siege, in which players have a separate bag and separate equipment
    Map_1v1 = 30601,         // duels
    Map_SangShi1 = 30602,    // another scene of the zombies' siege
    MAP_PELMAR_WAR = 30700,  // two camps fight for a treasure
    MAP_SHALU_MIN = 30800,   // the battle of slaughter. In the higher scenes players get more points
    MAP_SHALU_MAX = 30804,
    MAP_ZHADAN = 30900,      // bombs
    MAP_SHIJIEBOSS = 31000,  // all players fight one boss, and the ranking counts the damage
    Map_QUNMO = 31100,       // demons attack in waves
    MAP_BRAWL = 31200,       // each player fights against all others, and their names are hidden
    MAP_KFBOSS = 31300,      // bosses for players of several servers
    MAP_KFBOSS_MAX = 31600,
    MAP_BENZHEN = 34000,   // the battle of the camps
    MAP_KUAZHEN = 340001,  // the same between several servers
    MAP_JIANGSHI = 35000,  // a battle with zombies, which the local server doesn't have
    Map_LCZC = 36000,      // the guilds' siege of the dragon city
    Map_Saiji = 37000,     // the season's matches
    MAP_TEAMS = 38000,     // stands for all dungeons for teams from several servers
    MAP_TOLVEK = 42002;    // the siege of the castle

// Groups of dungeons that are shown together: the gates that are defended against monsters, and the ruins. Only the
// first of the ruins is free.
inline constexpr int32_t ExitFubenArr[] = {20700, 21200, Map_TOLVEK};
inline constexpr int32_t teskelmapId[] = {MAP_RUINS, 25200, 25300};

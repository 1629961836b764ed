#pragma once
#include <cstdint>

// What takes place in the scenes that the rules know by their numbers. Dungeons have round numbers, and their scenes
// follow them: 24301 belongs to 24300.
inline constexpr int32_t
    // The open world
    MAP_VILLAGE = 10100,    // where everybody begins
    HeroMapId = 10102,      // heroes of the story fight on a stage
    MAP_WOOD = 10110,       // behind the village: the first monsters
    MAP_CAMP = 10200,       // of the adventurers; dungeons and battles lead back to it
    MAP_STATION = 10201,    // on the way to the far lands
    MAP_DRAVECUN = 10203,   // whoever fought the zombies arrives there
    MAP_SQUARE = 10204,     // before the divine domains
    MAP_THRONE = 10300,     // the lord of the castle is worshipped
    MAP_TOLVEK_B = 10800,   // before the castle: guilds gather for the siege
    MAP_DABAO_MIN = 10900,  // a temple of treasure, with bosses on each floor
    MAP_DABAO_MAX = 10902,
    MAP_TESHU = 10903,  // floors of it with bosses of their own
    MAP_TESHU1 = 10904,
    MAP_BAOSHISHOP = 11205,   // stones are sold
    MAP_BENYUAN_MIN = 11300,  // the temple of origin, with bosses on each floor
    MAP_BENYUAN_MAX = 11309,
    MAP_SHENWEI = 11600,     // the divine domains, one above the other
    MAP_SHOUREN = 11800,     // the tomb of the beast men
    MAP_JIDOUBOSS = 11900,   // everybody fights for a boss
    MAP_HFJIDOU = 11901,     // the same on merged servers
    MAP_XIULUO_MIN = 12300,  // the temple of asuras, with bosses on each floor
    MAP_XIULUO_MAX = 12305,
    MAP_GUOZHAN_MIN = 12500,  // leagues are at war
    MAP_GUOZHAN_MAX = 12509,
    MAP_LONGZANG = 12800,  // where dragons keep their treasure
    MAP_LONGZANG_MAX = 12802,
    MAP_XINGCHEN = 12900,        // bathing in the sea of stars brings experience
    MAP_BOSSZHIJIA_MIN = 13000,  // the home of bosses
    MAP_BOSSZHIJIA_MAX = 13002,
    Map_BIRNAL = 13500,       // an island with a chest that moves; its realms follow
    MAP_PELMAR = 13600,       // a villa where beasts are dug for their souls
    MAP_LONGCHENG = 13700,    // the dragon city, which guilds share
    MAP_CUBE = 14501,         // a giant is fought for what lies in a cube
    MAP_SEASON_CAMP = 15100,  // the season's fighters wait
    MAP_VIPWAKUANG = 16002,   // a mine for the privileged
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
    MAP_TONGTIAN = 19900,    // the tower that one climbs alone
    MAP_KFTONGTIAN = 19909,  // the tower in which all worlds compare themselves

    // Dungeons
    MAP_KELUMEN = 20701,      // the gate is held against monsters
    MAP_TASKFENGMO = 20800,   // demons are sealed for a task
    MAP_FENGMO = 20900,       // demons come in waves to break their seal
    MAP_CANGBAOTU = 21001,    // where a treasure map leads
    MAP_INVASION = 21201,     // the second gate, where everybody is an enemy
    Map_TOLVEK = 21800,       // the castle's gate
    MAP_HANGHUIBOSS = 23600,  // a guild fights its bosses
    MAP_SHOUWEI = 23700,      // a guild holds off waves
    MAP_XIULUO = 24301,       // a guard has a chest with treasure
    Map_AI1v1 = 24400,        // duels against those who aren't there
    Map_AI1v1_MAX = 24899,
    MAP_RUINS = 25100,  // the ruins, where blood grows stronger

    // Battles
    MAP_DUOBAO = 30100,      // treasure is grabbed from others
    MAP_RUQIN = 30200,       // an invasion
    MAP_ZHENGFENG = 30400,   // a contest for points in the water
    MAP_MOFANG = 30501,      // the first floor of a maze, whose right cells lead on
    MAP_MOFANGSHI = 30510,   // the last but one
    MAP_MOFANGBOSS = 30511,  // its boss
    Map_SangShi = 30600,     // a siege by zombies, with a bag and clothes of its own
    Map_1v1 = 30601,         // duels
    Map_SangShi1 = 30602,    // the siege by zombies once more
    MAP_PELMAR_WAR = 30700,  // two camps fight for a treasure
    MAP_SHALU_MIN = 30800,   // slaughter: the higher the level, the more points
    MAP_SHALU_MAX = 30804,
    MAP_ZHADAN = 30900,      // bombs
    MAP_SHIJIEBOSS = 31000,  // all fight one boss, and count their blows
    Map_QUNMO = 31100,       // demons attack in waves
    MAP_BRAWL = 31200,       // everybody fights everybody, and wears a mask
    MAP_KFBOSS = 31300,      // bosses for several worlds
    MAP_KFBOSS_MAX = 31600,
    MAP_BENZHEN = 34000,   // camps fight
    MAP_KUAZHEN = 340001,  // the same between worlds
    MAP_JIANGSHI = 35000,  // zombies, and everybody beside everybody
    Map_LCZC = 36000,      // guilds fight for the dragon city
    Map_Saiji = 37000,     // the season's matches
    MAP_TEAMS = 38000,     // stands for all dungeons that teams of several worlds enter
    MAP_TOLVEK = 42002;    // the siege of the castle

// Dungeons of one kind: gates that are held against monsters, and the ruins, of which only the first is free.
inline constexpr int32_t ExitFubenArr[] = {20700, 21200, Map_TOLVEK};
inline constexpr int32_t teskelmapId[] = {MAP_RUINS, 25200, 25300};

#pragma once
#include "base/Tell.h"

#include <cstdint>
#include <string>

// Which features and panels are open for the player, as the table "newdialog" says. A key is a panel's or the name of
// a button on the main screen; what no row names is open.
struct SystemOpen {
    static bool OpenMobuleBoo(const std::string& key, Tell tell);
    static bool PageOpen(const std::string& key, int tab, Tell tell);
    // Whether the tab's button is there at all: its day has come, and on a merged server the one after the merge.
    static bool PageBtn(const std::string& key, int tab, Tell tell);
    // Opens the panel behind a button.
    static void OpenMobule(const std::string& feature, const std::string& key);
    // The player has come to exactly the level that opens it: for scripts, as he may have risen by several at once.
    static bool isOpenlevel(const std::string& key, Tell tell);
    // By the level alone, whatever the day: for scripts.
    static bool isOpenlvl(const std::string& key);
    // Of a tab; 0 when it has none.
    static int32_t OpenLvls(const std::string& key, int tab = 0);
    // A tab of a module of the table "system_open".
    static bool IssystemOpen(const std::string& module, int tab);
};

// The same for links in items, tips and texts.
struct GongnengIsOpen {
    static void OpenModler(const std::string& key, int tab = 0);  // for scripts
    // By the level alone; what no row names isn't open here.
    static bool isYijingkaiqi(const std::string& key, Tell tell);
};

// A condition as all tables write it: a task of the main line, a rebirth level above 10000, a transmigration level
// above 1000, or else the role's own level.
bool reachLvl(int32_t level, Tell tell);
// The same as a text: "60级", "5转".
std::string zhuanHuan(int32_t level);
bool reachHangHuiLvl(int32_t level, Tell tell);

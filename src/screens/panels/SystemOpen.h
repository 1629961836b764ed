#pragma once
#include "base/Tell.h"

#include <cstdint>
#include <string>

// Tells which features and panels the player can already use. The table "newdialog" has the level and the day for each.
// A key is the key of a panel or the name of a button on the main screen. Keys that aren't in the table are always
// open. With `Aloud` these functions tell the player what he lacks.
struct SystemOpen {
    static bool OpenMobuleBoo(const std::string& key, Tell tell);
    static bool PageOpen(const std::string& key, int tab, Tell tell);
    // Whether the button of a tab is visible. It appears on some day after the server was opened, and on merged servers
    // for some tabs only on some day after the merge.
    static bool PageBtn(const std::string& key, int tab, Tell tell);
    // Opens the panel `key` if the feature is open.
    static void OpenMobule(const std::string& feature, const std::string& key);
    // Whether the player has exactly the level at which the feature opens. Only scripts use this: a player who gains
    // several levels at once would never fulfil it.
    static bool isOpenlevel(const std::string& key, Tell tell);
    // Whether the player has the level, on any day. Only for scripts.
    static bool isOpenlvl(const std::string& key);
    // The level at which a tab opens, or 0.
    static int32_t OpenLvls(const std::string& key, int tab = 0);
    // Whether the player has the level for a tab in the table "system_open".
    static bool IssystemOpen(const std::string& module, int tab);
};

// Opens the panels to which links in items, tips and texts lead, and checks whether the player has the level for them.
// Unlike in SystemOpen, keys that aren't in the table count as closed.
struct GongnengIsOpen {
    static void OpenModler(const std::string& key, int tab = 0);   // for scripts
    static bool isYijingkaiqi(const std::string& key, Tell tell);  // checks only the level
};

// Whether the player fulfils a condition from a table. A number above 100000000 is a main task that he must have
// reached, one above 10000 a rebirth level, one above 1000 a transmigration level, and any other the level of his role.
bool reachLvl(int32_t level, Tell tell);
// Returns the level that reachLvl() checks as a text for the player, such as "60级" or "5转".
std::string zhuanHuan(int32_t level);
bool reachHangHuiLvl(int32_t level, Tell tell);  // the level of the player's guild

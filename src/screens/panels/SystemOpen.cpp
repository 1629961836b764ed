#include "screens/panels/SystemOpen.h"

#include "base/maps.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "screens/screen.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "script/PackageRule.h"

#include <set>

namespace {

const PackageRule opensPanel("SystemOpen", "OpenMobuleBoo"), opensTab("SystemOpen", "PageOpen"),
    showsTab("SystemOpen", "PageBtn");

// The rows of the table "newdialog" by the keys of their panels and buttons.
struct OpenRows : Owner {
    std::map<std::string, Value, std::less<>> rows;
    std::set<std::string> opened;  // features that were open once stay open, even if the main task goes back a step

    OpenRows() {
        for (const Value::Field& field : table("newdialog").fields()) {
            std::string panels = field.value.s("mokuai_name");
            for (const std::string& key : {field.value.s("exe"), panels.substr(0, panels.find(','))})
                if (!key.empty()) rows.try_emplace(key, field.value);
        }
    }
};

const Value& rowOf(const std::string& key) { return valueIn(session<OpenRows>().rows, key); }

// Tells the player why he can't use something yet, unless the caller only asks silently. Always returns false, so that
// a check can end with `return refuse(...)`.
bool refuse(Tell tell, const std::string& why) {
    if (tell) Alert(why);
    return false;
}
bool refuse(Tell tell, int text, int32_t number) { return refuse(tell, tell ? language(text, number) : ""); }

// Conditions above these numbers are no levels of the role, see reachLvl().
constexpr int32_t transmigrations = 1000, rebirths = 10000, tasks = 100000000;

constexpr int32_t levelTooLow = 15007, taskNotDone = 15008, transmigrationTooLow = 15009, rebirthTooLow = 215274;

// Whether the day has come on which a tab opens. The day on which the server was opened is day 1.
bool isOpenToday(const Value& row, int tab, Tell tell) {
    int32_t day = row["table_day"][tab].i();
    return DateUtil::kfDayNum() + 1 >= day || refuse(tell, Texts::opensOnDay, day);
}

// The tabs of the guild's panel depend on the level of the guild. A player without a guild sees all of them.
bool isGuildTabOpen(const Value& row, int tab, Tell tell) {
    return !myself().familyId || row.isNull() || reachHangHuiLvl(row["table_lvl"][tab].i(), tell);
}

// Whether the player fulfils a condition from a table, see reachLvl(). If he has to do a task first, he is told the
// name of the task, followed by `feature`.
bool reach(int32_t level, Tell tell, const char* feature = "") {
    if (level > tasks) {
        bool isReached = session<TaskDataManager>().getTaskid() >= level;
        return isReached || refuse(tell, language(taskNotDone, table("t_truck")[level].s("name")) + feature);
    }
    if (hasReached(level)) return true;
    if (level > rebirths) return refuse(tell, rebirthTooLow, level % rebirths);
    if (level > transmigrations) return refuse(tell, transmigrationTooLow, level % transmigrations);
    return refuse(tell, levelTooLow, level);
}

}  // namespace

bool reachLvl(int32_t level, Tell tell) { return reach(level, tell); }

std::string zhuanHuan(int32_t level) {
    constexpr int32_t rebirthText = 2110014, transmigrationText = 14004;
    if (level > rebirths) return language(rebirthText) + std::to_string(level % rebirths);
    if (level > transmigrations) return std::to_string(level % transmigrations) + language(transmigrationText);
    return std::to_string(level) + language(Texts::level);
}

bool reachHangHuiLvl(int32_t level, Tell tell) {
    constexpr int32_t guildLevelTooLow = 215381;
    return session<UserData>().hcData.lvl >= level || refuse(tell, guildLevelTooLow, level);
}

bool SystemOpen::OpenMobuleBoo(const std::string& key, Tell tell) {
    if (ScriptValue ruling = opensPanel(key, tell); !ruling.isNothing()) return ruling.truthy();
    const Value& row = rowOf(key);
    auto& opened = session<OpenRows>().opened;
    if (opened.contains(key)) return true;
    const char* feature = key == "yongzhezhilu" ? "BOSS挑战" : "";
    bool isOpen = isOpenToday(row, 0, tell) && reach(row.i("open_lvl"), tell, feature);
    if (isOpen) opened.insert(key);
    return isOpen;
}

bool SystemOpen::PageOpen(const std::string& key, int tab, Tell tell) {
    if (ScriptValue ruling = opensTab(key, tab, tell); !ruling.isNothing()) return ruling.truthy();
    const Value& row = rowOf(key);
    if (key == "hanghui") return isGuildTabOpen(row, tab, tell);
    return isOpenToday(row, tab, tell) && reachLvl(row["table_lvl"][tab].i(), tell);
}

bool SystemOpen::PageBtn(const std::string& key, int tab, Tell tell) {
    if (ScriptValue ruling = showsTab(key, tab, tell); !ruling.isNothing()) return ruling.truthy();
    const Value& row = rowOf(key);
    if (key == "hanghui") return isGuildTabOpen(row, tab, tell);
    if (!isOpenToday(row, tab, tell)) return false;
    constexpr int32_t opensAfterMerge = 20031;
    int32_t dayAfterMerge = row["suit_day"][tab].i();
    return !dayAfterMerge || DateUtil::hfDayNum() >= dayAfterMerge || refuse(tell, opensAfterMerge, dayAfterMerge);
}

void SystemOpen::OpenMobule(const std::string& feature, const std::string& key) {
    const Value& row = rowOf(feature);
    if (isOpenToday(row, 0, Aloud) && reachLvl(row.i("open_lvl"), Aloud)) UIopenManager::Open({key});
}

bool SystemOpen::isOpenlevel(const std::string& key, Tell tell) {
    const Value& row = rowOf(key);
    if (row.isNull()) return true;
    if (!isOpenToday(row, 0, tell)) return false;
    int32_t level = row.i("open_lvl");
    if (level <= transmigrations) return myself().lvl == level || refuse(tell, levelTooLow, level);
    int32_t transmigration = level % transmigrations;
    return myself().trangeLvl == transmigration || refuse(tell, transmigrationTooLow, transmigration);
}

bool SystemOpen::isOpenlvl(const std::string& key) { return reachLvl(rowOf(key).i("open_lvl"), Silently); }

int32_t SystemOpen::OpenLvls(const std::string& key, int tab) { return rowOf(key)["table_lvl"][tab].i(); }

bool SystemOpen::IssystemOpen(const std::string& module, int tab) {
    return reachLvl(table("system_open")[module]["open_realm"][tab].i(), Silently);
}

void GongnengIsOpen::OpenModler(const std::string& key, int tab) { UIopenManager::Open({key, tab, MenuParams::OPEN}); }

bool GongnengIsOpen::isYijingkaiqi(const std::string& key, Tell tell) {
    const Value& row = rowOf(key);
    return !row.isNull() && reachLvl(row.i("open_lvl"), tell);
}

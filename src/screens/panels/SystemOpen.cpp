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

// The rows by the keys that they open.
struct OpenRows : Owner {
    std::map<std::string, Value, std::less<>> rows;
    std::set<std::string> opened;  // once it was open it stays so: the main task may go back

    OpenRows() {
        for (const Value::Field& field : table("newdialog").fields()) {
            std::string panels = field.value.s("mokuai_name");
            for (const std::string& key : {field.value.s("exe"), panels.substr(0, panels.find(','))})
                if (!key.empty()) rows.try_emplace(key, field.value);
        }
    }
};

const Value& rowOf(const std::string& key) { return valueIn(session<OpenRows>().rows, key); }

bool refuse(Tell tell, const std::string& why) {
    if (tell) Alert(why);
    return false;
}
bool refuse(Tell tell, int text, int32_t number) { return refuse(tell, tell ? language(text, number) : ""); }

// The first day of a server is day 1.
bool isDay(const Value& row, int tab, Tell tell) {
    int32_t day = row["table_day"][tab].i();
    return DateUtil::kfDayNum() + 1 >= day || refuse(tell, 20040, day);
}

// Tabs of the guild go by the guild's level, for who has one.
bool isGuildTab(const Value& row, int tab, Tell tell) {
    return !myself().familyId || row.isNull() || reachHangHuiLvl(row["table_lvl"][tab].i(), tell);
}

// `feature` ends the sentence about a task that has to be done first.
bool reach(int32_t level, Tell tell, const char* feature = "") {
    constexpr int32_t tasks = 100000000;
    if (level > tasks)
        return session<TaskDataManager>().getTaskid() >= level ||
               refuse(tell, language(15008, table("t_truck")[level].s("name")) + feature);
    if (hasReached(level)) return true;
    if (level > 10000) return refuse(tell, 215274, level % 10000);
    return level > 1000 ? refuse(tell, 15009, level % 1000) : refuse(tell, 15007, level);
}

}  // namespace

bool reachLvl(int32_t level, Tell tell) { return reach(level, tell); }

std::string zhuanHuan(int32_t level) {
    if (level > 10000) return language(2110014) + std::to_string(level % 10000);
    return level > 1000 ? std::to_string(level % 1000) + language(14004)
                        : std::to_string(level) + language(Texts::level);
}

bool reachHangHuiLvl(int32_t level, Tell tell) {
    return session<UserData>().hcData.lvl >= level || refuse(tell, 215381, level);
}

bool SystemOpen::OpenMobuleBoo(const std::string& key, Tell tell) {
    if (ScriptValue says = opensPanel(key, tell); !says.isNothing()) return says.truthy();
    const Value& row = rowOf(key);
    auto& opened = session<OpenRows>().opened;
    const char* feature = key == "yongzhezhilu" ? "BOSS挑战" : "";
    if (opened.contains(key)) return true;
    return isDay(row, 0, tell) && reach(row.i("open_lvl"), tell, feature) && opened.insert(key).second;
}

bool SystemOpen::PageOpen(const std::string& key, int tab, Tell tell) {
    if (ScriptValue says = opensTab(key, tab, tell); !says.isNothing()) return says.truthy();
    const Value& row = rowOf(key);
    if (key == "hanghui") return isGuildTab(row, tab, tell);
    return isDay(row, tab, tell) && reachLvl(row["table_lvl"][tab].i(), tell);
}

bool SystemOpen::PageBtn(const std::string& key, int tab, Tell tell) {
    if (ScriptValue says = showsTab(key, tab, tell); !says.isNothing()) return says.truthy();
    const Value& row = rowOf(key);
    if (key == "hanghui") return isGuildTab(row, tab, tell);
    if (!isDay(row, tab, tell)) return false;
    int32_t merged = row["suit_day"][tab].i();
    return !merged || DateUtil::hfDayNum() >= merged || refuse(tell, 20031, merged);
}

void SystemOpen::OpenMobule(const std::string& feature, const std::string& key) {
    const Value& row = rowOf(feature);
    if (isDay(row, 0, Aloud) && reachLvl(row.i("open_lvl"), Aloud)) UIopenManager::Open({key});
}

bool SystemOpen::isOpenlevel(const std::string& key, Tell tell) {
    const Value& row = rowOf(key);
    if (row.isNull()) return true;
    if (!isDay(row, 0, tell)) return false;
    int32_t level = row.i("open_lvl");
    if (level > 1000) return myself().trangeLvl == level % 1000 || refuse(tell, 15009, level % 1000);
    return myself().lvl == level || refuse(tell, 15007, level);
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

#pragma once
#include "base/value.h"
#include "features/bosses/messages.h"
#include "net/BaseControl.h"

#include <map>
#include <span>

// The bosses of the open world: which bosses there are, when each comes back, and how the player gets to it. The table
// "scene_elite" sorts them into sets, and each set into pages.
class BossTiaoZhanMangeS : public BaseControl {
public:
    BossTiaoZhanMangeS();
    void start() override;

    enum Set : int32_t { Classic = 0, Island = 3, ForLevels = 4 };
    static bool isIn(const Value::Field& row, Set set);
    struct Entry {
        int32_t id;
        const Value* row;
        bool isKilled;  // the boss is in none of its scenes now
        bool operator==(const Entry&) const = default;
    };
    static Entry entryIn(const Value& record);  // reads a boss from a record of a script
    // The pages of a set, by their numbers, with their names.
    std::map<int32_t, std::string> getTabrr(Set set) const;
    // All bosses on a page.
    std::vector<Entry> allOf(Set set, int32_t page) const;
    // The bosses on a page as lists show them: sorted, and without those that are too weak for the player's level.
    std::vector<Entry> getDatarr(Set set, int32_t page) const;
    // The bosses that players of all servers hunt together. They come at fixed hours, and don't come back on this day.
    std::vector<Entry> foreign() const;

    // Returns when a boss comes back to a scene, in seconds since 1970, or 0 while it is alive there.
    int32_t getDieTimeNum(int32_t boss, int32_t scene) const;
    // Returns when a boss comes back, as the lists of its set show it. On the first day of a server, the bosses of the
    // set for levels are always shown as alive, which means 0.
    int32_t getDieTimeNum(Set set, int32_t boss, int32_t scene) const;
    // Lets the player walk to a boss in the scene in which he is. In another scene it does nothing and returns false.
    static bool walk(int32_t scene, int32_t boss);
    // Takes the player to a scene with the help of a station, and lets him walk on to the boss. `index` is the scene's
    // place in the station's list.
    static void ride(int32_t station, int index, int32_t scene, int32_t boss);
    // Returns how many seconds are left until a scene is opened on this server, or 0 if it is open.
    static int64_t openTime(int32_t scene);
    bool isKnown(int32_t boss) const;  // whether the server has sent where the boss lives
    // The lives of the bosses in three lists: those of the open world, those of other servers, and those of the island.
    std::vector<std::vector<BossLife>> allBossrrd() const;
    // How strong a boss has become in a scene, from 1 to 5. It is 0 until the server has sent it. The event
    // "sendanimerxing_lvl" asks the server, and "upanimer_xinglvldata" brings the answer.
    int32_t starsOf(int32_t boss, int32_t scene) const;
    std::map<int32_t, int32_t> bossXingObj() const;  // all stars. The key is the sum of the scene and the boss
    // Whether the player's level is in this range.
    static bool bossCanlvl(const Value& levels);
    // Whether the player's level is in this range or below it.
    static bool bossReachLvl(const Value& levels);
    // Whether the main task sends the player to a certain boss. Until he has killed it, other bosses can't be selected.
    // huntStation() and huntedBoss() return the station that leads there, and the boss, or 0 without such a task.
    static bool isTeshuTask() { return huntStation() != 0; }
    static int32_t huntStation();
    static int32_t huntedBoss();

    std::vector<int32_t> bossTixing;  // the bosses for which the player has switched on the reminder
    bool wantsToHear(int32_t boss) const;

    // The page and the boss that the bosses' window shows when it is opened next; -1 and 0 for none.
    int kfBossIndex = -1;
    int32_t gotoIndex = 0;
    // Sets both for this boss, and returns the tab of the window on which the boss is listed. Returns 0, and sets
    // nothing, if no tab lists it.
    int getIndexs(int32_t boss);
    static int tabOf(int32_t boss);  // only returns the tab
    // Opens the bosses' window at the page that a link names, if the player may see it. "yongzhezhilu,2,jingdian,1"
    // means the third tab and its second page; "jingdian" is the name under which tables have the condition.
    void openYongZhe(std::span<const std::string_view> link);

private:
    void changeTishiBoss(int32_t scene, int32_t boss);
    void BossTiXingCan();

    std::map<int32_t, std::vector<BossLife>> allBossrrd_;         // by BossLives::Kind
    std::map<std::pair<int32_t, int32_t>, int32_t> bossXingObj_;  // the stars, by scene and boss
};

// In the first days of a server bosses drop other items. Each entry of `days` is a range of days, and the entry of
// `drops` at the same place has the items for it. Returns the items for today.
const Value& dropsToday(const Value& days, const Value& drops);

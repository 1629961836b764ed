#pragma once
#include "base/value.h"
#include "features/bosses/messages.h"
#include "net/BaseControl.h"

#include <map>
#include <span>

// The bosses of the open world, as the table "scene_elite" groups them, and when each comes back.
class BossTiaoZhanMangeS : public BaseControl {
public:
    BossTiaoZhanMangeS();
    void start() override;

    enum Set : int32_t { Classic = 0, Island = 3, ForLevels = 4 };
    static bool isIn(const Value::Field& row, Set set);
    struct Entry {
        int32_t id;
        const Value* row;
        bool isKilled;  // everywhere
        bool operator==(const Entry&) const = default;
    };
    static Entry entryIn(const Value& told);  // as scripts know it
    // The pages of a set, by their numbers and names.
    std::map<int32_t, std::string> getTabrr(Set set) const;
    std::vector<Entry> allOf(Set set, int32_t page) const;
    // Those of a page that the player has not outgrown, in the order in which lists show them.
    std::vector<Entry> getDatarr(Set set, int32_t page) const;
    // Those for players of all servers. They come at their hours, and are over when all were killed.
    std::vector<Entry> foreign() const;

    // When it comes back there, in seconds of the server; 0 while it lives.
    int32_t getDieTimeNum(int32_t boss, int32_t scene) const;
    // The same as the lists of a set tell it.
    int32_t getDieTimeNum(Set set, int32_t boss, int32_t scene) const;
    // Whoever is there already walks to it, and doesn't pay for the door again. False elsewhere.
    static bool walk(int32_t scene, int32_t boss);
    // Through a station. From where he lands he goes on to it.
    static void ride(int32_t station, int index, int32_t scene, int32_t boss);
    // Seconds until the scene is open to anybody; 0 when it is.
    static int64_t openTime(int32_t scene);
    bool isKnown(int32_t boss) const;  // the server has told of it
    // Those of the open world, of other servers and of the island, as the server has told of them.
    std::vector<std::vector<BossLife>> allBossrrd() const;
    // 0 while nobody knows: ask with "sendanimerxing_lvl", and "upanimer_xinglvldata" tells.
    int32_t starsOf(int32_t boss, int32_t scene) const;
    std::map<int32_t, int32_t> bossXingObj() const;  // all, by the sum of both
    // Whether the player is within these levels; or at least not above them.
    static bool bossCanlvl(const Value& levels);
    static bool bossReachLvl(const Value& levels);
    // He is hunting the boss that his main task names, and shall find no other one. A station leads to it.
    static bool isTeshuTask() { return huntStation() != 0; }
    static int32_t huntStation();
    static int32_t huntedBoss();

    std::vector<int32_t> bossTixing;  // whose return he wants to hear of
    bool wantsToHear(int32_t boss) const;

    // What the window shows when it opens next: a page and a boss.
    int kfBossIndex = -1;
    int32_t gotoIndex = 0;
    // The same for a boss that is anywhere; the answer is the window's tab, 0 when no list has it.
    int getIndexs(int32_t boss);
    static int tabOf(int32_t boss);  // only tells
    // Opens it where a text leads, when that is open: "yongzhezhilu,2,jingdian,1" is the second page of the third tab,
    // with the name by which tables open its pages.
    void openYongZhe(std::span<const std::string_view> link);

private:
    void changeTishiBoss(int32_t scene, int32_t boss);
    void BossTiXingCan();

    std::map<int32_t, std::vector<BossLife>> allBossrrd_;  // by their kinds
    std::map<std::pair<int32_t, int32_t>, int32_t> bossXingObj_;
};

// In the first days of a server bosses leave other things: `days` says from when to when each of `drops` holds.
const Value& dropsToday(const Value& days, const Value& drops);

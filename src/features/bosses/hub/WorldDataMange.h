#pragma once
#include "base/value.h"
#include "features/bosses/messages.h"
#include "net/BaseControl.h"

#include <optional>

class UILabel;

// World bosses, which live in temples. For many temples the player needs scrolls. He gets a new scroll from time to
// time, until he has a certain number.
class WorldDataMange : public BaseControl {
public:
    WorldDataMange();

    // A group of bosses that live in the same places and drop the same items. The table "scene_boss" has a row for each
    // place; `row` is the first of them and stands for the whole group.
    struct Group {
        int32_t stype;
        const Value* row;
        int32_t key() const { return stype; }
    };
    // The groups on a tab, and the names of the tabs. The worlds 1 and 2 are used only by scripts.
    std::vector<Group> getListBoss(int32_t tab, int32_t world = 0) const;
    std::vector<std::string> getTabButton(int32_t world = 0) const;

    enum Way { Open, OpenForPrice, TooLow, Closed };
    // A scene with bosses of a group, and what the player needs to get there.
    struct Place {
        int32_t type;  // the group
        const Value* data;
        std::string scename, dece;  // the name of the scene, and the condition as text
        int32_t lvl;
        Way gobool;
        int32_t num;                     // how many bosses are alive there
        int32_t station = 0, index = 0;  // the station that leads there, and the scene's place in its list; 0 for none
    };
    // The places of a group. Those that the player can enter stand first.
    std::vector<Place> getBossItemArr(int32_t group, int32_t world = 0) const;
    // The condition of a station as text.
    static std::string tiaoStr(int32_t station, int index);

    // The monster that a task or a link sends the player to, or the number of a whole group; 0 for none.
    int32_t qmboss = 0;
    std::optional<Group> getTabData(int32_t world = 0) const;  // the group of this monster
    static bool isIn(const Value& place, int32_t monster);

    int32_t juanNum() const { return scrolls_; }  // the player's scrolls
    static int32_t most();                        // how many scrolls he can have
    int32_t timenum() const { return timenum_; }  // when he gets the next one, in seconds since 1970; below 0 for never
    // Keep a label up to date: with the number of scrolls, or with the time until the next one.
    static void setbossnums(UILabel& count);
    static void setbosstimenums(UILabel& next);

    std::vector<WorldBosses> shijieBossrr;  // how many bosses of each group are alive, by scenes

private:
    int32_t scrolls_ = 0, timenum_ = -1;
};

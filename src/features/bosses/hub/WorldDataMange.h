#pragma once
#include "base/value.h"
#include "features/bosses/messages.h"
#include "net/BaseControl.h"

#include <optional>

class UILabel;

// World bosses: they live in temples, and many doors take scrolls. Everybody gets one from time to time, up to a few.
class WorldDataMange : public BaseControl {
public:
    WorldDataMange();

    // Those that share their places and what they leave. The table "scene_boss" has a row for each place, and the first
    // one speaks for the group.
    struct Group {
        int32_t stype;
        const Value* row;
        int32_t key() const { return stype; }
    };
    // Bosses of the worlds 1 and 2 are for scripts.
    std::vector<Group> getListBoss(int32_t tab, int32_t world = 0) const;
    std::vector<std::string> getTabButton(int32_t world = 0) const;

    enum Way { Open, OpenForPrice, TooLow, Closed };
    struct Place {
        int32_t type;  // its group
        const Value* data;
        std::string scename, dece;  // and what one needs to get there
        int32_t lvl;
        Way gobool;
        int32_t num;                     // bosses that are there
        int32_t station = 0, index = 0;  // the door, where there is one
    };
    // The nearest first.
    std::vector<Place> getBossItemArr(int32_t group, int32_t world = 0) const;
    // What a station asks for.
    static std::string tiaoStr(int32_t station, int index);

    // A monster that the player was sent to hunt, or the number of a whole group.
    int32_t qmboss = 0;
    std::optional<Group> getTabData(int32_t world = 0) const;
    static bool isIn(const Value& place, int32_t monster);

    int32_t juanNum() const { return scrolls_; }
    static int32_t most();
    int32_t timenum() const { return timenum_; }  // when the next one comes, in seconds of the server; below 0: never
    // A label tells how many there are, and another one when the next comes.
    static void setbossnums(UILabel& count);
    static void setbosstimenums(UILabel& next);

    std::vector<WorldBosses> shijieBossrr;  // how many of them are there

private:
    int32_t scrolls_ = 0, timenum_ = -1;
};

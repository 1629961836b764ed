#pragma once
#include "features/welfare/retrieval/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"

#include <cmath>

// What somebody has left out yesterday, and what it brings now. Client and server go by the same tables.
struct Missed {
    enum Id : int32_t { TaskSeries = 10006, Escort, Defence = 20900 };
    struct Who {
        int32_t day, level, reincarnation = 0, rebirths = 0;
        // Above 1000 a level counts rebirths, above 10000 reincarnations.
        bool hasReached(int32_t needed) const {
            if (needed > 10000) return reincarnation >= needed % 10000;
            return needed > 1000 ? rebirths >= needed % 1000 : level >= needed;
        }
    };

    // Of all that he has left out, in per cent.
    static int32_t shareForNothing(int32_t id) { return table("back")[id].i("bind_rate", 70); }

    Missed(const Retrievable& row, int32_t runs, bool isFree, const Who& who) {
        const Value& back = table("back")[row.id];
        double share = runs * (isFree ? shareForNothing(row.id) : 100);
        rate_ = Period::rate(back["double"], back["kaifuday"], who.day);
        if (row.taskid) ofTask(row, share, runs, who);
        else if (row.id == Escort) ofEscort(share);
        else ofDungeon(row.id, share, who);
    }

    std::string name;
    Value items = Value::list(), counts = Value::list();

private:
    void add(const Value& item, const Value& count, double share) {
        if (item.kind() != Value::List) return addOne(item, count, share);
        for (int i = 0; i < static_cast<int>(item.size()); ++i) addOne(item[i], count[i], share);
    }
    void addOne(const Value& item, const Value& count, double share) {
        auto whole = static_cast<double>(MoreUtil::times(count.d(), rate_));
        items.push(item);
        counts.push(std::trunc(whole * share / 100));
    }

    void ofTask(const Retrievable& row, double share, int32_t runs, const Who& who) {
        constexpr int32_t experience = 5, typeOfLevels = 5, text = 21010, perType = 100000000;
        const Value& task = Definitions::getTask(row.taskid);
        const Value& goods = task["award"]["goods"];
        name = row.id == TaskSeries ? language(text) : task.s("name");
        for (int i = 0; i < static_cast<int>(goods["award_item"].size()); ++i) {
            bool byLevel = row.taskid / perType == typeOfLevels && goods["award_item"][i].i() == experience;
            double factor = std::clamp(1 + (who.level - 72) * .1, 1., 5.) / runs;
            addOne(goods["award_item"][i], goods["award_num"][i], byLevel ? share * factor : share);
        }
    }
    void ofEscort(double share) {
        constexpr int32_t task = 710000001;
        const Value& escort = table("escort");
        const Value& cart = (escort["single"].isNull() ? escort : escort["single"])["car"][0];
        name = Definitions::getTask(task).s("name");
        add(cart[1], cart[2], share);
    }
    void ofDungeon(int32_t id, double share, const Who& who) {
        const Value& dungeon = table("duplicate")[id];
        name = dungeon.s("name");
        if (id == Defence) return ofDefence(share, who);
        const Value &items = dungeon["award_item"], &counts = dungeon["award_num"];
        int at = std::max(0, rangeOf(dungeon["award_level"], who));
        if (items[0].kind() == Value::List) add(items[at], counts[at], share);
        else add(items, counts, share);
    }
    void ofDefence(double share, const Who& who) {
        constexpr int32_t experience = 5;
        const Value &other = table("new_tafang")["other"], &counts = other["item_num"];
        addOne(experience, other["maxExp"], share);
        if (who.hasReached(other.i("level")))
            addOne(other["item_id"], counts[static_cast<int>(counts.size()) - 1], share);
    }
    // Of those that a dungeon has rewards for; -1 when it has the same for all. Beyond 1000 they are of reincarnation.
    static int rangeOf(const Value& ranges, const Who& who) {
        constexpr int32_t reincarnations = 1000;
        for (int i = 0; i < static_cast<int>(ranges.size()); ++i) {
            int32_t from = ranges[i][0].i(), to = ranges[i][1].i();
            bool isHigh = to >= reincarnations;
            int32_t level = isHigh ? who.reincarnation : who.level;
            if (isHigh) {
                from %= reincarnations;
                to %= reincarnations;
            }
            if (from <= level && level <= to) return i;
        }
        return -1;
    }

    double rate_ = 1;
};

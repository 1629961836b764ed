#pragma once
#include "features/welfare/retrieval/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"

#include <cmath>

// The reward for something that the player has missed yesterday, such as a dungeon or a task. The client and the server
// use the same rules.
struct Missed {
    enum Id : int32_t { TaskSeries = 10006, Escort, Defence = 20900 };
    struct Player {
        int32_t day;  // the present day, see DateUtil::Mydays()
        int32_t level, reincarnation = 0, rebirths = 0;
        // `needed` can stand for a level, for 1000 plus a number of rebirths, or for 10000 plus a number of
        // reincarnations.
        bool hasReached(int32_t needed) const {
            if (needed > 10000) return reincarnation >= needed % 10000;
            return needed > 1000 ? rebirths >= needed % 1000 : level >= needed;
        }
    };

    // How many per cent of the reward the player gets for free.
    static int32_t freePercentage(int32_t id) { return table("back")[id].i("bind_rate", 70); }

    // `runs` is how many times the player could have done the dungeon or task yesterday, and hasn't.
    Missed(const Retrievable& row, int32_t runs, bool isFree, const Player& player) {
        const Value& back = table("back")[row.id];
        double percentage = runs * (isFree ? freePercentage(row.id) : 100);
        rate_ = Period::rate(back["double"], back["kaifuday"], player.day);
        if (row.taskid) addTask(row, percentage, runs, player);
        else if (row.id == Escort) addEscort(percentage);
        else addDungeon(row.id, percentage, player);
    }

    std::string name;
    Value items = Value::list(), counts = Value::list();

private:
    static constexpr int32_t experience = 5;  // an item id

    // Adds one item or a list of items to the reward.
    void add(const Value& item, const Value& count, double percentage) {
        if (item.kind() != Value::List) return addOne(item, count, percentage);
        for (int i = 0; i < static_cast<int>(item.size()); ++i) addOne(item[i], count[i], percentage);
    }
    void addOne(const Value& item, const Value& count, double percentage) {
        auto wholeCount = static_cast<double>(MoreUtil::times(count.d(), rate_));
        items.push(item);
        counts.push(std::trunc(wholeCount * percentage / 100));
    }

    // Some tasks give more experience to players above level 72.
    void addTask(const Retrievable& row, double percentage, int32_t runs, const Player& player) {
        constexpr int32_t taskSeriesText = 21010, idsPerType = 100000000, typeWithLevels = 5;
        const Value& task = Definitions::getTask(row.taskid);
        const Value &goods = task["award"]["goods"]["award_item"], &goodsCounts = task["award"]["goods"]["award_num"];
        name = row.id == TaskSeries ? language(taskSeriesText) : task.s("name");
        bool dependsOnLevel = row.taskid / idsPerType == typeWithLevels;
        double levelFactor = std::clamp(1 + (player.level - 72) * .1, 1., 5.) / runs;
        for (int i = 0; i < static_cast<int>(goods.size()); ++i) {
            bool growsWithLevel = dependsOnLevel && goods[i].i() == experience;
            addOne(goods[i], goodsCounts[i], growsWithLevel ? percentage * levelFactor : percentage);
        }
    }
    // The reward of the first cart.
    void addEscort(double percentage) {
        constexpr int32_t escortTask = 710000001;
        const Value& escort = table("escort");
        const Value& carts = (escort["single"].isNull() ? escort : escort["single"])["car"];
        const Value &cartItems = carts[0][1], &cartCounts = carts[0][2];
        name = Definitions::getTask(escortTask).s("name");
        add(cartItems, cartCounts, percentage);
    }
    void addDungeon(int32_t id, double percentage, const Player& player) {
        const Value& dungeon = table("duplicate")[id];
        name = dungeon.s("name");
        if (id == Defence) return addDefence(percentage, player);
        const Value &rewards = dungeon["award_item"], &rewardCounts = dungeon["award_num"];
        int range = std::max(0, rangeOf(dungeon["award_level"], player));
        bool hasRanges = rewards[0].kind() == Value::List;
        if (hasRanges) add(rewards[range], rewardCounts[range], percentage);
        else add(rewards, rewardCounts, percentage);
    }
    void addDefence(double percentage, const Player& player) {
        const Value &other = table("new_tafang")["other"], &itemCounts = other["item_num"];
        addOne(experience, other["maxExp"], percentage);
        if (player.hasReached(other.i("level")))
            addOne(other["item_id"], itemCounts[static_cast<int>(itemCounts.size()) - 1], percentage);
    }
    // The index of the range of levels to which the player belongs, or -1. Ranges from 1000 on are for the number of
    // reincarnations and not for the level.
    static int rangeOf(const Value& ranges, const Player& player) {
        constexpr int32_t reincarnations = 1000;
        for (int i = 0; i < static_cast<int>(ranges.size()); ++i) {
            int32_t from = ranges[i][0].i(), to = ranges[i][1].i();
            int32_t reached = player.level;
            if (to >= reincarnations) {
                reached = player.reincarnation;
                from %= reincarnations;
                to %= reincarnations;
            }
            if (from <= reached && reached <= to) return i;
        }
        return -1;
    }

    double rate_ = 1;  // on some days all rewards are multiplied
};

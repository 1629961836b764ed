#pragma once
#include "gamedata/DragVO.h"

struct AnData;

// Creates objects from the rows of tables, and calculates with lists of attributes.
struct MoreUtil {
    // Creates the item, skill or currency with this id. Null for monsters, NPCs and other things that can't lie in a
    // slot.
    static std::shared_ptr<DragVO> getVobycid(int32_t cid);
    // The name of a class. 0 gives the text for "all classes".
    static std::string jobName(int32_t faction);
    // Fills in the data of a monster, an NPC or a pet from its row. Without `isLife` its life isn't changed, because
    // the server sends it.
    static void robot(AnData& data, bool isLife = true);
    // The attributes for one class, from a list in which some attributes have a value for each class.
    static Value forJob(const Value& property, int32_t job);
    // Multiplies an amount, or each attribute, and rounds down: 90 times 0.7 is 63.
    static int64_t times(double amount, double factor);
    static Value times(const Value& property, double factor);
    // Adds each attribute in the list `more` to the attribute at the same index in the list `base`.
    static void addPro(Value& base, const Value& more);
    // Some rewards of a ranking are for several places, for example for the places 2 to 10. `spans` contains the first
    // and the last place for each reward, such as [[1, 1], [2, 10]]. Returns the index of the reward for a place; -1
    // for none.
    static int rankOf(const Value& spans, int32_t place);
    // Returns the numbers of items in a reward, multiplied by the rate for today. `days` contains ranges of days, which
    // are counted as DateUtil::Mydays() does, and `rates` the rate for each range, where 10000 means 1.
    static Value getAwardNums(const Value& counts, const Value& rates, const Value& days);
};

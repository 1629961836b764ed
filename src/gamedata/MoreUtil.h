#pragma once
#include "gamedata/DragVO.h"

struct AnData;

struct MoreUtil {
    // What an id stands for, as a slot shows it. Null for monsters, NPCs and other ids that no slot holds.
    static std::shared_ptr<DragVO> getVobycid(int32_t cid);
    // Of a class; 0 is for all of them.
    static std::string jobName(int32_t faction);
    // What the table knows of a monster, an NPC or a pet. `isLife` is off for those whose life the server tells.
    static void robot(AnData& data, bool isLife = true);
    // Attributes as one class has them.
    static Value forJob(const Value& property, int32_t job);
    // So much of an amount, or of each attribute, in whole numbers: 0.7 of 90 are 63.
    static int64_t times(double amount, double factor);
    static Value times(const Value& property, double factor);
    // Adds attributes to others.
    static void addPro(Value& base, const Value& more);
    // Which of the spans of places ([[1, 1], [2, 10]]) has this one; -1 for none.
    static int rankOf(const Value& spans, int32_t place);
    // Counts of a reward on this day of the server: the rate of the first span of days that it lies in, in hundredths
    // of a per cent.
    static Value getAwardNums(const Value& counts, const Value& rates, const Value& days);
};

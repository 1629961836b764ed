#pragma once
#include "base/value.h"

// What an item, a title or a level gives, as all tables have it: a list whose places stand for life, mana, pairs of
// least and most (attack of each class, defence, magic defence) and single attributes. A place may hold a list of its
// own, with a number for each class.
struct Attribute {
    int part;  // its place; a pair has that of its first number
    std::string value;
};

// The numbers of one class; 0 is the player's own.
Value getproperArrByFac(const Value& vector, int job = 0);
// What there is, in the order of the list: pairs as "100 - 200", shares as "12.34%". With the filter on, of the attacks
// only that of the class is taken; class 0 has them all. `factor` multiplies all but life and mana.
std::vector<Attribute> getNeedProArr(const Value& vector, int job, bool ranges = true, bool filter = true,
                                     double factor = 1);
std::string attributeName(int part);
std::string percent(double hundredths);       // 1234 is "12.34%"
std::string shortPercent(double hundredths);  // the same without zeros at the end: 250 is "2.5%"
// Of one attribute in such a list, or what stands for none.
std::string getProNameValue(int part, const std::vector<Attribute>& all);
// The list with what only the other one has, of which there is nothing yet.
std::vector<Attribute> withThoseOf(std::vector<Attribute> all, const std::vector<Attribute>& other);

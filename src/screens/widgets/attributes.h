#pragma once
#include "base/value.h"

// An attribute of the player that an item, a title or a level increases. All tables write them as a list of numbers.
// The index in the list says which attribute it is: life, mana, then pairs of a least and a greatest value (the attack
// of each class, the defence, the magic defence), and then single attributes. If an attribute differs between the
// classes of players, the entry is a list with a number for each class.
struct Attribute {
    int part;  // the index in the list, or that of the first number of a pair
    std::string value;
};

// Selects the numbers for one class of players from the list in a table. `job` 0 stands for the player's own class.
Value getproperArrByFac(const Value& vector, int job = 0);
// Writes the attributes in a list that aren't 0 as texts: pairs as "100 - 200", shares as "12.34%". With `filter` the
// attacks of other classes are left out; `job` 0 keeps them all. Without `ranges` only one number of a pair is written.
// `factor` multiplies all attributes except life and mana.
std::vector<Attribute> getNeedProArr(const Value& vector, int job, bool ranges = true, bool filter = true,
                                     double factor = 1);
std::string attributeName(int part);
std::string percent(double hundredths);       // 1234 is "12.34%"
std::string shortPercent(double hundredths);  // without zeros at the end: 250 is "2.5%"
// The value of the attribute `part` in the list `all`, or "0" or "0%" if the list doesn't have it.
std::string getProNameValue(int part, const std::vector<Attribute>& all);
// Returns the attributes in `all`, and with the value 0 those that are only in `other`.
std::vector<Attribute> withThoseOf(std::vector<Attribute> all, const std::vector<Attribute>& other);

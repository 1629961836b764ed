#pragma once
#include "base/Rows.h"
#include "Role.h"

#include <optional>

namespace demo {

// An office such as that of the lord of the castle. Its holder has a title and outfits that nobody else can wear, until
// somebody else holds the office. The feature that gives the office registers who holds it.
struct Office {
    // The ids of the players who hold the office. Nothing while a battle for it is running: then nothing changes.
    using Holders = std::optional<std::vector<int64_t>>;

    int32_t title;  // its row in the table of titles
    Holders (*holders)(Server& server);
    Value (*outfits)() = nullptr;  // the ids of the outfits
};
struct OnOffice : ManyRows<OnOffice, Office> {
    using ManyRows::ManyRows;
};

void ride(Role& role, bool on);           // lets the player mount or dismount
int32_t coverOf(Role& role);              // the outfit of the player's mount. 0 if it has none
void entitle(Role& role, int32_t title);  // gives the player a title
int32_t comboOf(Role& role);              // the skill that he uses together with his heroes. 0 for the usual one
int32_t comboLevel(Role& role);           // the level of all such skills, which depends on his shield

}  // namespace demo

#pragma once
#include "base/Rows.h"
#include "Role.h"

#include <optional>

namespace demo {

// Whoever holds an office has its title, and outfits that nobody else can wear, as long as he holds it. Those who hand
// it out only say who that is.
struct Office {
    using Holders = std::optional<std::vector<int64_t>>;  // nothing while it is fought for: all stays as it was

    int32_t title;
    Holders (*holders)(Server& server);
    Value (*outfits)() = nullptr;
};
struct OnOffice : ManyRows<OnOffice, Office> {
    using ManyRows::ManyRows;
};

void ride(Role& role, bool on);  // his mount looks as he has dressed it
int32_t coverOf(Role& role);     // of his mount, 0 when it has none
void entitle(Role& role, int32_t title);
int32_t comboOf(Role& role);     // the skill that he uses together with his heroes, 0 for the usual one
int32_t comboLevel(Role& role);  // of all such skills: his shield makes them stronger

}  // namespace demo

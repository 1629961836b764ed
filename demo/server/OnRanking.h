#pragma once
#include "base/Rows.h"
#include "Role.h"

struct Ranked;

namespace demo {

// What characters are ranked by, by the numbers of the rankings; 0 keeps somebody out. It stands in the file of the
// feature:
//   const OnRanking tower(5, [](Role& role) { return role.get<Heavens>().highest; });
struct OnRanking : Rows<OnRanking, int32_t, int32_t (*)(Role& role)> {
    using Rows::Rows;
};

// Everybody who has something of it, the best first.
std::vector<Ranked> rankedBy(const Role& asker, int32_t type, int32_t faction = 0);

}  // namespace demo

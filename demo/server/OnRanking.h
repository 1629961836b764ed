#pragma once
#include "base/Rows.h"
#include "Role.h"

struct Ranked;

namespace demo {

// The rankings of all characters. The key is the number of the ranking. The function returns the value by which a
// character is ranked, or 0 if he isn't listed:
//   const OnRanking tower(5, [](Role& role) { return role.get<Heavens>().highest; });
struct OnRanking : Rows<OnRanking, int32_t, int32_t (*)(Role& role)> {
    using Rows::Rows;
};

// The ranking of this type, the best first. With `faction` it only lists characters of this class.
std::vector<Ranked> rankedBy(const Role& asker, int32_t type, int32_t faction = 0);

}  // namespace demo

#include "OnCommand.h"
#include "Role.h"
#include "world/player/events.h"
#include "world/player/messages.h"

namespace assist {

using namespace demo;

// What a player wants to happen by itself. Only his client knows what the numbers mean, and adds those that lack here.
struct Assist {
    static constexpr const char* saved = "assist";
    // As usual, but somebody new picks up money and potions as well.
    std::vector<int32_t> numbers{1, 75, 1, 75, 0, 30, 0, 30, 1, 1, 1, 1, 1};
};

const OnCommand load(Events::s_fuzhudata, [](Role& role) { return role.get<Assist>().numbers; });
const OnCommand save(saveAssist, [](Role& role, const std::vector<int32_t>& numbers) {
    role.get<Assist>().numbers = numbers;
    return NoAnswer{};
});

}  // namespace assist

// The settings for automatic fighting (辅助), such as when to use potions. Only the client knows the meaning of the
// numbers.
#include "OnCommand.h"
#include "Role.h"
#include "world/player/events.h"
#include "world/player/messages.h"

namespace assist {

using namespace demo;

struct Assist {
    static constexpr const char* saved = "assist";
    // The settings of a new player. They are the client's defaults, except that money and potions are picked up, too.
    // The client adds the numbers that are missing at the end.
    std::vector<int32_t> numbers{1, 75, 1, 75, 0, 30, 0, 30, 1, 1, 1, 1, 1};
};

const OnCommand load(Events::s_fuzhudata, [](Role& role) { return role.get<Assist>().numbers; });
const OnCommand save(saveAssist, [](Role& role, const std::vector<int32_t>& numbers) {
    role.get<Assist>().numbers = numbers;
    return NoAnswer{};
});

}  // namespace assist

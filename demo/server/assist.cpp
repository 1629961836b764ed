// The settings for automatic fighting (辅助), such as when to use potions. The server only stores them for the client,
// whose enum FuzhuDatacontrol::Setting lists what each number means.
#include "OnCommand.h"
#include "Role.h"
#include "world/player/events.h"
#include "world/player/messages.h"

namespace assist {

using namespace demo;

struct Assist {
    static constexpr const char* saved = "assist";
    // The settings of a new player: 1 switches something on, 0 off. The client adds the settings that are missing at
    // the end.
    std::vector<int32_t> numbers{
        1, 75,  // drink a potion if the player's health is below 75 %
        1, 75,  // the same for his hero
        0, 30,  // return to the camp with a scroll below 30 %
        0, 30,  // escape to a random place with a scroll below 30 %
        1, 1,   // use skills, and summon a creature
        1, 1,   // pick up money and equipment
        1,      // pick up potions
    };
};

const OnCommand load(Events::s_fuzhudata, [](Role& role) { return role.get<Assist>().numbers; });
const OnCommand save(saveAssist, [](Role& role, const std::vector<int32_t>& numbers) {
    role.get<Assist>().numbers = numbers;
    return NoAnswer{};
});

}  // namespace assist

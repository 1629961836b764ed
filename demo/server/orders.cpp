// Commands for testers, typed into the chat: a word and up to three numbers, such as "item 210200001 20".
#include "Bag.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "Scene.h"
#include "screens/messages.h"

#include <sstream>

namespace orders {

using namespace demo;

// Carries out the OnOrder with this word. Missing numbers are 0, and an unknown word is ignored.
const OnCommand order(orderAsTester, [](Role& role, const std::string& line) {
    std::istringstream words(line);
    std::string word;
    OnOrder::Numbers numbers{};
    words >> word;
    for (int32_t& number : numbers) words >> number;
    if (auto run = OnOrder::find(word)) (*run)(role, numbers);
    return NoAnswer{};
});

// "item ID COUNT" gives the tester an item, "go SCENE X Y" takes him to a place.
const OnOrder item("item", [](Role& role, const OnOrder::Numbers& numbers) {
    if (numbers[0] > 0) role.get<Bag>().give(numbers[0], std::max(1, numbers[1]), Came::Reward);
});
const OnOrder go("go", [](Role& role, const OnOrder::Numbers& numbers) {
    if (numbers[0] > 0) role.get<Player>().travel(numbers[0], {numbers[1], numbers[2]});
});

}  // namespace orders

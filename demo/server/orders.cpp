#include "Bag.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "Scene.h"
#include "screens/messages.h"

#include <sstream>

namespace orders {

using namespace demo;

const OnCommand order(orderAsTester, [](Role& role, const std::string& line) {
    std::istringstream words(line);
    std::string word;
    OnOrder::Numbers numbers{};
    words >> word;
    for (int32_t& number : numbers) words >> number;
    if (auto run = OnOrder::find(word)) (*run)(role, numbers);
    return NoAnswer{};
});

const OnOrder item("item", [](Role& role, const OnOrder::Numbers& numbers) {
    if (numbers[0] > 0) role.get<Bag>().give(numbers[0], std::max(1, numbers[1]), Came::Reward);
});
const OnOrder go("go", [](Role& role, const OnOrder::Numbers& numbers) {
    if (numbers[0] > 0) role.get<Player>().travel(numbers[0], {numbers[1], numbers[2]});
});

}  // namespace orders

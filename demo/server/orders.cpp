// What testers type into the chat behind an "@", where it isn't for the client: "@item 210200001 5", "@go 10110 20 20".
#include "Bag.h"
#include "OnCommand.h"
#include "Scene.h"

#include <sstream>

using namespace demo;

namespace {

const OnCommand order(199999, [](Role& role, const std::string& line) {
    std::istringstream words(line);
    std::string word;
    int32_t first = 0, second = 0, third = 0;
    words >> word >> first >> second >> third;
    if (word == "item" && first > 0) role.get<Bag>().add(first, std::max(1, second), Came::Reward);
    if (word == "go" && first > 0) role.get<Player>().travel(first, {second, third});
    return NoAnswer{};
});

}  // namespace

#include "OnCommand.h"
#include "Role.h"

using namespace demo;

namespace {

// What a player wants to happen by itself. Only his client knows what the numbers mean.
struct Assist {
    static constexpr const char* saved = "assist";
    explicit Assist(Role&) {}
    template <class S> void body(S& s) { s(numbers); }
    std::vector<int32_t> numbers;
};

const OnCommand load(101304, [](Role& role) { return role.get<Assist>().numbers; });
const OnCommand save(101301, [](Role& role, const std::vector<int32_t>& numbers) {
    role.get<Assist>().numbers = numbers;
    return NoAnswer{};
});

}  // namespace

// Opens and taps everything at random, and finds what breaks. Usage: child [minutes [seed [launch parameters]]]
#include "child/Child.h"

namespace {

// Plays on the main screen, and then in all windows and with all NPCs in random order. A long run begins again until
// its time is over.
TEST_P(Child, FindsNothingBroken) {
    constexpr double levels = 4;  // the minutes are divided among so many levels
    bool isLong = minutes > 0;
    auto minutesPlayed = [this] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count() / 60;
    };
    grow();
    leave();
    explore(isLong ? 200 : 30);
    std::vector<Way> ways = allWays();
    do {
        std::ranges::shuffle(ways, random);
        for (const Way& way : ways) {
            if (isLong && minutesPlayed() > minutes / levels) return;
            follow(way);
            explore(isLong ? 30 : 6);
            leave();
        }
    } while (isLong);
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Child, testing::Values(1, 20, 45, 70), testing::PrintToStringParamName());

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    if (count > 1) minutes = std::atof(arguments[1]);
    if (count > 2) seed = static_cast<unsigned>(std::atoi(arguments[2]));
    if (count > 3) display = readLaunchParameters(count - 2, arguments + 2);
    int failed = RUN_ALL_TESTS();
    // Lists the buttons that have never had an effect.
    for (const auto& [name, count] : Child::taps)
        if (count.all > 2 && count.all == count.idle)
            std::printf("nothing happens: %s (%d)\n", name.c_str(), count.all);
    return failed;
}

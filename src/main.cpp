#include "app/MobileMain.h"
#include "base/Log.h"
#include "base/random.h"
#include "config/Config.h"

#include <chrono>
#include <csignal>
#include <thread>

// Starts the game and calls it once per frame, until the player leaves it.
int main(int count, char** arguments) {
    using std::chrono::steady_clock;
    std::signal(SIGPIPE, SIG_IGN);  // or the game would end when the program that reads its log ends
    randomRow.seed(std::random_device()());
    try {
        MobileMain game(readLaunchParameters(count, arguments));
        const auto began = steady_clock::now();
        auto next = began;
        while (game.frame(std::chrono::duration<double, std::milli>(steady_clock::now() - began).count())) {
            // Waits until the next frame is due. If the display has already delayed this frame, there is nothing left
            // to wait for.
            next += std::chrono::microseconds(1000000 / Config::GAME_FPS);
            auto now = steady_clock::now();
            bool isEarly = next - now > std::chrono::milliseconds(1);
            if (isEarly) std::this_thread::sleep_until(next);
            else next = now;
        }
        return 0;
    } catch (const std::runtime_error& error) {
        Log::error(error.what());
        Window::alert("游戏无法启动", error.what());
        return 1;
    }
}

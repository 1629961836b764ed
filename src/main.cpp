#include "app/Config.h"
#include "app/MobileMain.h"
#include "base/Log.h"

#include <chrono>
#include <thread>

int main(int count, char** arguments) {
    using std::chrono::steady_clock;
    try {
        MobileMain game(readLaunchParameters(count, arguments));
        auto began = steady_clock::now(), next = began;
        while (game.frame(std::chrono::duration<double, std::milli>(steady_clock::now() - began).count())) {
            // A display holds the frames back at its own rate. Without one, and for half of it, they wait here.
            next = std::max(next + std::chrono::microseconds(1000000 / Config::GAME_FPS), steady_clock::now());
            if (!game.window.paced() || Config::GAME_FPS < 60) std::this_thread::sleep_until(next);
        }
        return 0;
    } catch (const std::runtime_error& error) {
        Log::error(error.what());
        Window::alert("游戏无法启动", error.what());
        return 1;
    }
}

#include "app/MobileMain.h"
#include "base/Log.h"
#include "base/random.h"
#include "config/Config.h"

#include <chrono>
#include <csignal>
#include <thread>

int main(int count, char** arguments) {
    using std::chrono::steady_clock;
    std::signal(SIGPIPE, SIG_IGN);  // the game goes on when nobody reads its log any more
    randomRow.seed(std::random_device()());
    try {
        MobileMain game(readLaunchParameters(count, arguments));
        const auto began = steady_clock::now();
        auto next = began;
        while (game.frame(std::chrono::duration<double, std::milli>(steady_clock::now() - began).count())) {
            // A display of the same rate holds the frames back itself: only what it leaves over is waited for here.
            next += std::chrono::microseconds(1000000 / Config::GAME_FPS);
            if (auto now = steady_clock::now(); next - now > std::chrono::milliseconds(1))
                std::this_thread::sleep_until(next);
            else next = now;
        }
        return 0;
    } catch (const std::runtime_error& error) {
        Log::error(error.what());
        Window::alert("游戏无法启动", error.what());
        return 1;
    }
}

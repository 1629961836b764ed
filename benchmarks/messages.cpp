// What a message costs from the socket's bytes to its listener, and what an event costs.
#include "base/clock.h"
#include "net/frames.h"
#include "net/MessageListener.h"

#include <benchmark/benchmark.h>

namespace {

struct Walk {
    int32_t id;
    int16_t speed, x, y;
    int64_t hp, maxhp, mp, maxmp;
};

struct Listener : Owner {
    int64_t sum = 0;
    void walked(const Walk& walk) { sum += walk.x; }
    void told(int number) { sum += number; }
};

void DeliverMessage(benchmark::State& state) {
    Listener listener;
    MessageListener heard = MessageListener::to(listener, &Listener::walked);
    Writer body;
    body.put(Walk{200001, 250, 20, 21, 100, 100, 50, 50});
    std::string frame;
    writeFrame(frame, Message{{800005}, body.bytes}, 1600000000);
    FrameReader reader;
    for (auto _ : state) {
        std::string_view arrived = frame;
        Message message;
        reader.next(arrived, message);
        heard.callback.run(&message);
    }
    benchmark::DoNotOptimize(listener.sum);
}
BENCHMARK(DeliverMessage);

void RaiseEvent(benchmark::State& state) {
    Listener listener;
    listener.addEvent("sceneenter", &Listener::told);
    for (auto _ : state) SendEvent("sceneenter", 10100);
    benchmark::DoNotOptimize(listener.sum);
}
BENCHMARK(RaiseEvent);

}  // namespace

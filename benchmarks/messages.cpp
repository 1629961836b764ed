// Measures the way of a message from the bytes of the socket to its listener, the reading of a long message compared
// with FlatBuffers, and an event.
#include "login/messages.h"
#include "base/clock.h"
#include "net/frames.h"
#include "net/MessageListener.h"
#include "world/events.h"

#include <benchmark/benchmark.h>
#ifdef PEERS
#include "roles_generated.h"
#endif

namespace {

// The body of a short message, which the server sends whenever a character walks.
struct Walk {
    int32_t id = 0;
    int16_t speed = 0, x = 0, y = 0;
    int64_t hp = 0, maxhp = 0, mp = 0, maxmp = 0;
};

struct Listener : Owner {
    int64_t sum = 0;  // keeps the compiler from leaving out the calls
    void onWalk(const Walk& walk) { sum += walk.x; }
    void onEvent(int number) { sum += number; }
};

// From the received bytes to the call of the listener.
void DeliverMessage(benchmark::State& state) {
    constexpr int32_t command = 800005, time = 1600000000;
    Listener listener;
    MessageListener registered = MessageListener::to(listener, &Listener::onWalk);
    Writer body;
    body.put(Walk{200001, 250, 20, 21, 100, 100, 50, 50});
    std::string frame;
    writeFrame(frame, Message{{command}, body.bytes}, time);
    FrameReader reader;
    for (auto _ : state) {
        std::string_view received = frame;
        Message message;
        reader.next(received, message);
        registered.callback.run(&message);
    }
    benchmark::DoNotOptimize(listener.sum);
}
BENCHMARK(DeliverMessage);

std::vector<RoleVO> fiftyRoles() {
    std::vector<RoleVO> roles(50);
    for (int i = 0; i < 50; ++i)
        roles[size_t(i)] = {
            (i + 1LL) << 33, "剑客无名" + std::to_string(i), i, 1 + i % 2, 1, 10100, int16_t(i), 20, 1600000000,
            1 + i % 3};
    return roles;
}

// Reads the list of roles with the game's own format.
void ReadBodies(benchmark::State& state) {
    Writer body;
    body.put(fiftyRoles());
    for (auto _ : state) benchmark::DoNotOptimize(Reader(body.bytes).get<std::vector<RoleVO>>());
}
BENCHMARK(ReadBodies);

#ifdef PEERS
// Reads the same list with FlatBuffers, into the same structs. The bytes are verified first, because a client can't
// trust what it receives.
void ReadFlatBuffers(benchmark::State& state) {
    flatbuffers::FlatBufferBuilder builder;
    std::vector<flatbuffers::Offset<peer::Role>> offsets;
    for (const RoleVO& role : fiftyRoles())
        offsets.push_back(peer::CreateRole(builder, role.id, builder.CreateString(role.nickname), role.lvl, role.gender,
                                           role.xuanfu, role.sceneId, role.px, role.py, role.lastLoginTime,
                                           role.faction));
    builder.Finish(peer::CreateRoles(builder, builder.CreateVector(offsets)));
    for (auto _ : state) {
        flatbuffers::Verifier verifier(builder.GetBufferPointer(), builder.GetSize());
        if (!peer::VerifyRolesBuffer(verifier)) return state.SkipWithError("broken");
        std::vector<RoleVO> roles;
        for (const peer::Role* role : *peer::GetRoles(builder.GetBufferPointer())->all())
            roles.push_back({role->id(), role->nickname()->str(), role->lvl(), role->gender(), role->xuanfu(),
                             role->sceneId(), role->px(), role->py(), role->lastLoginTime(), role->faction()});
        benchmark::DoNotOptimize(roles);
    }
}
BENCHMARK(ReadFlatBuffers);
#endif

void RaiseEvent(benchmark::State& state) {
    Listener listener;
    listener.addEvent(Events::sceneenter, &Listener::onEvent);
    for (auto _ : state) SendEvent(Events::sceneenter, 10100);
    benchmark::DoNotOptimize(listener.sum);
}
BENCHMARK(RaiseEvent);

}  // namespace

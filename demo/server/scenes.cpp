#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

constexpr int32_t scenes[] = {10100};

const OnCommand addresses(100017, [](Peer& peer) {
    std::vector<SceneLineVO> all;
    for (int32_t scene : scenes) all.push_back({0, scene, "localhost", peer.server.port(Door::Scene)});
    return all;
});

// The first word on a scene's link: who is there. Only somebody who plays already is let in.
const OnCommand enter(100018, [](Peer& peer, int64_t id) {
    auto role = peer.server.accounts.findRole(id);
    if (!role || !role->gate) peer.drop();
    else peer.role = role, role->scene = &peer;
    return NoAnswer{};
});

const OnCommand ready(100009, [](Role&) {});

}  // namespace

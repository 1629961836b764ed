#pragma once
#include "made.h"
#include "Role.h"
#include "Thing.h"
#include "world/map/Grid.h"

#include <map>

namespace demo {

class Server;

// A place of the world, and who is there.
class Scene : public std::enable_shared_from_this<Scene> {
public:
    Scene(Server& server, int32_t id);

    const Value& row() const;
    // Throws Refused{} for who may not come in, whichever way he takes: it is for higher levels, or its gate is shut.
    void admit(Role& role) const;
    Cell middle() const { return {grid.xLen / 2, grid.yLen / 2}; }
    bool isOpen(Cell cell) const { return grid.isOpen(cell); }
    bool isSafe(Cell cell) const;  // nobody fights other players there
    // The open cell that is nearest to this one.
    Cell openNear(Cell cell) const;

    // Who comes stays until he leaves. Everybody near is told of both.
    template <class T, class... A> T& add(A&&... a) {
        auto thing = made<T>(std::forward<A>(a)...);
        enter(*thing);
        return *thing;
    }
    Monster& spawn(int32_t cid, Cell home);
    void spawnLater(int32_t cid, Cell home, int32_t seconds);
    // With all that the tables have there, but for those who are away.
    void fill();
    void enter(Thing& thing);
    void leave(Thing& thing);

    // From cell to cell, each beside the one before. Who walks by himself is busy until he is there.
    void walk(Living& who, const std::vector<Cell>& path);
    // At once.
    void place(Thing& thing, Cell to);

    // Nothing when it isn't there, or is something else: find<Player>(id).
    template <class T = Thing> Maybe<T> find(int64_t id) const {
        for (const auto& thing : things)
            if (thing->id == id) return thing->as<T>();
        return nullptr;
    }
    // Who is no farther away than this many cells, whatever he is: near<Monster>(cell, 3).
    template <class T = Thing> std::vector<T*> near(Cell cell, int distance) const {
        std::vector<T*> found;
        for (const auto& thing : things)
            if (T* one = isNear(cell, thing->cell(), distance) ? thing->as<T>() : nullptr) found.push_back(one);
        return found;
    }
    // To all players who see it, and to itself.
    template <class... T> void sendNear(const Thing& seen, MessageWith<T...> message, const T&... body) const {
        for (Player* player : viewers(seen)) player->role.send(message, body...);
    }
    std::vector<Player*> viewers(const Thing& seen) const;

    void step();

    static constexpr int view = 12;             // farther away a client forgets what it saw
    static constexpr int64_t stepTime = 66000;  // milliseconds for a cell at the speed of 1
    static bool isNear(Cell a, Cell b, int distance) {
        return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) <= distance;
    }

    Server& server;
    const int32_t id;
    const Grid grid;
    std::vector<std::shared_ptr<Thing>> things;
    bool refills = true;                     // who was killed there comes back
    bool isPaused = false;                   // nobody moves while people talk
    std::map<int32_t, int32_t>& bossesBack;  // when that will be, in seconds

private:
    void look(Thing& thing);
};

template <class... T> void Player::tell(MessageWith<T...> message, const T&... body) const {
    if (scene) scene->sendNear(*this, message, body...);
    else if (role.gate && role.gate->isReady) role.send(message, body...);  // a client that only begins asks for all
}

// From where it stands, if it still does.
void vanish(Thing& thing);

// All scenes that the tables have. They are made when the first player comes.
class World {
public:
    explicit World(Server& server) : server_(server) {}
    ~World();

    // Nothing when there is no such scene, or when it is made for each who comes, as dungeons and towers are.
    std::shared_ptr<Scene> scene(int32_t id);
    // One that is made for whoever comes by this way, and ends when they have left.
    std::shared_ptr<Scene> copy(int32_t id);
    void step();

private:
    Server& server_;
    std::map<int32_t, std::shared_ptr<Scene>> scenes_;
    std::vector<std::weak_ptr<Scene>> copies_;
};

}  // namespace demo

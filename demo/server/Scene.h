#pragma once
#include "made.h"
#include "Role.h"
#include "Thing.h"
#include "world/map/Grid.h"

#include <map>

namespace demo {

class Server;

// A scene of the game world, with everything that is in it: players, monsters, plants and items on the ground.
class Scene : public std::enable_shared_from_this<Scene> {
public:
    Scene(Server& server, int32_t id);

    const Value& row() const;  // in the table "scene"
    // Throws Refused{} if the player may not enter the scene, because his level is too low or an OnGate refuses him. It
    // is called for every way into the scene.
    void admit(Role& role) const;
    Cell middle() const { return {grid.xLen / 2, grid.yLen / 2}; }
    bool isOpen(Cell cell) const { return grid.isOpen(cell); }  // it can be walked on
    bool isSafe(Cell cell) const;                               // players can't attack each other there
    // The nearest cell that can be walked on. That may be `cell` itself.
    Cell openNear(Cell cell) const;

    // Creates a thing in the scene, where it stays until leave() is called. All players near it are informed in both
    // cases.
    template <class T, class... A> T& add(A&&... a) {
        auto thing = made<T>(std::forward<A>(a)...);
        enter(*thing);
        return *thing;
    }
    Monster& spawn(int32_t cid, Cell home);
    // Creates a monster after some seconds. For a boss this time is saved.
    void spawnLater(int32_t cid, Cell home, int32_t seconds);
    // Creates all monsters and plants of the scene's row. Bosses who were killed before only come when their time has
    // come.
    void fill();
    void enter(Thing& thing);
    void leave(Thing& thing);

    // Lets a player or a monster walk along a path of neighbouring cells. `busyUntil` is the time of the arrival.
    void walk(Living& who, const std::vector<Cell>& path);
    // Moves a thing to another cell of the scene without walking.
    void place(Thing& thing, Cell to);

    // The thing with this id. Null if it isn't in the scene or has another type: find<Player>(id).
    template <class T = Thing> Maybe<T> find(int64_t id) const {
        for (const auto& thing : things)
            if (thing->id == id) return thing->as<T>();
        return nullptr;
    }
    // All things of a type within a distance in cells: near<Monster>(cell, 3).
    template <class T = Thing> std::vector<T*> near(Cell cell, int distance) const {
        std::vector<T*> found;
        for (const auto& thing : things)
            if (T* wanted = isNear(cell, thing->cell(), distance) ? thing->as<T>() : nullptr) found.push_back(wanted);
        return found;
    }
    // Sends a message to all players whose clients show the thing. If it is a player, he gets the message as well.
    template <class... T> void sendNear(const Thing& seen, MessageWith<T...> message, const T&... body) const {
        for (Player* player : viewers(seen)) player->role.send(message, body...);
    }
    std::vector<Player*> viewers(const Thing& seen) const;

    // Lets all monsters and companions act that aren't busy.
    void step();

    static constexpr int view = 12;             // in cells. A client doesn't show what is farther away
    static constexpr int64_t stepTime = 66000;  // the milliseconds for one cell, multiplied by the speed
    static bool isNear(Cell a, Cell b, int distance) {
        return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) <= distance;
    }

    Server& server;
    const int32_t id;
    const Grid grid;
    std::vector<std::shared_ptr<Thing>> things;
    bool refills = true;    // a public scene, in which killed monsters come back. False for personal places
    bool isPaused = false;  // monsters don't move while the player reads a dialog
    // When killed bosses come back, by their rows, in seconds of the server's time.
    std::map<int32_t, int32_t>& bossesBack;

private:
    void updateViews(Thing& thing);
};

template <class... T> void Player::tell(MessageWith<T...> message, const T&... body) const {
    if (scene) scene->sendNear(*this, message, body...);
    // A client that is still loading will ask for everything.
    else if (role.gate && role.gate->isReady) role.send(message, body...);
}

// Removes a thing from its scene, if it is in one.
void vanish(Thing& thing);

// The scenes of the game world. A public scene is created when the first player enters it.
class World {
public:
    explicit World(Server& server) : server_(server) {}
    ~World();

    // The public scene with this id. Null if there is none, or if it is only created as a personal place, as dungeons
    // and towers are.
    std::shared_ptr<Scene> scene(int32_t id);
    // Creates a personal place. It ends when the last player has left it.
    std::shared_ptr<Scene> copy(int32_t id);
    void step();

private:
    Server& server_;
    std::map<int32_t, std::shared_ptr<Scene>> scenes_;
    std::vector<std::weak_ptr<Scene>> copies_;
};

}  // namespace demo

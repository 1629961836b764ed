#pragma once
#include "base/Maybe.h"
#include "base/value.h"
#include "gamedata/Cell.h"
#include "net/bodies.h"
#include "Pace.h"
#include "world/replication/messages.h"

#include <map>
#include <set>

namespace demo {

class Player;
class Role;
class Scene;

// Anything that stands in a scene and is shown by the clients of players near it. Its id and its position are stored in
// the record that is sent to the clients. The members refer to this record.
class Thing : public std::enable_shared_from_this<Thing> {
public:
    template <class Record> explicit Thing(Record& record) : id(record.id), px(record.px), py(record.py) {}
    Thing(const Thing&) = delete;
    virtual ~Thing() = default;

    virtual void enter(Role& viewer) const = 0;  // sends the message with which the viewer's client shows the thing

    // The thing as an object of this type. Null if it has another type.
    template <class T> T* as() { return dynamic_cast<T*>(this); }

    Cell cell() const { return {px, py}; }

    const int64_t& id;
    int16_t &px, &py;
    Maybe<Scene> scene;  // the scene in which it stands. Null between two scenes
};

// A figure that can walk and fight: a player, a monster or a companion.
class Living : public Thing {
public:
    template <class Record> Living(Record& record, int16_t speed)
        : Thing(record), dir(record.dir), hp(record.hp), maxhp(record.maxhp), spd(speed) {}

    // Decides what the figure does next. This is called whenever the figure isn't busy.
    virtual void live() {}
    // Is called when the figure has died.
    virtual void fall(Living& /*killer*/) {}
    // Returns the damage that remains after the figure's shield has taken its part.
    virtual int64_t guard(int64_t damage) { return damage; }
    // Whether a player may attack the figure. If not, whyEnough() returns the text that tells him the reason, or 0 for
    // none.
    virtual bool isFairGame(const Player& /*attacker*/) const { return true; }
    virtual int32_t whyEnough(const Player& /*attacker*/) const { return 0; }
    // The player for whom the figure fights: he gets the loot and the experience. Null for a monster.
    virtual Maybe<Player> master() { return nullptr; }
    // The attributes with which the figure fights, with the indexes of Strength, and its class from 1 to 3.
    virtual std::vector<double> strength() const = 0;
    virtual int32_t job() const { return 1; }

    int8_t& dir;
    int64_t &hp, &maxhp;
    int16_t spd;  // the speed, see Scene::stepTime
    struct State {
        int32_t value = 0;  // its strength in percent
        int64_t until = 0;  // by Server::now()
    };
    std::map<int32_t, State> states;  // states such as poisoned, by their rows in the table
    int64_t busyUntil = 0;            // by Server::now()
};

// The figure of a character in the game world: role.get<Player>().
class Player : public Living {
public:
    static constexpr bool passes = true;
    explicit Player(Role& role);

    void enter(Role& viewer) const override;
    void fall(Living& killer) override;
    Maybe<Player> master() override { return this; }
    std::vector<double> strength() const override;
    int32_t job() const override;

    // Moves the player to another place, which may be in another scene. His client loads the scene, and then arrive()
    // is called.
    void travel(int32_t scene, Cell to);
    void travel(std::shared_ptr<Scene> scene, Cell to);
    // Moves the player to another place like travel(), and revives him if he is dead.
    void bring(std::shared_ptr<Scene> scene, Cell to);
    // Moves the player to another place without informing his client. The caller sends the returned place in another
    // message.
    ScenePlace put(std::shared_ptr<Scene> scene, Cell to);
    // Is called when the client has loaded the scene. The player appears there and sees who is near.
    void arrive();
    // Removes the player from his scene.
    void leave();
    // Gives the player his loot on the ground if he can't return to the scene that he is leaving.
    void packUp();
    // Releases the plant that the player was gathering, so that others can gather it.
    void stopGathering();
    // The scene in which the player is. While his client is loading, this is already the new scene.
    Maybe<const Scene> goal() const { return goal_.get(); }
    // Sends a message to all players who see this one, and to himself. He also gets it while his client loads a scene.
    template <class... T> void tell(MessageWith<T...> message, const T&... body) const;
    // Sends the thing with this id to the client again, because it has asked for it.
    void lookAt(int64_t id);
    // The body of a refusal after which the client corrects the player's position: throw Refused{-1010,
    // player.place()}.
    std::string place() const;

    Role& role;
    Pace steps;
    UserEnters look;         // data for other clients that aren't in the character's record: his team, his stall
    std::set<int64_t> seen;  // the ids of all things that his client shows

private:
    std::shared_ptr<Scene> goal_;
};

struct MonsterState {
    MonsterEnters record;
};

class Monster : MonsterState, public Living {
public:
    Monster(int64_t id, int32_t cid, Cell home);

    void enter(Role& viewer) const override;
    void live() override { act(*this); }
    void fall(Living& killer) override;
    std::vector<double> strength() const override;

    using MonsterState::record;
    const Value& row;  // in the table "robot"
    const Cell home;
    int64_t foe = 0;        // the id of the figure that it fights. 0 for none
    bool isCalled = false;  // a player has summoned it, so it doesn't come back after its death
    // The behaviour of the monster. This function is called whenever the monster isn't busy, and sets `busyUntil`.
    void (*act)(Monster&) = wander;

    // Walks around near its home.
    static void wander(Monster& monster);
};

}  // namespace demo

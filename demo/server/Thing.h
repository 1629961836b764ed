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

// What stands in a scene and is seen by the players near it. Who it is and where it stands is kept in its record alone.
class Thing : public std::enable_shared_from_this<Thing> {
public:
    template <class Record> explicit Thing(Record& record) : id(record.id), px(record.px), py(record.py) {}
    Thing(const Thing&) = delete;
    virtual ~Thing() = default;

    virtual void enter(Role& viewer) const = 0;  // sends the message that makes it appear

    // Nothing when it is something else.
    template <class T> T* as() { return dynamic_cast<T*>(this); }

    Cell cell() const { return {px, py}; }

    const int64_t& id;
    int16_t &px, &py;
    Maybe<Scene> scene;  // while it stands there
};

// Who can walk and be hit.
class Living : public Thing {
public:
    template <class Record> Living(Record& record, int16_t speed)
        : Thing(record), dir(record.dir), hp(record.hp), maxhp(record.maxhp), spd(speed) {}

    // What he does by himself, each time that he has done the last thing.
    virtual void live() {}
    virtual void fall(Living& /*killer*/) {}
    // What a blow still does once his shield has taken its part.
    virtual int64_t guard(int64_t damage) { return damage; }
    // Whether a player may strike him at all, and the text that he reads who has had enough of it; 0 for none.
    virtual bool isFairGame(const Player& /*attacker*/) const { return true; }
    virtual int32_t whyEnough(const Player& /*attacker*/) const { return 0; }
    // Who gets what he wins: a player fights for himself, and heroes for theirs.
    virtual Maybe<Player> master() { return nullptr; }
    // What he is able to, by the numbers of attributes, and which of the three classes he fights as.
    virtual std::vector<double> strength() const = 0;
    virtual int32_t job() const { return 1; }

    int8_t& dir;
    int64_t &hp, &maxhp;
    int16_t spd;
    struct State {
        int32_t value = 0;  // in per cent
        int64_t until = 0;  // by Server::now()
    };
    std::map<int32_t, State> states;  // that he is in, by their rows
    int64_t busyUntil = 0;            // by Server::now()
};

// The figure of a role: role.get<Player>().
class Player : public Living {
public:
    static constexpr bool passes = true;
    explicit Player(Role& role);

    void enter(Role& viewer) const override;
    void fall(Living& killer) override;
    Maybe<Player> master() override { return this; }
    std::vector<double> strength() const override;
    int32_t job() const override;

    // Takes him to another place, of this scene or another one. His client loads the map, and says when it is ready.
    void travel(int32_t scene, Cell to);
    void travel(std::shared_ptr<Scene> scene, Cell to);
    // The same, and whoever has fallen arrives alive.
    void bring(std::shared_ptr<Scene> scene, Cell to);
    // The same, when another message tells his client.
    ScenePlace put(std::shared_ptr<Scene> scene, Cell to);
    // His client is ready: he stands in the scene, and sees who is near.
    void arrive();
    void leave();
    // What he has won in a place that ends without him comes along.
    void packUp();
    // Somebody else may have the herb that he was gathering.
    void stopGathering();
    // Where he is, or will be when his client is ready.
    Maybe<const Scene> goal() const { return goal_.get(); }
    // To all who see him, and to himself also while he is on his way.
    template <class... T> void tell(MessageWith<T...> message, const T&... body) const;
    // The same once more, for a client that asks.
    void lookAt(int64_t id);
    // For an answer that puts his client right: throw Refused{-1010, player.place()}.
    std::string place() const;

    Role& role;
    Pace steps;
    UserEnters look;         // what the role's record doesn't say: his team, his stall
    std::set<int64_t> seen;  // what his client knows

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
    const Value& row;  // of the table "robot"
    const Cell home;
    int64_t foe = 0;        // whom it fights, 0 for nobody
    bool isCalled = false;  // by somebody: it doesn't come back
    // What it does each time that it has done the last thing. It sets how long it will be busy.
    void (*act)(Monster&) = wander;

    // Walks about its home.
    static void wander(Monster& monster);
};

}  // namespace demo

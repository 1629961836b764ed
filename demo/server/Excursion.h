#pragma once
#include "base/bytes.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"

#include <optional>

namespace demo {

// Functions of a personal place, which is created for one player or team: a dungeon, a tower or a duel.
struct Venue {
    // Sends the present state, after the player has lost his connection and come back.
    void (*tell)(Role& role) = nullptr;
    void (*left)(Role& role) = nullptr;  // called when the player has left the place in any way
};

// A player's visit to a personal place. When it ends, he returns to the place where he was before, or to the camp if he
// can't go back there. If he loses his connection inside and comes back, his client gets the state of the place again,
// or the result if it was finished.
class Excursion {
public:
    static constexpr const char* saved = "excursion";
    explicit Excursion(Role& role) : role_(role) {}
    template <class Stream> void body(Stream& s) { s(scene_, back_.x, back_.y, stakes_); }

    // Brings the player into the place. He arrives `aside` cells to the right of the entrance.
    void begin(const Venue& venue, const std::shared_ptr<Scene>& place, int aside = 0);
    // Sends the result of the visit. It is stored and sent again if the player comes back after a lost connection. The
    // client shows the result and then leads the player out.
    template <class... T> void finish(MessageWith<T...> message, const T&... result) {
        Writer writer;
        (writer.put(result), ...);
        if (role_.gate) role_.gate->send(Message{{message.id}, writer.bytes});
        if (venue_) result_ = Result{message.id, std::move(writer.bytes)};
    }
    // Whether the visit is finished and its result was sent to the client.
    bool isOver() const { return result_.has_value(); }
    // Deletes the stored result, because the player has his reward or the next floor begins.
    void forget() { result_.reset(); }
    // Brings the player back to where he was before.
    void end();
    // Ends the visit without moving the player.
    void leave();
    // The scene behind a gate. Floors of the same place have ids of the same hundred: such a floor is created for this
    // visit. For any other id this is the public scene.
    std::shared_ptr<Scene> beyond(int32_t scene);

    // Takes the price for the entrance to a scene, which may also be a public one. Returns false if the player has too
    // little. The price is refunded when he leaves the scene without having gained anything there.
    bool pay(int32_t scene, int32_t cid, int32_t count);
    // The player has gained something in this scene: a boss, a chest or a reward. So its price isn't refunded.
    void earn(int32_t scene);
    // The day on which the visit has begun, or today outside of such a place. Visits and rewards count for this day.
    int32_t day() const { return day_ ? day_ : role_.server.date(); }

    // The personal place in which the player is, also while his client loads it or has lost the connection. Null
    // outside.
    std::shared_ptr<Scene> place() const;
    bool isIn(const Scene& scene) const { return place().get() == &scene; }

    void tell();  // sends the state of the place to a client that has just connected again
    // Called when the player has entered any scene. Ends the visit if he has left the place in another way.
    void arrive();
    void
    breakOff();  // for characters that were in such a place when the server ended: puts them where they were before

private:
    struct Result {  // a message that is sent again
        int32_t id;
        std::string body;
    };
    struct Stake {  // a paid entrance that may be refunded
        int32_t scene = 0, cid = 0, count = 0, isBound = 0;
    };
    void refund();

    Role& role_;
    int32_t scene_ = 0;  // the scene to which the player returns. 0 if he isn't in such a place
    Cell back_;
    std::vector<Stake> stakes_;
    int32_t day_ = 0;
    const Venue* venue_ = nullptr;
    std::weak_ptr<Scene> place_;
    std::optional<Result> result_;
};

// Counts what a player has done today in dungeons or battles, by their ids. `T` is the type of the counters.
template <class T> struct DayRuns {
    explicit DayRuns(Role& role) : role(role) {}
    virtual ~DayRuns() = default;
    // The counters of today.
    T& of(int32_t id) {
        int32_t lastDay = day;
        if (role.server.updateDay(day)) {
            yesterday = std::exchange(today, {});
            for (const auto& [id, last] : yesterday) today[id] = left(id, last);
            if (lastDay != day - 1) yesterday.clear();
            wasThere = lastDay > 0;
        }
        return today[id];
    }
    // The counters of the day on which the present visit has begun. That may have been yesterday.
    T& ofRun(int32_t id) {
        T& countersOfToday = of(id);
        bool hasBegunToday = role.get<Excursion>().day() == day;
        return hasBegunToday ? countersOfToday : yesterday[id];
    }

    // The counters with which a new day begins, computed from those of the last day.
    virtual T left(int32_t, const T&) const { return {}; }

    Role& role;
    int32_t day = 0;
    std::map<int32_t, T> today, yesterday;
    bool wasThere = false;  // the player was in the game on an earlier day
};

// Brings the player to the camp. If he is dead, he is revived.
void bringHome(Role& role);
// A player who has lost his connection may come back within so many seconds. Until then he keeps his place in a scene
// or a queue, and his claim to a boss.
constexpr int32_t toComeBack = 20;
// Whether a player has lost his connection and hasn't come back within `toComeBack` seconds. Nobody can attack him
// while he is away.
bool staysAway(const Role& role);
// Whether the player can be called to a battle: he is alive and in the open world, not in a personal place or on a
// battlefield.
bool mayBeCalled(Role& role);
// Calls a player to a battleground. His client then sends the command to enter, so he isn't moved against his will. If
// he hasn't signed up, his client asks him first. If he comes back after a lost connection, he is called again.
void call(Role& role, int32_t battleground);

}  // namespace demo

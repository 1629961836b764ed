#pragma once
#include "base/bytes.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"

#include <optional>

namespace demo {

// What a place that is made for whoever goes there is for him: a dungeon, a tower, a duel.
struct Venue {
    void (*tell)(Role& role) = nullptr;  // how it stands, to a client that has begun anew
    void (*left)(Role& role) = nullptr;  // he is elsewhere, whichever way he took
};

// Into such a place, and back to where he was; where no way leads back, to the camp. Whoever comes back into it over a
// new line, or with a new client, hears from here how it stands, or how it has ended for him.
class Excursion {
public:
    static constexpr const char* saved = "excursion";
    explicit Excursion(Role& role) : role_(role) {}
    template <class Stream> void body(Stream& s) { s(scene_, back_.x, back_.y, stakes_); }

    // `aside`: cells to the right of where one arrives.
    void begin(const Venue& venue, const std::shared_ptr<Scene>& place, int aside = 0);
    // He is told how it has ended, once more when he comes back: what his client shows then leads him out.
    template <class... T> void finish(MessageWith<T...> message, const T&... result) {
        Writer writer;
        (writer.put(result), ...);
        if (role_.gate) role_.gate->send(Message{{message.id}, writer.bytes});
        if (venue_) result_ = Result{message.id, std::move(writer.bytes)};
    }
    bool isOver() const { return result_.has_value(); }
    void forget() { result_.reset(); }  // he has what it brought, or it goes on
    void end();
    void leave();  // he is through with it, and about to go
    // Where a gate leads: to another floor of it, whose number is of the same hundred, or out.
    std::shared_ptr<Scene> beyond(int32_t scene);

    // Takes what the way into a scene costs, which may be one that others go to as well. False when he hasn't that
    // much. It comes back as soon as he is elsewhere, whichever way he took, unless he has had something there.
    bool pay(int32_t scene, int32_t cid, int32_t count);
    void earn(int32_t scene);  // a boss, a chest or a reward
    // On which he went in: what one can have so often a day counts for that one.
    int32_t day() const { return day_ ? day_ : role_.server.date(); }

    // Where he is in it, also while his client loads it or is away.
    std::shared_ptr<Scene> place() const;
    bool isIn(const Scene& scene) const { return place().get() == &scene; }

    void tell();    // his client has begun anew
    void arrive();  // somewhere: he may have found another way out
    void breakOff();

private:
    struct Result {
        int32_t id;
        std::string body;
    };
    struct Stake {
        int32_t scene = 0, cid = 0, count = 0, isBound = 0;
    };
    void settle();

    Role& role_;
    int32_t scene_ = 0;  // where the way back leads
    Cell back_;
    std::vector<Stake> stakes_;
    int32_t day_ = 0;
    const Venue* venue_ = nullptr;
    std::weak_ptr<Scene> place_;
    std::optional<Result> result_;
};

// What he has had of each such place today.
template <class T> struct DayRuns {
    explicit DayRuns(Role& role) : role(role) {}
    virtual ~DayRuns() = default;
    T& of(int32_t id) {
        int32_t before = day;
        if (role.server.updateDay(day)) {
            yesterday = std::exchange(today, {});
            for (const auto& [id, last] : yesterday) today[id] = left(id, last);
            if (before != day - 1) yesterday.clear();
            wasThere = before > 0;
        }
        return today[id];
    }
    // The same for the run that he is in.
    T& ofRun(int32_t id) {
        T& now = of(id);
        return role.get<Excursion>().day() == day ? now : yesterday[id];
    }

    virtual T left(int32_t, const T&) const { return {}; }  // of the last day, for the next one

    Role& role;
    int32_t day = 0;
    std::map<int32_t, T> today, yesterday;
    bool wasThere = false;  // before today
};

// Out of a place that one can't walk out of, to the camp, and back to life.
void bringHome(Role& role);
// Whoever loses his line may come back within so many seconds: until then his place, his queue and his boss are his.
constexpr int32_t toComeBack = 20;
// He has been away for longer. Nobody can strike him meanwhile.
bool staysAway(const Role& role);
// Alive, and in the open country, not in such a place nor on a battlefield: he may be called to one.
bool mayBeCalled(Role& role);
// To a battleground: nobody is taken to one. He comes by himself (Events::MobileKuaFuIntoBattleground), and who hasn't
// signed up is asked first. Who comes back over a new line is called once more.
void call(Role& role, int32_t battleground);

}  // namespace demo

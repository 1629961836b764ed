#pragma once
#include "Accounts.h"
#include "base/value.h"
#include "Scene.h"
#include "Timers.h"

#include <list>
#include <set>

namespace demo {

class Control;
class Web;

// All servers of the game in one program, without threads. The program that creates it has to call step() regularly.
class Server {
public:
    // The options are:
    // - "login", "gate", "scene", "chat", "scene2", "web", "control": the ports. Without them free ports are chosen.
    // - "accounts": the file in which the accounts are saved.
    // - "files": the folder that the web server shows. It contains the tables.
    // - "time": seconds since 1970. With it the clock begins at this time, and only advance() moves it.
    // - "day": the day since the opening of the server, in place of the saved one.
    explicit Server(const Value& options = {});
    ~Server();
    // Ends the game for all players and saves the accounts. Returns false if the file couldn't be written. The
    // destructor does the same if this wasn't called.
    bool end();

    // Handles everything that is due: commands of the clients, timers, the monsters, the web server and saving.
    void step();
    // Accepts new connections and answers the commands of the clients. Unlike step(), it runs no timers and moves no
    // monsters.
    void serve();
    // Sleeps until a client sends something, at most for `longest`.
    void wait(std::chrono::milliseconds longest);

    int port(Door door) const { return listeners_[static_cast<size_t>(door)].port(); }
    // The ports of all servers, by the names of the options.
    Value ports() const;

    int32_t players() const;  // how many players are in the game
    // Ends the game of the player with this connection, if there is one.
    void leave(const Peer& gate);

    int64_t now() const { return time_; }  // milliseconds since 1970. It doesn't change within a step
    int32_t seconds() const { return static_cast<int32_t>(now() / 1000); }
    int32_t began() const { return began_; }  // the second at which this server has started
    // Days since 1970 in the time zone of the players.
    int32_t date() const { return static_cast<int32_t>((now() / 1000 + zone) / daySeconds); }
    // The second at which a date begins. For dates that are too late for an int32_t this is the last possible second.
    static int32_t startOf(int32_t date) {
        return static_cast<int32_t>(std::min<int64_t>(date * daySeconds - zone, INT32_MAX));
    }
    void advance(int64_t milliseconds) { time_ += milliseconds; }

    // Calls a function after some time. The parameters before it are the objects and values that it gets. It isn't
    // called if one of the objects has ended by then:
    //   server.after(3000, role, scene, [](Role& role, Scene& scene) { ... });
    // The function may have the server as an additional first parameter. It can't capture anything. If the same
    // function is already waiting with the same parameters, it is only called once, at the new time.
    template <class... T> void after(int64_t milliseconds, T&&... givenAndFunction) {
        auto parameters = std::tie(givenAndFunction...);
        constexpr size_t last = sizeof...(T) - 1;
        static_assert(
            requires { +std::get<last>(parameters); }, "the function can't capture: pass its objects before it");
        [&]<size_t... i>(std::index_sequence<i...>) {
            later_.set(now() + milliseconds, *this, +std::get<last>(parameters), std::get<i>(parameters)...);
        }
        (std::make_index_sequence<last>());
    }
    // A new id for a monster, a guild or anything else but a character. Ids aren't used again after the next start of
    // the server.
    int64_t newId() { return ++lastId_; }

    // The data of a feature that concern the whole server, see States: server.get<Guilds>().
    template <class T> T& get() { return accounts.states.get<T>(*this); }

    // The day since the opening of the server, from 1. A new world begins on the sixth day, because then the activities
    // for the opening are still running and most features are open. If the world was opened while the machine's clock
    // was ahead, it stays on this day until the date of its opening.
    static constexpr int32_t firstDay = 6;
    int32_t day() const { return opened_ > date() ? firstDay : date() - opened_ + 1; }
    // Returns whether `last` is another day than today, and sets it to today.
    bool updateDay(int32_t& last) const {
        bool isNewDay = last != date();
        last = date();
        return isNewDay;
    }
    void setDay(int32_t day) { opened_ = date() - day + 1; }
    // The day since the server was merged with others, from 1. This happens on its hundredth day. 0 before that.
    int32_t mergeDay() const { return std::max(0, day() - 99); }

    World world{*this};
    Accounts accounts;

    // Simulated problems, for tests.
    struct Line {
        int32_t delay = 0;  // milliseconds until a message arrives
        int32_t width = 0;  // bytes per second for each connection. 0 means no limit
    } line;
    std::set<Incoming> held;  // messages that are never sent
    // Answers that always refuse, with their codes. Their commands aren't carried out.
    std::map<Incoming, int32_t> refused;
    // Answers of the web server in place of the usual ones. Null means that the page is missing.
    std::map<std::string, Value, std::less<>> pages;
    void close(int32_t code);    // closes the connections of all players and tells them the reason
    void drop(Door door);        // cuts all connections of this kind
    void sendBroken(Door door);  // sends a faulty message to all of them

private:
    static constexpr int64_t daySeconds = 86400, zone = 8 * 3600;

    void acceptPeers();
    void keepTime();
    void runLater();
    void forget(const Peer& peer);

    bool isClockDriven_;  // only advance() moves the clock
    bool hasEnded_ = false;
    int64_t time_, systemTime_;
    const int32_t began_ = seconds();
    int64_t lastId_;
    int32_t& opened_;  // the date of the opening
    Timers later_;
    std::vector<ServerSocket> listeners_;
    std::list<Peer> peers_;
    std::unique_ptr<Web> web_;
    std::unique_ptr<Control> control_;
};

}  // namespace demo

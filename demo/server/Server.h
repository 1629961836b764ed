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

// The game's servers for one machine, without threads: whoever owns it calls step() as often as it likes.
class Server {
public:
    // "login", "gate", "scene", "chat", "scene2", "web", "control": ports, free ones where nothing is said. "accounts":
    // the file that keeps them. "files": the folder that the web server shows, with the tables. "time": seconds since
    // 1970 at which a clock begins that only advance() moves. "day": of the opening, in place of the one that it has
    // got to.
    explicit Server(const Value& options = {});
    ~Server();
    // Saves all, and everybody leaves. False when it couldn't be written. Without it the destructor does the same.
    bool end();

    // Answers all that has come.
    void step();
    // The same for the game's own links alone.
    void serve();
    // Sleeps until there is something to do.
    void wait(std::chrono::milliseconds longest);

    int port(Door door) const { return listeners_[static_cast<size_t>(door)].port(); }
    // All of them, by the names of the options.
    Value ports() const;

    int32_t players() const;
    // Whoever plays on this link does so no more.
    void leave(const Peer& gate);

    int64_t now() const { return time_; }  // milliseconds since 1970; the same within a step
    int32_t seconds() const { return static_cast<int32_t>(now() / 1000); }
    int32_t began() const { return began_; }  // in seconds: until then nobody could be there
    // Days since 1970, as the players count them.
    int32_t date() const { return static_cast<int32_t>((now() / 1000 + zone) / daySeconds); }
    // The second at which it begins; the last one of all for a date that the game's numbers can't hold.
    static int32_t startOf(int32_t date) {
        return static_cast<int32_t>(std::min<int64_t>(date * daySeconds - zone, INT32_MAX));
    }
    void advance(int64_t milliseconds) { time_ += milliseconds; }

    // Runs a function so much later, with what stands before it, unless one of these has ended:
    //   server.after(3000, role, scene, [](Role& role, Scene& scene) { ... });
    // It captures nothing. It may take the server first, which is always there. Asked for again with the same, it runs
    // once, at the new time.
    template <class... T> void after(int64_t milliseconds, T&&... givenAndFunction) {
        auto all = std::tie(givenAndFunction...);
        constexpr size_t last = sizeof...(T) - 1;
        static_assert(
            requires { +std::get<last>(all); }, "name what it works on before it: it captures nothing");
        [&]<size_t... i>(std::index_sequence<i...>) {
            later_.set(now() + milliseconds, *this, +std::get<last>(all), std::get<i>(all)...);
        }
        (std::make_index_sequence<last>());
    }
    // For monsters, guilds and all else but the roles. No server gives one that an earlier one has given.
    int64_t newId() { return ++lastId_; }

    template <class T> T& get() { return accounts.states.get<T>(*this); }

    // Of the opening, which is kept with the accounts. A new world begins on the sixth: what celebrates the opening
    // still runs, and little has to be waited for. A world that was opened while the machine's clock was ahead stays on
    // that day until its opening has come.
    static constexpr int32_t firstDay = 6;
    int32_t day() const { return opened_ > date() ? firstDay : date() - opened_ + 1; }
    // Whether another day has begun since that one, which becomes today.
    bool updateDay(int32_t& last) const {
        int32_t before = std::exchange(last, date());
        return before != last;
    }
    void setDay(int32_t day) { opened_ = date() - day + 1; }
    // Since it was joined with others, which happens on its hundredth day; 0 before that.
    int32_t mergeDay() const { return std::max(0, day() - 99); }

    World world{*this};
    Accounts accounts;

    // What goes wrong on purpose.
    struct Line {
        int32_t delay = 0;  // milliseconds until an answer arrives
        int32_t width = 0;  // bytes a second on each link; 0: all at once
    } line;
    std::set<Incoming> held;              // messages that are never sent
    std::map<Incoming, int32_t> refused;  // answers that refuse, with these codes; such a command isn't carried out
    std::map<std::string, Value, std::less<>> pages;  // other answers of the web server; null: the page is missing
    void close(int32_t code);                         // tells every player why
    void drop(Door door);
    void sendBroken(Door door);

private:
    static constexpr int64_t daySeconds = 86400, zone = 8 * 3600;

    void keepTime();
    void runLater();
    void forget(const Peer& peer);

    bool driven_, hasEnded_ = false;
    int64_t time_, systemTime_;
    const int32_t began_ = seconds();
    int64_t lastId_;
    int32_t& opened_;  // its date
    Timers later_;
    std::vector<ServerSocket> listeners_;
    std::list<Peer> peers_;
    std::unique_ptr<Web> web_;
    std::unique_ptr<Control> control_;
};

}  // namespace demo

/*
 * Runs the whole server in one thread, as a loop around step(). One connection list serves all
 * doors, and each step moves the clock, answers clients, runs due timers and then lets the world,
 * the web server, the control port and the accounts do their work. A connection and a character
 * point at each other while he plays, and leave(), forget() and players() rely on this link. At
 * the end all characters leave before the accounts are saved.
 */
#include "Server.h"

#include "base/files.h"
#include "base/report.h"
#include "Control.h"
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "OnBegin.h"
#include "OnEnd.h"
#include "Web.h"

namespace demo {

namespace server {

// The order must match the numbers of Door, because listeners_ is filled in this order and port()
// uses the door as its index.
constexpr const char* doorNames[doors] = {"login", "gate", "scene", "chat", "scene2"};

// The date on which this world was opened.
struct Opening {
    static constexpr const char* saved = "opening";
    // Gives a world without a saved date the day firstDay: created on date 20000 it stores 19995,
    // and day() returns 20000 - 19995 + 1 = 6.
    explicit Opening(const Server& server) : date(server.date() - Server::firstDay + 1) {}
    template <class S> void body(S& s) { s(date); }
    int32_t date;
};

int64_t systemTime() {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

}  // namespace server

// The fields are initialized in the order of their declaration: Opening needs both the accounts
// and the clock. The shift by 20 bits leaves 1048576 ids for each second, so a start at a later
// second begins with higher ids.
Server::Server(const Value& options)
    : accounts(*this, options.s("accounts")),
      isClockDriven_(!options["time"].isNull()),
      time_(isClockDriven_ ? static_cast<int64_t>(options.d("time")) * 1000 : server::systemTime()),
      systemTime_(server::systemTime()),
      lastId_(time_ / 1000 << 20),
      opened_(get<server::Opening>().date) {
    if (int32_t day = options.i("day")) setDay(day);
    for (const char* name : server::doorNames) listeners_.emplace_back(options.i(name));
    web_ = std::make_unique<Web>(*this, options.i("web"), options.s("files"));
    control_ = std::make_unique<Control>(*this, options.i("control"));
    if (auto tables = readFile(options.s("files") + "/assets/config/res.dat"))
        Definitions::onResCompleteHandlerOBJ(*tables);
    // Comes last, so that these functions find the ports open and the tables read.
    for (auto run : OnBegin::all()) guarded("the beginning", [&] { run(*this); });
}

// Personal places end with the server, so all characters leave them.
static void leavePersonalPlace(Role& role) {
    for (auto run : OnEnd::all()) run(role);
    role.get<Player>().packUp();
    role.get<Excursion>().leave();
}
bool Server::end() {
    // Set first, so that the destructor doesn't end everything a second time.
    hasEnded_ = true;
    for (const Peer& peer : peers_) leave(peer);
    accounts.eachRole([](Role& role) { guarded("the end", [&] { leavePersonalPlace(role); }); });
    return accounts.save();
}
Server::~Server() {
    if (!hasEnded_) end();
}

Value Server::ports() const {
    Value ports = Value::object({{"web", web_->port()}, {"control", control_->port()}});
    for (int i = 0; i < doors; ++i) ports.set(server::doorNames[i], port(static_cast<Door>(i)));
    return ports;
}

// Moves the server's clock on. It never goes back, also if the machine's clock is set back.
void Server::keepTime() {
    // Only the difference between two readings counts. From 10000 to 10050 the clock gains 50; if
    // the machine is then set back to 4000 it gains 0, and the next difference is measured from
    // 4000.
    int64_t lastSystemTime = systemTime_;
    systemTime_ = server::systemTime();
    if (!isClockDriven_) time_ += std::max<int64_t>(systemTime_ - lastSystemTime, 0);
}

void Server::step() {
    keepTime();
    serve();
    runLater();
    world.step();
    web_->step();
    control_->step();
    accounts.step();
    dead.bury();
}

void Server::runLater() {
    while (auto dueFunction = later_.take(now())) guarded("something that was to happen later", dueFunction);
}

void Server::acceptPeers() {
    for (int i = 0; i < doors; ++i)
        while (true) {
            // Takes all waiting connections. The list keeps each Peer at its address, which the
            // comparisons with `gate` need.
            Socket newSocket = listeners_[static_cast<size_t>(i)].accept();
            if (newSocket.state() != Socket::Connected) break;
            peers_.emplace_back(*this, static_cast<Door>(i), std::move(newSocket));
        }
}

// Accepts new connections and answers the commands of all clients. Connections that have ended are removed.
void Server::serve() {
    acceptPeers();
    // Clients that send commands without a pause share this number of commands. So the others don't have to wait.
    constexpr int64_t mostCommands = 200;
    // At least 1, to avoid a division by zero. With 3 busy clients each may send 200 / 3 + 1 = 67
    // commands, with 300 still 1.
    auto busyPeers = std::max<int64_t>(std::ranges::count_if(peers_, &Peer::isBusy), 1);
    auto commandsEach = static_cast<int>(mostCommands / busyPeers + 1);
    for (auto peer = peers_.begin(); peer != peers_.end();) {
        bool isConnected = peer->step(commandsEach);
        if (isConnected) ++peer;
        else {
            forget(*peer);
            peer = peers_.erase(peer);
        }
    }
}

void Server::leave(const Peer& gate) {
    // If the character has meanwhile got another gate, the end of this connection must not take
    // him out of the game.
    bool isPlaying = gate.role && gate.role->gate == &gate;
    if (!isPlaying) return;
    gate.role->record.serverTime = seconds();
    guarded("somebody who leaves", [&] {
        did(*gate.role, Deed::Lost, 0);
        gate.role->leave();
    });
}

void Server::forget(const Peer& peer) {
    leave(peer);
    accounts.leave(peer);
}

int32_t Server::players() const {
    auto isPlaying = [](const Peer& peer) { return peer.role && peer.role->gate == &peer; };
    return static_cast<int32_t>(std::ranges::count_if(peers_, isPlaying));
}

// Timers don't shorten the wait: one that falls due meanwhile runs in the next step().
void Server::wait(std::chrono::milliseconds longest) {
    SocketWait sockets;
    for (const ServerSocket& listener : listeners_) sockets.add(listener);
    for (const Peer& peer : peers_) {
        sockets.add(peer.socket());
        if (peer.isBusy()) longest = {};  // it has sent more commands, which must be answered now
    }
    web_->add(sockets);
    control_->add(sockets);
    sockets.wait(longest);
}

void Server::close(int32_t code) {
    for (Peer& peer : peers_)
        if (peer.door == Door::Gate) peer.close(code);
}

void Server::drop(Door door) {
    for (Peer& peer : peers_)
        if (peer.door == door) peer.drop();
}

void Server::sendBroken(Door door) {
    for (Peer& peer : peers_)
        if (peer.door == door) peer.sendBroken();
}

}  // namespace demo

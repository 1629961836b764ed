#include "commands.h"

#include "Bag.h"
#include "base/Log.h"
#include "login/messages.h"
#include "net/frames.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"

#include <ctime>

namespace {

constexpr double startTime = 1800000000;
// Seconds that the server may work on one command, while all others wait.
#ifdef NDEBUG
constexpr double patience = .1;
#else
constexpr double patience = 1;
#endif

std::string fault;  // the first one of the log

double worked() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

struct Attacker {
    demo::Server server{Value::object({{"time", startTime}})};
    Socket links[4];
    int64_t ids[2] = {};

    Attacker() {
        for (Hostile::Link link : {Hostile::Veteran, Hostile::Beginner}) enter(link);
        demo::Role& veteran = *server.accounts.findRole(ids[Hostile::Veteran]);
        veteran.record.lvl = 60, veteran.record.yb = veteran.record.gift = 1'000'000;
        server.setDay(9);
        arrive(Hostile::Scene), arrive(Hostile::Chat);
    }
    void enter(Hostile::Link link) {
        std::string user = link == Hostile::Veteran ? "veteran" : "beginner";
        demo::Account& account = server.accounts[user];
        if (account.roles.empty()) server.accounts.createRole(account, NewRole{user, 1 + link, 1 + link});
        ids[link] = account.roles[0]->record.id;
        connect(link, demo::Door::Gate);
        send(link, 100001, EnterRequest{LoginRequest{user, "k", "1", 1, 0}, 2, "", ""});
        send(link, 100013, 0), send(link, 100014, 1), send(link, 100009);
    }
    void arrive(Hostile::Link link) {
        connect(link, link == Hostile::Chat ? demo::Door::Chat : demo::Door::Scene);
        send(link, link == Hostile::Chat ? 400001 : 100018, ids[Hostile::Veteran]);
    }
    void connect(Hostile::Link link, demo::Door door) {
        links[link].connect("127.0.0.1", server.port(door), std::chrono::seconds(5));
        while (links[link].state() == Socket::Connecting) links[link].poll(), server.step();
    }
    template <class... T> void send(Hostile::Link link, int32_t command, const T&... body) {
        Writer writer;
        (writer.put(body), ...);
        send(link, command, writer.bytes);
    }
    void send(Hostile::Link link, int32_t command, const std::string& body) {
        std::string frame;
        if (!writeFrame(frame, Message{{command}, body}, server.seconds())) return;
        links[link].send(frame);
        for (Socket& one : links) one.poll(), one.take(one.received().size());
        server.step();
    }
    // Whoever was thrown out comes again.
    void play(const Hostile& one) {
        if (links[one.link].state() != Socket::Connected)
            one.link < Hostile::Scene ? enter(one.link) : arrive(one.link);
        send(one.link, one.command, one.body);
        server.advance(100);
    }
};

}  // namespace

void Hostile::appendTo(std::string& list) const {
    Writer writer;
    writer(static_cast<uint8_t>(link), command, body);
    list += writer.bytes;
}

Hostile Hostile::takeFrom(std::string_view& list) {
    Reader reader(list);
    auto link = static_cast<Link>(reader.get<uint8_t>() % 4);
    auto command = reader.get<int32_t>();
    auto body = reader.get<std::string>();
    list.remove_prefix(list.size() - reader.left());
    return {link, command, body};
}

std::string attack(std::string_view commands) {
    fault.clear();
    auto before = std::exchange(Log::send, [](Log::Severity severity, const std::string& line) {
        if (severity == Log::Error && fault.empty()) fault = line;
    });
    {
        Attacker attacker;
        while (!commands.empty() && fault.empty()) {
            Hostile one = Hostile::takeFrom(commands);
            double began = worked();
            attacker.play(one);
            if (double took = worked() - began; took > patience)
                fault = "command " + std::to_string(one.command) + " took " + std::to_string(took) + " seconds";
        }
    }
    Log::send = before;
    return fault;
}

#include "commands.h"

#include "Bag.h"
#include "base/Log.h"
#include "belongings.h"
#include "features/guild/messages.h"
#include "Fighter.h"
#include "Guilds.h"
#include "Heroes.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "net/frames.h"
#include "net/messages.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"
#include "world/replication/messages.h"

#include <ctime>

namespace {

constexpr int32_t testersOrder = 199999;  // its body is a line such as "item 1 100"
constexpr double startTime = 1800000000;
// How many seconds the server may need for one command. All other players wait meanwhile.
#ifdef NDEBUG
constexpr double patience = .1;
#elif defined(__SANITIZE_ADDRESS__)
constexpr double patience = 5;
#else
constexpr double patience = 1;
#endif

std::string fault;  // the first fault; empty if there was none

// The seconds of processor time that this process has used.
double processorTime() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

constexpr int32_t ingot = 1, coin = 4;

// Adds what a role owns, or subtracts it with a `sign` of -1.
void count(Things& things, demo::Role& role, int64_t sign = 1) {
    role.get<demo::Mailbox>();  // creates the mailbox, with the first letter
    for (auto [cid, amount] : thingsOf(role.states.rows(), role.record.yb, role.record.gift))
        things[cid] += sign * amount;
}

// A server with four players, and their connections.
struct Attacker {
    demo::Server server{Value::object({{"time", startTime}})};
    Socket links[Hostile::links];
    int64_t ids[Hostile::links] = {};
    Things counted;  // what all players own since the event `Counted`; empty before it

    // Logs the players in. The veteran has a high level, money and a hero, and the trader founds a guild.
    Attacker() {
        for (Hostile::Link link : {Hostile::Veteran, Hostile::Beginner}) enter(link);
        demo::Role& veteran = roleOf(Hostile::Veteran);
        veteran.record.lvl = 60;
        veteran.record.yb = veteran.record.gift = 1'000'000;
        veteran.get<demo::Heroes>().joined = true;
        veteran.get<demo::Heroes>().call();
        server.setDay(9);
        arrive(Hostile::Scene);
        arrive(Hostile::Chat);
        for (Hostile::Link link : {Hostile::Trader, Hostile::Neighbour}) enter(link);
        send(Hostile::Trader, testersOrder, std::string("item 1 100000"));
        send(Hostile::Trader, foundGuild.id, std::string("guild"), 0);
    }
    demo::Role& roleOf(Hostile::Link link) { return *server.accounts.findRole(ids[link]); }
    void logIn(Hostile::Link link) {
        connect(link, demo::Door::Gate);
        send(link, enterGate.id, EnterRequest{LoginRequest{nameOf(link), "k", "1", 2, 0}, 2, "", ""});
    }
    static std::string nameOf(Hostile::Link link) {
        constexpr const char* names[] = {"veteran", "beginner", "", "", "trader", "neighbour"};
        return names[link];
    }
    void enter(Hostile::Link link) {
        demo::Account& account = server.accounts[nameOf(link)];
        if (account.roles.empty())
            server.accounts.createRole(account, NewRole{nameOf(link), 1 + link % 2, 1 + link % 2});
        ids[link] = account.roles[0]->record.id;
        logIn(link);
        send(link, chooseRole.id, 0);
        send(link, chooseLine.id, 1);
        send(link, beReady.id);
    }
    // The player deletes his role on a second device, while the first one is still connected, and creates a new one.
    void remove(Hostile::Link link) {
        Socket first = std::move(links[link]);
        if (!counted.empty()) count(counted, roleOf(link), -1);
        logIn(link);
        send(link, removeRole.id, 0);
        enter(link);
        if (!counted.empty()) count(counted, roleOf(link));
    }
    // Kills the first enemy near the player.
    void fell(Hostile::Link link) {
        constexpr int reach = 12;
        auto& player = roleOf(link).get<demo::Player>();
        if (!player.scene) return;
        for (demo::Living* target : player.scene->near<demo::Living>(player.cell(), reach))
            if (target->master() != &player && target->hp > 0 && target->isFairGame(player))
                return demo::hurt(*target, target->hp, demo::Hurt::Plain, player);
    }
    // Opens the veteran's connection to the scene or the chat server.
    void arrive(Hostile::Link link) {
        connect(link, link == Hostile::Chat ? demo::Door::Chat : demo::Door::Scene);
        if (link == Hostile::Chat) send(link, joinChat.id, chatEntry(roleOf(Hostile::Veteran).record));
        else send(link, enterSceneServer.id, ids[Hostile::Veteran]);
    }
    void connect(Hostile::Link link, demo::Door door) {
        links[link].connect("127.0.0.1", server.port(door), std::chrono::seconds(5));
        while (links[link].state() == Socket::Connecting) {
            links[link].poll();
            server.step();
        }
    }
    template <class... T> void send(Hostile::Link link, int32_t command, const T&... body) {
        Writer writer;
        (writer.put(body), ...);
        send(link, command, writer.bytes);
    }
    void send(Hostile::Link link, int32_t command, const std::string& body) {
        std::string frame;
        constexpr int64_t pause = 5;  // so many seconds, because the server limits the commands of a connection
        if (!writeFrame(frame, Message{{command}, body}, server.seconds())) return;
        server.advance(pause);
        links[link].send(frame);
        for (Socket& one : links) {
            one.poll();
            one.take(one.received().size());
        }
        server.step();
    }
    // Repeats the command until the player gets nothing for it, or pays with items or money. It is a fault if he still
    // gets something for nothing after `limit` times.
    void askAgain(Hostile::Link link, int32_t command, const std::string& body) {
        constexpr int limit = 1000;  // more than all draws that come with the ingots of a case
        for (int times = 0; times < limit; ++times) {
            Things before, after;
            count(before, roleOf(link));
            send(link, command, body);
            count(after, roleOf(link));
            auto hasMore = [](Things& all, const Things& others) {
                return std::ranges::any_of(others, [&](const auto& thing) { return thing.second < all[thing.first]; });
            };
            for (const auto& [cid, amount] : after) before.try_emplace(cid);
            if (!hasMore(after, before) || hasMore(before, after)) return;
        }
        fault = "command " + std::to_string(command) + " brings something for nothing without an end";
    }
    // The size of everything that the server would save.
    size_t savedSize() {
        size_t size = toJson(server.accounts.states.rows()).size();
        server.accounts.eachRole([&](demo::Role& role) { size += toJson(role.states.rows()).size(); });
        return size;
    }
    // Sends the command with many unknown numbers. It is a fault if the saved data grow with them.
    void nameUnknown(Hostile::Link link, int32_t command) {
        constexpr int32_t times = 25, sword = 101000001;
        constexpr size_t aFew = 250;  // bytes that the command may add anyway
        // First without numbers, because the command itself may save something.
        for (int32_t time = 0; time < times; ++time) send(link, command, std::string());
        demo::Bag& bag = roleOf(link).get<demo::Bag>();
        bag.give(sword);
        int32_t ownedSlot = bag.list(SequenceUtil::sBag).items.back().seq;
        auto grows = [&, number = 1'900'000'000]() mutable {
            size_t before = savedSize();
            for (int32_t end = number + times; number < end; ++number)
                for (int32_t first : {number, ownedSlot})
                    send(link, command, std::array{first, number, number, number});
            return savedSize() > before + aFew;
        };
        if (grows() && grows())  // twice, because the data may have grown once by the time that has passed
            fault = "command " + std::to_string(command) + " keeps numbers that mean nothing";
    }
    // Everything that the players and guilds own.
    Things things() {
        Things owned;
        server.accounts.eachRole([&](demo::Role& role) { count(owned, role); });
        for (const demo::Guild& guild : server.get<demo::Guilds>().all) {
            owned[coin] += guild.money;
            for (const auto& [slot, item] : guild.store) owned[item->cid] += item->counts;
            for (const demo::Guild::Packet& packet : guild.packets) owned[ingot] += packet.left;
        }
        return owned;
    }
    // Carries out a command or an event. A player whose connection was closed logs in again first.
    void play(const Hostile& step) {
        switch (step.command) {
            case Hostile::Lost: return links[step.link].close();
            case Hostile::Deleted: return remove(step.link);
            case Hostile::Waits: return server.advance(3000);
            case Hostile::Fells: return fell(step.link);
            case Hostile::Passes: return server.advance(Reader(step.body).get<int32_t>() * int64_t{3'600'000});
            case Hostile::Counted: counted = things(); return;
            default: break;
        }
        if (links[step.link].state() != Socket::Connected)
            step.link == Hostile::Scene || step.link == Hostile::Chat ? arrive(step.link) : enter(step.link);
        if (step.command == Hostile::Again || step.command == Hostile::Unknown) {
            auto command = Reader(step.body).get<int32_t>();
            if (step.command == Hostile::Unknown) return nameUnknown(step.link, command);
            return askAgain(step.link, command, step.body.substr(sizeof command));
        }
        send(step.link, step.command, step.body);
        server.advance(100);
    }
};

}  // namespace

Hostile Hostile::asking(Link link, Event how, int32_t command, const std::string& body) {
    Writer writer;
    writer.put(command);
    return {link, how, writer.bytes + body};
}

Hostile Hostile::passing(int32_t hours) {
    Writer writer;
    writer.put(hours);
    return {Veteran, Passes, writer.bytes};
}

void Hostile::appendTo(std::string& list) const {
    Writer writer;
    writer(static_cast<uint8_t>(link), command, body);
    list += writer.bytes;
}

Hostile Hostile::takeFrom(std::string_view& list) {
    Reader reader(list);
    auto link = static_cast<Link>(reader.get<uint8_t>() % links);
    auto command = reader.get<int32_t>();
    auto body = reader.get<std::string>();
    list.remove_prefix(list.size() - reader.left());
    return {link, command, body};
}

// Carries out the commands one after the other, until there is a fault. If the event `Counted` was among them, the
// players must own the same items and money in the end as they did then (`attacker.counted`).
std::string attack(std::string_view commands) {
    fault.clear();
    auto before = std::exchange(Log::send, [](Log::Severity severity, const std::string& line) {
        if (severity == Log::Error && fault.empty()) fault = line;
    });
    {
        Attacker attacker;
        while (!commands.empty() && fault.empty()) {
            Hostile step = Hostile::takeFrom(commands);
            double startedAt = processorTime();
            attacker.play(step);
            if (double seconds = processorTime() - startedAt; seconds > patience)
                fault = "command " + std::to_string(step.command) + " took " + std::to_string(seconds) + " seconds";
        }
        if (fault.empty() && !attacker.counted.empty()) fault = changed(attacker.counted, attacker.things());
    }
    Log::send = before;
    return fault;
}

#include "commands.h"

#include "Bag.h"
#include "base/Log.h"
#include "belongings.h"
#include "Fighter.h"
#include "Guilds.h"
#include "Heroes.h"
#include "login/messages.h"
#include "Mailbox.h"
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
#elif defined(__SANITIZE_ADDRESS__)
constexpr double patience = 5;
#else
constexpr double patience = 1;
#endif

std::string fault;  // the first one of the log

double worked() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

constexpr int32_t ingot = 1, coin = 4;

void count(Things& things, demo::Role& role, int64_t sign = 1) {
    role.get<demo::Mailbox>();  // the first letter is written when somebody looks
    for (auto [cid, amount] : thingsOf(role.states.rows(), role.record.yb, role.record.gift))
        things[cid] += sign * amount;
}

struct Attacker {
    demo::Server server{Value::object({{"time", startTime}})};
    Socket links[Hostile::links];
    int64_t ids[Hostile::links] = {};
    Things counted;  // nothing before it is asked for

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
        send(Hostile::Trader, 199999, std::string("item 1 100000"));
        send(Hostile::Trader, 100551, std::string("guild"), 0);
    }
    demo::Role& roleOf(Hostile::Link link) { return *server.accounts.findRole(ids[link]); }
    void logIn(Hostile::Link link) {
        connect(link, demo::Door::Gate);
        send(link, 100001, EnterRequest{LoginRequest{nameOf(link), "k", "1", 2, 0}, 2, "", ""});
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
        send(link, 100013, 0);
        send(link, 100014, 1);
        send(link, 100009);
    }
    // The device on which he plays still holds its links.
    void remove(Hostile::Link link) {
        Socket first = std::move(links[link]);
        if (!counted.empty()) count(counted, roleOf(link), -1);
        logIn(link);
        send(link, 100003, 0);
        enter(link);
        if (!counted.empty()) count(counted, roleOf(link));
    }
    // Whoever stands there longest, and isn't his own.
    void fell(Hostile::Link link) {
        constexpr int reach = 12;
        auto& player = roleOf(link).get<demo::Player>();
        if (!player.scene) return;
        for (demo::Living* one : player.scene->near<demo::Living>(player.cell(), reach))
            if (one->master() != &player && one->hp > 0 && one->isFairGame(player))
                return demo::hurt(*one, one->hp, demo::Hurt::Plain, player);
    }
    void arrive(Hostile::Link link) {
        connect(link, link == Hostile::Chat ? demo::Door::Chat : demo::Door::Scene);
        if (link == Hostile::Chat) send(link, 400001, chatEntry(roleOf(Hostile::Veteran).record));
        else send(link, 100018, ids[Hostile::Veteran]);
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
        constexpr int64_t pause = 5;  // the server takes no more than that from one link
        if (!writeFrame(frame, Message{{command}, body}, server.seconds())) return;
        server.advance(pause);
        links[link].send(frame);
        for (Socket& one : links) {
            one.poll();
            one.take(one.received().size());
        }
        server.step();
    }
    void askAgain(Hostile::Link link, int32_t command, const std::string& body) {
        constexpr int forEver = 1000;  // more than all draws that come with the ingots of a case
        for (int times = 0; times < forEver; ++times) {
            Things before, now;
            count(before, roleOf(link));
            send(link, command, body);
            count(now, roleOf(link));
            auto isMoreIn = [](Things& all, const Things& others) {
                return std::ranges::any_of(others, [&](const auto& thing) { return thing.second < all[thing.first]; });
            };
            for (const auto& [cid, amount] : now) before.try_emplace(cid);
            if (!isMoreIn(now, before) || isMoreIn(before, now)) return;
        }
        fault = "command " + std::to_string(command) + " brings something for nothing without an end";
    }
    size_t kept() {
        size_t size = toJson(server.accounts.states.rows()).size();
        server.accounts.eachRole([&](demo::Role& role) { size += toJson(role.states.rows()).size(); });
        return size;
    }
    void nameUnknown(Hostile::Link link, int32_t command) {
        constexpr int32_t times = 25, sword = 101000001;
        constexpr size_t aFew = 250;  // bytes, of what is noted all the same
        for (int32_t time = 0; time < times; ++time) send(link, command, std::string());  // what it keeps by itself
        demo::Bag& bag = roleOf(link).get<demo::Bag>();
        bag.give(sword);
        int32_t ofHis = bag.list(SequenceUtil::sBag).items.back().seq;
        auto grows = [&, number = 1'900'000'000]() mutable {
            size_t before = kept();
            for (int32_t end = number + times; number < end; ++number)
                for (int32_t known : {number, ofHis}) send(link, command, std::array{known, number, number, number});
            return kept() > before + aFew;
        };
        if (grows() && grows())  // once it may be the time that has passed
            fault = "command " + std::to_string(command) + " keeps numbers that mean nothing";
    }
    // All that there is, also in the guild.
    Things things() {
        Things all;
        server.accounts.eachRole([&](demo::Role& role) { count(all, role); });
        for (const demo::Guild& guild : server.get<demo::Guilds>().all) {
            all[coin] += guild.money;
            for (const auto& [slot, item] : guild.store) all[item->cid] += item->counts;
            for (const demo::Guild::Packet& packet : guild.packets) all[ingot] += packet.left;
        }
        return all;
    }
    // Whoever was thrown out comes again.
    void play(const Hostile& one) {
        switch (one.command) {
            case Hostile::Lost: return links[one.link].close();
            case Hostile::Deleted: return remove(one.link);
            case Hostile::Waits: return server.advance(3000);
            case Hostile::Fells: return fell(one.link);
            case Hostile::Passes: return server.advance(Reader(one.body).get<int32_t>() * int64_t{3'600'000});
            case Hostile::Counted: counted = things(); return;
            default: break;
        }
        if (links[one.link].state() != Socket::Connected)
            one.link == Hostile::Scene || one.link == Hostile::Chat ? arrive(one.link) : enter(one.link);
        if (one.command == Hostile::Again || one.command == Hostile::Unknown) {
            auto command = Reader(one.body).get<int32_t>();
            if (one.command == Hostile::Unknown) return nameUnknown(one.link, command);
            return askAgain(one.link, command, one.body.substr(sizeof command));
        }
        send(one.link, one.command, one.body);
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
        if (fault.empty() && !attacker.counted.empty()) fault = changed(attacker.counted, attacker.things());
    }
    Log::send = before;
    return fault;
}

#pragma once
#include "BareClient.h"
#include "Play.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"

// Somebody else on the same server, with a client without a screen, which speaks as the real one does.
template <class Game> struct WithOthers : Game {
    PlayerRecord bring(Client& client, const std::string& account) {
        auto ask = [&](auto command, const auto&... body) {
            client.gate->Send(command, body...);
            int32_t answer = wire::answerTo(command);
            this->until(std::to_string(answer) + " has come", [&] { return client.came.count(answer); });
        };
        client.gate->connect("localhost", this->server->port(demo::Door::Gate));
        this->until("there is a link", [&] { return client.gate->IsConnect(); });
        ask(100001, EnterRequest{{account, "k", "1", 2, 0}, 2, "", "94"});
        ask(100002, NewRole{"云中鹤", 2, 1});
        ask(100013, 0);
        client.gate->Send(100014, 1);
        this->until("he has his record", [&] { return client.came.count(500004); });
        ask(100009);
        return client.read<PlayerRecord>(500004);
    }
};

// Two players on one server.
struct Meeting : WithOthers<Play> {
    std::shared_ptr<Client> second;
    Cell at;  // where he is

    static constexpr int stepTime = 264;  // milliseconds, as a client walks

    void meet() {
        enterGame();
        second = make<Client>();
        auto record = bring(*second, "second");
        id = record.id;
        at = {record.px, record.py};
        until("they see each other", [&] { return seen() && second->came.count(800001); });
    }
    template <class Command, class... T> void ask(const Command& command, const T&... body) {
        int32_t answer = wire::answerTo(command);
        second->came.erase(answer);
        second->gate->Send(command, body...);
        until(std::to_string(answer) + " has come", [&] { return second->came.count(answer); });
    }
    // Cell by cell, each when the last step has ended.
    void go(int dx, int dy, int cells) {
        for (; cells; --cells) {
            at = {at.x + dx, at.y + dy};
            second->gate->Send(100101, PlayerGo{250, {{static_cast<int16_t>(at.x), static_cast<int16_t>(at.y)}}});
            seconds(stepTime / 1000.0);
        }
    }
    User* seen() const { return dynamic_cast<User*>(ThingUtil::getThingById(id)); }

    int64_t id = 0;
};

#pragma once
#include "BareClient.h"
#include "login/messages.h"
#include "Play.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/replication/messages.h"

// Somebody else on the same server, with a client without a screen, which speaks as the real one does.
template <class Game> struct WithOthers : Game {
    PlayerRecord bring(Client& client, const std::string& account) {
        auto ask = [&](auto command, const auto&... body) {
            client.gate->Send(command, body...);
            Incoming answer(command);
            this->until(std::to_string(answer.id) + " has come", [&] { return client.came.count(answer); });
        };
        client.gate->connect("localhost", this->server->port(demo::Door::Gate));
        this->until("there is a link", [&] { return client.gate->IsConnect(); });
        ask(enterGate, EnterRequest{{account, "k", "1", 2, 0}, 2, "", "94"});
        ask(makeRole, NewRole{"云中鹤", 2, 1});
        ask(chooseRole, 0);
        client.gate->Send(chooseLine, 1);
        this->until("he has his record", [&] { return client.came.count(ownRecordCame); });
        ask(beReady);
        return client.read<PlayerRecord>(ownRecordCame);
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
        until("they see each other", [&] { return seen() && second->came.count(userCame); });
    }
    template <class Command, class... T> void ask(const Command& command, const T&... body) {
        Incoming answer(command);
        second->came.erase(answer);
        second->gate->Send(command, body...);
        until(std::to_string(answer.id) + " has come", [&] { return second->came.count(answer); });
    }
    // Cell by cell, each when the last step has ended.
    void go(int dx, int dy, int cells) {
        for (; cells; --cells) {
            at = {at.x + dx, at.y + dy};
            second->gate->Send(goStep, PlayerGo{250, {{static_cast<int16_t>(at.x), static_cast<int16_t>(at.y)}}});
            seconds(stepTime / 1000.0);
        }
    }
    User* seen() const { return dynamic_cast<User*>(ThingUtil::getThingById(id)); }

    int64_t id = 0;
};

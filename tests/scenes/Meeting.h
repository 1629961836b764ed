#pragma once
#include "BareClient.h"
#include "login/messages.h"
#include "Play.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/replication/messages.h"

// Adds other players to a test. They use a client without a screen, which sends the same commands as the real client.
template <class Game> struct WithOthers : Game {
    // Logs a client without a screen in with a new character, and returns the record of the character.
    PlayerRecord bring(Client& client, const std::string& account) {
        auto ask = [&](auto command, const auto&... body) {
            client.gate->Send(command, body...);
            Incoming answer(command);
            this->until(std::to_string(answer.id) + " has come", [&] { return client.came.count(answer); });
        };
        client.gate->connect("localhost", this->server->port(demo::Door::Gate));
        this->until("the client is connected", [&] { return client.gate->IsConnect(); });
        ask(enterGate, EnterRequest{{account, "k", "1", 2, 0}, 2, "", "94"});
        ask(makeRole, NewRole{"云中鹤", 2, 1});
        ask(chooseRole, 0);
        client.gate->Send(chooseLine, 1);
        this->until("the server has sent the character's record", [&] { return client.came.count(ownRecordCame); });
        ask(beReady);
        return client.read<PlayerRecord>(ownRecordCame);
    }
};

// Two players on one server, who see each other. The first one uses the real client.
struct Meeting : WithOthers<Play> {
    std::shared_ptr<Client> second;
    Cell at;  // the cell in which the second player stands

    static constexpr int stepTime = 264;  // how long a step takes, in milliseconds

    void meet() {
        enterGame();
        second = make<Client>();
        auto record = bring(*second, "second");
        id = record.id;
        at = {record.px, record.py};
        until("the players see each other", [&] { return seen() && second->came.count(userCame); });
    }
    // The second player sends a command and waits for the answer.
    template <class Command, class... T> void ask(const Command& command, const T&... body) {
        Incoming answer(command);
        second->came.erase(answer);
        second->gate->Send(command, body...);
        until(std::to_string(answer.id) + " has come", [&] { return second->came.count(answer); });
    }
    // Lets the second player walk this number of cells. Each step changes his place by `dx` and `dy`, and is sent when
    // the last step has ended.
    void go(int dx, int dy, int cells) {
        for (; cells; --cells) {
            at = {at.x + dx, at.y + dy};
            second->gate->Send(goStep, PlayerGo{250, {{static_cast<int16_t>(at.x), static_cast<int16_t>(at.y)}}});
            seconds(stepTime / 1000.0);
        }
    }
    // The second player's character in the client of the first one. Null if the first player doesn't see him.
    User* seen() const { return dynamic_cast<User*>(ThingUtil::getThingById(id)); }

    int64_t id = 0;  // the second player's character
};

#pragma once
#include "base/Maybe.h"
#include "config/Setting.h"
#include "login/messages.h"
#include "Peer.h"
#include "States.h"

#include <array>

namespace demo {

// A character of a player. Each feature stores its data about him in a class of its own, see States:
// role.get<Mailbox>().
class Role : public std::enable_shared_from_this<Role> {
public:
    explicit Role(Server& server) : server(server) {}

    template <class T> T& get() { return states.get<T>(*this); }
    // The data are created when they are first needed, also if the role is const.
    template <class T> const T& get() const { return const_cast<Role*>(this)->get<T>(); }
    // Sends a message to the player's client, if he is in the game. If this happens while a command is answered, the
    // message is sent after the answer.
    template <class... T> void send(MessageWith<T...> message, const T&... body) {
        if (gate) gate->send(message, body...);
    }

    // Ends the game of this player and closes his connections. He has left, or has logged in on another device.
    void leave();

    // The character as the client lists it before the game.
    RoleVO summary() const {
        return {record.id,      record.nickname, record.lvl, record.gender, 0,
                record.sceneId, record.px,       record.py,  lastLoginTime, record.faction};
    }

    Server& server;
    PlayerRecord record;
    int32_t lastLoginTime = 0;
    Maybe<Peer> gate, scene, chat;  // the connections of the client. Null while nobody plays this character
    States<Role> states;
};

// An account of a player, with his characters.
class Account {
public:
    // The two servers that were merged into this one. Players still log in through one of them. The id of a character
    // tells on which server he was created.
    static constexpr std::array<int32_t, 2> servers{1, 2};
    static constexpr int64_t idsOfServer = 100'000;

    std::vector<std::shared_ptr<Role>> rolesOf(int32_t server) const;
    // The server of the character that was played last. For a new account this is the latest server.
    int32_t lastServer() const;

    std::vector<std::shared_ptr<Role>> roles;
    int32_t isp = servers.back();  // the server through which the player has logged in
    SettingsReply settings{1, 1, 2, 1, 0, 1, 50, 50, 1, 1, 1, 1, 1};
    Maybe<Peer> gate;  // the connection through which the player has logged in
};

}  // namespace demo

#pragma once
#include "base/Maybe.h"
#include "config/Setting.h"
#include "login/messages.h"
#include "Peer.h"
#include "States.h"

#include <array>

namespace demo {

// A character. What a feature knows of it is role.get<Mailbox>(), see States.
class Role : public std::enable_shared_from_this<Role> {
public:
    explicit Role(Server& server) : server(server) {}

    template <class T> T& get() { return states.get<T>(*this); }
    template <class T> const T& get() const { return const_cast<Role*>(this)->get<T>(); }  // it is made on first use
    // To the client, as long as one plays this role. It comes behind the answer to the command that is being handled.
    template <class... T> void send(MessageWith<T...> message, const T&... body) {
        if (gate) gate->send(message, body...);
    }

    // He plays no more, or on another link: all that his client has opened ends.
    void leave();

    RoleVO summary() const {
        return {record.id,      record.nickname, record.lvl, record.gender, 0,
                record.sceneId, record.px,       record.py,  lastLoginTime, record.faction};
    }

    Server& server;
    PlayerRecord record;
    int32_t lastLoginTime = 0;
    Maybe<Peer> gate, scene, chat;
    States<Role> states;
};

class Account {
public:
    // They were merged into this world, and players still come in through their own one. The ids of characters tell
    // theirs.
    static constexpr std::array<int32_t, 2> servers{1, 2};
    static constexpr int64_t idsOfServer = 100'000;

    std::vector<std::shared_ptr<Role>> rolesOf(int32_t server) const;
    int32_t lastServer() const;  // on which he has played; who is new is of the latest

    std::vector<std::shared_ptr<Role>> roles;
    int32_t isp = servers.back();  // the server through which he has come
    SettingsReply settings{1, 1, 2, 1, 0, 1, 50, 50, 1, 1, 1, 1, 1};
    Maybe<Peer> gate;
};

}  // namespace demo

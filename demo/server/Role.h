#pragma once
#include "app/Setting.h"
#include "login/messages.h"
#include "Peer.h"
#include "saved.h"

#include <functional>
#include <map>
#include <memory>

namespace demo {

// A character. What a feature knows of it is kept here: role.get<Mailbox>() makes a Mailbox(role) on first use. One that
// has a name, `static constexpr const char* saved = "mailbox"`, is there again tomorrow, with what its body() names.
class Role {
public:
    explicit Role(Server& server) : server(server) {}

    template <class T> T& get() {
        static const char key = 0;
        auto& kept = kept_[&key];
        if (!kept) {
            auto made = std::make_shared<T>(*this);
            if constexpr (requires { T::saved; }) {
                if (auto row = saved_.find(T::saved); row != saved_.end()) fromRow(row->second, *made);
                save_[T::saved] = [state = made.get()] { return toRow(*state); };
            }
            kept = std::move(made);
        }
        return *static_cast<T*>(kept.get());
    }
    // All that is kept, by its names.
    Value states();
    void states(const Value& rows);

    // To the client, as long as one plays this role. It comes behind the answer to the command that is being handled.
    template <class... T> void send(int32_t id, const T&... body) {
        if (gate) gate->send(id, body...);
    }

    RoleVO summary() const {
        return {record.id,      record.nickname, record.lvl, record.gender, 0,
                record.sceneId, record.px,       record.py,  lastLoginTime, record.faction};
    }

    Server& server;
    PlayerRecord record;
    int32_t lastLoginTime = 0;
    Peer *gate = nullptr, *scene = nullptr, *chat = nullptr;

private:
    std::map<const void*, std::shared_ptr<void>> kept_;
    std::map<std::string, Value> saved_;                   // from the file, until somebody asks for it
    std::map<std::string, std::function<Value()>> save_;
};

class Account {
public:
    std::vector<std::shared_ptr<Role>> roles;
    SettingsReply settings{1, 1, 1, 1, 0, 1, 50, 50, 1, 1, 1, 1, 1};
    Peer* gate = nullptr;
};

}  // namespace demo

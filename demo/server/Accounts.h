#pragma once
#include "Role.h"

namespace demo {

// Who may play whom. Kept in a file, so that a character is still there tomorrow.
class Accounts {
public:
    // Without a file they last as long as the server runs.
    Accounts(Server& server, std::string file);
    void save();

    Account& operator[](const std::string& name) { return all_[name]; }
    std::shared_ptr<Role> findRole(int64_t id) const;
    std::shared_ptr<Role> findRole(const std::string& nickname) const;
    template <class F> void eachRole(F f) const {
        for (const auto& [name, account] : all_)
            for (const auto& role : account.roles) f(*role);
    }
    Role& createRole(Account& account, const NewRole& wanted);
    // Nobody sends to it any more.
    void leave(const Peer& peer);

    States<Server> states;  // what features know of the whole server: server.get<Guilds>()

private:
    template <class F> std::shared_ptr<Role> find(F holds) const;

    Server& server_;
    std::string file_;
    std::map<std::string, Account> all_;
    int64_t lastId_ = 200000;
};

}  // namespace demo

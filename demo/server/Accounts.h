#pragma once
#include "Role.h"

#include <future>

namespace demo {

// Who may play whom. Kept in a file, so that a character is still there tomorrow.
class Accounts {
public:
    // Without a file they last as long as the server runs.
    Accounts(Server& server, const std::string& file);
    bool save();  // at once; false when the file couldn't be written
    // Soon, and once a minute while somebody plays. Nobody waits for the disk.
    void saveSoon();
    void step();

    Account& operator[](const std::string& name) { return all_[name]; }
    Account* find(const std::string& name);  // nothing when nobody has used that name
    Maybe<Role> findRole(int64_t id) const;
    Maybe<Role> findRole(const std::string& nickname) const;
    template <class F> void eachRole(F f) const {
        for (const auto& [name, account] : all_)
            for (const auto& role : account.roles) f(*role);
    }
    Role& createRole(Account& account, const NewRole& wanted);
    // Nobody sends to it any more. Accounts are kept for their characters: who made none is forgotten.
    void leave(const Peer& peer);

    States<Server> states;  // what features know of the whole server: server.get<Guilds>()

private:
    int64_t newId(int32_t isp);
    template <class F> Maybe<Role> findIf(F holds) const;
    void write();
    void finish();
    void warnPlayers();

    Server& server_;
    std::string file_;
    std::shared_ptr<void> lock_;  // on the file: a second server would write over what this one knows
    std::future<bool> writing_;
    int64_t savesAt_ = 0;
    bool isChanged_ = false, isWritten_ = true;
    std::map<std::string, Account> all_;
    static constexpr int64_t firstId = 200'000;
    int64_t lastId_ = firstId;  // no number is given twice: friends and guilds know a deleted character by his
};

}  // namespace demo

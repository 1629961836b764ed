#pragma once
#include "Role.h"

#include <future>

namespace demo {

// The accounts of all players, with their characters. They are saved in a file, so that they are still there after the
// next start of the server.
class Accounts {
public:
    // If `file` is empty, the accounts only last until the server ends.
    Accounts(Server& server, const std::string& file);
    // Writes the file and waits for the disk. Returns false if the file couldn't be written.
    bool save();
    // Writes the file in the background, within the next second or as soon as the file is free.
    void saveSoon();
    // Has to be called regularly. Writes the file in the background once a minute while somebody plays.
    void step();

    // The account with this name. It is created if it doesn't exist yet.
    Account& operator[](const std::string& name) { return all_[name]; }
    Account* find(const std::string& name);  // null if there is no account with this name
    // The character with this id or name, also if nobody plays him now. Null if there is none.
    Maybe<Role> findRole(int64_t id) const;
    Maybe<Role> findRole(const std::string& nickname) const;
    // Calls `f` for all characters, also for those that nobody plays now.
    template <class F> void eachRole(F f) const {
        for (const auto& [name, account] : all_)
            for (const auto& role : account.roles) f(*role);
    }
    Role& createRole(Account& account, const NewRole& wanted);
    // Removes the pointers to a connection that has ended. An account without characters is deleted with its last
    // connection.
    void leave(const Peer& peer);

    States<Server> states;  // data of features that concern the whole server: server.get<Guilds>()

private:
    int64_t newId(int32_t isp);
    template <class F> Maybe<Role> findIf(F isWanted) const;
    void readAccounts(const Value& rows);
    void startWriting();
    void finishWriting();
    void warnPlayers();

    Server& server_;
    std::string file_;
    std::shared_ptr<void> lock_;  // locks the file: a second server would overwrite the changes of this one
    std::future<bool> writing_;   // whether the file could be written
    int64_t savesAt_ = 0;         // the time of the next save, in milliseconds
    bool isChanged_ = false, isWritten_ = true;
    std::map<std::string, Account> all_;
    static constexpr int64_t firstId = 200'000;
    int64_t lastId_ =
        firstId;  // ids are never used again, because friends and guilds still store the id of a deleted character
};

}  // namespace demo

#pragma once
#include "features/guild/messages.h"
#include "gamedata/ItemRecord.h"
#include "Server.h"
#include "Shared.h"

#include <map>

namespace demo {

// A guild of players (行会).
struct Guild {
    enum Post { Leader, Deputy, Elder, Member };

    int64_t id = 0;
    std::string name, notice;
    int64_t leader = 0, money = 0;
    Shared<int32_t> lvl = 1;
    int32_t storeLevel = 0;
    bool isOpen = true;                     // players can join without being accepted
    std::map<int64_t, int32_t> posts;       // the posts of all members, by their ids
    std::map<int64_t, int32_t> applicants;  // the time at which each player has asked to join, by his id
    std::vector<GuildLine> journal, packetJournal;

    // A red packet: ingots that a member gives to the others.
    struct Packet {
        GuildPacket shown;
        int32_t left = 0, shares = 0;  // the remaining ingots, and how many members can still take a share
        std::vector<int64_t> taken;
        int64_t giver = 0;  // gets the remaining ingots back when the packet ends
    };
    std::vector<Packet> packets;
    std::map<int32_t, Shared<ItemRecord>> store;  // the common store, by the number of the slot

    std::map<int64_t, int32_t> allies, enemies;  // other guilds, by their ids, with the time at which this has begun
    std::vector<GuildAsking> asking;             // guilds that ask for an alliance
};

// All guilds of the server: server.get<Guilds>().
class Guilds {
public:
    static constexpr const char* saved = "guilds";
    explicit Guilds(Server& server) : server(server) {}
    template <class S> void body(S& s) { s(all, lastPacket); }

    // The guild with this id or name. Null if there is none.
    Maybe<Guild> find(int64_t id);
    Maybe<Guild> find(const std::string& name);
    // The guild of the player. Throws Refused{} if he is in none.
    Guild& of(const Role& role);
    // The guild of the player. Throws Refused{} if he is in none, or if his post in it is lower than `lowest`.
    Guild& ledBy(const Role& role, int32_t lowest = Guild::Deputy);
    // Calls `f` for all members who are in the game.
    template <class F> void eachMember(const Guild& guild, F f) {
        for (const auto& [id, post] : guild.posts)
            if (auto role = server.accounts.findRole(id); role && role->gate) f(*role);
    }

    void join(Guild& guild, Role& role, int32_t post);
    void leave(Role& role);
    void note(Guild& guild, const std::string& markup);  // adds a line to the guild's journal
    void tellMembers(const Guild& guild);                // lets the clients of all members ask for the guild's new data
    // Ends all alliances and enmities of a guild that is dissolved, and all requests for them.
    void endTies(Guild& guild);

    Server& server;
    std::vector<Guild> all;
    int32_t lastPacket = 0;

private:
    static void tellNear(Role& role);
};

// A player's contribution to his guild, and the levels of the guild's buildings that strengthen him.
struct GuildMembership {
    static constexpr const char* saved = "guild";
    explicit GuildMembership(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(points, buildings, shakes, best, day, shookIn); }
    void give(int32_t change);  // adds points of contribution. A negative number takes some

    Role& role;
    int32_t points = 0;                    // of contribution
    std::map<int32_t, int32_t> buildings;  // their levels, by the number of the building
    // How often he has rolled the dice in today's contest of the guild, and his points.
    int32_t shakes = 0, best = 0, day = 0;
    int64_t shookIn = 0;  // the guild for which this result counts
};

}  // namespace demo

#pragma once
#include "features/guild/messages.h"
#include "gamedata/ItemRecord.h"
#include "Server.h"
#include "Shared.h"

#include <map>

namespace demo {

struct Guild {
    enum Post { Leader, Deputy, Elder, Member };

    int64_t id = 0;
    std::string name, notice;
    int64_t leader = 0, money = 0;
    Shared<int32_t> lvl = 1;
    int32_t storeLevel = 0;
    bool isOpen = true;                     // whoever asks may join
    std::map<int64_t, int32_t> posts;       // of all members, by their roles
    std::map<int64_t, int32_t> applicants;  // and since when
    std::vector<GuildLine> journal, packetJournal;

    struct Packet {
        GuildPacket shown;
        int32_t left = 0, shares = 0;  // ingots, and how many may still take some
        std::vector<int64_t> taken;
        int64_t giver = 0;  // who has back what is left of it
    };
    std::vector<Packet> packets;
    std::map<int32_t, Shared<ItemRecord>> store;  // by the numbers of the slots

    std::map<int64_t, int32_t> allies, enemies;  // other guilds, and since when
    std::vector<GuildAsking> asking;             // those that want to be allies
};

// All guilds of the server: server.get<Guilds>().
class Guilds {
public:
    static constexpr const char* saved = "guilds";
    explicit Guilds(Server& server) : server(server) {}
    template <class S> void body(S& s) { s(all, lastPacket); }

    Maybe<Guild> find(int64_t id);
    Maybe<Guild> find(const std::string& name);
    Guild& of(const Role& role);  // throws when he is in none
    // Throws as well when his post isn't high enough.
    Guild& ledBy(const Role& role, int32_t lowest = Guild::Deputy);
    // Everybody who plays now.
    template <class F> void eachMember(const Guild& guild, F f) {
        for (const auto& [id, post] : guild.posts)
            if (auto role = server.accounts.findRole(id); role && role->gate) f(*role);
    }

    void join(Guild& guild, Role& role, int32_t post);
    void leave(Role& role);
    void note(Guild& guild, const std::string& markup);
    void tellMembers(const Guild& guild);
    // Its allies and enemies hear that it is none any more, and whoever has asked it or was asked.
    void endTies(Guild& guild);

    Server& server;
    std::vector<Guild> all;
    int32_t lastPacket = 0;

private:
    static void tellNear(Role& role);
};

// What a member has done, and what the buildings have made of him.
struct GuildMembership {
    static constexpr const char* saved = "guild";
    explicit GuildMembership(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(points, buildings, shakes, best, day, shookIn); }
    void give(int32_t change);  // or take

    Role& role;
    int32_t points = 0;
    std::map<int32_t, int32_t> buildings;
    int32_t shakes = 0, best = 0, day = 0;
    int64_t shookIn = 0;  // the guild for which his points count
};

}  // namespace demo

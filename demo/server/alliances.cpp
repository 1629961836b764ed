// Alliances and wars between guilds. Both end after a day, and so does the request for an alliance.
#include "base/lists.h"
#include "base/maps.h"
#include "features/chat/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "Guilds.h"
#include "OnCommand.h"

namespace alliances {

using namespace demo;

enum Refusal { noGuild = -2604, notAllowed = -2606, alreadyAnswered = -2608, atWar = -2677 };
constexpr int32_t daySeconds = 86400;
constexpr int32_t hasEnded = 0, hasBegun = 1;  // the states that the messages report

// A kind of relation between two guilds: an alliance or a war.
struct Relation {
    std::map<int64_t, int32_t> Guild::*guilds;         // the other guilds, and the second in which it began
    Push<void(int32_t state, int64_t guild)> message;  // tells the members of both guilds about a change
    const char* journalText = "";
};
constexpr Relation alliance{&Guild::allies, allianceChanged, "结成了同盟"}, war{&Guild::enemies, warChanged, "开战了"};

Guilds& guilds(const Role& role) { return role.server.get<Guilds>(); }

// Returns the guild with this id. Refuses the player's own guild.
Guild& otherGuild(const Role& role, int64_t id) {
    auto guild = guilds(role).find(id);
    if (!guild) throw Refused{noGuild};
    if (id == role.record.familyId) throw Refused{notAllowed};
    return *guild;
}

// True if something that began in the second `since` hasn't ended, and the other guild still exists.
bool isValid(const Role& role, int64_t guild, int32_t since) {
    return since + daySeconds > role.server.seconds() && guilds(role).find(guild);
}

// Removes allies or enemies whose time is over, and returns the others.
std::vector<GuildSince> removeEnded(const Role& role, std::map<int64_t, int32_t>& relatedGuilds) {
    std::erase_if(relatedGuilds, [&](const auto& entry) { return !isValid(role, entry.first, entry.second); });
    std::vector<GuildSince> remaining;
    for (auto [id, since] : relatedGuilds) remaining.push_back({id, since});
    return remaining;
}

// Removes requests for an alliance that the guild hasn't answered within a day, and returns the others.
const std::vector<GuildAsking>& removeOldRequests(const Role& role, Guild& guild) {
    std::erase_if(guild.asking, [&](const GuildAsking& request) { return !isValid(role, request.id, request.time); });
    return guild.asking;
}

// The requests that the player's guild has received and sent.
GuildAskings requestsOf(const Role& role) {
    GuildAskings requests;
    requests.came = removeOldRequests(role, guilds(role).of(role));
    for (Guild& guild : guilds(role).all)
        for (const GuildAsking& request : removeOldRequests(role, guild))
            if (request.id == role.record.familyId) requests.sent.push_back({guild.id, request.time, guild.name, {}});
    return requests;
}

void tellBothGuilds(Guilds& guilds, const Guild& first, const Guild& second, const Relation& relation, int32_t state) {
    guilds.eachMember(first, [&](Role& member) { member.send(relation.message, state, second.id); });
    guilds.eachMember(second, [&](Role& member) { member.send(relation.message, state, first.id); });
}

void end(Guilds& guilds, Guild& first, Guild& second, const Relation& relation) {
    (first.*relation.guilds).erase(second.id);
    (second.*relation.guilds).erase(first.id);
    tellBothGuilds(guilds, first, second, relation, hasEnded);
}

// Runs a day after an alliance or a war has begun, and ends it, unless it has begun again since then.
void endAfterDay(Server& server, int64_t firstId, int64_t secondId, bool isWar) {
    auto& guilds = server.get<Guilds>();
    const Relation& relation = isWar ? war : alliance;
    Guild *first = guilds.find(firstId), *second = guilds.find(secondId);
    if (!first || !second) return;
    const int32_t* since = findIn(first->*relation.guilds, secondId);
    bool hasBegunAgain = since && *since + daySeconds > server.seconds();
    if (!hasBegunAgain) end(guilds, *first, *second, relation);
}

// Runs a day after a request for an alliance. If it wasn't answered, it is removed, and both guilds are told.
void endRequest(Server& server, int64_t senderId, int64_t receiverId) {
    auto& guilds = server.get<Guilds>();
    Guild *sender = guilds.find(senderId), *receiver = guilds.find(receiverId);
    if (!sender || !receiver) return;
    auto isOver = [&](const GuildAsking& request) {
        return request.id == senderId && request.time + daySeconds <= server.seconds();
    };
    if (std::erase_if(receiver->asking, isOver)) tellBothGuilds(guilds, *sender, *receiver, alliance, hasEnded);
}

// Begins an alliance or a war. Requests for an alliance between the two guilds are removed.
void begin(Role& role, Guild& first, Guild& second, const Relation& relation) {
    std::erase_if(first.asking, [&](const GuildAsking& request) { return request.id == second.id; });
    std::erase_if(second.asking, [&](const GuildAsking& request) { return request.id == first.id; });
    int32_t now = role.server.seconds();
    (first.*relation.guilds)[second.id] = now;
    (second.*relation.guilds)[first.id] = now;
    tellBothGuilds(guilds(role), first, second, relation, hasBegun);
    guilds(role).note(first, "与行会" + second.name + relation.journalText);
    guilds(role).note(second, "与行会" + first.name + relation.journalText);
    bool isWar = &relation == &war;
    role.server.after(daySeconds * 1000ll, first.id, second.id, isWar, endAfterDay);
}

const OnCommand requests(listAllianceRequests, [](Role& role) { return requestsOf(role); });
const OnCommand allies(listAllies, [](Role& role) { return removeEnded(role, guilds(role).of(role).allies); });
const OnCommand enemies(listEnemies, [](Role& role) { return removeEnded(role, guilds(role).of(role).enemies); });

// Asks another guild for an alliance. The leader and the deputies of that guild are notified.
const OnCommand ask(Events::s_tongmeng, [](Role& role, int64_t id) {
    Guild &ownGuild = guilds(role).ledBy(role), &guild = otherGuild(role, id);
    if (ownGuild.enemies.count(id)) throw Refused{atWar};
    bool hasAsked = findIn(removeOldRequests(role, guild), ownGuild.id, &GuildAsking::id);
    if (hasAsked) return;
    guild.asking.push_back({ownGuild.id, role.server.seconds(), ownGuild.name, role.record.nickname});
    role.server.after(daySeconds * 1000ll, ownGuild.id, id, endRequest);
    guilds(role).eachMember(guild, [&](Role& member) {
        if (guild.posts[member.record.id] <= Guild::Deputy) member.send(allianceRequested);
    });
});

const OnCommand answer(answerAlliance, [](Role& role, int64_t id, int32_t accepts) {
    Guild& ownGuild = guilds(role).ledBy(role);
    removeOldRequests(role, ownGuild);
    Guild& guild = otherGuild(role, id);
    auto isFromGuild = [&](const GuildAsking& request) { return request.id == id; };
    bool hasRequest = std::erase_if(ownGuild.asking, isFromGuild) > 0;
    if (!hasRequest) throw Refused{alreadyAnswered};
    if (accepts) begin(role, ownGuild, guild, alliance);
    else tellBothGuilds(guilds(role), ownGuild, guild, alliance, hasEnded);
});

// Declares war on another guild, which also ends an alliance with it.
const OnCommand declare(Events::s_xuanzhan, [](Role& role, int64_t id) {
    constexpr int32_t inChat = 6, warNotice = 796;
    Guild &ownGuild = guilds(role).ledBy(role), &enemy = otherGuild(role, id);
    if (ownGuild.allies.count(id)) end(guilds(role), ownGuild, enemy, alliance);
    begin(role, ownGuild, enemy, war);
    guilds(role).eachMember(enemy, [&](Role& member) {
        if (member.chat) member.chat->send(chatNoticeCame, inChat, warNotice, ownGuild.name);
    });
});

// True if the first guild has asked the second one for an alliance.
bool hasAsked(const Guild& first, const Guild& second) { return findIn(second.asking, first.id, &GuildAsking::id); }

}  // namespace alliances

// Ends all alliances and wars of a guild that is dissolved. If it has an open request for an alliance with another
// guild, both guilds are told that there will be none.
void demo::Guilds::endTies(Guild& guild) {
    using namespace alliances;
    for (Guild& other : all) {
        bool isRequested = hasAsked(guild, other) || hasAsked(other, guild);
        if (isRequested || other.allies.contains(guild.id)) end(*this, guild, other, alliance);
        if (other.enemies.contains(guild.id)) end(*this, guild, other, war);
    }
}

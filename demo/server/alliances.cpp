// Guilds that are allied with each other, and those at war. Both last for a day, as the request for an alliance does.
#include "base/lists.h"
#include "features/chat/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "Guilds.h"
#include "OnCommand.h"

namespace alliances {

using namespace demo;

enum Refusal { noGuild = -2604, notAllowed = -2606, alreadyAnswered = -2608, atWar = -2677 };
constexpr int32_t day = 86400, ends = 0, begins = 1;

// What two guilds are to each other, and the message by which both hear of it.
struct Tie {
    std::map<int64_t, int32_t> Guild::*guilds;
    Push<void(int32_t state, int64_t guild)> message;
    const char* name = "";  // for the journals
};
constexpr Tie alliance{&Guild::allies, allianceChanged, "结成了同盟"}, war{&Guild::enemies, warChanged, "开战了"};

Guilds& guilds(const Role& role) { return role.server.get<Guilds>(); }

Guild& other(const Role& role, int64_t id) {
    auto guild = guilds(role).find(id);
    if (!guild) throw Refused{noGuild};
    if (id == role.record.familyId) throw Refused{notAllowed};
    return *guild;
}

bool lasts(const Role& role, int64_t guild, int32_t since) {
    return since + day > role.server.seconds() && guilds(role).find(guild);
}

std::vector<GuildSince> lasting(const Role& role, std::map<int64_t, int32_t>& all) {
    std::erase_if(all, [&](const auto& one) { return !lasts(role, one.first, one.second); });
    std::vector<GuildSince> told;
    for (auto [id, since] : all) told.push_back({id, since});
    return told;
}

const std::vector<GuildAsking>& lastingRequests(const Role& role, Guild& guild) {
    std::erase_if(guild.asking, [&](const GuildAsking& asking) { return !lasts(role, asking.id, asking.time); });
    return guild.asking;
}

GuildAskings askingsOf(const Role& role) {
    GuildAskings all;
    all.came = lastingRequests(role, guilds(role).of(role));
    for (Guild& guild : guilds(role).all)
        for (const GuildAsking& asking : lastingRequests(role, guild))
            if (asking.id == role.record.familyId) all.sent.push_back({guild.id, asking.time, guild.name, {}});
    return all;
}
void tell(Guilds& guilds, const Guild& one, const Guild& another, const Tie& tie, int32_t state) {
    guilds.eachMember(one, [&](Role& member) { member.send(tie.message, state, another.id); });
    guilds.eachMember(another, [&](Role& member) { member.send(tie.message, state, one.id); });
}

void end(Guilds& guilds, Guild& one, Guild& another, const Tie& tie) {
    (one.*tie.guilds).erase(another.id);
    (another.*tie.guilds).erase(one.id);
    tell(guilds, one, another, tie, ends);
}

void endWhenOver(Server& server, int64_t one, int64_t another, bool isWar) {
    auto& guilds = server.get<Guilds>();
    const Tie& tie = isWar ? war : alliance;
    Guild *own = guilds.find(one), *other = guilds.find(another);
    if (!own || !other) return;
    auto since = (own->*tie.guilds).find(another);
    bool isAnew = since != (own->*tie.guilds).end() && since->second + day > server.seconds();
    if (!isAnew) end(guilds, *own, *other, tie);
}

// Nobody has answered it.
void endRequest(Server& server, int64_t from, int64_t to) {
    auto& guilds = server.get<Guilds>();
    Guild *own = guilds.find(from), *asked = guilds.find(to);
    if (!own || !asked) return;
    auto isOver = [&](const GuildAsking& one) { return one.id == from && one.time + day <= server.seconds(); };
    if (std::erase_if(asked->asking, isOver)) tell(guilds, *own, *asked, alliance, ends);
}

// It settles what either has asked for.
void begin(Role& role, Guild& one, Guild& another, const Tie& tie) {
    std::erase_if(one.asking, [&](const GuildAsking& known) { return known.id == another.id; });
    std::erase_if(another.asking, [&](const GuildAsking& known) { return known.id == one.id; });
    (one.*tie.guilds)[another.id] = (another.*tie.guilds)[one.id] = role.server.seconds();
    tell(guilds(role), one, another, tie, begins);
    guilds(role).note(one, "与行会" + another.name + tie.name);
    guilds(role).note(another, "与行会" + one.name + tie.name);
    role.server.after(day * 1000ll, one.id, another.id, &tie == &war, endWhenOver);
}

const OnCommand requests(listAllianceRequests, [](Role& role) { return askingsOf(role); });
const OnCommand allies(listAllies, [](Role& role) { return lasting(role, guilds(role).of(role).allies); });
const OnCommand enemies(listEnemies, [](Role& role) { return lasting(role, guilds(role).of(role).enemies); });

const OnCommand ask(Events::s_tongmeng, [](Role& role, int64_t id) {
    Guild &own = guilds(role).ledBy(role), &guild = other(role, id);
    if (own.enemies.count(id)) throw Refused{atWar};
    auto isOwn = [&](const GuildAsking& known) { return known.id == own.id; };
    if (any(lastingRequests(role, guild), isOwn)) return;
    guild.asking.push_back({own.id, role.server.seconds(), own.name, role.record.nickname});
    role.server.after(day * 1000ll, own.id, id, endRequest);
    guilds(role).eachMember(guild, [&](Role& member) {
        if (guild.posts[member.record.id] <= Guild::Deputy) member.send(allianceRequested);
    });
});

const OnCommand answer(answerAlliance, [](Role& role, int64_t id, int32_t accepts) {
    Guild& own = guilds(role).ledBy(role);
    lastingRequests(role, own);
    Guild& guild = other(role, id);
    if (!std::erase_if(own.asking, [&](const GuildAsking& known) { return known.id == id; }))
        throw Refused{alreadyAnswered};
    if (accepts) begin(role, own, guild, alliance);
    else tell(guilds(role), own, guild, alliance, ends);
});

const OnCommand declare(Events::s_xuanzhan, [](Role& role, int64_t id) {
    Guild &own = guilds(role).ledBy(role), &guild = other(role, id);
    if (own.allies.count(id)) end(guilds(role), own, guild, alliance);
    begin(role, own, guild, war);
    guilds(role).eachMember(guild, [&](Role& member) {
        constexpr int32_t inChat = 6, warNotice = 796;
        if (member.chat) member.chat->send(chatNoticeCame, inChat, warNotice, own.name);
    });
});

bool asks(const Guild& one, const Guild& another) {
    return any(another.asking, [&](const GuildAsking& asking) { return asking.id == one.id; });
}

}  // namespace alliances

void demo::Guilds::endTies(Guild& guild) {
    using namespace alliances;
    for (Guild& other : all) {
        bool isInTalks = asks(guild, other) || asks(other, guild);
        if (isInTalks || other.allies.contains(guild.id)) end(*this, guild, other, alliance);
        if (other.enemies.contains(guild.id)) end(*this, guild, other, war);
    }
}

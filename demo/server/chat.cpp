#include "features/chat/messages.h"

#include "gamedata/playerOf.h"
#include "OnCommand.h"
#include "Server.h"
#include "Team.h"

#include <set>

// The chat's server: whoever speaks is heard on his channel, himself included.

namespace chat {

using namespace demo;

constexpr int32_t notThere = -1501;

// The items that were shown last, by the ids under which players ask for them.
struct Shown {
    static constexpr bool passes = true;
    static constexpr size_t most = 1000;

    int32_t add(const ShownItem& item) {
        items.emplace(++lastId, item);
        if (items.size() > most) items.erase(items.begin());
        return lastId;
    }

    std::map<int32_t, ShownItem> items;
    int32_t lastId = 0;
};

// What players tell of their teams: nobody hears another one's by naming its leader.
struct InTeam {
    static constexpr bool passes = true;
    std::string leader;
};

// Whoever plays says here who he is, and where he stands: who isn't near him doesn't know that.
bool isHimself(Role& role, const ChatEnterGame& who) {
    constexpr int slack = 5;  // cells that he may have gone meanwhile
    const PlayerRecord& record = role.record;
    return record.nickname == who.nickname && record.lvl == who.lvl && record.sceneId == who.sceneId &&
           Scene::isNear(role.get<Player>().cell(), {who.px, who.py}, slack);
}
// But somebody near him does. A client that was turned away comes again after three seconds: of two who come within
// that time neither is believed, and who was alone for longer stays.
const OnCommand enter(joinChat, [](Peer& peer, const ChatEnterGame& who) {
    constexpr int64_t soonest = 2500, latest = 5000;
    auto role = peer.server.accounts.findRole(who.id);
    if (!role || !role->gate || !isHimself(*role, who)) return peer.drop();
    int64_t now = peer.server.now(), alone = now - role->gate->claimed;
    if (role->chat && alone > latest) return peer.drop();
    role->gate->claimed = now;
    if (auto other = std::exchange(role->chat, nullptr)) {
        other->drop();
        return peer.drop();
    }
    if (alone < soonest) return peer.drop();
    peer.role = role->shared_from_this();
    role->chat = &peer;
    role->get<InTeam>() = {};
});

const OnCommand team(tellChatTeam, [](Role& role, const std::string& leader) {
    role.get<InTeam>().leader = leader;
    return NoAnswer{};
});
// The server knows all this already.
const OnCommand scene(tellChatScene, [](Role&, int32_t) { return NoAnswer{}; });
const OnCommand guild(tellChatGuild, [](Role&, const std::string&) { return NoAnswer{}; });
const OnCommand level(tellChatLevel, [](Role&, const ChatLevel&) { return NoAnswer{}; });
const OnCommand name(tellChatName, [](Role&, const std::string&) { return NoAnswer{}; });

// More than anybody could read would throw others off their lines.
struct Speech {
    static constexpr bool passes = true;
    Pace pace;
};
void checkPace(Role& role) {
    constexpr int32_t tooFast = -102;
    constexpr int64_t pause = 250;
    if (!role.get<Speech>().pace.allows(role.server.now(), pause)) throw Refused{tooFast};
}

// `channel` is the number of the speaker's command.
bool hears(Role& listener, Role& speaker, int32_t channel) {
    const PlayerRecord &a = listener.record, &b = speaker.record;
    const std::string& leader = speaker.get<InTeam>().leader;
    bool isTold = !leader.empty() && leader == listener.get<InTeam>().leader;
    if (&listener == &speaker || channel == sayToWorld.id) return true;
    if (channel == sayToGuild.id) return a.familyId && a.familyId == b.familyId;
    if (channel == sayToTeam.id) return isTold && Team::of(speaker) == Team::of(listener);
    return channel == sayNearby.id && a.sceneId == b.sceneId;
}

// What he says goes out with who he is in its head.
template <class Body> void say(Role& speaker, Role& listener, Incoming reply, const Body& body) {
    if (!listener.chat) return;
    Writer writer;
    writer(body);
    const PlayerRecord& record = speaker.record;
    listener.chat->send(Message{{reply.id, 0, static_cast<int32_t>(record.id), static_cast<int32_t>(record.id >> 32),
                                 record.lvl * 1000 + record.vip * 10 + 1},
                                writer.bytes});
}

template <class Body> NoAnswer sayToAll(Role& speaker, int32_t channel, Incoming reply, const Body& body) {
    speaker.server.accounts.eachRole([&](Role& listener) {
        if (hears(listener, speaker, channel)) say(speaker, listener, reply, body);
    });
    return {};
}

template <int32_t channel> constexpr auto speak = [](Role& role, const std::string& text) {
    checkPace(role);
    return sayToAll(role, channel, Incoming(wire::answerTo(channel)),
                    Spoken{role.record.faction, role.record.gender, role.record.nickname, text});
};
const OnCommand toWorld(sayToWorld, speak<sayToWorld.id>), toGuild(sayToGuild, speak<sayToGuild.id>),
    toTeam(sayToTeam, speak<sayToTeam.id>), near(sayNearby, speak<sayNearby.id>);

// Sides speak over the game's own link.
const OnCommand toCamp(speakInCamp, [](Role& role, const CampSpeech& speech) {
    checkPace(role);
    const PlayerRecord& own = role.record;
    CampSpoken said{speech.scope, own.id, own.gender, own.vip, own.lvl, own.nickname, speech.cont};
    role.server.accounts.eachRole([&](Role& other) {
        if (!speech.scope || sideOf(other.record.id) == sideOf(own.id)) other.send(speakInCamp, said);
    });
    return NoAnswer{};
});

struct Whispers {
    static constexpr bool passes = true;
    std::set<int64_t> with;
};

Maybe<Role> partnerOf(Role& speaker, const std::string& name) {
    auto partner = speaker.server.accounts.findRole(name);
    if (!partner || !partner->chat) throw Refused{notThere};
    speaker.get<Whispers>().with.insert(partner->record.id);
    partner->get<Whispers>().with.insert(speaker.record.id);
    return partner;
}

const OnCommand whisper(sayPrivately, [](Role& role, const std::string& to, const std::string& text) {
    checkPace(role);
    auto partner = partnerOf(role, to);
    Whispered said{role.record.faction, role.record.gender, role.record.nickname, to, text};
    say(role, *partner, sayPrivately, said);
    if (partner != &role) say(role, role, sayPrivately, said);
    return NoAnswer{};
});

const OnCommand show(showItems, [](Role& role, const FlauntSpeech& speech) {
    checkPace(role);
    const PlayerRecord& record = role.record;
    int32_t reply = wire::answerTo(speech.command);
    FlauntSpoken said{reply, 0, 0, speech.otherName, record.faction, record.gender, record.nickname, speech.cont, {}};
    for (const ShownItem& item : speech.items) said.items.push_back({role.server.get<Shown>().add(item), item.cid});
    if (speech.command != sayPrivately.id) return sayToAll(role, speech.command, showItems, said);
    say(role, *partnerOf(role, speech.otherName), showItems, said);
    say(role, role, showItems, said);
    return NoAnswer{};
});

const OnCommand shown(askShownItem, [](Role& role, int32_t id) {
    const auto& items = role.server.get<Shown>().items;
    auto item = items.find(id);
    if (item == items.end()) throw Refused{notThere};
    return item->second;
});

}  // namespace chat

bool demo::whispersWith(Role& role, int64_t id) { return role.get<chat::Whispers>().with.contains(id); }

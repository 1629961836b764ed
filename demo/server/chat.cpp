// The chat server: it sends what a player says to all players who hear the channel, including himself.
#include "features/chat/messages.h"
#include "gamedata/playerOf.h"
#include "OnCommand.h"
#include "Server.h"
#include "Team.h"

#include <set>

namespace chat {

using namespace demo;

constexpr int32_t notOnline = -1501;

// The latest items that players have shown in the chat. Other players ask for them by id.
struct ShownItems {
    static constexpr bool passes = true;
    static constexpr size_t most = 1000;

    int32_t add(const ShownItem& item) {
        ++lastId;
        items.emplace(lastId, item);
        if (items.size() > most) items.erase(items.begin());
        return lastId;
    }

    std::map<int32_t, ShownItem> items;
    int32_t lastId = 0;
};

// The leader of the team that the player's client has named to the chat.
struct NamedTeam {
    static constexpr bool passes = true;
    std::string leader;
};

// True if the client knows the player's data and his position. A stranger who isn't near the player can't know them.
bool knowsPlayer(Role& role, const ChatEnterGame& claimed) {
    constexpr int tolerance = 5;  // cells that the player may have walked since the message was sent
    const PlayerRecord& record = role.record;
    bool isSameRecord = record.nickname == claimed.nickname && record.lvl == claimed.lvl;
    bool isSameScene = record.sceneId == claimed.sceneId;
    return isSameRecord && isSameScene && Scene::isNear(role.get<Player>().cell(), {claimed.px, claimed.py}, tolerance);
}
// Connects a client to the chat. The client proves who its player is by data that other players near him know as well,
// so one of them could pretend to be him. That is why a second client that joins as the same player within five seconds
// disconnects both. The player's own client then tries again after three seconds.
const OnCommand enter(joinChat, [](Peer& peer, const ChatEnterGame& claimed) {
    constexpr int64_t shortestPause = 2500, contestedTime = 5000;  // milliseconds
    auto role = peer.server.accounts.findRole(claimed.id);
    if (!role || !role->gate || !knowsPlayer(*role, claimed)) return peer.drop();
    int64_t now = peer.server.now(), sinceLastAttempt = now - role->gate->claimed;
    bool isConnected = role->chat;
    bool isSettled = isConnected && sinceLastAttempt > contestedTime;
    if (isSettled) return peer.drop();  // the first client stays connected
    role->gate->claimed = now;
    if (isConnected) {  // one of the two clients pretends to be the player, so both are disconnected
        Peer& rival = *role->chat;
        role->chat = nullptr;
        rival.drop();
        return peer.drop();
    }
    if (sinceLastAttempt < shortestPause) return peer.drop();  // the player's own client waits longer
    peer.role = role->shared_from_this();
    role->chat = &peer;
    role->get<NamedTeam>() = {};
});

const OnCommand team(tellChatTeam, [](Role& role, const std::string& leader) {
    role.get<NamedTeam>().leader = leader;
    return NoAnswer{};
});
// The chat server is a part of the game server, which knows these values already.
const OnCommand scene(tellChatScene, [](Role&, int32_t) { return NoAnswer{}; });
const OnCommand guild(tellChatGuild, [](Role&, const std::string&) { return NoAnswer{}; });
const OnCommand level(tellChatLevel, [](Role&, const ChatLevel&) { return NoAnswer{}; });
const OnCommand name(tellChatName, [](Role&, const std::string&) { return NoAnswer{}; });

// Limits how fast a player can speak. A flood of messages would interrupt the connections of other players.
struct Speech {
    static constexpr bool passes = true;
    Pace pace;
};
void checkPace(Role& role) {
    constexpr int32_t tooFast = -102;
    constexpr int64_t pause = 250;
    if (!role.get<Speech>().pace.allows(role.server.now(), pause)) throw Refused{tooFast};
}

// True if the listener hears what the speaker says in a channel. `channel` is the number of the speaker's command. In
// the team channel both clients must also have named the same leader.
bool hears(Role& listener, Role& speaker, int32_t channel) {
    if (&listener == &speaker || channel == sayToWorld.id) return true;
    int64_t guild = listener.record.familyId;
    if (channel == sayToGuild.id) return guild && guild == speaker.record.familyId;
    if (channel == sayToTeam.id) {
        const std::string& leader = speaker.get<NamedTeam>().leader;
        bool isSameLeader = !leader.empty() && leader == listener.get<NamedTeam>().leader;
        return isSameLeader && Team::of(speaker) == Team::of(listener);
    }
    return channel == sayNearby.id && listener.record.sceneId == speaker.record.sceneId;
}

// Sends a message to the listener. Its head contains the speaker's id in two halves, and a number that combines his
// level, his VIP level and the number of the server line, which is always 1.
template <class Body> void say(Role& speaker, Role& listener, Incoming reply, const Body& body) {
    if (!listener.chat) return;
    Writer writer;
    writer(body);
    const PlayerRecord& record = speaker.record;
    auto lowId = static_cast<int32_t>(record.id), highId = static_cast<int32_t>(record.id >> 32);
    int32_t levels = record.lvl * 1000 + record.vip * 10 + 1;
    listener.chat->send(Message{{reply.id, 0, lowId, highId, levels}, writer.bytes});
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

// The camp channel of battles (阵营) uses the connection of the game, not that of the chat.
const OnCommand toCamp(speakInCamp, [](Role& role, const CampSpeech& speech) {
    checkPace(role);
    const PlayerRecord& speaker = role.record;
    CampSpoken spoken{speech.scope, speaker.id,       speaker.gender, speaker.vip,
                      speaker.lvl,  speaker.nickname, speech.cont};
    bool isForAllCamps = !speech.scope;
    role.server.accounts.eachRole([&](Role& other) {
        bool isSameCamp = sideOf(other.record.id) == sideOf(speaker.id);
        if (isForAllCamps || isSameCamp) other.send(speakInCamp, spoken);
    });
    return NoAnswer{};
});

// The players with whom the player has exchanged private messages since the server began.
struct Whispers {
    static constexpr bool passes = true;
    std::set<int64_t> with;
};

// Returns the player to whom a private message goes, and stores for both players that they have talked to each other.
Maybe<Role> partnerOf(Role& speaker, const std::string& name) {
    auto partner = speaker.server.accounts.findRole(name);
    if (!partner || !partner->chat) throw Refused{notOnline};
    speaker.get<Whispers>().with.insert(partner->record.id);
    partner->get<Whispers>().with.insert(speaker.record.id);
    return partner;
}

const OnCommand whisper(sayPrivately, [](Role& role, const std::string& to, const std::string& text) {
    checkPace(role);
    auto partner = partnerOf(role, to);
    Whispered spoken{role.record.faction, role.record.gender, role.record.nickname, to, text};
    say(role, *partner, sayPrivately, spoken);
    if (partner != &role) say(role, role, sayPrivately, spoken);
    return NoAnswer{};
});

// Shows items in a channel or to one player. The others get the ids under which they can ask for them.
const OnCommand show(showItems, [](Role& role, const FlauntSpeech& speech) {
    checkPace(role);
    const PlayerRecord& record = role.record;
    int32_t reply = wire::answerTo(speech.command);
    FlauntSpoken spoken{reply, 0, 0, speech.otherName, record.faction, record.gender, record.nickname, speech.cont, {}};
    for (const ShownItem& item : speech.items)
        spoken.items.push_back({role.server.get<ShownItems>().add(item), item.cid});
    bool isPrivate = speech.command == sayPrivately.id;
    if (!isPrivate) return sayToAll(role, speech.command, showItems, spoken);
    say(role, *partnerOf(role, speech.otherName), showItems, spoken);
    say(role, role, showItems, spoken);
    return NoAnswer{};
});

const OnCommand shown(askShownItem, [](Role& role, int32_t id) {
    const auto& items = role.server.get<ShownItems>().items;
    auto item = items.find(id);
    if (item == items.end()) throw Refused{notOnline};
    return item->second;
});

}  // namespace chat

bool demo::whispersWith(Role& role, int64_t id) { return role.get<chat::Whispers>().with.contains(id); }

#include "Peer.h"

#include "Bag.h"
#include "base/Log.h"
#include "base/report.h"
#include "Deeds.h"
#include "features/guild/messages.h"
#include "login/messages.h"
#include "net/messages.h"
#include "net/Refusal.h"
#include "OnCommand.h"
#include "Server.h"

namespace demo {

namespace peer {

struct Commands {  // a range of their numbers
    int32_t first, last;
    bool has(int32_t id) const { return first <= id && id <= last; }
};
// The longest body of a command, in bytes. What a player writes must fit into the messages that show it to others.
constexpr size_t longestBody = 4096;
constexpr int32_t tooLong = -1;
// The commands that are answered on each kind of connection. The player logs in only through the gate. On the other
// connections the client just names the id of a character without a proof, so they answer nothing else than their own
// commands.
constexpr Commands answered[doors] = {{askForGate.id, askForGate.id},
                                      {100001, 399999},
                                      {enterSceneServer.id, enterSceneServer.id},
                                      {400001, 409999},
                                      {enterSceneServer.id, enterSceneServer.id}};
bool isAnswered(Door door, int32_t command) {
    // On the gate this command would let a client play any character whose id it names.
    bool isForbidden = door == Door::Gate && command == enterSceneServer.id;
    return answered[static_cast<size_t>(door)].has(command) && !isForbidden;
}
// Commands that need a character in the game. It isn't enough that the player has chosen one, because the character may
// since have been taken over by another connection.
constexpr Commands played{100100, 399999};

// Marks an answer as a refusal. For some messages the code alone tells that they refuse.
void refuse(Message& reply, int32_t code) {
    bool isToldByCode = Refusal::of(reply.id()) & ByCode;
    reply.head[2] = isToldByCode ? 0 : 1;
    reply.head[5] = code;
}

}  // namespace peer

Peer::Peer(Server& server, Door door, Socket socket)
    : server(server), door(door), came(server.now()), socket_(std::move(socket)) {}

// Protects the server against clients that send too much. If a client doesn't read its answers, or sends more than 200
// commands a second, its further commands wait. No player does so much by himself. If too many commands are waiting,
// the connection is closed.
bool Peer::step(int limit) {
    constexpr size_t mostUnsent = 256 << 10, mostReceived = 1 << 20;  // bytes
    constexpr int64_t pause = 5;                                      // milliseconds between two commands
    constexpr int64_t heldUp = 5000;  // commands of the last five seconds may arrive at once over a slow connection
    if (isSilent()) drop();
    socket_.poll();
    auto mayAnswer = [this] { return socket_.waiting() < mostUnsent && pace_.isDue(server.now()); };
    Message command;
    while (limit > 0 && mayAnswer() && reader_.next(socket_, command)) {
        pace_.allows(server.now(), pause, heldUp);
        seen = reader_.time();
        answer(command);
        --limit;
    }
    if (!mayAnswer() && socket_.received().size() > mostReceived) drop();
    isBusy_ = limit == 0;
    deliver();
    return socket_.state() != Socket::Closed;
}

// Sends the collected data. Tests can give the connection a delay and a limited number of bytes per second.
void Peer::deliver() {
    int64_t now = server.now(), passed = now - delivered_;
    delivered_ = now;
    if (!outgoing_.empty()) underWay_.push_back({now + server.line.delay, std::exchange(outgoing_, {})});
    size_t bytesAllowed = std::string::npos;
    if (server.line.width) bytesAllowed = static_cast<size_t>(passed * server.line.width / 1000);
    while (bytesAllowed && !underWay_.empty() && underWay_.front().due <= now) {
        std::string& bytes = underWay_.front().bytes;
        size_t sent = std::min(bytesAllowed, bytes.size());
        socket_.send(std::string_view(bytes).substr(0, sent));
        bytesAllowed -= sent;
        if (sent == bytes.size()) underWay_.pop_front();
        else bytes.erase(0, sent);
    }
}

// Whether the client hasn't logged in within a minute.
bool Peer::isSilent() const {
    constexpr int64_t patience = 60'000;
    return !account && !role && server.now() > came + patience;
}

// Answers a command. Messages that are sent while it is carried out are sent after the answer. After an unexpected
// error only this connection is closed. The client connects again, and all others play on.
void Peer::answer(const Message& command) {
    int32_t id = command.id();
    if (id != heartbeat.id && !peer::isAnswered(door, id)) return Log::log("not on this link", id);
    bool isPlaying = role && role->gate == this;
    if (peer::played.has(id) && !isPlaying) return Log::log("nobody plays here", id);
    auto handler = OnCommand::find(id);
    if (!handler) return Log::warn("nobody answers", id);
    OnCommand::asked.insert(id);
    Message reply{{wire::answerTo(id)}};
    Writer body;
    std::string sentBefore = std::exchange(outgoing_, {});
    bool hasAnswer = true;
    try {
        hasAnswer = run(*handler, command, reply, body);
    } catch (const std::exception& error) {
        report("command " + std::to_string(id), error);
        return drop();
    }
    reply.body = body.bytes;
    std::string sentMeanwhile = std::exchange(outgoing_, std::move(sentBefore));
    if (hasAnswer) send(reply);
    outgoing_ += sentMeanwhile;
}

// Carries out a command and fills in the head and the body of its answer, also if the command is refused. Returns false
// if there is no answer.
bool Peer::run(Handler handler, const Message& command, Message& reply, Writer& body) {
    int32_t id = command.id();
    const Bag* bag = peer::played.has(id) ? &role->get<Bag>() : nullptr;
    int64_t changesBefore = bag ? bag->changes() : 0;
    bool hasAnswer = true;
    try {
        if (server.refused.count(Incoming(reply.id()))) throw Refused{0};  // by order of a test. send() sets the reason
        bool mayBeLong = id == destroyStoredItems.id;  // its body lists all levels whose items are destroyed
        if (!mayBeLong && command.body.size() > peer::longestBody) throw Refused{peer::tooLong};
        hasAnswer = handler(*this, command, body);
        if (role) did(*role, Deed::Asked, id);
    } catch (const Refused& refused) {
        bool hasChangedBag = bag && bag->changes() != changesBefore;
        if (hasChangedBag && !dynamic_cast<const Partly*>(&refused))
            Log::error("command", id, "refuses with", refused.code, "and has changed the bag");
        peer::refuse(reply, refused.code);
        body.bytes = refused.body;
    }
    return hasAnswer;
}

void Peer::send(const Message& message) {
    if (server.held.count(Incoming(message.id()))) return;
    Message sent = message;
    auto refused = server.refused.find(Incoming(message.id()));
    if (refused != server.refused.end()) {
        sent = {{message.id()}};
        peer::refuse(sent, refused->second);
    }
    if (!writeFrame(outgoing_, sent, server.seconds())) Log::error("message", message.id(), "is too large for a frame");
}

void Peer::close(int32_t code) {
    send(Message{{gateClosed.id, 0, 0, 0, 0, code}});
    for (const Packet& packet : std::exchange(underWay_, {})) socket_.send(packet.bytes);
    socket_.send(std::exchange(outgoing_, {}));
    socket_.finish();
}

void Peer::sendBroken() {
    constexpr size_t numberInBody = 2 + 32;  // behind the length and the head
    std::string frame;
    writeFrame(frame, {{800000}, "broken"}, server.seconds());
    frame[numberInBody] ^= 1;
    socket_.send(frame);
}

}  // namespace demo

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

struct Commands {
    int32_t first, last;
    bool has(int32_t id) const { return first <= id && id <= last; }
};
constexpr size_t longestBody = 4096;  // what a player writes must fit into the messages that show it to others
constexpr int32_t tooLong = -1;
// Who has said on the game's own link who he is plays there. The other links know him by his number alone, so they
// answer nothing but what they are for.
constexpr Commands answered[doors] = {{askForGate.id, askForGate.id},
                                      {100001, 399999},
                                      {enterSceneServer.id, enterSceneServer.id},
                                      {400001, 409999},
                                      {enterSceneServer.id, enterSceneServer.id}};
bool isAnswered(Door door, int32_t command) {
    bool isGate = door == Door::Gate;  // who names another's number there would play his character
    return answered[static_cast<size_t>(door)].has(command) && !(isGate && command == enterSceneServer.id);
}
// Only who plays a character gives commands like these: a chosen one isn't in the game yet, and it may have been taken
// over by another link.
constexpr Commands played{100100, 399999};

}  // namespace peer

Peer::Peer(Server& server, Door door, Socket socket)
    : server(server), door(door), came(server.now()), socket_(std::move(socket)) {}

// Who doesn't take his answers gets no more of them, and who asks without end waits, because others hear of what he
// does. No player asks for so much meanwhile.
bool Peer::step(int most) {
    constexpr size_t mostWaiting = 256 << 10, mostAsked = 1 << 20;
    constexpr int64_t pause = 5, heldUp = 5000;  // 200 commands a second; what a slow line has held up comes at once
    if (isSilent()) drop();
    socket_.poll();
    auto listens = [this] { return socket_.waiting() < mostWaiting && pace_.isDue(server.now()); };
    Message command;
    for (; listens() && most && reader_.next(socket_, command); --most) {
        pace_.allows(server.now(), pause, heldUp);
        seen = reader_.time();
        answer(command);
    }
    if (!listens() && socket_.received().size() > mostAsked) drop();
    isBusy_ = !most;
    deliver();
    return socket_.state() != Socket::Closed;
}

// As fast as the line is.
void Peer::deliver() {
    int64_t now = server.now(), passed = now - std::exchange(delivered_, now);
    if (!outgoing_.empty()) underWay_.push_back({now + server.line.delay, std::exchange(outgoing_, {})});
    auto room = server.line.width ? static_cast<size_t>(passed * server.line.width / 1000) : std::string::npos;
    while (room && !underWay_.empty() && underWay_.front().due <= now) {
        std::string& bytes = underWay_.front().bytes;
        size_t sent = std::min(room, bytes.size());
        socket_.send(std::string_view(bytes).substr(0, sent));
        room -= sent;
        if (sent == bytes.size()) underWay_.pop_front();
        else bytes.erase(0, sent);
    }
}

// Nobody has said yet who he is.
bool Peer::isSilent() const {
    constexpr int64_t patience = 60'000;
    return !account && !role && server.now() > came + patience;
}

// What the answer's code sends goes out behind the answer. Whoever meets a fault of the server's comes back on a new
// link, and all others play on.
void Peer::answer(const Message& command) {
    if (command.id() != heartbeat.id && !peer::isAnswered(door, command.id()))
        return Log::log("not on this link", command.id());
    if (peer::played.has(command.id()) && (!role || role->gate != this))
        return Log::log("nobody plays here", command.id());
    auto answer = OnCommand::find(command.id());
    if (!answer) return Log::warn("nobody answers", command.id());
    OnCommand::asked.insert(command.id());
    Message reply{{wire::answerTo(command.id())}};
    Writer body;
    std::string before = std::exchange(outgoing_, {});
    const Bag* bag = peer::played.has(command.id()) ? &role->get<Bag>() : nullptr;
    int64_t changes = bag ? bag->changes() : 0;
    bool answers = true;
    try {
        if (server.refused.count(Incoming(reply.id()))) throw Refused{0};  // send() says why
        bool mayBeLong = command.id() == destroyStoredItems.id;  // names each level whose items are to be destroyed
        if (!mayBeLong && command.body.size() > peer::longestBody) throw Refused{peer::tooLong};
        answers = (*answer)(*this, command, body);
        if (role) did(*role, Deed::Asked, command.id());
    } catch (const Refused& refused) {
        if (bag && bag->changes() != changes && !dynamic_cast<const Partly*>(&refused))
            Log::error("command", command.id(), "refuses with", refused.code, "and has changed the bag");
        reply.head[2] = Refusal::of(reply.id()) & ByCode ? 0 : 1;
        reply.head[5] = refused.code;
        body.bytes = refused.body;
    } catch (const std::exception& error) {
        report("command " + std::to_string(command.id()), error);
        return drop();
    }
    reply.body = body.bytes;
    std::string pushed = std::exchange(outgoing_, std::move(before));
    if (answers) send(reply);
    outgoing_ += pushed;
}

void Peer::send(const Message& message) {
    if (server.held.count(Incoming(message.id()))) return;
    Message sent = message;
    if (auto refused = server.refused.find(Incoming(message.id())); refused != server.refused.end())
        sent = {{message.id(), 0, Refusal::of(message.id()) & ByCode ? 0 : 1, 0, 0, refused->second}};
    if (!writeFrame(outgoing_, sent, server.seconds())) Log::error("message", message.id(), "is too large for a frame");
}

void Peer::close(int32_t code) {
    send(Message{{gateClosed.id, 0, 0, 0, 0, code}});
    for (const Packet& packet : std::exchange(underWay_, {})) socket_.send(packet.bytes);
    socket_.send(std::exchange(outgoing_, {}));
    socket_.finish();
}

void Peer::sendBroken() {
    std::string frame;
    writeFrame(frame, {{800000}, "broken"}, server.seconds());
    frame[2 + 32] ^= 1;
    socket_.send(frame);
}

}  // namespace demo

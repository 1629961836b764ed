#include "Peer.h"

#include "base/Log.h"
#include "Deeds.h"
#include "OnCommand.h"
#include "Server.h"

namespace demo {

bool Peer::step() {
    socket_.poll();
    for (Message command; reader_.next(socket_, command);) answer(command);
    socket_.send(outgoing_);
    outgoing_.clear();
    return socket_.state() != Socket::Closed;
}

// What the answer's code sends goes out behind the answer.
void Peer::answer(const Message& command) {
    OnCommand::Answer answer = OnCommand::find(command.id());
    if (!answer) return Log::warn("nobody answers", command.id());
    Message reply{{command.id() + (door == Door::Chat ? 500000 : 400000)}};
    Writer body;
    std::string before = std::exchange(outgoing_, {});
    bool answers = true;
    try {
        answers = answer(*this, command, body);
        if (role) did(*role, Deed::Asked, command.id());
    } catch (const Refused& refused) {
        reply.head[2] = 1, reply.head[5] = refused.code;
        body.bytes = refused.body;
    }
    reply.body = body.bytes;
    std::string pushed = std::exchange(outgoing_, std::move(before));
    if (answers) send(reply);
    outgoing_ += pushed;
}

void Peer::send(const Message& message) {
    if (server.held.count(message.id())) return;
    Message sent = message;
    if (auto refused = server.refused.find(message.id()); refused != server.refused.end())
        sent = {{message.id(), 0, 1, 0, 0, refused->second}};
    if (!writeFrame(outgoing_, sent, server.seconds())) Log::error("message", message.id(), "is too large for a frame");
}

void Peer::close(int32_t code) {
    send(Message{{999999, 0, 0, 0, 0, code}});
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

#pragma once
#include "base/Maybe.h"
#include "net/bodies.h"
#include "net/frames.h"
#include "Pace.h"
#include "platform/Socket.h"

#include <deque>

namespace demo {

class Account;
class Role;
class Server;

// The kinds of connections between a client and the server. Each has a port of its own.
enum class Door : uint8_t { Login, Gate, Scene, Chat, SecondScene };
constexpr int doors = 5;

// A connection to a client.
class Peer {
public:
    Peer(Server& server, Door door, Socket socket);

    // Answers up to `limit` commands that have arrived. Returns false if the connection is closed.
    bool step(int limit);
    bool isBusy() const { return isBusy_; }  // the last step() has left commands unanswered
    void send(const Message& message);
    template <class... T> void send(MessageWith<T...> message, const T&... body) {
        static_assert(!(std::is_same_v<std::remove_extent_t<T>, char> || ...),
                      "a text is a std::string: others would go out letter by letter");
        Writer writer;
        (writer.put(body), ...);
        send(Message{{message.id}, writer.bytes});
    }
    // Tells the client the reason and closes the connection.
    void close(int32_t code);
    void drop() { socket_.close(); }
    // Sends a faulty message, for tests: the number in its body differs from that in its head.
    void sendBroken();

    const Socket& socket() const { return socket_; }

    Server& server;
    const Door door;
    const int64_t came;  // the time of the connection, by Server::now()
    Maybe<Account> account;
    std::shared_ptr<Role> role;  // the character. A deleted one still exists until his connections are closed
    bool isReady = false;        // the client has loaded its first scene
    int32_t seen = 0;            // the client has received everything that was sent before this second
    int64_t claimed = 0;         // when a chat connection has last claimed to belong to this player
    Pace made;                   // limits how fast the player can create characters

private:
    struct Packet {  // data that is sent later, to simulate a slow connection
        int64_t due;
        std::string bytes;
    };

    using Handler = bool (*)(Peer& peer, const Message& command, Writer& reply);
    void answer(const Message& command);
    bool run(Handler handler, const Message& command, Message& reply, Writer& body);
    void deliver();
    bool isSilent() const;

    bool isBusy_ = false;
    Pace pace_;
    Socket socket_;
    FrameReader reader_;
    std::string outgoing_;         // collected since the last deliver()
    std::deque<Packet> underWay_;  // waits until it is due
    int64_t delivered_ = came;     // when deliver() has run last
};

}  // namespace demo

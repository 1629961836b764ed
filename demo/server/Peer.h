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

// Each kind of link has a port of its own.
enum class Door : uint8_t { Login, Gate, Scene, Chat, SecondScene };
constexpr int doors = 5;

// A client's end of a link.
class Peer {
public:
    Peer(Server& server, Door door, Socket socket);

    // Answers what has come, up to so many commands. False when the link is gone.
    bool step(int most);
    bool isBusy() const { return isBusy_; }  // more had come than he was answered last
    void send(const Message& message);
    template <class... T> void send(MessageWith<T...> message, const T&... body) {
        static_assert(!(std::is_same_v<std::remove_extent_t<T>, char> || ...),
                      "a text is a std::string: others would go out letter by letter");
        Writer writer;
        (writer.put(body), ...);
        send(Message{{message.id}, writer.bytes});
    }
    // Tells why, and closes.
    void close(int32_t code);
    void drop() { socket_.close(); }
    // A frame whose body names another message than its head.
    void sendBroken();

    const Socket& socket() const { return socket_; }

    Server& server;
    const Door door;
    const int64_t came;  // by Server::now()
    Maybe<Account> account;
    std::shared_ptr<Role> role;  // a deleted one lasts as long as its links
    bool isReady = false;        // its first scene is loaded
    int32_t seen = 0;            // he has heard all that was sent before this second
    int64_t claimed = 0;         // when somebody said last in the chat that he is who plays here
    Pace made;                   // of characters, one after another

private:
    struct Packet {
        int64_t due;
        std::string bytes;
    };

    void answer(const Message& command);
    void deliver();
    bool isSilent() const;

    bool isBusy_ = false;
    Pace pace_;
    Socket socket_;
    FrameReader reader_;
    std::string outgoing_;
    std::deque<Packet> underWay_;
    int64_t delivered_ = came;
};

}  // namespace demo

#pragma once
#include "base/listeners.h"
#include "net/bodies.h"
#include "net/frames.h"
#include "net/MessageListener.h"
#include "net/Questions.h"
#include "platform/Socket.h"

#include <deque>
#include <unordered_map>

// Something that happens to a connection or to the manager of the login, and who listens for it:
// connection.connectError.add(then(&WebMain::onConnectionError)).
class ConnectEvent {
public:
    explicit ConnectEvent(const char* name) : name_(name) {}
    void add(Callback listener) { listeners_.add(std::move(listener)); }
    void remove(const Callback& listener) { listeners_.remove(listener); }
    bool heard() const { return !listeners_.empty(); }
    template <class... T> void send(const T&... values) {
        if (heard()) listeners_.send(name_, values...);
        else unhandled();
    }

private:
    void unhandled() const;

    const char* name_;
    Listeners listeners_;
};

// The link to one server. It looks after itself: each frame it takes what has come and tells those who listen.
class Connection : public Owner {
public:
    // What arrives is told to the listeners of `dispatcher`, when there is one, in place of its own.
    explicit Connection(Connection* dispatcher = nullptr) : dispatcher_(dispatcher) {}

    // What becomes of it is told by `connected` or `connectError`. False, and nothing changes, when it is there
    // already.
    bool connect(const std::string& host, int32_t port);
    // Nobody is told: whoever closes it knows.
    virtual void close();
    // Nothing of ours calls it: a connection that isn't there yet is opened anew, to the same address.
    void reconnect();
    bool IsConnect() const { return socket_.state() == Socket::Connected; }

    // Whether it sends heartbeats by itself, and gives up when they stay unanswered.
    void AutoConnect(bool on) { autoConnect_ = on; }
    // At most one each three seconds goes out, however often this is called.
    void sendHeart();

    // Commands for a connection that isn't up are dropped.
    void Send(const Message& command, std::string_view aside = {});
    template <class Signature, class... T> void Send(Command<Signature> command, const T&... body) {
        send(Outgoing(command, body...));
    }
    // For what nobody waits for: the button that has sent it takes the next tap at once.
    template <class Signature, class... T> void Post(Command<Signature> command, const T&... body) {
        post(Outgoing(command, body...));
    }
    // For what the player sets: what a lost link may have swallowed goes first when he is back.
    template <class Signature, class... T> void Save(Command<Signature> command, const T&... body) {
        save(Outgoing(command, body...));
    }
    void sendSaved();

    // Several may listen to one id, and are called in the order of their coming.
    void addEventListener(int32_t id, const MessageListener& listener);
    // One handler an id, for all connections. It comes first, and with `override` the others don't hear of the message.
    static void addScriptEventListerer(int32_t id, const MessageListener& handler, bool override = true);

    // Tells the listeners of a message, as if it had just arrived.
    void dispatch(const Message& message);
    // Tells whoever waits that no answer comes to what earlier links have swallowed.
    void tellLost();

    ConnectEvent connected{"connected"};
    ConnectEvent connectError{"connectError"};  // with the server's code, or 0 for a lost link
    ConnectEvent connectping{"connectping"};    // with the milliseconds until a heartbeat's answer

    ConnectEvent refused{"refused"};  // with the code of an error whose text the player is to see

    static constexpr int32_t heartbeatLost = -1555;

    const std::string& server() const { return server_; }
    int32_t port() const { return port_; }

protected:
    // Closes, then tells.
    void fail(int32_t code);

private:
    void send(const Outgoing& command) { Send(command.message(), command.aside()); }
    void post(const Outgoing& command);
    void save(const Outgoing& command);
    void poll();
    void onConnected();
    void read();
    bool isAnswerNext(const Socket& socket) const;
    void watch();
    void heartAnswered(double asked);
    void remember(const Message& command, std::string_view aside);
    void tell(const Message& message, const std::optional<Questions::Sent>& question, Outcome::Kind outcome);

    Socket socket_;
    FrameReader reader_;
    std::unordered_map<int32_t, Listeners> listeners_;
    Questions questions_;
    Connection* dispatcher_;
    struct Saved {
        int32_t id;
        std::string body;
        double sent;  // by the frame clock
    };
    std::vector<Saved> saved_;  // the server hasn't answered a heartbeat since
    static constexpr int32_t closed_ = -1;
    std::string server_;
    int32_t port_ = closed_;
    bool up_ = false;  // `connected` was told
    bool autoConnect_ = false;

    double nextHeart_ = 0;       // by the frame clock
    std::deque<double> hearts_;  // when those went out that have no answer yet
    double heartTime_ = 0;       // when the last heartbeat went out, or its answer came in
    int heartFrame_ = -1;        // the same in frames; -1 before the first
};

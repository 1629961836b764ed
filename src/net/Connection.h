#pragma once
#include "base/listeners.h"
#include "net/bodies.h"
#include "net/frames.h"
#include "net/MessageListener.h"
#include "net/Questions.h"
#include "platform/Socket.h"

#include <deque>
#include <unordered_map>

// An event of one connection, or of the object that carries out the login, together with its listeners:
//   connection.connectError.add(then(&WebMain::onConnectionError));
class ConnectEvent {
public:
    explicit ConnectEvent(const char* name) : name_(name) {}
    void add(Callback listener) { listeners_.add(std::move(listener)); }
    void remove(const Callback& listener) { listeners_.remove(listener); }
    bool heard() const { return !listeners_.empty(); }
    // Calls the listeners. It is logged as an error if there are none.
    template <class... T> void send(const T&... values) {
        if (heard()) listeners_.send(name_, values...);
        else unhandled();
    }

private:
    void unhandled() const;

    const char* name_;
    Listeners listeners_;
};

// A connection to one server. In each frame it reads the messages that have arrived, and calls their listeners.
class Connection : public Owner {
public:
    // If there is a `dispatcher`, its listeners get the messages, and the connection has no listeners of its own.
    explicit Connection(Connection* dispatcher = nullptr) : dispatcher_(dispatcher) {}

    // Begins to connect. The event `connected` or `connectError` tells the result. Returns false and does nothing if
    // the connection to this server exists already.
    bool connect(const std::string& host, int32_t port);
    // Closes the connection without raising an event.
    virtual void close();
    // Connects to the same server again if the connection was lost. Only scripts use this.
    void reconnect();
    bool IsConnect() const { return socket_.state() == Socket::Connected; }

    // Switches the heartbeats on: small commands that are sent every few seconds. If the server doesn't answer them for
    // some time, the connection is closed with `connectError`.
    void AutoConnect(bool on) { autoConnect_ = on; }
    // Sends a heartbeat, unless the last one is less than three seconds old.
    void sendHeart();

    // Sends a command: Send(readMail, id). The tapped button is disabled until the answer has arrived. Nothing is sent
    // while the connection is lost.
    template <class Signature, class... T> void Send(Command<Signature> command, const T&... body) {
        send(Outgoing(command, body...));
    }
    // For `aside` see the class Aside.
    void Send(const Message& command, std::string_view aside = {});
    // Sends a command without disabling the tapped button.
    template <class Signature, class... T> void Post(Command<Signature> command, const T&... body) {
        post(Outgoing(command, body...));
    }
    // Sends a setting that the player has changed. If the connection is lost before the server has certainly received
    // it, sendSaved() sends it again.
    template <class Signature, class... T> void Save(Command<Signature> command, const T&... body) {
        save(Outgoing(command, body...));
    }
    // Called when the player is back in the game after a lost connection.
    void sendSaved();

    // Adds a listener for the messages with the number `id`. The listeners are called in the order in which they were
    // added.
    void addEventListener(int32_t id, const MessageListener& listener);
    // Sets a script's listener for a number, for all connections. It is called before the others, and with `override`
    // instead of them. There is only one per number: the next one replaces it.
    static void addScriptEventListerer(int32_t id, const MessageListener& handler, bool override = true);

    // Handles a message as if it had just arrived.
    void dispatch(const Message& message);
    // Called after a lost connection. Tells the listeners of all commands that were sent before and weren't answered
    // that no answer will arrive (Outcome::Unknown).
    void tellLost();

    ConnectEvent connected{"connected"};
    ConnectEvent connectError{"connectError"};  // with the server's error code, or 0 if the connection was lost
    ConnectEvent connectping{"connectping"};    // with the milliseconds between a heartbeat and its answer
    ConnectEvent refused{"refused"};            // with an error code whose text should be shown to the player

    static constexpr int32_t heartbeatLost = -1555;  // the error code if the server has stopped answering

    const std::string& server() const { return server_; }
    int32_t port() const { return port_; }

protected:
    // Closes the connection and raises `connectError`.
    void fail(int32_t code);

private:
    struct Saved {
        int32_t id;
        std::string body;
        double sentAt;  // in milliseconds; infinite if the server can't have received it
    };

    void send(const Outgoing& command) { Send(command.message(), command.aside()); }
    void post(const Outgoing& command);
    void save(const Outgoing& command);
    void remember(const Message& command, std::string_view aside);

    void poll();
    void onConnected();
    void read();
    bool isAnswerNext(const Socket& socket) const;
    void handle(const Message& message, const std::optional<Questions::Sent>& question, Outcome::Kind outcome);
    void callListeners(const Arrival& arrival, double sentAt);

    void checkHeartbeat();
    double takeHeartbeat();
    void heartbeatAnswered(double sentAt);

    Socket socket_;
    FrameReader reader_;
    std::unordered_map<int32_t, Listeners> listeners_;  // by the numbers of the messages
    Questions questions_;
    Connection* dispatcher_;
    std::vector<Saved> saved_;  // the commands of Save() that the server may not have received
    static constexpr int32_t closed_ = -1;
    std::string server_;
    int32_t port_ = closed_;
    bool isUp_ = false;  // `connected` was raised
    bool autoConnect_ = false;

    // All times are in milliseconds.
    std::deque<double> heartbeats_;  // when the heartbeats were sent that the server hasn't answered yet
    double nextHeartbeat_ = 0;       // when the next one is due
    double lastHeartbeat_ = 0;       // when the last one was sent or answered
    int lastHeartbeatFrame_ = -1;    // the frame in which that happened; -1 before the first heartbeat
};

/*
 * Each step takes in new connections, reads from all sockets and runs every complete line as an
 * order, looked up by its first word in a table of functions. An incomplete line stays in its
 * socket's buffer until a later step brings the rest. A connection is dropped from the list once
 * its socket is closed.
 */
#include "Control.h"

#include "base/number.h"
#include "base/text.h"
#include "Server.h"

namespace demo {

namespace control {

struct Order {
    std::string_view name;
    void (*run)(Server& server, int32_t first, int32_t second);
};
constexpr const char* done = "ok";
constexpr Order orders[] = {
    {"advance", [](Server& server, int32_t milliseconds, int32_t) { server.advance(milliseconds); }},
    {"close", [](Server& server, int32_t code, int32_t) { server.close(code); }},
    {"drop", [](Server& server, int32_t door, int32_t) { server.drop(static_cast<Door>(door)); }},
    {"broken", [](Server& server, int32_t door, int32_t) { server.sendBroken(static_cast<Door>(door)); }},
    {"hold", [](Server& server, int32_t message, int32_t) { server.held.insert(Incoming(message)); }},
    {"release",
     [](Server& server, int32_t message, int32_t) {
         // One release undoes both a hold and a refusal of the same message.
         server.held.erase(Incoming(message));
         server.refused.erase(Incoming(message));
     }},
    {"refuse", [](Server& server, int32_t message, int32_t code) { server.refused[Incoming(message)] = code; }},
};

}  // namespace control

void Control::step() {
    while (true) {
        Socket newSocket = listener_.accept();
        // A closed socket means that no further connection is waiting.
        if (newSocket.state() == Socket::Closed) break;
        sockets_.push_back(std::move(newSocket));
    }
    for (Socket& socket : sockets_) {
        socket.poll();
        answerLines(socket);
    }
    sockets_.remove_if([](const Socket& socket) { return socket.state() == Socket::Closed; });
}

// Carries out and answers all complete lines that a test has sent.
void Control::answerLines(Socket& socket) {
    while (true) {
        size_t end = socket.received().find('\n');
        if (end == std::string_view::npos) break;
        // The line is only a view into the received bytes, so it must be obeyed before take()
        // removes them.
        std::string answer = obey(trim(socket.received().substr(0, end)));
        socket.take(end + 1);
        socket.send(answer + "\n");
        // After an unknown order the rest is ignored. Any web page can send a request to this port, and its body could
        // contain orders. But the first line of a request is no order.
        if (answer != control::done) {
            // With the buffer empty, the loop finds no further line and ends.
            socket.take(socket.received().size());
            socket.finish();
        }
    }
}

std::string Control::obey(std::string_view line) {
    auto words = split(line, ' ');
    // Missing numbers count as 0, so "refuse 7" runs with 7 and 0.
    auto number = [&](size_t i) { return i < words.size() ? toInt(toNumber(words[i])) : 0; };
    for (const control::Order& order : control::orders) {
        if (order.name != words[0]) continue;
        server_.serve();
        order.run(server_, number(1), number(2));
        // Serving again before the answer lets a test that reads "ok" rely on the order's effects.
        server_.serve();
        return control::done;
    }
    return "no order is called " + std::string(words[0]);
}

void Control::add(SocketWait& sockets) const {
    sockets.add(listener_);
    for (const Socket& socket : sockets_) sockets.add(socket);
}

}  // namespace demo

#pragma once
#include "login/messages.h"
#include "net/MainConnection.h"
#include "world/replication/messages.h"

#include <map>

// A client as bare as can be: it sends commands and keeps what comes.
struct Client : Owner {
    std::shared_ptr<Connection> login = make<Connection>();
    std::shared_ptr<MainConnection> gate = make<MainConnection>();
    std::map<Incoming, std::pair<Message, std::string>> came;
    std::vector<int32_t> lost;

    Client() {
        gate->connectError.add(then([this](int32_t code) { lost.push_back(code); }));
        for (Connection* connection : {login.get(), static_cast<Connection*>(gate.get())}) {
            connection->connected.add(then([] {}));
            hear(*connection,
                 {500000, 500001, 500002, 500003, 500004, 500008, 500009, 500013, 500014, 500015, 500017, 500100,
                  500101, 500102, 800110, 800121, 800322, 800907, 800911, 800001, 800002, 800003, 800004, 800306,
                  800307, 800308, 800309, 801191, 801199, 801706, 801709, 800005, 800006, 800123, 800213, 800249,
                  800701, 800909, 503413, 503501, 500019, 800601, 800602, 801804, 999999});
        }
        gate->mConnected.add(then([] {}));
    }
    // Also what is refused.
    void hear(Connection& connection, Incoming message) {
        connection.addEventListener(message.id, MessageListener::to(*this, &Client::keep));
        connection.addEventListener(message.id, MessageListener::on<Outcome::Refused>(
                                                    *this, [this](const Message& refusal) { keep(refusal); }));
    }
    void hear(Connection& connection, std::initializer_list<Incoming> messages) {
        for (Incoming message : messages) hear(connection, message);
    }
    void hear(std::initializer_list<Incoming> messages) { hear(*gate, messages); }
    void keep(const Message& message) {
        came[message.id()] = {message, std::string(message.body)};
        came[message.id()].first.body = {};
    }
    template <class T> T read(Incoming message) { return Reader(came[message].second).get<T>(); }
    // The same, when it has come since it was last taken.
    template <class T> std::optional<T> take(Incoming message) {
        if (!came.count(message)) return {};
        T body = read<T>(message);
        came.erase(message);
        return body;
    }
};

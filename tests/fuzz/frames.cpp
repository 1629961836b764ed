#include "base/timers.h"
#include "net/Connection.h"
#include "net/wire.h"
#include "net/XTea.h"
#include "Target.h"

#include <cstring>
#include <thread>

namespace {

constexpr int32_t comparedId = 800001;  // the message whose bodies are compared
constexpr int32_t endId = 800002;       // the message that ends an input

// A connection between client and server, which all inputs share.
struct FramedLink : Owner {
    ServerSocket listener{0};
    std::shared_ptr<Connection> client = make<Connection>();
    Socket server;
    std::vector<std::string> arrivedBodies;      // the bodies that have arrived
    bool isConnected = false, hasEnded = false;  // the client is connected; the last message has arrived

    // Connects, and answers each message, so that the client also sends.
    FramedLink() {
        client->connected.add(then([this] { isConnected = true; }));
        client->addEventListener(comparedId, MessageListener::to(*this, [this](const Message& message) {
                                     arrivedBodies.emplace_back(message.body);
                                     client->Send(Message{{comparedId}, Writer().put(message.head[1]).bytes});
                                 }));
        client->addEventListener(endId, MessageListener::to(*this, [this] { hasEnded = true; }));
        client->connect("127.0.0.1", listener.port());
        while (!isConnected || server.state() != Socket::Connected) {
            if (server.state() != Socket::Connected) server = listener.accept();
            frame();
        }
    }
    void frame() {
        TimerManager::pass();
        server.poll();
        server.take(server.received().size());
    }
    // Sends the content as a frame: with its length in front and the end mark behind.
    void send(const std::string& payload) {
        auto length = static_cast<uint16_t>(payload.size() + sizeof wire::endWord);
        std::string frame(reinterpret_cast<const char*>(&length), sizeof length);
        server.send(frame + payload + std::string(sizeof wire::endWord, 'e'));
    }
};

// The encrypted head or body of the message `id`.
std::string encrypted(int32_t id, std::string_view rest) {
    std::string segment(reinterpret_cast<const char*>(&id), sizeof id);
    XTea::encrypt(segment.append(rest), 0, 1);
    return segment;
}

// The body, filled up to whole words of four bytes, as it arrives.
std::string filled(std::string_view body) {
    std::string words(body);
    words.resize((words.size() + 3) / 4 * 4);
    return words;
}

// The input is a list of frames. The first byte of each says what is right or wrong with it, the second one the size of
// its content. Exactly the correct messages must arrive.
const Target frames("frames", [](std::string_view input) -> std::string {
    static FramedLink link;
    std::vector<std::string> expected;
    link.arrivedBodies.clear();
    link.hasEnded = false;
    const std::string head = encrypted(comparedId, std::string(20, '\0'));
    while (input.size() >= 2) {
        char kind = input[0];
        std::string_view content = input.substr(2, static_cast<unsigned char>(input[1]));
        input.remove_prefix(2 + content.size());
        switch (kind % 5) {
            case 0:
                link.send(head + encrypted(comparedId, content));
                expected.push_back(filled(content));
                break;
            case 1:
                link.send(head);
                expected.emplace_back();
                break;
            case 2: link.send(head + encrypted(comparedId + 1, content)); break;  // the body of another message
            case 3: {  // any bytes: they are a valid body if they happen to begin with the encrypted id
                std::string body(content.empty() ? "x" : content);
                link.send(head + body);
                std::span<char> words = XTea::decrypt(body);
                if (words.size() >= sizeof comparedId && !std::memcmp(words.data(), &comparedId, sizeof comparedId))
                    expected.emplace_back(words.begin() + sizeof comparedId, words.end());
                break;
            }
            case 4: link.frame(); break;
        }
    }
    link.send(encrypted(endId, std::string(20, '\0')));
    for (int i = 0; !link.hasEnded && i < 100000; ++i) {
        link.frame();
        std::this_thread::yield();
    }
    if (!link.hasEnded) return "the connection came to a stop";
    return link.arrivedBodies == expected ? "" : "other messages arrived than were sent";
});

}  // namespace

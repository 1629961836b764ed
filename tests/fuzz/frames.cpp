#include "base/timers.h"
#include "net/Connection.h"
#include "net/wire.h"
#include "net/XTea.h"
#include "Target.h"

#include <cstring>
#include <thread>

namespace {

constexpr int32_t known = 800001, last = 800002;

// One connection for all inputs: each begins where the one before it ended.
struct FramedLink : Owner {
    ServerSocket listener{0};
    std::shared_ptr<Connection> client = make<Connection>();
    Socket server;
    std::vector<std::string> got;
    bool up = false, over = false;

    FramedLink() {
        client->connected.add(then([this] { up = true; }));
        client->addEventListener(known, MessageListener::to(*this, [this](const Message& message) {
                                     got.emplace_back(message.body);
                                     client->Send(Message{{known}, Writer().put(message.head[1]).bytes});
                                 }));
        client->addEventListener(last, MessageListener::to(*this, [this] { over = true; }));
        client->connect("127.0.0.1", listener.port());
        while (!up || server.state() != Socket::Connected) {
            if (server.state() != Socket::Connected) server = listener.accept();
            frame();
        }
    }
    void frame() {
        TimerManager::pass();
        server.poll();
        server.take(server.received().size());
    }
    void send(const std::string& payload) {
        auto length = static_cast<uint16_t>(payload.size() + sizeof wire::endWord);
        std::string frame(reinterpret_cast<const char*>(&length), sizeof length);
        server.send(frame + payload + std::string(sizeof wire::endWord, 'e'));
    }
};

std::string veiled(int32_t id, std::string_view rest) {
    std::string segment(reinterpret_cast<const char*>(&id), sizeof id);
    XTea::encrypt(segment.append(rest), 0, 1);
    return segment;
}

std::string filled(std::string_view body) {
    std::string words(body);
    words.resize((words.size() + 3) / 4 * 4);
    return words;
}

// The input is a list of frames, each with a letter for what is right or wrong with it and the size of its content.
const Target frames("frames", [](std::string_view input) -> std::string {
    static FramedLink link;
    std::vector<std::string> expected;
    link.got.clear();
    link.over = false;
    const std::string head = veiled(known, std::string(20, '\0'));
    while (input.size() >= 2) {
        char kind = input[0];
        std::string_view content = input.substr(2, static_cast<unsigned char>(input[1]));
        input.remove_prefix(2 + content.size());
        switch (kind % 5) {
            case 0:
                link.send(head + veiled(known, content));
                expected.push_back(filled(content));
                break;
            case 1:
                link.send(head);
                expected.emplace_back();
                break;
            case 2: link.send(head + veiled(known + 1, content)); break;  // the body of another message
            case 3: {  // anything, which is a message again when the search finds out how to say its id
                std::string body(content.empty() ? "x" : content);
                link.send(head + body);
                std::span<char> words = XTea::decrypt(body);
                if (words.size() >= sizeof known && !std::memcmp(words.data(), &known, sizeof known))
                    expected.emplace_back(words.begin() + sizeof known, words.end());
                break;
            }
            case 4: link.frame(); break;
        }
    }
    link.send(veiled(last, std::string(20, '\0')));
    for (int i = 0; !link.over && i < 100000; ++i) {
        link.frame();
        std::this_thread::yield();
    }
    if (!link.over) return "the connection came to a stop";
    return link.got == expected ? "" : "other messages arrived than were sent";
});

}  // namespace

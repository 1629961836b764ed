#pragma once
#include "net/Message.h"

#include <optional>
#include <unordered_map>

// The commands that the server hasn't answered yet. The answers don't say to which command they belong. But the server
// answers several commands of the same kind in their order, so an answer belongs to the oldest of them. A refusal is an
// answer, too.
class Questions {
public:
    struct Sent {
        Message command() const { return {{id}, body}; }

        int32_t id;
        std::string body;  // with the values behind it that aren't transmitted (Aside)
        int link;          // the value of `link_` when the command was sent
        double time;       // when it was sent, in milliseconds
    };
    // Stores a command that is being sent. `answer` is the number of its answer. For `aside` see the class Aside.
    void add(int32_t answer, const Message& command, std::string_view aside = {});
    bool isOpen(int32_t answer) const;
    // Removes the command to which an answer has arrived, and returns it. Returns nothing if the server has sent the
    // message without a command.
    std::optional<Sent> answered(int32_t answer);
    // Removes all commands that can't be answered any more because the connection was lost after them. Returns them
    // with the numbers of their answers, in the order in which they were sent.
    std::vector<std::pair<int32_t, Sent>> lost();
    // Called when the connection exists again after it was lost.
    void linkIsNew() { ++link_; }

private:
    std::unordered_map<int32_t, std::vector<Sent>> open_;  // by the numbers of the answers
    int link_ = 0;                                         // counts how often the connection was opened
};

#pragma once
#include "net/Message.h"

#include <optional>
#include <unordered_map>

// The commands that wait for their answers. Those to one kind of command come in the order of the commands, and a
// refusal is an answer as well.
class Questions {
public:
    struct Sent {
        Message command() const { return {{id}, body}; }

        int32_t id;
        std::string body;
        int link;     // that it went out on
        double time;  // by the frame clock
    };
    // `aside` stands behind the body for who hears the answer.
    void add(int32_t answer, const Message& command, std::string_view aside = {});
    bool isOpen(int32_t answer) const;
    // Takes out the one whose answer has come. None when the server says it by itself.
    std::optional<Sent> answered(int32_t answer);
    // Takes out all that earlier links have swallowed, in the order in which it was sent.
    std::vector<std::pair<int32_t, Sent>> lost();
    // From now on nothing answers what was asked before.
    void linkIsNew() { ++link_; }

private:
    std::unordered_map<int32_t, std::vector<Sent>> open_;  // by the numbers of their answers
    int link_ = 0;
};

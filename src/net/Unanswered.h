#pragma once
#include "base/owner.h"
#include "net/Message.h"

class Connection;

// Remembers the commands that the session's objects send at their start to get their data. If the server refuses such a
// command, it is sent again when the player opens a window.
class Unanswered : public Owner {
public:
    // Called for each command that is sent. It is remembered if an object is being started, or if it was remembered
    // before. For `aside` see the class Aside.
    void asked(const Message& command, std::string_view aside);
    // Called when a command was answered. Forgets the command unless it was refused. Returns how often it was sent, or
    // 0 if it isn't one of the remembered ones.
    int answered(const Message& command, bool isRefused);
    // Sends all refused commands again.
    void askAgain(Connection& con);
    // Whether one of the remembered commands will probably be answered soon.
    bool awaits() const;

private:
    struct Question {
        int32_t id;
        std::string body;   // of the command, followed by its Asides
        size_t sentLength;  // the part of `body` that is transmitted, without the Asides
        int tries;          // how often the command was sent
        bool isRefused;
        double sentAt;  // in milliseconds
    };
    std::vector<Question>::iterator find(const Message& command, std::string_view aside = {});

    std::vector<Question> questions_;
};

#pragma once
#include "base/owner.h"
#include "net/Message.h"

class Connection;

// What the session's objects ask when they start, and what they go on to ask with the answers. Nothing counts as asked
// before it was granted: what was refused, or lost and not asked since, is asked again when the player opens a window.
class Unanswered : public Owner {
public:
    // From then on it is known, whoever asks once more.
    void asked(const Message& command, std::string_view aside);
    // How often it was asked; 0 when it is none of these.
    int answered(const Message& command, bool isRefused);
    void askAgain(Connection& con);
    // An answer is still on its way: what follows from it isn't known yet.
    bool awaits() const;

private:
    struct Question {
        int32_t id;
        std::string body;
        size_t length;  // of what is sent of it: an Aside stands behind
        int tries;
        bool isRefused;
        double since;
    };
    std::vector<Question>::iterator find(const Message& command, std::string_view aside = {});

    std::vector<Question> questions_;
};

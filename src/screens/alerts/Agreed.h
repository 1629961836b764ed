#pragma once
#include <string>

// For who watches that only what he has read goes: all that he has agreed to. One lives while a yes is carried out;
// what that asks in turn comes on top of it.
class Agreed {
public:
    explicit Agreed(const std::string& question, bool isTicked = false) : before_(now) {
        if (!question.empty()) (isTicked ? now.ticked : now.asked) += question + " ";
        last = now;
    }
    ~Agreed() { now = before_; }
    Agreed(const Agreed&) = delete;

    struct Read {
        std::string asked;
        std::string ticked;  // when he didn't want to be asked again: that is good for twice as much

        bool isEmpty() const { return asked.empty() && ticked.empty(); }
    };
    static inline Read now, last;  // the latter until he taps again: some of what he has agreed to is first shown
    static inline double ingots = 0;

private:
    const Read before_;
};

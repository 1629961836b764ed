#pragma once
#include <string>

// Records the questions to which the player has agreed. Tests compare this with what he loses, to find orders that take
// something from him without asking. An object lives while the order after a yes is carried out. If that order asks
// another question, its text is added.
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
        std::string
            ticked;  // questions that weren't asked again after 不再提示; they may cost twice as much as they say

        bool isEmpty() const { return asked.empty() && ticked.empty(); }
    };
    static inline Read now;   // while an order is carried out
    static inline Read last;  // stays until the next tap, because some orders show an animation before they are sent
    static inline double ingots = 0;  // the sum of all ingots to which he has agreed

private:
    const Read before_;
};

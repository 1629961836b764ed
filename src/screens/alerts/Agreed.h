#pragma once
#include <string>
#include <utility>

// For who watches that only what he has read goes: all that he has agreed to, also by 不再提示. One lives while a yes
// is carried out.
class Agreed {
public:
    explicit Agreed(std::string question) : before_(std::exchange(text, std::move(question))) { last = text; }
    ~Agreed() { text = before_; }
    Agreed(const Agreed&) = delete;

    static inline double ingots = 0;
    static inline std::string text;  // of its question
    static inline std::string last;  // until he taps again: some of what he has agreed to is first shown

private:
    const std::string before_;
};

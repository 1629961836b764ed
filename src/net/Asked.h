#pragma once
#include <deque>
#include <optional>
#include <utility>

// What the server was asked about, for answers that don't say which question they are of: they come in order. A refusal
// is an answer as well. What a lost link swallows is never answered, so that start() begins with an empty one.
template <class T> class Asked {
public:
    void add(T question) { open_.push_back(std::move(question)); }
    // The question of the answer that has just come.
    std::optional<T> next() {
        if (open_.empty()) return {};
        std::optional<T> oldest = std::move(open_.front());
        open_.pop_front();
        return oldest;
    }

private:
    std::deque<T> open_;
};

#include "net/Unanswered.h"

#include "base/clock.h"
#include "base/lists.h"
#include "net/Connection.h"
#include "script/Starting.h"

#include <algorithm>

std::vector<Unanswered::Question>::iterator Unanswered::find(const Message& command, std::string_view aside) {
    return std::ranges::find_if(questions_, [&](const Question& one) {
        std::string_view body = one.body;
        return one.id == command.id() && body.starts_with(command.body) && body.substr(command.body.size()) == aside;
    });
}

void Unanswered::asked(const Message& command, std::string_view aside) {
    int tries = 1;
    if (auto known = find(command, aside); known != questions_.end()) {
        tries += known->tries;
        questions_.erase(known);
    }
    if (Starting::all || tries > 1)
        questions_.push_back({command.id(), std::string(command.body).append(aside), command.body.size(), tries, false,
                              CacheTimer::time});
}

bool Unanswered::awaits() const {
    constexpr double patience = 3000;  // milliseconds
    return any(questions_,
               [](const Question& one) { return !one.isRefused && CacheTimer::time - one.since < patience; });
}

int Unanswered::answered(const Message& command, bool isRefused) {
    auto known = find(command);
    if (known == questions_.end()) return 0;
    int tries = known->tries;
    if (isRefused) known->isRefused = true;
    else questions_.erase(known);
    return tries;
}

void Unanswered::askAgain(Connection& con) {
    for (const Question& one : std::vector(questions_)) {
        std::string_view body = one.body;
        if (one.isRefused) con.Send({{one.id}, body.substr(0, one.length)}, body.substr(one.length));
    }
}

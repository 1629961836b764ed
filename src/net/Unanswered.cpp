/*
 * Keeps a list of sent commands, one entry for each pair of number and whole body. asked() adds or
 * renews an entry, answered() removes it or marks it as refused, and askAgain() sends the marked
 * ones through the connection.
 */
#include "net/Unanswered.h"

#include "base/clock.h"
#include "base/lists.h"
#include "net/Connection.h"
#include "script/Starting.h"

#include <algorithm>

std::vector<Unanswered::Question>::iterator Unanswered::find(const Message& command, std::string_view aside) {
    return std::ranges::find_if(questions_, [&](const Question& known) {
        std::string_view body = known.body;
        // The stored text "abcd" matches the body "ab" with the aside "cd", and also the body
        // "abcd" without an aside.
        bool isSameBody = body.starts_with(command.body) && body.substr(command.body.size()) == aside;
        return known.id == command.id() && isSameBody;
    });
}

void Unanswered::asked(const Message& command, std::string_view aside) {
    int tries = 1;
    if (auto known = find(command, aside); known != questions_.end()) {
        // A known command is replaced by a new entry, which counts one more try, is no longer
        // refused and has a new time.
        tries += known->tries;
        questions_.erase(known);
    }
    bool isRemembered = Starting::all || tries > 1;
    if (!isRemembered) return;
    std::string body = std::string(command.body).append(aside);
    questions_.push_back({command.id(), body, command.body.size(), tries, false, CacheTimer::time});
}

bool Unanswered::awaits() const {
    constexpr double longestWait = 3000;  // milliseconds
    return any(questions_, [](const Question& question) {
        // After three seconds an unanswered entry stays in the list but no longer counts here.
        return !question.isRefused && CacheTimer::time - question.sentAt < longestWait;
    });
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
    std::vector<Question> questions = questions_;  // a copy, because Send() changes the list
    for (const Question& question : questions) {
        std::string_view body = question.body;
        std::string_view sent = body.substr(0, question.sentLength), aside = body.substr(question.sentLength);
        if (question.isRefused) con.Send({{question.id}, sent}, aside);
    }
}

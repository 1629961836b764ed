#include "net/Questions.h"

#include "base/clock.h"
#include "base/maps.h"

namespace {

constexpr size_t maxOfAKind = 32;  // stored commands with the same number

// Removes the commands that were sent more than ten seconds ago. The server doesn't answer some commands if there is
// nothing to say. Commands from before a lost connection stay, because lost() returns them.
void removeOld(std::vector<Questions::Sent>& commands, int link) {
    constexpr int longestWait = 10000;  // milliseconds
    std::erase_if(commands, [link](const Questions::Sent& command) {
        return command.link == link && CacheTimer::time - command.time > longestWait;
    });
}

}  // namespace

void Questions::add(int32_t answer, const Message& command, std::string_view aside) {
    std::vector<Sent>& commands = open_[answer];
    removeOld(commands, link_);
    if (commands.size() == maxOfAKind) commands.erase(commands.begin());
    commands.push_back({command.id(), std::string(command.body).append(aside), link_, CacheTimer::time});
}

bool Questions::isOpen(int32_t answer) const { return !valueIn(open_, answer).empty(); }

std::optional<Questions::Sent> Questions::answered(int32_t answer) {
    std::vector<Sent>& commands = open_[answer];
    removeOld(commands, link_);
    auto oldest = std::ranges::find(commands, link_, &Sent::link);
    if (oldest == commands.end()) return {};
    Sent command = std::move(*oldest);
    commands.erase(oldest);
    return command;
}

std::vector<std::pair<int32_t, Questions::Sent>> Questions::lost() {
    std::vector<std::pair<int32_t, Sent>> lost;
    for (auto& [answer, commands] : open_)
        while (!commands.empty() && commands.front().link != link_) {
            lost.emplace_back(answer, std::move(commands.front()));
            commands.erase(commands.begin());
        }
    std::ranges::stable_sort(lost, {}, [](const auto& command) { return command.second.time; });
    return lost;
}

#include "net/Questions.h"

#include "base/clock.h"

namespace {

constexpr size_t most = 32;  // of one kind

// Some commands have no answer where there is nothing to say.
bool isForgotten(const Questions::Sent& one) {
    constexpr int longestWait = 10000;  // milliseconds: a link that is silent for longer is lost
    return CacheTimer::time - one.time > longestWait;
}

std::optional<Questions::Sent> takeFirst(std::vector<Questions::Sent>& all) {
    if (all.empty()) return {};
    Questions::Sent first = std::move(all.front());
    all.erase(all.begin());
    return first;
}

}  // namespace

void Questions::add(int32_t answer, const Message& command) {
    std::vector<Sent>& open = open_[answer];
    std::erase_if(open, [this](const Sent& one) { return one.link == link_ && isForgotten(one); });
    if (open.size() == most) open.erase(open.begin());
    open.push_back({command.id(), std::string(command.body), link_, CacheTimer::time});
}

std::optional<Questions::Sent> Questions::answered(int32_t answer) {
    std::vector<Sent>& open = open_[answer];
    std::erase_if(open, [this](const Sent& one) { return one.link != link_ || isForgotten(one); });
    return takeFirst(open);
}

std::vector<std::pair<int32_t, Questions::Sent>> Questions::lost() {
    std::vector<std::pair<int32_t, Sent>> all;
    for (auto& [answer, open] : open_)
        for (; !open.empty() && open.front().link != link_; open.erase(open.begin()))
            all.emplace_back(answer, std::move(open.front()));
    std::ranges::stable_sort(all, {}, [](const auto& one) { return one.second.time; });
    return all;
}

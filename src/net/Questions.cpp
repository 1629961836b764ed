#include "net/Questions.h"

#include "base/clock.h"
#include "base/maps.h"

namespace {

constexpr size_t most = 32;  // of one kind

// Some commands have no answer where there is nothing to say. But what earlier links have swallowed waits for lost().
void forgetOld(std::vector<Questions::Sent>& open, int link) {
    constexpr int longestWait = 10000;  // milliseconds: a link that is silent for longer is lost
    std::erase_if(open, [link](const Questions::Sent& one) {
        return one.link == link && CacheTimer::time - one.time > longestWait;
    });
}

}  // namespace

void Questions::add(int32_t answer, const Message& command, std::string_view aside) {
    std::vector<Sent>& open = open_[answer];
    forgetOld(open, link_);
    if (open.size() == most) open.erase(open.begin());
    open.push_back({command.id(), std::string(command.body).append(aside), link_, CacheTimer::time});
}

bool Questions::isOpen(int32_t answer) const { return !valueIn(open_, answer).empty(); }

std::optional<Questions::Sent> Questions::answered(int32_t answer) {
    std::vector<Sent>& open = open_[answer];
    forgetOld(open, link_);
    auto first = std::ranges::find(open, link_, &Sent::link);
    if (first == open.end()) return {};
    Sent sent = std::move(*first);
    open.erase(first);
    return sent;
}

std::vector<std::pair<int32_t, Questions::Sent>> Questions::lost() {
    std::vector<std::pair<int32_t, Sent>> all;
    for (auto& [answer, open] : open_)
        for (; !open.empty() && open.front().link != link_; open.erase(open.begin()))
            all.emplace_back(answer, std::move(open.front()));
    std::ranges::stable_sort(all, {}, [](const auto& one) { return one.second.time; });
    return all;
}

#include "screens/Watcher.h"

#include "base/report.h"

#include <algorithm>

static constexpr size_t framesForAll = 15;  // each rule is evaluated once in so many frames

Watcher::Watcher() { doFrameLoop(1, &Watcher::look); }

void Watcher::add(std::unique_ptr<Rule> rule) {
    auto isSame = [&](const auto& known) {
        return known->component == rule->component && known->owner.alive() && known->tellsSame(*rule);
    };
    auto known = std::ranges::find_if(rules_, isSame);
    if (known == rules_.end()) return rules_.push_back(std::move(rule));
    known->swap(rule);
    replaced_.push_back(std::move(rule));
    Rule& added = **known;
    added.wasSeen = added.isSeen();
    if (added.wasSeen) added.look();
}

// Evaluates the rules whose turn it is in this frame, and those whose component has just come onto the stage. A
// callback may add further rules, so the loop goes by the index.
void Watcher::look() {
    replaced_.clear();
    std::erase_if(rules_, [](const auto& rule) { return !rule->owner.alive(); });
    turn_ = (turn_ + 1) % framesForAll;
    for (size_t i = 0; i < rules_.size(); ++i) {
        Rule& rule = *rules_[i];
        bool isSeen = rule.isSeen(), isNew = isSeen && !rule.wasSeen, isItsTurn = i % framesForAll == turn_;
        rule.wasSeen = isSeen;
        if (isNew || (isSeen && isItsTurn)) guarded("rule", [&] { rule.look(); });
    }
}

bool Watcher::lookAtNewcomer() {
    auto isNew = [](const auto& rule) { return !rule->wasSeen && rule->owner.alive() && rule->isSeen(); };
    auto next = std::ranges::find_if(rules_, isNew);
    if (next == rules_.end()) return false;
    Rule& rule = **next;
    rule.wasSeen = true;
    guarded("rule", [&] { rule.look(); });
    return true;
}

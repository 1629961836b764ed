#include "screens/Watcher.h"

#include "base/report.h"

#include <algorithm>

static constexpr size_t framesForAll = 15;  // in which each is asked once

Watcher::Watcher() { doFrameLoop(1, &Watcher::look); }

void Watcher::add(std::unique_ptr<Rule> rule) {
    auto isSame = [&](const auto& known) {
        return known->component == rule->component && known->owner.alive() && known->tellsSame(*rule);
    };
    auto known = std::ranges::find_if(rules_, isSame);
    if (known == rules_.end()) return rules_.push_back(std::move(rule));
    known->swap(rule);
    replaced_.push_back(std::move(rule));
    (*known)->wasSeen = (*known)->isSeen();
    if ((*known)->wasSeen) (*known)->look();
}

// Whoever hears may want to follow more.
void Watcher::look() {
    replaced_.clear();
    std::erase_if(rules_, [](const auto& rule) { return !rule->owner.alive(); });
    turn_ = (turn_ + 1) % framesForAll;
    for (size_t i = 0; i < rules_.size(); ++i) {
        Rule& rule = *rules_[i];
        bool isSeen = rule.isSeen(), isNew = isSeen && !rule.wasSeen;
        rule.wasSeen = isSeen;
        if (isNew || (rule.wasSeen && i % framesForAll == turn_)) guarded("rule", [&] { rule.look(); });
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

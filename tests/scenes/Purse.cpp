#include "Purse.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "net/Exchange.h"
#include "velm/Asker.h"
#include "velm/UIMouseMgr.h"

namespace {

// What may cost something without a finger behind it.
struct Wanted {
    int32_t answer;
    const char* why;
};
constexpr Wanted wanted[] = {
    {500304, "he drinks by himself and reads scrolls, and some things are used as they come"},
    {500307, "potions when he has none, and scrolls when he wants them bought"},
    {500676, "a mount that is trained by itself"},
    {501106, "what he picks up is recycled when he wants that"},
    {501113, "wings, too, or once where he was led to do it"},
    {501125, "places are enhanced step by step"},
    {502603, "he is shown a draw with a token that he has"},
};

Purse* purse = nullptr;
Hook<void(int32_t)>::Ask usuallyAsked, usuallyCame;
Hook<std::shared_ptr<Node3D>(int32_t)>::Ask usuallyWaits;

}  // namespace

Purse::Purse() {
    purse = this;
    usuallyAsked = Exchange::asked.exchange(nullptr), usuallyCame = Exchange::came.exchange(nullptr);
    usuallyWaits = Exchange::waits.exchange(nullptr);
    Exchange::asked.exchange([](int32_t answer) { purse->asked(answer), usuallyAsked(answer); });
    Exchange::waits.exchange([](int32_t answer) { return purse->comes(answer), usuallyWaits(answer); });
    Exchange::came.exchange([](int32_t answer) { usuallyCame(answer), purse->answered_.reset(); });
}
Purse::~Purse() {
    Exchange::asked.exchange(usuallyAsked), Exchange::came.exchange(usuallyCame);
    Exchange::waits.exchange(usuallyWaits);
    purse = nullptr;
}

void Purse::frameBegins() {
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Purse::isTouched));
    isInFrame_ = true;
}
// What the bag tells comes right behind the answer.
void Purse::frameEnds() {
    isInFrame_ = false;
    if (!unasked_.empty() && CacheTimer::frame > came_) look();
}
void Purse::isTouched() { touched_ = CacheTimer::frame, unasked_.clear(); }
void Purse::forget() { asked_.clear(), answered_.reset(), unasked_.clear(); }

bool Purse::hasFinger() const {
    constexpr int soon = 5;  // frames: some handlers of a tap wait so long
    return !isInFrame_ || answered_.value_or(false) || CacheTimer::frame <= touched_ + soon ||
           !Asker::current.expired();
}

void Purse::asked(int32_t answer) { asked_[answer].push_back(hasFinger()); }

void Purse::comes(int32_t answer) {
    constexpr int32_t firstOfPlay = 500100, untilAllIsTold = 120;  // the latter in frames
    auto& all = asked_[answer];
    answered_ = all.empty() || all.front();
    if (!all.empty()) all.pop_front();
    // Who comes back hears what the last link has swallowed.
    if (answer < firstOfPlay) touched_ = CacheTimer::frame + untilAllIsTold;
    bool isClear = !*answered_ && CacheTimer::frame > touched_;  // else nobody can tell which has taken something
    if (!hasSession() || !isClear) return unasked_.clear();
    if (unasked_.empty()) before_ = held(), came_ = CacheTimer::frame;
    unasked_.insert(answer);
}

void Purse::look() {
    auto answers = std::exchange(unasked_, {});
    if (!hasSession()) return;
    std::string orders;
    for (int32_t answer : answers) orders += " " + std::to_string(answer);
    if (any(answers, [](int32_t answer) { return findIn(wanted, answer, &Wanted::answer); })) return;
    Held now = held();
    for (auto [cid, count] : before_)
        if (now[cid] < count) Log::error("nobody has asked for", orders, "which took", count - now[cid], "of", cid);
}

Purse::Held Purse::held() {
    using All = SequenceUtil;
    constexpr int32_t containers[] = {All::sBody,      All::sBody1,  All::sBody2,    All::sZhenbao, All::hunshi,
                                      All::nyBody,     All::tejie,   All::shizhuang, All::YuanXQ,   All::sBag,
                                      All::hunshicang, All::sCangKu, All::sbaozang,  All::YuanBag};
    const PlayerData& player = myself();
    Held all{{1, player.yb}, {2, player.bdyuanbao}, {4, player.gift}, {16, player.eqJifen}};
    std::set<int32_t> counted;  // each of his classes shows what he wears with all of them
    for (int32_t container : containers)
        for (const auto& item : session<ItemDataManager>().getContainer(container))
            if (item && counted.insert(item->id).second) all[item->cid] += item->counts;
    return all;
}

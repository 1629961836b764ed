#include "Purse.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "net/Exchange.h"
#include "screens/alerts/Agreed.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/Basebox.h"
#include "velm/Asker.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"

#include <regex>

namespace {

// What may cost something without a finger behind it.
struct Wanted {
    int32_t answer;
    const char* why;
};
const std::vector<Wanted> wanted = {
    {500304, "he drinks by himself and reads scrolls, and some things are used as they come"},
    {500307, "potions when he has none, and scrolls when he wants them bought"},
    {500676, "a mount that is trained by itself"},
    {501106, "what he picks up is recycled when he wants that"},
    {501113, "wings, too, or once where he was led to do it"},
    {501125, "places are enhanced step by step"},
    {502603, "he is shown a draw with a token that he has"},
};

// What takes things otherwise than it stands there.
const std::vector<Wanted> seenOtherwise = {
    {500304, "as many as help him"},
    {500312, "the stone itself becomes the better one"},
    {500587, "twice what a piece has brought its giver"},
    {500620, "as often as he lets it go on"},
    {501106, "each lies there"},
    {501111, "as many as help him"},
    {503111, "the floors bring money, too"},  // he pays 800 and gets 700
};

bool isIn(const std::vector<Wanted>& table, const std::set<int32_t>& answers) {
    return any(answers, [&](int32_t answer) { return findIn(table, answer, &Wanted::answer); });
}

std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }

// What stands in the window that he has tapped, or in the question that he has answered.
void gather(const Node3D& from, std::string& all) {
    if (auto* label = dynamic_cast<const UILabel*>(&from)) all += label->text() + " ";
    if (auto* slot = dynamic_cast<const Basebox*>(&from); slot && slot->data()) all += nameOf(slot->data()->cid) + " ";
    for (const auto& child : from.children())
        if (child->visible()) gather(*child, all);
}
std::string readNow() {
    if (!Agreed::text.empty()) return Agreed::text;
    auto asker = Asker::current.lock();
    const Node3D* window = asker.get();
    for (const Node3D* node = window; node; node = node->parent())
        if (dynamic_cast<const Dialog*>(node)) window = node;
    std::string all = Agreed::last + " ";
    if (window) gather(*window, all);
    return all;
}
bool says(const std::string& text, int64_t number) {
    std::string shown = replaceAll(MoneyUtil::getMoneyShowStr(static_cast<double>(number), 10000), "万", " *万");
    return std::regex_search(text, std::regex("(^|[^0-9])(" + std::to_string(number) + "|" + shown + ")([^0-9]|$)"));
}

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
    if (unasked_.areTold()) look();
    if (tapped_.areTold()) compare();
}
void Purse::isTouched() { touched_ = CacheTimer::frame, unasked_ = {}, Agreed::last.clear(); }
void Purse::forget() { asked_.clear(), answered_.reset(), unasked_ = tapped_ = {}, paid_ = Agreed::ingots; }

void Purse::Answers::add(int32_t answer, const Order& order) {
    if (ids.empty()) before = held(), frame = CacheTimer::frame;
    ids.insert(answer), read += order.read.value_or(""), isYes |= order.isYes, ++orders;
}
bool Purse::Answers::areTold() const { return !ids.empty() && CacheTimer::frame > frame; }
std::string Purse::Answers::text() const {
    std::string all;
    for (int32_t id : ids) all += " " + std::to_string(id);
    return all;
}

bool Purse::hasFinger() const {
    constexpr int soon = 5;  // frames: some handlers of a tap wait so long
    return !isInFrame_ || (answered_ && answered_->hasFinger) || CacheTimer::frame <= touched_ + soon ||
           !Asker::current.expired();
}

void Purse::asked(int32_t answer) {
    Order order{hasFinger()};
    bool isAtOnce = !Agreed::text.empty() || !Asker::current.expired();  // else his tap has only set it going
    if (answered_) order = *answered_;                                   // he has read nothing since
    else if (isInFrame_ && order.hasFinger && isAtOnce) order.read = readNow(), order.isYes = !Agreed::text.empty();
    asked_[answer].push_back(order);
}

void Purse::comes(int32_t answer) {
    constexpr int32_t firstOfPlay = 500100, untilAllIsTold = 120;  // the latter in frames
    auto& all = asked_[answer];
    Order order;
    bool isKnown = !all.empty();
    if (isKnown) order = all.front(), all.pop_front();
    for (const Order& later : all)  // some are never answered
        if (order.read) *order.read += later.read.value_or("");
    answered_ = order;
    // Who comes back hears what the last link has swallowed.
    if (answer < firstOfPlay) touched_ = CacheTimer::frame + untilAllIsTold;
    bool isClear = !order.hasFinger && CacheTimer::frame > touched_;  // else nobody can tell which has taken something
    if (hasSession() && order.read && CacheTimer::frame >= touched_) tapped_.add(answer, order);
    else if (isKnown) tapped_ = {};  // nobody can tell which has taken something
    if (!hasSession() || !isClear) return void(unasked_ = {});
    unasked_.add(answer, order);
}

void Purse::look() {
    auto answers = std::exchange(unasked_, {});
    if (!hasSession()) return;
    if (isIn(wanted, answers.ids)) return;
    Held now = held();
    for (auto [cid, count] : answers.before)
        if (now[cid] < count)
            Log::error("nobody has asked for", answers.text(), "which took", count - now[cid], "of", cid);
}

void Purse::compare() {
    auto answers = std::exchange(tapped_, {});
    if (!hasSession()) return;
    constexpr int32_t ingots = 1, currencies = 50;
    Held now = held();
    if (int64_t gone = answers.before[ingots] - now[ingots]; gone > 0) {
        paid_ += static_cast<double>(gone);
        if (paid_ > Agreed::ingots) Log::error("he hasn't agreed to", gone, "ingots for", answers.text());
        paid_ = std::min(paid_, Agreed::ingots);
    }
    if (isIn(seenOtherwise, answers.ids)) return;
    auto isRead = [&](int64_t gone) {  // at once, or the same several times
        return says(answers.read, gone) || says(answers.read, gone / answers.orders);
    };
    for (auto [cid, count] : answers.before) {
        int64_t gone = count - now[cid];
        if (cid == ingots || gone <= 0) continue;
        if (cid == ItemConst::YBjuan && paid_ + static_cast<double>(gone) <= Agreed::ingots) {
            paid_ += static_cast<double>(gone);  // in place of ingots
            continue;
        }
        // A single thing may lie there under another name, but a question names it.
        bool isMoney = cid < currencies, isNamed = answers.read.find(nameOf(cid)) != answers.read.npos;
        if (isMoney ? !isRead(gone) : gone > 1 ? !isNamed || !isRead(gone) : answers.isYes && !isNamed)
            Log::error("he hasn't read that", gone, Price(gone, cid).name(), "go for", answers.text(), answers.read);
    }
}

Purse::Held Purse::held() {
    using All = SequenceUtil;
    constexpr int32_t containers[] = {All::sBody,      All::sBody1,  All::sBody2,    All::sZhenbao, All::hunshi,
                                      All::nyBody,     All::tejie,   All::shizhuang, All::YuanXQ,   All::sBag,
                                      All::hunshicang, All::sCangKu, All::sbaozang,  All::YuanBag};
    const PlayerData& player = myself();
    Held all{{MoneyUtil::Yuanbao, player.yb},
             {MoneyUtil::BoundYuanbao, player.bdyuanbao},
             {MoneyUtil::Money, player.gift},
             {MoneyUtil::JIFEN, player.ChoujiangJifen},
             {MoneyUtil::Gongxian, session<UserData>().hcData.gongxian},
             {MoneyUtil::EqJiFen, player.eqJifen},
             {MoneyUtil::LCjifen, MoneyUtil::cityCoins()},
             {MoneyUtil::SAIJIBI, MoneyUtil::seasonCoins()},
             {MoneyUtil::RONGYAOBI, MoneyUtil::honourCoins()},
             {MoneyUtil::RONGLIANBI, MoneyUtil::furnaceMoney()}};
    std::set<int32_t> counted;  // each of his classes shows what he wears with all of them
    for (int32_t container : containers)
        for (const auto& item : session<ItemDataManager>().getContainer(container))
            if (item && counted.insert(item->id).second) all[item->cid] += item->counts;
    return all;
}

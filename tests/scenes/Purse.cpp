#include "Purse.h"

#include "base/clock.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/maps.h"
#include "base/text.h"
#include "combat/messages.h"
#include "features/companions/mounts/messages.h"
#include "features/companions/wings/messages.h"
#include "features/dungeons/tower/events.h"
#include "features/forge/beastsoul/events.h"
#include "features/forge/enhancement/messages.h"
#include "features/guild/window/events.h"
#include "features/items/recycling/messages.h"
#include "features/tasks/messages.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhuLingData.h"
#include "net/Exchange.h"
#include "screens/alerts/alerts.h"
#include "screens/whyDear.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "velm/Asker.h"
#include "velm/CheckBox.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"

#include <regex>

namespace {

// What may cost something without a finger behind it.
struct Wanted {
    Incoming answer;
    const char* why;
    bool isPriced = false;  // beside the box that he has ticked for it
};
const std::vector<Wanted> wanted = {
    {useItem, "he drinks by himself and reads scrolls, and some things are used as they come"},
    {buyFromNpc, "potions when he has none, and scrolls when he wants them bought", true},
    {raiseMount, "a mount that is trained by itself"},
    {recycleItems, "what he picks up is recycled when he wants that"},
    {raiseWings, "wings, too, or once where he was led to do it"},
    {enhancePart, "places are enhanced step by step"},
    {drawTreasures, "he is shown a draw with a token that he has"},
};

// What takes things otherwise than it stands there.
const std::vector<Wanted> seenOtherwise = {
    {useItem, "as many as help him"},
    {Events::s_tiqucangku, "twice what a piece has brought its giver"},
    {trainHeroWings, "as often as he lets it go on"},
    {recycleItems, "each lies there"},
    {Events::S_UseBeastKernel, "as many as help him"},
    {claimDailyTask, "it brings coins, too"},
    {drawTreasures, "with what he has bought for that"},
    {Events::s_tongtiansaodang, "the floors bring money, too"},  // he pays 800 and gets 700
};

std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }
bool isNamed(const std::string& text, const std::string& name) { return text.find(name) != text.npos; }

// By what is in them, which stays the same wherever they lie.
std::map<std::string, int32_t> stones() {
    std::map<std::string, int32_t> all;
    for (const auto& [slot, entries] : session<ZhuLingData>().zhuilingData)
        if (auto stone = session<ItemDataManager>().getVobyseq(slot))
            all[ZhuLingData::getZhulingTextByArr(entries).markup] = stone->cid;
    return all;
}

// Kinds by their slots.
std::map<int32_t, int32_t> worn() {
    using All = SequenceUtil;
    std::map<int32_t, int32_t> all;  // each of his classes shows what he wears with all of them
    for (int32_t container : {All::sBody, All::sBody1, All::sBody2, All::sZhenbao, All::hunshi, All::nyBody, All::tejie,
                              All::shizhuang, All::YuanXQ})
        for (const auto& item : session<ItemDataManager>().getContainer(container))
            if (item) all[item->id] = item->cid;
    return all;
}

// What stands in the window that he has tapped. Each panel of slots has lines of its own.
Purse::Seen seenOn(const Node3D* part, const std::set<int32_t>& chosen) {
    const Node3D* window = part;
    for (const Node3D* node = part; node; node = node->parent())
        if (dynamic_cast<const Dialog*>(node)) window = node;
    Purse::Seen seen;
    auto gather = [&](const Node3D& from, auto& again) -> void {
        if (auto* label = dynamic_cast<const UILabel*>(&from)) seen.text += label->text() + " ";
        if (auto* slot = dynamic_cast<const Basebox*>(&from); slot && slot->data()) {
            auto* thing = dynamic_cast<const PropsVO*>(slot->data().get());
            bool isPrice =
                !slot->data()->id || (chosen.contains(slot->data()->cid) && thing && whyDear(*thing).empty());
            (isPrice ? seen.text : seen.his) +=
                nameOf(slot->data()->cid) + "x" + std::to_string(slot->data()->counts) + " ";
            if (!isPrice) return;
        }
        const char* border = dynamic_cast<const BaseBoxpanel*>(&from) ? "\n" : "";
        seen.text += border;
        seen.his += border;
        for (const auto& child : from.children())
            if (child->visible()) again(*child, again);
        seen.text += border;
        seen.his += border;
    };
    if (window) gather(*window, gather);
    return seen;
}

bool says(const std::string& text, int64_t number) {
    std::string shown = replaceAll(MoneyUtil::getMoneyShowStr(static_cast<double>(number), 10000), "万", " *万");
    return std::regex_search(text, std::regex("(^|[^0-9])(" + std::to_string(number) + "|" + shown + ")([^0-9]|$)"));
}
// The highest number right before or behind the name, as a question has it: "20元宝", "3个召魔符", "打磨石x9".
int64_t highestOf(const std::string& text, const std::string& name) {
    constexpr std::string_view piece = "个";
    int64_t highest = isNamed(text, name);
    for (size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1)) {
        std::string before = text.substr(0, at), behind = text.substr(at + name.size());
        if (before.ends_with(piece)) before.resize(at - piece.size());
        std::string number = before.substr(before.find_last_not_of("0123456789") + 1);
        if (behind.starts_with("x")) number = behind.substr(1);
        highest = std::max<int64_t>(highest, std::atoll(number.c_str()));
    }
    return highest;
}

int64_t countOf(std::string_view text, const std::string& name) {
    int64_t all = 0;
    for (size_t at = text.find(name + "x"); at != text.npos; at = text.find(name + "x", at + 1))
        all += std::atoll(text.data() + at + name.size() + 1);
    return all;
}
// Whether the slots that he sees show so many: all of them, or those of one panel, as what lies in another one may
// stay.
bool showsSlots(const std::string& text, const std::string& name, int64_t count) {
    return countOf(text, name) == count ||
           any(split(text, '\n'), [&](std::string_view panel) { return countOf(panel, name) == count; });
}

bool isRead(const Purse::Seen& seen, int64_t gone, int32_t cid, bool isChosen) {
    Price price(cid, gone);
    std::string read = seen.read(), name = price.name();
    if (gone <= 2 * highestOf(seen.agreed.ticked, name)) return true;
    if (!price.isThing()) return says(read, gone);
    if (gone == 1) return isChosen || isNamed(read + seen.his, name);
    if (showsSlots(read + seen.his, name, gone)) return true;
    return (isChosen || isNamed(read, name)) && says(read, gone);
}

Purse* purse = nullptr;
Hook<void(int32_t)>::Ask usuallyAsked, usuallyCame;
Hook<std::shared_ptr<Node3D>(int32_t)>::Ask usuallyWaits;

}  // namespace

Purse::Purse() {
    purse = this;
    usuallyAsked = Exchange::asked.exchange(nullptr);
    usuallyCame = Exchange::came.exchange(nullptr);
    usuallyWaits = Exchange::waits.exchange(nullptr);
    Exchange::asked.exchange([](int32_t answer) {
        purse->asked(answer);
        usuallyAsked(answer);
    });
    Exchange::waits.exchange([](int32_t answer) {
        purse->comes(answer);
        return usuallyWaits(answer);
    });
    Exchange::came.exchange([](int32_t answer) {
        usuallyCame(answer);
        purse->answered_.reset();
    });
}
Purse::~Purse() {
    Exchange::asked.exchange(usuallyAsked);
    Exchange::came.exchange(usuallyCame);
    Exchange::waits.exchange(usuallyWaits);
    purse = nullptr;
}

void Purse::frameBegins() {
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Purse::isTouched));
    isInFrame_ = true;
}
void Purse::frameEnds() {
    isInFrame_ = false;
    finish();
}
void Purse::isTouched() {
    touched_ = CacheTimer::frame;
    Agreed::last = {};
    for (const UIBase3D* part : UIMouseMgr::getObjectsUnderPoint()) {
        if (auto* slot = dynamic_cast<const Basebox*>(part); slot && slot->data()) chosen_.insert(slot->data()->cid);
        if (dynamic_cast<const CheckBox*>(part)) switchedOn_ += seenOn(part, chosen_).text;
    }
}
void Purse::forget() {
    asked_.clear();
    answered_.reset();
    told_.reset();
    chosen_.clear();
    switchedOn_.clear();
    paid_ = Agreed::ingots;
}

bool Purse::hasFinger() const {
    constexpr int soon = 5;  // frames: some handlers of a tap wait so long
    return !isInFrame_ || (answered_ && answered_->hasFinger) || CacheTimer::frame <= touched_ + soon ||
           !Asker::current.expired();
}

void Purse::asked(int32_t answer) {
    Order order{answer, hasFinger()};
    bool isAtOnce = !Agreed::now.isEmpty() || !Asker::current.expired();  // else his tap has only set it going
    if (answered_) {
        order = *answered_;
        order.answer = answer;
    }  // he has read nothing since
    else if (isInFrame_ && order.hasFinger && isAtOnce) {
        const Agreed::Read& agreed = Agreed::now.isEmpty() ? Agreed::last : Agreed::now;
        if (Agreed::now.asked.empty()) order.read = seenOn(Asker::current.lock().get(), chosen_);
        else order.read.emplace();
        order.read->agreed = agreed;
    }
    asked_.push_back(order);
}

void Purse::comes(int32_t answer) {
    constexpr int32_t firstOfPlay = 500100, untilAllIsTold = 120;  // the latter in frames
    finish();
    auto first = std::ranges::find(asked_, answer, &Order::answer);
    answered_ = first == asked_.end() ? Order{answer} : *first;
    if (first != asked_.end()) asked_.erase(asked_.begin(), first + 1);  // those before it are never answered
    // Who comes back hears what the last link has swallowed.
    if (answer < firstOfPlay) touched_ = CacheTimer::frame + untilAllIsTold;
    if (hasSession() && CacheTimer::frame >= touched_) told_ = {*answered_, held(), worn(), stones()};
}

// What the bag tells comes right behind the answer.
void Purse::finish() {
    auto told = std::exchange(told_, {});
    if (!told || !hasSession()) return;
    Held now = held();
    auto wornNow = worn();
    for (auto [slot, cid] : told->worn)  // it has become the better one
        if (int32_t next = valueIn(wornNow, slot); next && next != cid) ++now[cid];
    if (!told->order.hasFinger) lookAt(*told, now);
    else if (told->order.read) compare(*told, now);
}

void Purse::lookAt(const Told& told, const Held& now) {
    const Wanted* why = findIn(wanted, Incoming(told.order.answer), &Wanted::answer);
    bool isPriced = why && why->isPriced && !switchedOn_.empty();
    for (auto [cid, count] : told.before) {
        int64_t gone = count - valueIn(now, cid);
        bool isRead = why && (!isPriced || says(switchedOn_, gone));
        if (gone > 0 && !isRead)
            Log::error("nobody has asked for", told.order.answer, "which took", gone, Price(cid, gone).name());
    }
}

void Purse::compare(const Told& told, const Held& now) {
    constexpr int32_t ingots = 1;
    const auto& [answer, hasFinger, seen] = told.order;
    if (int64_t gone = valueIn(told.before, ingots) - valueIn(now, ingots); gone > 0) {
        paid_ += static_cast<double>(gone);
        if (paid_ > Agreed::ingots) Log::error("he hasn't agreed to", gone, "ingots for", answer);
        paid_ = std::min(paid_, Agreed::ingots);
    }
    if (findIn(seenOtherwise, Incoming(answer), &Wanted::answer)) return;
    for (auto [cid, count] : told.before) {
        int64_t gone = count - valueIn(now, cid);
        if (cid == ingots || gone <= 0) continue;
        if (cid == ItemConst::YBjuan && paid_ + static_cast<double>(gone) <= Agreed::ingots)
            paid_ += static_cast<double>(gone);  // in place of ingots
        else if (!isRead(*seen, gone, cid, chosen_.erase(cid)))
            Log::error("he hasn't read that", gone, Price(cid, gone).name(), "go for", answer, seen->read(),
                       seen->agreed.ticked);
    }
    compareStones(told);
    bool hasPaid = any(told.before, [&](const auto& held) { return valueIn(now, held.first) < held.second; });
    for (auto [cid, count] : now) {  // what he has chosen by its name: a draw may bring anything
        bool isChosen = hasPaid && count > valueIn(told.before, cid) && isNamed(seen->read(), nameOf(cid));
        std::string why = isChosen ? whyInVain(cid) : "";
        if (why.starts_with("你穿不了") && !isNamed(seen->read(), why))
            Log::error("he hasn't read it:", why, answer, seen->read());
    }
}

// What he has worked on changes only when a question has named it.
void Purse::compareStones(const Told& told) {
    const Agreed::Read& agreed = told.order.read->agreed;
    auto now = stones();
    for (const auto& [entries, cid] : told.stones)
        if (!now.contains(entries) && !isNamed(agreed.asked + agreed.ticked, nameOf(cid)))
            Log::error("he hasn't agreed that this changes:", nameOf(cid), entries, told.order.answer, agreed.asked,
                       agreed.ticked);
}

Purse::Held Purse::held() {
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
    for (auto [slot, cid] : worn()) ++all[cid];
    for (int32_t container : {SequenceUtil::sBag, SequenceUtil::hunshicang, SequenceUtil::sCangKu,
                              SequenceUtil::sbaozang, SequenceUtil::YuanBag})
        for (const auto& item : session<ItemDataManager>().getContainer(container))
            if (item) all[item->cid] += item->counts;
    return all;
}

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

// An exemption: a command that may take something from the player although the usual rule forbids it.
struct Exemption {
    Incoming answer;
    const char* why;
    bool isPriced = false;  // the price must be written beside the checkbox with which the player has allowed it
};
// Commands that the client may send without a tap, although they cost something.
const std::vector<Exemption> automaticOrders = {
    {useItem, "the client drinks potions, reads scrolls and opens some items for the player"},
    {buyFromNpc, "the client buys potions and scrolls if the player has ticked a checkbox for it", true},
    {raiseMount, "the training of a mount goes on until the player stops it"},
    {recycleItems, "items that the player picks up are recycled if he has allowed it"},
    {raiseWings, "the training of wings goes on until the player stops it, and the guide of a main task trains once"},
    {enhancePart, "the enhancement of equipment is repeated until the player stops it"},
    {drawTreasures, "the guide shows the player a draw, with a token that he has"},
};

// Commands after a tap whose price differs from the one on the screen.
const std::vector<Exemption> otherPrices = {
    {useItem, "the client uses only as many items as are of use"},
    {Events::s_tiqucangku, "an item from the guild's warehouse costs twice what its giver has got"},
    {trainHeroWings, "the training goes on until the player stops it"},
    {recycleItems, "the window shows each item in a slot of its own"},
    {Events::S_UseBeastKernel, "the client uses only as many items as are of use"},
    {claimDailyTask, "the task also brings coins, which lower the price"},
    {drawTreasures, "the client buys tokens first, and the draw costs these tokens"},
    {Events::s_tongtiansaodang, "the floors of the tower also bring money: the player pays 800 and gets 700"},
};

std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }
bool isNamed(const std::string& text, const std::string& name) { return text.find(name) != text.npos; }

// The ids of the player's spirit stones. The keys are the texts of the attributes in them, because these stay the same
// when a stone moves to another slot.
std::map<std::string, int32_t> stonesByEntries() {
    std::map<std::string, int32_t> stones;
    for (const auto& [slot, entries] : session<ZhuLingData>().zhuilingData)
        if (auto stone = session<ItemDataManager>().getVobyseq(slot))
            stones[ZhuLingData::getZhulingTextByArr(entries).markup] = stone->cid;
    return stones;
}

// The ids of the items that the player wears, by their slots. An item that he wears with several classes is in several
// containers, but has the same slot there.
std::map<int32_t, int32_t> wornItems() {
    using Containers = SequenceUtil;
    std::map<int32_t, int32_t> worn;
    for (int32_t container :
         {Containers::sBody, Containers::sBody1, Containers::sBody2, Containers::sZhenbao, Containers::hunshi,
          Containers::nyBody, Containers::tejie, Containers::shizhuang, Containers::YuanXQ})
        for (const auto& item : session<ItemDataManager>().getContainer(container))
            if (item) worn[item->id] = item->cid;
    return worn;
}

// The outermost window that contains the component, or the component itself if there is none.
const Node3D* windowOf(const Node3D* part) {
    const Node3D* window = part;
    for (const Node3D* node = part; node; node = node->parent())
        if (dynamic_cast<const Dialog*>(node)) window = node;
    return window;
}

// Adds the text of a label, or the name and count of the item in a slot, to what the player can read. False if the
// children of this component don't count, because it is a slot with an item of the player's own.
bool readPart(const Node3D& part, const std::set<int32_t>& chosen, Purse::Seen& seen) {
    if (auto* label = dynamic_cast<const UILabel*>(&part)) seen.text += label->text() + " ";
    auto* slot = dynamic_cast<const Basebox*>(&part);
    if (!slot || !slot->data()) return true;
    const auto& item = *slot->data();
    auto* ownItem = dynamic_cast<const PropsVO*>(&item);
    bool isChosenAndWorthless = chosen.contains(item.cid) && ownItem && whyDear(*ownItem).empty();
    bool isPrice = !item.id || isChosenAndWorthless;  // an item without an id isn't in the player's bag
    std::string& list = isPrice ? seen.text : seen.ownItems;
    list += nameOf(item.cid) + "x" + std::to_string(item.counts) + " ";
    return isPrice;
}

// Adds what the player can read on a component and its children. Each panel with slots gets lines of its own, so that
// the counts in several panels aren't added up.
void readAll(const Node3D& part, const std::set<int32_t>& chosen, Purse::Seen& seen) {
    if (!readPart(part, chosen, seen)) return;
    const char* border = dynamic_cast<const BaseBoxpanel*>(&part) ? "\n" : "";
    seen.text += border;
    seen.ownItems += border;
    for (const auto& child : part.children())
        if (child->visible()) readAll(*child, chosen, seen);
    seen.text += border;
    seen.ownItems += border;
}

// Returns the texts that the player can read in the window that contains `part`. `chosen` has the ids of the items that
// he has tapped.
Purse::Seen seenOn(const Node3D* part, const std::set<int32_t>& chosen) {
    Purse::Seen seen;
    if (const Node3D* window = windowOf(part)) readAll(*window, chosen, seen);
    return seen;
}

// Whether the text contains this number, either in full or in units of ten thousand, such as "12万". A longer number
// that only contains its digits doesn't count.
bool says(const std::string& text, int64_t number) {
    std::string shown = replaceAll(MoneyUtil::getMoneyShowStr(static_cast<double>(number), 10000), "万", " *万");
    return std::regex_search(text, std::regex("(^|[^0-9])(" + std::to_string(number) + "|" + shown + ")([^0-9]|$)"));
}
// The highest number right before or after the name of an item, as questions write it: "20元宝", "3个召魔符",
// "打磨石x9". 1 if the name stands there without a number, and 0 without the name.
int64_t highestOf(const std::string& text, const std::string& name) {
    constexpr std::string_view piece = "个";  // may stand between the number and the name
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

// The sum of the counts of an item, from texts such as "打磨石x9".
int64_t countOf(std::string_view text, const std::string& name) {
    int64_t sum = 0;
    for (size_t at = text.find(name + "x"); at != text.npos; at = text.find(name + "x", at + 1))
        sum += std::atoll(text.data() + at + name.size() + 1);
    return sum;
}
// Whether the slots that the player sees contain this number of an item, either all slots together or those of a single
// panel: items in other panels may stay with the player.
bool showsSlots(const std::string& text, const std::string& name, int64_t count) {
    return countOf(text, name) == count ||
           any(split(text, '\n'), [&](std::string_view panel) { return countOf(panel, name) == count; });
}

// Whether the player could read that he would lose `gone` pieces of the item `cid`, or this amount of money. He agrees
// to a price only if the screen has shown it before his tap. `isChosen` tells that he has tapped the item himself.
bool isRead(const Purse::Seen& seen, int64_t gone, int32_t cid, bool isChosen) {
    Price price(cid, gone);
    std::string read = seen.read(), withSlots = read + seen.ownItems, name = price.name();
    // After 不再提示 in a question, later orders may cost up to twice as much without being asked about.
    if (gone <= 2 * highestOf(seen.agreed.ticked, name)) return true;
    if (!price.isThing()) return says(read, gone);
    if (gone == 1) return isChosen || isNamed(withSlots, name);
    if (showsSlots(withSlots, name, gone)) return true;
    bool knowsKind = isChosen || isNamed(read, name);
    return knowsKind && says(read, gone);
}

// The purse of the running test, and the client's own functions for the hooks that the purse listens to.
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
        purse->noteCommand(answer);
        usuallyAsked(answer);
    });
    Exchange::waits.exchange([](int32_t answer) {
        purse->noteAnswer(answer);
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
    UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Purse::noteTap));
    isInFrame_ = true;
}
void Purse::frameEnds() {
    isInFrame_ = false;
    checkLoss();
}
void Purse::noteTap() {
    lastTap_ = CacheTimer::frame;
    Agreed::last = {};
    for (const UIBase3D* part : UIMouseMgr::getObjectsUnderPoint()) {
        if (auto* slot = dynamic_cast<const Basebox*>(part); slot && slot->data())
            tappedItems_.insert(slot->data()->cid);
        if (dynamic_cast<const CheckBox*>(part)) tickedTexts_ += seenOn(part, tappedItems_).text;
    }
}
void Purse::forget() {
    unanswered_.clear();
    answered_.reset();
    lastAnswer_.reset();
    tappedItems_.clear();
    tickedTexts_.clear();
    paidIngots_ = Agreed::ingots;
}

bool Purse::isFromTap() const {
    constexpr int longestDelay = 5;  // in frames: some buttons carry out a tap a little later
    bool isByTest = !isInFrame_;
    bool isAfterTap = CacheTimer::frame <= lastTap_ + longestDelay || !Asker::current.expired();
    bool isAnswerToTap = answered_ && answered_->isFromTap;
    return isByTest || isAfterTap || isAnswerToTap;
}

// Called when the client sends a command. Notes whether the player has tapped for it, and what he could read then.
void Purse::noteCommand(int32_t answer) {
    Order order{answer, isFromTap()};
    // False if the tap has only started something that sends commands by itself later, such as a walk to an NPC.
    bool isAtOnce = !Agreed::now.isEmpty() || !Asker::current.expired();
    if (answered_) {  // the command follows from an answer: the player has read the same as for the first command
        order = *answered_;
        order.answer = answer;
    } else if (isInFrame_ && order.isFromTap && isAtOnce) {
        const Agreed::Read& agreed = Agreed::now.isEmpty() ? Agreed::last : Agreed::now;
        // If the player has answered a question, only the text of the question counts, and not the window below it.
        if (Agreed::now.asked.empty()) order.read = seenOn(Asker::current.lock().get(), tappedItems_);
        else order.read.emplace();
        order.read->agreed = agreed;
    }
    unanswered_.push_back(order);
}

// Called when an answer of the server has come, before the client handles it. Notes what the player has at present.
void Purse::noteAnswer(int32_t answer) {
    constexpr int32_t firstOfPlay = 500100;  // smaller ids belong to the login
    constexpr int32_t loginTime = 120;       // in frames
    checkLoss();
    auto first = std::ranges::find(unanswered_, answer, &Order::answer);
    answered_ = first == unanswered_.end() ? Order{answer} : *first;
    if (first != unanswered_.end())
        unanswered_.erase(unanswered_.begin(), first + 1);  // the commands before it get no answer
    // After a login the client also hears of losses that it has missed while the connection was lost. They aren't
    // checked.
    if (answer < firstOfPlay) lastTap_ = CacheTimer::frame + loginTime;
    if (hasSession() && CacheTimer::frame >= lastTap_)
        lastAnswer_ = {*answered_, held(), wornItems(), stonesByEntries()};
}

// Checks what the player has lost since the latest answer of the server. The server sends the changes of the bag right
// after the answer.
void Purse::checkLoss() {
    auto last = std::exchange(lastAnswer_, {});
    if (!last || !hasSession()) return;
    Held now = held();
    auto wornNow = wornItems();
    // A worn item with another id in the same slot was improved. The player hasn't lost it.
    for (auto [slot, cid] : last->worn)
        if (int32_t next = valueIn(wornNow, slot); next && next != cid) ++now[cid];
    if (!last->order.isFromTap) checkWithoutTap(*last, now);
    else if (last->order.read) checkWithTap(*last, now);
}

// Logs an error if a command without a tap has taken something, unless automaticOrders allows it.
void Purse::checkWithoutTap(const LastAnswer& last, const Held& now) {
    const Exemption* exemption = findIn(automaticOrders, Incoming(last.order.answer), &Exemption::answer);
    bool isPriced = exemption && exemption->isPriced && !tickedTexts_.empty();
    for (auto [cid, count] : last.before) {
        int64_t gone = count - valueIn(now, cid);
        bool isAllowed = exemption && (!isPriced || says(tickedTexts_, gone));
        if (gone > 0 && !isAllowed)
            Log::error("nobody has asked for", last.order.answer, "which took", gone, Price(cid, gone).name());
    }
}

// Logs an error if a command after a tap has taken more than the player could read.
void Purse::checkWithTap(const LastAnswer& last, const Held& now) {
    constexpr int32_t ingots = MoneyUtil::Yuanbao;
    const auto& [answer, isFromTap, seen] = last.order;
    if (int64_t gone = valueIn(last.before, ingots) - valueIn(now, ingots); gone > 0) {
        paidIngots_ += static_cast<double>(gone);
        if (paidIngots_ > Agreed::ingots) Log::error("the player hasn't agreed to", gone, "ingots for", answer);
        paidIngots_ = std::min(paidIngots_, Agreed::ingots);
    }
    if (findIn(otherPrices, Incoming(answer), &Exemption::answer)) return;
    for (auto [cid, count] : last.before) {
        int64_t gone = count - valueIn(now, cid);
        if (cid == ingots || gone <= 0) continue;
        // Vouchers may be spent in place of ingots to which the player has agreed.
        bool isInPlaceOfIngots = cid == ItemConst::YBjuan && paidIngots_ + static_cast<double>(gone) <= Agreed::ingots;
        if (isInPlaceOfIngots) paidIngots_ += static_cast<double>(gone);
        else if (!isRead(*seen, gone, cid, tappedItems_.erase(cid)))
            Log::error("the player hasn't read that", gone, Price(cid, gone).name(), "go for", answer, seen->read(),
                       seen->agreed.ticked);
    }
    checkStones(last);
    checkUse(last, now);
}

// Logs an error if the player has bought an item that his class can't wear, and wasn't told so. Items that he couldn't
// choose by their names don't count, such as the prizes of a draw.
void Purse::checkUse(const LastAnswer& last, const Held& now) {
    const std::string read = last.order.read->read();
    bool hasPaid = any(last.before, [&](const auto& held) { return valueIn(now, held.first) < held.second; });
    for (auto [cid, count] : now) {
        bool isBought = hasPaid && count > valueIn(last.before, cid) && isNamed(read, nameOf(cid));
        std::string why = isBought ? whyInVain(cid) : "";
        if (why.starts_with("你穿不了") && !isNamed(read, why))
            Log::error("the player hasn't read it:", why, last.order.answer, read);
    }
}

// Logs an error if a spirit stone has got other attributes and no question has named the stone.
void Purse::checkStones(const LastAnswer& last) {
    const Agreed::Read& agreed = last.order.read->agreed;
    auto now = stonesByEntries();
    for (const auto& [entries, cid] : last.stones)
        if (!now.contains(entries) && !isNamed(agreed.asked + agreed.ticked, nameOf(cid)))
            Log::error("the player hasn't agreed that this changes:", nameOf(cid), entries, last.order.answer,
                       agreed.asked, agreed.ticked);
}

// Counts all kinds of money, the worn items, and the items in the bag, the warehouse and the player's other containers.
Purse::Held Purse::held() {
    const PlayerData& player = myself();
    Held held{{MoneyUtil::Yuanbao, player.yb},
              {MoneyUtil::BoundYuanbao, player.bdyuanbao},
              {MoneyUtil::Money, player.gift},
              {MoneyUtil::JIFEN, player.ChoujiangJifen},
              {MoneyUtil::Gongxian, session<UserData>().hcData.gongxian},
              {MoneyUtil::EqJiFen, player.eqJifen},
              {MoneyUtil::LCjifen, MoneyUtil::cityCoins()},
              {MoneyUtil::SAIJIBI, MoneyUtil::seasonCoins()},
              {MoneyUtil::RONGYAOBI, MoneyUtil::honourCoins()},
              {MoneyUtil::RONGLIANBI, MoneyUtil::furnaceMoney()}};
    for (auto [slot, cid] : wornItems()) ++held[cid];
    for (int32_t container : {SequenceUtil::sBag, SequenceUtil::hunshicang, SequenceUtil::sCangKu,
                              SequenceUtil::sbaozang, SequenceUtil::YuanBag})
        for (const auto& item : session<ItemDataManager>().getContainer(container))
            if (item) held[item->cid] += item->counts;
    return held;
}

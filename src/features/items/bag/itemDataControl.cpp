#include "combat/events.h"
#include "combat/messages.h"
#include "features/character/holyspirit/events.h"
#include "features/character/panel/events.h"
#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/items/popups/gained.h"
#include "features/items/use/events.h"
#include "features/welfare/treasure/events.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "script/ScriptEvents.h"
#include "session/hud/events.h"
#include "velm/anew.h"
#include "world/events.h"
#include "world/player/events.h"
#include "world/player/Player.h"
#include "world/player/ThingPickControl.h"

namespace {

const Refusal ownMoney(Never, {purseChanged});

using Container = SequenceUtil::Container;

// Sends the events for changes that only certain windows show: two kinds of books, and the treasures that are worn.
void sendSpecialEvents(const ItemUpdateVO& change) {
    constexpr int32_t demonBook = 250300051, rebirthBook = 250300052;
    bool isAdded = change.type == ItemUpdateVO::ADD && change.vo;
    int32_t container = SequenceUtil::GetType(change.seq);
    int32_t cid = isAdded ? change.vo->cid : 0;
    if (container == Container::sBag) {
        if (cid == demonBook) SendEvent(Events::updateLudraBook);
        if (cid == rebirthBook) SendEvent(Events::UPDATE_ZHUANSHENG_BOOK);
        if (UIopenManager::isOpen("hanghui")) SendEvent(Events::setCangkubag);  // for the guild's window
    } else if (container == Container::sZhenbao) {
        if (isAdded) SendEvent(Events::addzhanshenequ, change);
        else SendEvent(Events::deletezhanshenequ, change.seq - Container::sZhenbao);
    }
}

const ScriptEvent<> shenlusuipian1("shenlusuipian1");
const ScriptEvent<> r_hunshishuzu("r_hunshishuzu");

// Receives the player's items and money from the server, and sends his commands for items.
struct itemDataControl : BaseControl {
    itemDataControl() {
        addEvent(Events::s_itemlistbuyseq, &itemDataControl::askFor);
        addEvent(Events::s_useitem, &itemDataControl::useStack);
        addEvent(Events::s_zhenglibag, &itemDataControl::sort);
        addEvent(Events::s_buynpcshop, &itemDataControl::buyFromMerchant);
        addEvent(Events::s_chaifen, [this](const SlotCount& part) {
            con.Send(splitItem, SlotCount{part.id.of(0), part.counts});
        });
        addEvent(Events::wareHouse, [this] { con.Send(listContainer, int32_t{Container::sCangKu}); });
        addEvent(Events::gained, [this](const Value& items, const Value& counts) {
            for (int i = 0; i < static_cast<int>(items.size()); ++i)
                if (auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(items[i].i())))
                    showReward(*item, counts[i].i(), Came::Reward);
        });
        addEvent(Events::usebagall, &itemDataControl::useMany);
        addEvent(Events::deleteTradingItem, [this](int32_t seq) { con.Post(takeBackFromTrade, seq); });
        addEvent(Events::s_tihuan,
                 [this](int32_t seq, int32_t other) { con.Send(swapItems, OwnSlot(seq), OwnSlot(other)); });
        addEvent(Events::s_diuqi, [this](const OwnSlot& item) { con.Send(throwAwayItem, item); });
        addEvent(Events::bag_item_is_the_grey, [](int32_t seq, bool isGrey) {
            auto& greyed = session<ItemDataManager>().greyed;
            if (isGrey) greyed.insert(seq);
            else greyed.erase(seq);
            SendEvent(Events::refresh_bag);
        });
        reply(listContainer, [this](const ContainerList& list) { listCame(list); });
        reply(gotItems, [this](const ItemsCame& push) { itemsCame(push); });
        reply(lostItems, [this](const std::vector<WentItem>& slots) { itemsWent(slots); });
        reply(useItem, [this](const ItemCount& used) { itemUsed(used); });
        // The cooldown has begun with the command. If the server refuses it, the cooldown ends.
        refused(useItem, [](int32_t, const Asked<UseItem>& command) {
            if (auto item = session<ItemDataManager>().getVobyseq(command->seq.told))
                session<CoolManager>().clearCool(item->cid);
        });
        reply(purseChanged, [this](const OwnMoney& money) { moneyChanged(money); });
        // Windows that show a price wait for this event, whether the player pays with items or with money.
        addEvent(Events::player_money_update, [] { SendEvent(Events::eqdata_update); });
        reply(weaponLuckChanged, [this](int32_t luck, int32_t outcome) { luckChanged(luck, outcome); });
        reply(buyFromNpc, [] { NewSoundControl::getInstance().playAudio("buy"); });
        reply(bagGrew, [](int32_t kind, int32_t, int32_t, int32_t length) {
            constexpr int32_t playersBag = 1;
            if (kind == playersBag) session<ItemDataManager>().upDatebagLen(length);
        });
    }
    // Asks for the player's containers. The equipment of his other classes and the bag are requested later, when the
    // equipment of the first class has come: see askForNextClass().
    void start() override {
        hasAskedForBag_ = false;
        for (int32_t container : {Container::YuanBag, Container::YuanXQ, Container::sBody, Container::sbaozang,
                                  Container::sZhenbao, Container::hunshi, Container::shizhuang, Container::nybaoshi})
            askFor(container);
        session<ThingPickControl>();  // creates the object, which receives events from now on
    }

    // The number by which the server knows a container. In the zombies' siege the bag and the worn equipment have other
    // numbers than elsewhere.
    static int32_t toldNumber(int32_t container) {
        bool isReplaced = container == Container::sBag || SequenceUtil::isBodySeq(container);
        return isReplaced ? OwnSlot(container).told : container;
    }
    void askFor(int32_t container) { con.Send(listContainer, toldNumber(container)); }

    // Uses items of a stack; one item without a `count`. `temporary` is 1 if the items that it brings may go into the
    // temporary bag. `index` is the reward that the player has chosen.
    void useStack(const OwnSlot& slot, std::optional<int32_t> count, std::optional<int32_t>,
                  std::optional<int32_t> temporary, std::optional<int32_t> index) {
        auto item = slot.find();
        if (!item) return;
        int32_t id = ItemUses::jinZhuanId(item->cid);
        usesBefore_[id] = (*session<ItemUses>().userNumArr)[id];  // for countUses()
        cool(item->cid);  // already now, because the player may tap the item again before the answer comes
        con.Send(useItem,
                 UseItem{slot.of(count.value_or(1)), count.value_or(1), temporary.value_or(0), index.value_or(-1)});
    }
    // Uses several items. `slotsAndCounts` has a slot and a count for each, one after the other.
    void useMany(const std::vector<int32_t>& slotsAndCounts) {
        std::vector<SlotCount> items;
        for (size_t i = 1; i < slotsAndCounts.size(); i += 2)
            items.push_back({OwnSlot(slotsAndCounts[i - 1]).of(0), slotsAndCounts[i]});
        con.Post(useItems, items);  // the server only answers if it refuses
    }
    // Lets the server sort a container, and asks for its new content.
    void sort(int32_t container) {
        // The container is sent as a plain number. An OwnSlot would be replaced by an empty slot while the server still
        // sorts the container after an earlier tap.
        constexpr Command<void(int32_t container)> sortInAnyCase{sortContainer.id};
        con.Post(sortInAnyCase, OwnSlot(container).told);
        NewSoundControl::getInstance().playAudio("zhengli");
        auto& store = session<ItemDataManager>();
        store.sorting.insert(container);
        ++store.order;
        SendEvent(Events::refresh_bag);
        con.Send(listContainer, OwnSlot(container).told);  // the server sends no list if it has refused to sort
    }
    // Starts the cooldown of all items of a kind.
    static void cool(int32_t cid) {
        session<CoolManager>().StartCool(cid, table("prop")[cid]["limit"].d("cool") * 1000);
    }
    void buyFromMerchant(const ShopVo& shop, std::optional<int32_t> temporary) {
        bool isFull = session<ItemDataManager>().IsBagfall();
        con.Send(buyFromNpc, NpcPurchase{shop.npcid, shop.cid, shop.conts, isFull ? temporary.value_or(0) : 0});
    }

    // Stores the content of a container, which the server has sent, and tells the windows that show it.
    void listCame(const ContainerList& list) {
        bool isEquipmentOfSiege = list.container == Container::sSangShiBody;
        if (isEquipmentOfSiege) return undress();
        int32_t container = list.container == Container::sSangShiBag ? Container::sBag : list.container;
        // A list is ignored if the player has entered or left the siege since the client asked for it.
        if (toldNumber(container) != list.container) return;
        // The bottles in the bag contain how many were drunk today, so this is read from them again.
        if (list.container == Container::sBag) session<ItemUses>().drunk->clear();
        ItemDataManager::Items items = itemsOf(list);

        auto& store = session<ItemDataManager>();
        std::set<int32_t> changedKinds = kindsIn(store.getContainer(container), items);
        store.setContainer(container, items);
        bool wasSorted = store.sorting.erase(container) > 0;
        if (wasSorted) ++store.order;  // commands with slot numbers from before the sorting are refused now

        if (SequenceUtil::isBodySeq(container)) askForNextClass(container);
        else sendListEvents(container, items, list.length);
        if (container == Container::sBag)
            for (int32_t kind : changedKinds) SendEvent(Events::updateproconts, kind);
    }
    // All kinds of items that are in the old or in the new content of a container.
    static std::set<int32_t> kindsIn(const ItemDataManager::Items& before, const ItemDataManager::Items& now) {
        std::set<int32_t> kinds;
        for (const ItemDataManager::Items* content : {&before, &now})
            for (const auto& item : *content)
                if (item) kinds.insert(item->cid);
        return kinds;
    }
    // Creates the items of a container. The index is that of the slot, and empty slots are null.
    static ItemDataManager::Items itemsOf(const ContainerList& list) {
        constexpr int32_t mostSlots = 1000;
        ItemDataManager::Items items(static_cast<size_t>(std::clamp(list.length, 0, mostSlots)));
        for (const ItemRecord& record : list.items) {
            auto item = record.make();
            if (!item) continue;
            auto index = static_cast<size_t>(slotIndex(*item));  // a negative index becomes a very large one
            if (index >= mostSlots) continue;
            items.resize(std::max(items.size(), index + 1));
            items[index] = item;
            session<ItemUses>().arrived(item);
        }
        return items;
    }
    // Sends the events for a container whose content has come, so that the windows show it. Each container has its own
    // events, because scripts know them by these names.
    static void sendListEvents(int32_t container, const ItemDataManager::Items& items, int32_t length) {
        switch (container) {
            case Container::sBag:
                for (EventOf<> event : {Events::r_bagListdata, Events::fubenfubendata, Events::eqdata_update})
                    SendEvent(event);
                break;
            // the warehouse, and that of the guild
            case Container::sCangKu: SendEvent(Events::setWareHouse, items); break;
            case Container::shcCangku: SendEvent(Events::setCangkulist, items, length); break;
            // the worn treasures and spirits
            case Container::sZhenbao: SendEvent(Events::r_zhenbaoshuju); break;
            case Container::YuanXQ:
                SendEvent(Events::r_yuanbagdata);
                SendEvent(Events::up_yuanshentujiantishi);
                break;
            // the wardrobe
            case Container::shizhuang: SendEvent(Events::r_shizhuang); break;
            // the gems in the equipment of the player, and of his hero
            case Container::hunshi:
                SendEvent(r_hunshishuzu);
                SendEvent(Events::r_hunshigantan);
                break;
            case Container::nybaoshi: SendEvent(r_hunshishuzu); break;
            // what the player has won in the treasure hunt
            case Container::sbaozang: SendEvent(Events::baozanglistData, items, length); break;
        }
    }
    // Takes off everything that the player wears, when he enters the zombies' siege. The server then sends his
    // equipment for the siege piece by piece.
    void undress() {
        auto& store = session<ItemDataManager>();
        for (int32_t set : SequenceUtil::funSeqArr) store.setContainer(set, {});
        store.showWorn();
        myself().equips.clear();
        avatar().LoadBody();
        SendEvent(Events::r_bodyListdata);
        askForBag();
    }
    // Asks for the equipment of the player's next class, when that of the class before has come. After the last class
    // it shows the equipment, and asks for the bag.
    void askForNextClass(int32_t container) {
        // The equipment of each class begins 100 slots after that of the class before.
        constexpr size_t slotsOfClass = 100;
        size_t next = static_cast<size_t>(container - Container::sBody) / slotsOfClass + 1;
        size_t classes = std::min(session<UserData>().funArr.size(), std::size(SequenceUtil::funSeqArr));
        if (next < classes) return con.Send(listContainer, SequenceUtil::funSeqArr[next]);
        session<ItemDataManager>().showWorn();
        ShownAnew anew;  // the windows are only refreshed: if one is open after a reconnection, it keeps its page
        SendEvent(Events::r_bodyListdata);
        askForBag();
    }
    void askForBag() {
        if (hasAskedForBag_) return;
        hasAskedForBag_ = true;
        for (int32_t container : {Container::sBag, Container::sLinShiBag}) askFor(container);
        SendEvent(shenlusuipian1);
    }

    // Tells the player about all new items, and then stores them. Items of a reward are shown in a window, others in a
    // line of text.
    void itemsCame(const ItemsCame& push) {
        bool isReward = push.reason == Came::Reward, isPrize = push.reason == Came::Prize;
        bool isSilent = push.reason >= Came::Silent;
        std::vector<ItemUpdateVO> changes;
        for (const CameItem& came : push.items) {
            auto item = came.item.make();
            if (!item) continue;
            session<ItemUses>().arrived(item);
            changes.push_back({ItemUpdateVO::ADD, push.reason, item->id, came.changenum, item});
            if (!isReward && !isSilent)
                tell(languageList(reasonsOfGain, static_cast<int32_t>(push.reason)), item->name, came.changenum);
            bool isMoney = item->id <= 0;  // it lies in no slot
            if (isReward || isPrize) showReward(*item, came.changenum, push.reason, !isMoney);
            if (came.changenum > 0) tellWearer(*item);
            bool isRare = table("item")[item->cid].i("zhenxiwupin") > 0;
            if (isRare && !isSilent) showRare(copyOf(*item, came.changenum));
        }
        store(changes);
    }
    static void store(const std::vector<ItemUpdateVO>& changes) {
        for (const ItemUpdateVO& change : changes) {
            session<ItemDataManager>().update(change);
            sendSpecialEvents(change);
        }
    }
    // Tells the player when equipment was put on for another of his classes than the present one, because his role
    // doesn't show it. The slots of each class are 100 numbers apart.
    static void tellWearer(const PropsVO& item) {
        constexpr int32_t slotsOfClass = 100;
        if (!SequenceUtil::isBodySeq(item.id) || EqConst::isBasePart(item.part)) return;
        const auto& classes = session<UserData>().funArr;
        auto index = static_cast<size_t>(item.id - Container::sBody) / slotsOfClass;
        if (index >= classes.size()) return;
        int32_t wearer = classes[index];
        if (wearer != myself().faction) Prompts::alert(MoreUtil::jobName(wearer) + "穿上了" + item.name);
    }
    static std::shared_ptr<DragVO> copyOf(const PropsVO& item, int32_t count) {
        auto copy = MoreUtil::getVobycid(item.cid);
        copy->counts = count;
        return copy;
    }
    // Collects the items of a reward, which may come in several messages, and shows them together. `isThing` is false
    // for money. If a reward is only money, no window opens, because a line of text already tells the player.
    void showReward(const PropsVO& item, int32_t count, Came reason, bool isThing = true) {
        constexpr int collectingTime = 200;
        rewards_.push_back(copyOf(item, count));
        isGrand_ = reason == Came::Prize;
        if (isThing) hasThings_ = true;
        doOnce(collectingTime, &itemDataControl::showRewards);
    }
    void showRewards() {
        std::vector<Hooks::Item> rewards = std::exchange(rewards_, {});
        if (!hasThings_) return;
        hasThings_ = false;
        showGained(rewards, isGrand_);
    }
    // Tells the player about all removed items, and only then removes them, because afterwards their names aren't known
    // any more.
    void itemsWent(const std::vector<WentItem>& slots) {
        std::vector<ItemUpdateVO> changes;
        for (const WentItem& went : slots) {
            auto item = session<ItemDataManager>().getByserProvse(went.seq);
            changes.push_back({ItemUpdateVO::DEL, {}, went.seq, went.changenum, {}});
            // The player sees in the window itself that an item was moved.
            bool isTold = went.reason != Went::Silent && went.reason != Went::Moved;
            if (isTold)
                tell(languageList(reasonsOfLoss, static_cast<int32_t>(went.reason)), item ? item->name : "",
                     went.changenum);
        }
        store(changes);
    }
    // Shows a line such as "拾取 回城卷x2" (picked up, the name of the item, and the count).
    static void tell(const std::string& reason, const std::string& name, int32_t count) {
        constexpr int32_t plainText = 21122;
        if (reason.empty()) return;
        Prompts::received(reason + " " + language(plainText, name) + "x" + language(plainText, count));
    }

    // Stores the player's money, and tells him what he has gained. The first message after the login has the money that
    // he already had, so that isn't a gain.
    void moneyChanged(const OwnMoney& money) {
        constexpr int32_t gained = 14006, currencies = 14008;
        PlayerData& own = myself();
        // In the order of the names in the text `currencies`.
        int64_t* amounts[] = {&own.yb, &own.bdyuanbao, &own.money, &own.gift};
        const int64_t newAmounts[] = {money.yb, money.bdyuanbao, money.money, money.gift};
        for (size_t i = 0; i < std::size(amounts); ++i) {
            int64_t gain = newAmounts[i] - *amounts[i];
            *amounts[i] = newAmounts[i];
            if (gain > 0 && knowsMoney_) Prompts::received(language(gained, gain) + languageList(currencies, i));
        }
        knowsMoney_ = true;
        SendEvent(Events::player_money_update);
    }
    // Tells the player how an oil has changed the luck of his weapon. `outcome` is the change, or `cursed`.
    void luckChanged(int32_t luck, int32_t outcome) {
        constexpr int32_t cursed = -2;
        constexpr int32_t hasRisen = 16010, hasFallen = 16011, isUnchanged = 16012, isCursed = 160121;
        auto weapon = wornAt(EqConst::WEAPON);
        if (!weapon) return;
        int32_t text = isUnchanged;
        if (outcome > 0) text = hasRisen;
        if (outcome < 0) text = outcome == cursed ? isCursed : hasFallen;
        alertLanguage(text);
        weapon->lucky = luck;
        SendEvent(Events::zhufuzhichange, luck, outcome);
        SendEvent(Events::playerprochange);
    }

    // Called when the server has used an item.
    void itemUsed(const ItemCount& used) {
        bool isRandomScroll = used.cid == ItemConst::RandomCS_CID;
        bool isScroll = isRandomScroll || used.cid == ItemConst::CHUANSONG_CID;
        if (isScroll) avatar().stand();  // otherwise the role would walk on to its old destination
        constexpr const char* randomScrollSound = "421000010";
        sound_ = isRandomScroll ? randomScrollSound : table("item")[used.cid].s("sound_effect");
        if (!sound_.empty()) doFrameOnce(1, [this] { NewSoundControl::getInstance().playAudio(sound_); });
        const Value& use = table("prop")[used.cid];
        bool isSkillBook = use["effect"]["name"].view() == "skillbook";
        bool isLimitedPerDay = use["limit"].i("day_use_time") > 0;
        if (isSkillBook) SendEvent(Events::upskillbooks);
        cool(used.cid);  // starts the cooldown
        if (isLimitedPerDay) countUses(used);
    }
    // Updates how often items of this kind were used today. The changed stack, which the server sends separately, also
    // contains this number. If the stack has come first, the number is already right, and must not grow a second time.
    void countUses(const ItemCount& used) {
        int32_t id = ItemUses::jinZhuanId(used.cid);
        int32_t& usesToday = (*session<ItemUses>().userNumArr)[id];
        int32_t usesAfterCommand = usesBefore_[id] + used.count;
        usesToday = std::max(usesToday, usesAfterCommand);
        SendEvent(Events::refresh_bag);
    }

    // Texts with one word for each value of Came and of Went.
    static constexpr int32_t reasonsOfGain = 10171, reasonsOfLoss = 10172;

    std::vector<Hooks::Item> rewards_;  // rewards that are shown together
    bool isGrand_ = false;              // whether `rewards_` are a grand prize
    bool hasThings_ = false;            // whether `rewards_` are more than money
    bool hasAskedForBag_ = false, knowsMoney_ = false;
    std::map<int32_t, int32_t> usesBefore_;  // how often items had been used today when the last command was sent
    std::string sound_;
};

const Controller<itemDataControl> itemDataControlRow;

}  // namespace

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

// Some things are known by name to others, which hear when they come or go.
void tellOthers(const ItemUpdateVO& change) {
    constexpr int32_t demonBook = 250300051, rebirthBook = 250300052;
    bool came = change.type == ItemUpdateVO::ADD && change.vo;
    int32_t container = SequenceUtil::GetType(change.seq);
    int32_t cid = came ? change.vo->cid : 0;
    if (container == Container::sBag) {
        if (cid == demonBook) SendEvent(Events::updateLudraBook);
        if (cid == rebirthBook) SendEvent(Events::UPDATE_ZHUANSHENG_BOOK);
        if (UIopenManager::isOpen("hanghui")) SendEvent(Events::setCangkubag);
    } else if (container == Container::sZhenbao) {
        if (came) SendEvent(Events::addzhanshenequ, change);
        else SendEvent(Events::deletezhanshenequ, change.seq - Container::sZhenbao);
    }
}

const ScriptEvent<> shenlusuipian1("shenlusuipian1");
const ScriptEvent<> r_hunshishuzu("r_hunshishuzu");
// Keeps the player's items as the server tells of them, and takes his wishes there.
struct itemDataControl : BaseControl {
    itemDataControl() {
        addEvent(Events::s_itemlistbuyseq, &itemDataControl::askFor);
        addEvent(Events::s_useitem, &itemDataControl::useitem);
        addEvent(Events::s_zhenglibag, &itemDataControl::sort);
        addEvent(Events::s_buynpcshop, &itemDataControl::buyNpcshop);
        addEvent(Events::s_chaifen, [this](const SlotCount& part) {
            con.Send(splitItem, SlotCount{part.id.of(0), part.counts});
        });
        addEvent(Events::wareHouse, [this] { con.Send(listContainer, int32_t{Container::sCangKu}); });
        addEvent(Events::gained, [this](const Value& items, const Value& counts) {
            for (int i = 0; i < static_cast<int>(items.size()); ++i)
                if (auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(items[i].i())))
                    showReward(*item, counts[i].i(), Came::Reward);
        });
        addEvent(Events::usebagall, [this](const std::vector<int32_t>& told) {
            std::vector<SlotCount> items;
            for (size_t i = 1; i < told.size(); i += 2) items.push_back({OwnSlot(told[i - 1]).of(0), told[i]});
            con.Post(useItems, items);  // only a refusal is told
        });
        addEvent(Events::deleteTradingItem,
                 [this](int32_t seq) { con.Post(takeBackFromTrade, seq); });  // the bag tells
        addEvent(Events::s_tihuan,
                 [this](int32_t seq, int32_t other) { con.Send(swapItems, OwnSlot(seq), OwnSlot(other)); });
        addEvent(Events::s_diuqi, [this](const OwnSlot& item) { con.Send(throwAwayItem, item); });
        addEvent(Events::bag_item_is_the_grey, [](int32_t seq, bool on) {
            auto& greyed = session<ItemDataManager>().greyed;
            on ? void(greyed.insert(seq)) : void(greyed.erase(seq));
            SendEvent(Events::refresh_bag);
        });
        reply(listContainer, [this](const ContainerList& list) { listCame(list); });
        reply(gotItems, [this](const ItemsCame& push) { itemsCame(push); });
        reply(lostItems, [this](const std::vector<WentItem>& slots) { itemsWent(slots); });
        reply(useItem, [this](const ItemCount& used) { returnUse(used); });
        refused(useItem, [](int32_t, const Asked<UseItem>& wish) {
            if (auto item = session<ItemDataManager>().getVobyseq(wish->seq.told))
                session<CoolManager>().clearCool(item->cid);
        });
        reply(purseChanged, [this](const OwnMoney& money) { moneyChanged(money); });
        // Who shows what something costs hears of money as of things.
        addEvent(Events::player_money_update, [] { SendEvent(Events::eqdata_update); });
        reply(weaponLuckChanged, [](int32_t luck, int32_t outcome) {
            auto weapon = wornAt(EqConst::WEAPON);
            if (!weapon) return;
            alertLanguage(outcome == -2 ? 160121 : outcome > 0 ? 16010 : outcome < 0 ? 16011 : 16012);
            weapon->lucky = luck;
            SendEvent(Events::zhufuzhichange, luck, outcome);
            SendEvent(Events::playerprochange);
        });
        reply(buyFromNpc, [] { NewSoundControl::getInstance().playAudio("buy"); });
        reply(bagGrew, [](int32_t kind, int32_t, int32_t, int32_t length) {
            if (kind == 1) session<ItemDataManager>().upDatebagLen(length);
        });
    }
    // What is worn comes one class after the other, and then what lies in the bag.
    void start() override {
        bagcreate_ = false;
        for (int32_t container : {Container::YuanBag, Container::YuanXQ, Container::sBody, Container::sbaozang,
                                  Container::sZhenbao, Container::hunshi, Container::shizhuang, Container::nybaoshi})
            askFor(container);
        // They hear of wishes from now on.
        session<ThingPickControl>();
    }

    // In the battle against the dead the bag and the worn equipment have other numbers than elsewhere.
    static int32_t toldNumber(int32_t container) {
        bool hasOther = container == Container::sBag || SequenceUtil::isBodySeq(container);
        return hasOther ? OwnSlot(container).told : container;
    }
    void askFor(int32_t container) { con.Send(listContainer, toldNumber(container)); }

    void useitem(const OwnSlot& slot, std::optional<int32_t> count, std::optional<int32_t>,
                 std::optional<int32_t> temporary, std::optional<int32_t> index) {
        auto item = slot.find();
        if (!item) return;
        int32_t id = ItemUses::jinZhuanId(item->cid);
        before_[id] = (*session<ItemUses>().userNumArr)[id];
        cool(item->cid);  // not only from the answer on, which may take long: he taps again and again
        con.Send(useItem,
                 UseItem{slot.of(count.value_or(1)), count.value_or(1), temporary.value_or(0), index.value_or(-1)});
    }
    void sort(int32_t container) {
        // An OwnSlot would name an empty place while the server sorts the container after an earlier tap.
        constexpr Command<void(int32_t container)> sortInAnyCase{sortContainer.id};
        con.Post(sortInAnyCase, OwnSlot(container).told);
        NewSoundControl::getInstance().playAudio("zhengli");
        auto& store = session<ItemDataManager>();
        store.sorting.insert(container);
        ++store.order;
        SendEvent(Events::refresh_bag);
        con.Send(listContainer, OwnSlot(container).told);  // also if the server didn't sort it
    }
    static void cool(int32_t cid) {
        session<CoolManager>().StartCool(cid, table("prop")[cid]["limit"].d("cool") * 1000);
    }
    void buyNpcshop(const ShopVo& shop, std::optional<int32_t> temporary) {
        bool isFull = session<ItemDataManager>().IsBagfall();
        con.Send(buyFromNpc, NpcPurchase{shop.npcid, shop.cid, shop.conts, isFull ? temporary.value_or(0) : 0});
    }

    void listCame(const ContainerList& list) {
        if (list.container == Container::sSangShiBody) return undress();
        int32_t container = list.container == Container::sSangShiBag ? Container::sBag : list.container;
        if (toldNumber(container) != list.container) return;  // he has asked for it elsewhere
        ItemDataManager::Items items(static_cast<size_t>(std::clamp(list.length, 0, 1000)));
        if (list.container == Container::sBag) session<ItemUses>().drunk->clear();
        for (const ItemRecord& record : list.items) {
            auto item = record.make();
            if (!item) continue;
            auto place = static_cast<size_t>(slotIndex(*item));
            if (place >= 1000) continue;
            items.resize(std::max(items.size(), place + 1));
            items[place] = item;
            session<ItemUses>().arrived(item);
        }
        auto& store = session<ItemDataManager>();
        std::set<int32_t> kinds;  // whose counts may be others now
        for (const ItemDataManager::Items* all : {&store.getContainer(container), &std::as_const(items)})
            for (const auto& item : *all)
                if (item) kinds.insert(item->cid);
        store.setContainer(container, items);
        if (store.sorting.erase(container)) ++store.order;
        if (SequenceUtil::isBodySeq(container)) return nextSet(container);
        switch (container) {
            case Container::sBag:
                for (EventOf<> event : {Events::r_bagListdata, Events::fubenfubendata, Events::eqdata_update})
                    SendEvent(event);
                for (int32_t kind : kinds) SendEvent(Events::updateproconts, kind);
                break;
            case Container::sCangKu: SendEvent(Events::setWareHouse, items); break;
            case Container::shcCangku: SendEvent(Events::setCangkulist, items, list.length); break;
            case Container::sZhenbao: SendEvent(Events::r_zhenbaoshuju); break;
            case Container::YuanXQ:
                SendEvent(Events::r_yuanbagdata);
                SendEvent(Events::up_yuanshentujiantishi);
                break;
            case Container::shizhuang: SendEvent(Events::r_shizhuang); break;
            case Container::hunshi:
                SendEvent(r_hunshishuzu);
                SendEvent(Events::r_hunshigantan);
                break;
            case Container::nybaoshi: SendEvent(r_hunshishuzu); break;
            case Container::sbaozang: SendEvent(Events::baozanglistData, items, list.length); break;
        }
    }
    // In the battle against the dead all that he wears comes anew, piece by piece.
    void undress() {
        auto& store = session<ItemDataManager>();
        for (int32_t set : SequenceUtil::funSeqArr) store.setContainer(set, {});
        store.showWorn();
        myself().equips.clear();
        avatar().LoadBody();
        SendEvent(Events::r_bodyListdata);
        askForBag();
    }
    void nextSet(int32_t container) {
        size_t set = static_cast<size_t>(container - Container::sBody) / 100 + 1;
        if (set < std::min<size_t>(session<UserData>().funArr.size(), 3))
            return con.Send(listContainer, SequenceUtil::funSeqArr[set]);
        session<ItemDataManager>().showWorn();
        ShownAnew anew;  // it came once more, after a lost link: whoever looks at it keeps his page
        SendEvent(Events::r_bodyListdata);
        askForBag();
    }
    void askForBag() {
        if (std::exchange(bagcreate_, true)) return;
        for (int32_t container : {Container::sBag, Container::sLinShiBag}) askFor(container);
        SendEvent(shenlusuipian1);
    }

    // All are told of before any is stored: one that went still has its name then.
    void itemsCame(const ItemsCame& push) {
        std::vector<ItemUpdateVO> changes;
        for (const CameItem& came : push.items) {
            auto item = came.item.make();
            if (!item) continue;
            session<ItemUses>().arrived(item);
            changes.push_back({ItemUpdateVO::ADD, push.reason, item->id, came.changenum, item});
            if (push.reason != Came::Reward && push.reason < Came::Silent)  // rewards have a window
                tell(languageList(10171, static_cast<int32_t>(push.reason)), item->name, came.changenum);
            if (push.reason == Came::Reward || push.reason == Came::Prize)
                showReward(*item, came.changenum, push.reason, item->id > 0);
            if (came.changenum > 0) tellWearer(*item);
            if (push.reason < Came::Silent && table("item")[item->cid].i("zhenxiwupin") > 0)
                showRare(copyOf(*item, came.changenum));
        }
        for (const ItemUpdateVO& change : changes) {
            session<ItemDataManager>().update(change);
            tellOthers(change);
        }
    }
    // What another of his classes has put on isn't seen on him.
    static void tellWearer(const PropsVO& item) {
        const auto& classes = session<UserData>().funArr;
        auto set = static_cast<size_t>(item.id - Container::sBody) / 100;
        if (!SequenceUtil::isBodySeq(item.id) || EqConst::isBasePart(item.part) || set >= classes.size()) return;
        if (classes[set] != myself().faction) Prompts::alert(MoreUtil::jobName(classes[set]) + "穿上了" + item.name);
    }
    static std::shared_ptr<DragVO> copyOf(const PropsVO& item, int32_t count) {
        auto copy = MoreUtil::getVobycid(item.cid);
        copy->counts = count;
        return copy;
    }
    // Money lies in no slot, and when nothing else comes a line tells enough of it.
    void showReward(const PropsVO& item, int32_t count, Came reason, bool isThing = true) {
        tishiArr_.push_back(copyOf(item, count));
        isGrand_ = reason == Came::Prize;
        hasThings_ |= isThing;
        doOnce(200, [this] {
            auto all = std::exchange(tishiArr_, {});
            if (std::exchange(hasThings_, false)) showGained(all, isGrand_);
        });
    }
    void itemsWent(const std::vector<WentItem>& slots) {
        auto& store = session<ItemDataManager>();
        std::vector<ItemUpdateVO> changes;
        for (const WentItem& went : slots) {
            auto item = store.getByserProvse(went.seq);
            changes.push_back({ItemUpdateVO::DEL, {}, went.seq, went.changenum, {}});
            if (went.reason != Went::Silent && went.reason != Went::Moved)  // what is moved is before his eyes
                tell(languageList(10172, static_cast<int32_t>(went.reason)), item ? item->name : "", went.changenum);
        }
        for (const ItemUpdateVO& change : changes) {
            store.update(change);
            tellOthers(change);
        }
    }
    static void tell(const std::string& reason, const std::string& name, int32_t count) {
        if (!reason.empty()) Prompts::received(reason + " " + language(21122, name) + "x" + language(21122, count));
    }

    // The first one tells what he has had already.
    void moneyChanged(const OwnMoney& now) {
        PlayerData& own = myself();
        int64_t *before[] = {&own.yb, &own.bdyuanbao, &own.money, &own.gift},
                after[] = {now.yb, now.bdyuanbao, now.money, now.gift};
        for (size_t i = 0; i < std::size(after); ++i) {
            int64_t gain = after[i] - std::exchange(*before[i], after[i]);
            if (gain > 0 && knowsMoney_) Prompts::received(language(14006, gain) + languageList(14008, i));
        }
        knowsMoney_ = true;
        SendEvent(Events::player_money_update);
    }

    void returnUse(const ItemCount& used) {
        bool isScroll = used.cid == ItemConst::RandomCS_CID || used.cid == ItemConst::CHUANSONG_CID;
        if (isScroll) avatar().stand();  // or he walks back to where he was going
        sound_ = table("item")[used.cid].s("sound_effect");
        if (used.cid == ItemConst::RandomCS_CID) sound_ = "421000010";
        if (!sound_.empty()) doFrameOnce(1, [this] { NewSoundControl::getInstance().playAudio(sound_); });
        const Value &use = table("prop")[used.cid], &limit = use["limit"];
        if (use["effect"]["name"].view() == "skillbook") SendEvent(Events::upskillbooks);
        cool(used.cid);
        if (limit.i("day_use_time") <= 0) return;
        int32_t id = ItemUses::jinZhuanId(used.cid);
        int32_t& today = (*session<ItemUses>().userNumArr)[id];
        today = std::max(today, before_[id] + used.count);  // what is left of the pile may have told of it already
        SendEvent(Events::refresh_bag);
    }

    std::vector<Hooks::Item> tishiArr_;  // rewards that come together are shown together
    bool bagcreate_ = false, isGrand_ = false, hasThings_ = false, knowsMoney_ = false;
    std::map<int32_t, int32_t> before_;  // how often things had been used today when the next use was asked for
    std::string sound_;
};

const Controller<itemDataControl> itemDataControlRow;

}  // namespace

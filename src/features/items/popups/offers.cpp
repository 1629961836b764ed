// Small windows beside the world that offer what has just come into the bag, one thing after the other.
#include "combat/events.h"
#include "config/ServerConfig.h"
#include "features/items/bag/events.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Spirits.h"
#include "gamedata/UserData.h"
#include "platform/Application.h"
#include "screens/Column.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/SpendsNothing.h"
#include "shengjiUI.h"
#include "shiyongwupingUI.h"
#include "velm/DialogManager.h"
#include "velm/Offering.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

#include <deque>
#include <map>
#include <set>

namespace {

// Slides in between the player and the skills, and out again; what comes meanwhile waits for its turn. Other windows
// don't close it.
template <class Layout> struct Offer : Layout {
    using Item = ItemDataManager::Item;
    std::deque<Item> waiting;
    Item current;
    bool isLeaving = false;
    const int patience;

    explicit Offer(int patience) : patience(patience) {
        this->closeOther = false;
        this->popupCenter(false);
        this->uirect = Rectangle{0, 0, this->width(), this->height()};
        keepClearOf(*this);
        follow(*this, [this] { return hasRoom(*this); }).tell([this](bool on) {
            this->visible(on);
            wait();
            if (on) Taps::appeared(*this);
            if (on && current) lookAgain();
        });
        this->addEvent({Events::delete_bagitem, Events::r_yuanshengtujian}, [this] {
            if (current && !stillWanted(*current)) leave();
        });
        this->addEvent({Events::r_bagListdata, Events::r_yuanbagdata}, &Offer::findAgain);
    }

    // As it lies there now: the player may have used some of it meanwhile, or all, or have something better.
    Item stillWanted(const PropsVO& item) const {
        Item now = session<ItemDataManager>().getVobyseq(item.id);
        return now && now->cid == item.cid && isWanted(*now) ? now : nullptr;
    }
    void lookAgain() {
        if (Item now = stillWanted(*current)) {
            current = now;
            fill(*now);
        } else leave();
    }

    // A whole list came: whoever sorts his bag has the same things in other places.
    void findAgain() {
        std::set<int32_t> known;
        auto again = [&](const Item& item) -> Item {
            for (const Item& now : session<ItemDataManager>().getContainer(SequenceUtil::GetType(item->id)))
                if (now && now->cid == item->cid && known.insert(now->id).second) return now;
            return nullptr;
        };
        if (current) {
            current = again(current);
            if (!current) leave();
        }
        for (Item& item : waiting) item = again(item);
        std::erase(waiting, nullptr);
    }

    virtual void fill(const PropsVO& item) = 0;
    virtual void unanswered() = 0;  // the player has seen it, and says nothing
    void byItself() {
        if (ServerConfig::serverErr || Application::inBackground) return wait();  // nobody would hear of it
        SpendsNothing spendsNothing;
        unanswered();
    }
    void wait() {
        if (current && this->visible()) this->doOnce(patience, &Offer::byItself);
        else this->clearTimer(&Offer::byItself);
    }
    virtual bool isWanted(const PropsVO&) const { return true; }
    // What came later is offered in place of it.
    virtual bool isSame(const PropsVO& waits, const PropsVO& item) const { return waits.cid == item.cid; }

    void offer(const Item& item) {
        if (current && isSame(*current, *item)) return replace(item);
        auto same = std::ranges::find_if(waiting, [&](const Item& other) { return isSame(*other, *item); });
        if (same == waiting.end()) waiting.push_back(item);
        else *same = item;
        if (!current && !isLeaving) next();
    }
    // It is offered in place of the one that is shown.
    void replace(const Item& item) {
        current = item;
        fill(*current);
        wait();
    }
    void next() {
        isLeaving = false;
        current = nullptr;
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 280, 186});
        if (!waiting.empty() && !takeTurn(Turn::Result, this->then(&Offer::next), this)) return;
        while (!waiting.empty() && !current) {
            current = stillWanted(*waiting.front());
            waiting.pop_front();
        }
        if (!current) return Layout::close("1");
        fill(*current);
        wait();
        Offering offering;
        this->show();
        DialogManager::current().toBottom(*this);  // it mustn't take the taps that are meant for a window's buttons
        this->alpha(0.3);
        this->addPosition(0, -30);
        Tween::to(*this, 0.3, {.y = this->y() + 30, .alpha = 1});
    }
    void leave() {
        isLeaving = true;
        current = nullptr;
        wait();
        Taps::leaves(*this);
        Tween::to(*this, 0.35, {.y = this->y() + 100, .alpha = 0});
        this->doOnce(400, &Offer::next);
    }
    void close(const std::string& type) override {
        if (type == "1" || type == "close") {
            waiting.clear();
            current = nullptr;
            wait();
            Layout::close("1");
        }
    }
};

struct ProTiShiView : Offer<shiyongwupingUI> {
    std::map<int32_t, double> came;  // how many, by their kinds
    Item offered;

    ProTiShiView() : Offer(5000) {
        itme1.showTips = false;
        click(*this, &ProTiShiView::take);
        click(check_tishi, &ProTiShiView::take);
    }
    // Of a pile only what has come since it is offered.
    void cameToUse(const Item& item) {
        auto isIt = [&](const Item& other) { return other && other->cid == item->cid; };
        if (!isIt(current) && !any(waiting, isIt)) came[item->cid] = 0;
        came[item->cid] += item->counts;
        offer(item);
    }
    void fill(const PropsVO& item) override {
        offered = current;
        if (double part = came[item.cid]; part < item.counts) {
            offered = std::make_shared<PropsVO>(item);
            offered->counts = part;
        }
        itme1.data(offered);
        wupinmingzi.text(ColorUtil::nameOf(item));
    }
    bool isWanted(const PropsVO& item) const override { return ItemUtil::canUserEq(item) && ItemUses::isOfUse(item); }
    void unanswered() override { close("1"); }
    void take() {
        if (!current) return;
        ItemDataManager::useAll(offered);
        leave();
    }
};

// Better equipment is put on by itself when the player doesn't say anything.
struct ZhuangBeiTishiView : Offer<shengjiUI> {
    std::set<int32_t> seen;  // kinds that he could have put on

    ZhuangBeiTishiView() : Offer(3000) {
        img_zb.showTips = false;
        click(*this, &ZhuangBeiTishiView::take);
        click(but_zhuangbei, &ZhuangBeiTishiView::take);
    }
    bool isWanted(const PropsVO& item) const override {
        if (Spirits::isPart(item.part)) return isFreeSpirit(item);
        return hasReached(item.uselvl) && Hooks::isBetter(item) != Better::None;
    }
    // Of two equal rings both are put on.
    bool isSame(const PropsVO& waits, const PropsVO& item) const override { return waits.id == item.id; }
    // What else is worn there is the player's own choice. Of several that have come the finest one fills the place.
    static bool isFreeSpirit(const PropsVO& item) {
        const auto& store = session<ItemDataManager>();
        auto isThere = [&](int32_t container, int32_t leastColor) {
            return any(store.getContainer(container), [&](const Item& other) {
                return other && other->part == item.part && other->color >= leastColor;
            });
        };
        return SystemOpen::OpenMobuleBoo("yuanshen", Silently) && !isThere(SequenceUtil::YuanXQ, 0) &&
               !isThere(SequenceUtil::YuanBag, item.color + 1);
    }
    void fill(const PropsVO& item) override {
        img_zb.data(current);
        lab_name.text(ColorUtil::nameOf(item));
        bool isReady = ItemUtil::canUserEq(item);
        if (isReady) seen.insert(item.cid);
        showIf(isReady, but_zhuangbei);
        showIf(!isReady, lab_cd);
        lab_cd.text(item.tranLvl() ? language(215329, item.tranLvl()) : language(215328, item.uselvl));
    }
    // What the forge has made of a piece is weighed already, and this isn't.
    static bool takesOffLuck(const PropsVO& item) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        auto worn = equip ? ItemUtil::replacedBy(*equip) : nullptr;
        return worn && (worn->lucky || worn->jianding);
    }
    // What is lucky or insured he takes off himself, and he may have put on something better meanwhile.
    void unanswered() override {
        if (current && (!isWanted(*current) || takesOffLuck(*current))) leave();
        else take();
    }
    void take() {
        if (!current) return;
        if (but_zhuangbei.visible()) Hooks::usePros(current);
        leave();
    }
};

// Whoever grows may wear more of what lies in his bag. What he could wear before he leaves there on purpose.
struct GrowthOffer : Owner {
    GrowthOffer() {
        addEvent(Events::playerlvlup, &GrowthOffer::offerAll);
        addEvent({Events::renturnchangetranlvl, Events::updataVitalityValue},
                 [this] { doOnce(500, &GrowthOffer::offerAll); });
    }
    void offerAll() {
        auto& prompt = session<ZhuangBeiTishiView>();
        for (const auto& item : session<ItemDataManager>().bagEquip())
            if (!prompt.seen.contains(item->cid)) prompt.offer(item);
    }
};
const Controller<GrowthOffer> growth;

const Answer toUse(ItemDataManager::offerToUse, [](const auto& item) { session<ProTiShiView>().cameToUse(item); });
const Answer toWear(ItemDataManager::offerToWear, [](const auto& item) { session<ZhuangBeiTishiView>().offer(item); });
const OfferAs ends[] = {{"ZhuangBeiTishiView.dispose", [] { session<ZhuangBeiTishiView>().close("1"); }},
                        {"ProTiShiView.dispose", [] { session<ProTiShiView>().close("1"); }}};

}  // namespace

#include "animations/GameClip2D.h"
#include "base/maps.h"
#include "chaojijingyanqiuUI.h"
#include "features/items/bag/events.h"
#include "features/welfare/bottles/events.h"
#include "features/welfare/bottles/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "velm/ObjFilterUtil.h"
#include "world/entities/events.h"
#include "world/replication/updates.h"

namespace {

// How the player drinks a bottle. Players with a privilege get more from it, and for ingots everybody gets the most.
enum Mode : int32_t { Plain = 1, Privileged, Paid = 5 };
constexpr int32_t privilegeForPaid = 5;

// A kind of bottles that fill up while the player fights, and its window. See ItemUses.
struct BottlePage {
    const BottleKind& bottle;
    EventOf<int32_t> drunk;  // the player has drunk one; the value is the Mode
    EventOf<> nextFound;     // another full bottle was found
    // The column with the number of free drinks in the Mode `Paid`. Null for bottles that can only be drunk in the Mode
    // `Plain`.
    const char* freeDrinksColumn;
    int32_t privilegeTooLowText = 0;
};
const BottlePage pages[] = {
    {*BottleKind::find(ItemUses::Experience), Events::up_jingyanchaoji, Events::s_jingyanqiunext, "vip_item", -3610},
    {*BottleKind::find(ItemUses::Inner), Events::up_neigongqchaoji, Events::s_neigongqiunext, "vip_month", -3610},
    {*BottleKind::find(ItemUses::ZhiShen), Events::up_zhishengpingdata, Events::s_zhishengpingnext, nullptr, 0},
};
const BottlePage& pageOf(int32_t type) {
    return *std::ranges::find_if(pages, [&](const BottlePage& page) { return page.bottle.type == type; });
}

// Finds the next full bottle of each kind when the bag or the player's level has changed.
struct BottleControl : Owner {
    BottleControl() {
        addEvent({Events::eqdata_update, Events::playerlvlup}, [this] { doOnce(100, &BottleControl::search); });
    }
    void search() {
        for (const BottlePage& page : pages) {
            std::shared_ptr<PropsVO>& full = session<ItemUses>().*page.bottle.full;
            full = findFull(page);
            if (!full) UIopenManager::closeDialog(page.bottle.panel);
            else if (UIopenManager::isOpen(page.bottle.panel)) SendEvent(page.nextFound);
        }
    }
    // Prefers bottles that the player can still drink today, and among them those with the same item id as the last
    // one.
    static std::shared_ptr<PropsVO> findFull(const BottlePage& page) {
        auto& uses = session<ItemUses>();
        std::shared_ptr<PropsVO> last = uses.*page.bottle.full;
        auto preference = [&](const PropsVO& item) {
            bool isSameItem = last && item.cid == last->cid;
            return 2 * !uses.isUsedUp(item) + isSameItem;
        };
        constexpr int32_t fullState = 2;
        std::shared_ptr<PropsVO> best;
        for (const auto& item : session<ItemDataManager>().itemarr()) {
            bool isFull = item && item->type == page.bottle.type && item->qiu_san == fullState;
            if (!isFull || !hasReached(item->uselvl) || !ItemUses::isOfUse(*item)) continue;
            if (!best || preference(*item) > preference(*best)) best = item;
        }
        return best;
    }
};

const Controller<BottleControl> search;

// Returns 1 while the main screen shows the button for this kind of bottles: the player can drink a full one, and its
// window is closed.
template <ItemUses::Bottle type> int64_t callingCause() {
    const BottleKind& kind = pageOf(type).bottle;
    const auto& uses = session<ItemUses>();
    const auto& full = uses.*kind.full;
    return full && !uses.isUsedUp(*full) && ItemUses::isOfUse(*full) && !UIopenManager::isOpen(kind.panel);
}
const Calling experienceButton(6, callingCause<ItemUses::Experience>),
    innerPowerButton(22, callingCause<ItemUses::Inner>), levelsButton(23, callingCause<ItemUses::ZhiShen>);

// The server has filled a bottle further. `amount` is its content.
const OnFight filled(4, [](PlayerData&, int64_t, int32_t seq, int32_t amount) {
    constexpr int32_t gainedExperienceText = 101223, gainedInnerPowerText = 109223;
    auto bottle = session<ItemDataManager>().getVobyseq(seq);
    if (!bottle) return;
    int32_t gain = amount - bottle->exp_qiu, capacity = bottle->item_copper;
    int32_t text = 0;
    if (bottle->type == ItemUses::Experience) text = gainedExperienceText;
    if (bottle->type == ItemUses::Inner) text = gainedInnerPowerText;
    if (gain > 0 && text) Prompts::received(language(text, gain));
    bottle->exp_qiu = amount;
    if (bottle->type == ItemUses::Inner) SendEvent(Events::r_wakuangci);
    enum FillState { Empty, PartlyFilled, Full };
    FillState state = amount < capacity ? PartlyFilled : Full;
    if (amount <= 0) state = Empty;
    bottle->qiu_san = state;
    session<ItemDataManager>().announce(bottle);
});

// Sends the order to drink a bottle, and counts how often the player has drunk one.
struct BottleUse : BaseControl {
    BottleUse() {
        addEvent(Events::s_jingyanqiu, [this](const OwnSlot& slot, int32_t mode) {
            auto bottle = slot.find();
            if (bottle && BottleKind::find(bottle->type))
                con.Send(useBottle, slot, mode, bottle->type, Aside{bottle->cid});
        });
        reply(useBottle, [](const Asked<OwnSlot>&, Asked<int32_t> mode, Asked<int32_t> type, Asked<int32_t> cid) {
            count(pageOf(type), cid, mode);
            session<BottleControl>().search();
            SendEvent(pageOf(type).drunk, mode);
        });
    }
    // Bottles that can only be drunk in the Mode `Plain` are counted in the items of the same id.
    static void count(const BottlePage& page, int32_t cid, int32_t mode) {
        if (page.freeDrinksColumn) {
            auto& [times, paid] = (*session<ItemUses>().drunk)[page.bottle.type];
            ++times;
            if (mode >= Paid) ++paid;
        } else {
            for (const auto& item : session<ItemDataManager>().getItemArrByItemCid(cid)) ++item->exp_ci;
        }
    }
};

const Controller<BottleUse> use;

// The window in which the player drinks a full bottle in one of up to three modes.
class BottleView : public chaojijingyanqiuUI {
public:
    explicit BottleView(ItemUses::Bottle type) : page_(pageOf(type)) {
        light_.mouseEnabled = false;
        light_.setPosition(bottleSlot.x() + bottleSlot.width() / 2, bottleSlot.y() + bottleSlot.height() / 2);
        light_.setSourcedata("effect", "guanyin", true);
        missingBottle_.type = type;
        if (!hasModes()) {  // the only button stands in the middle
            plainButton.x(privilegedButton.x());
            plainLabel.x(privilegedLabel.x());
        }
        click(plainButton, [this] { drink(Plain); });
        click(privilegedButton, [this] { drink(Privileged); });
        click(paidButton, [this] { drink(Paid); });
        // Shows the next bottle when another full one was found, and when the player has drunk one.
        addEvent(page_.nextFound, &BottleView::isVip);
        addEvent(page_.drunk, &BottleView::isVip);
    }
    void opened() override { isVip(); }
    void close(const std::string& type) override {
        chaojijingyanqiuUI::close(type);
        lockInBag(false);
        bottleSlot.clear();
    }

private:
    bool hasModes() const { return page_.freeDrinksColumn; }
    const PropsVO* item() const { return static_cast<const PropsVO*>(bottleSlot.data().get()); }
    // The bottle for which drinks are counted. Some kinds are counted by their type, also when no full bottle is left.
    const PropsVO& countedBottle() const { return item() ? *item() : missingBottle_; }
    bool isUsedUp() const { return uses_.isUsedUp(countedBottle()); }
    // How often the player can still drink in the Mode `Paid` without paying.
    int32_t freeDrinksLeft() const {
        int32_t freeDrinks = table("VIP")[page_.freeDrinksColumn][myself().tequanLvl - 1].i("jingyanyu_gold");
        return std::max(0, freeDrinks - valueIn(*uses_.drunk, page_.bottle.type).paid);
    }
    static int32_t price() {
        constexpr int bottlePrices = 5;
        return table("fight_sundry")[bottlePrices][1].i();
    }

    // The bottle can't be used in the bag while this window shows it.
    void lockInBag(bool on) const {
        if (item() && SequenceUtil::Check(item()->id, SequenceUtil::sBag))
            SendEvent(Events::bag_item_is_the_grey, item()->id, on);
    }
    // Shows the next full bottle.
    void isVip() {
        lockInBag(false);
        bottleSlot.data(uses_.*page_.bottle.full);
        lockInBag(true);
        if (item()) {
            titleLabel.text(item()->name);
            amountLabel.text(colored("#ffd200", std::to_string(item()->exp_qiu)) +
                             Html("/" + std::to_string(item()->item_copper)));
        } else {
            amountLabel.text(Html(""));
        }
        setCishu();
    }
    // Shows how often the player can drink today, and what the modes cost.
    void setCishu() {
        if (item() || hasModes())
            usesLabel.text(std::to_string(uses_.today(countedBottle())) + "/" +
                           std::to_string(ItemUses::mostToday(countedBottle())));
        showIf(hasModes(), privilegedButton, paidButton, privilegedLabel, paidLabel);
        if (!hasModes()) return;
        bool canPay = myself().tequanLvl >= privilegeForPaid, isFree = canPay && freeDrinksLeft() > 0;
        showIf(!canPay, paidLabel);
        showIf(isFree, freeUsesLabel);
        showIf(canPay && !isFree, ingotIcon, priceLabel);
        freeUsesLabel.fillIn(freeDrinksLeft());
        priceLabel.text(std::to_string(price()));
        ObjFilterUtil::showEffect(privilegedButton, !canPay);
        ObjFilterUtil::showEffect(paidButton, canPay);
    }

    // Drinks the bottle if the player's privilege allows this mode. If the mode costs ingots, he is asked first.
    void drink(Mode mode) {
        if (isUsedUp()) return alertLanguage(Texts::noneLeft);
        if (!item()) return;
        if (mode == Privileged && myself().tequanLvl < 1) return AlertCode(page_.privilegeTooLowText);
        if (mode == Paid && myself().tequanLvl < privilegeForPaid) return UIopenManager::Open({"quanli"});
        Order order{Events::s_jingyanqiu, OwnSlot(*item()), int32_t{mode}};
        bool isFree = mode != Paid || freeDrinksLeft() > 0;
        if (isFree) return order();
        auto drinking = [](const Order& order) -> Asking {
            return paying({MoneyUtil::Yuanbao, price(), false}, language(Texts::askToUse), order);
        };
        MessageAlert({drinking, order}, {.cancel = true});
    }

    const BottlePage& page_;
    PropsVO missingBottle_;  // has only the type
    ItemUses& uses_ = session<ItemUses>();
    GameClip2D& light_ = add<GameClip2D>();
};

struct ChaoJiJingYanView : BottleView {
    ChaoJiJingYanView() : BottleView(ItemUses::Experience) {}
};
struct NeiGongChaoJiJingYan : BottleView {
    NeiGongChaoJiJingYan() : BottleView(ItemUses::Inner) {}
};
struct ZhiShengPingView : BottleView {
    ZhiShengPingView() : BottleView(ItemUses::ZhiShen) {}
};

const Registered<ChaoJiJingYanView> experience("chaojijingyan");
const Registered<NeiGongChaoJiJingYan> inner("chaojineigong");
const Registered<ZhiShengPingView> levels("zhishengping");

}  // namespace

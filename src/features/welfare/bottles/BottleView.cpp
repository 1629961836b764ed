#include "animations/GameClip2D.h"
#include "base/maps.h"
#include "chaojijingyanqiuUI.h"
#include "features/items/bag/events.h"
#include "features/welfare/bottles/events.h"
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

enum Mode : int32_t { Plain = 1, Privileged, Paid = 5 };
constexpr int32_t paidPrivilege = 5;

// The bottles that fill up while the player fights.
struct BottlePage {
    const BottleKind& bottle;
    EventOf<int32_t> used;   // one was used, and in which way
    EventOf<> next;          // another is full
    const char* privileges;  // how often using it for ingots is free; none: there is only the plain way
    int32_t tooLow = 0;
};
const BottlePage pages[] = {
    {*BottleKind::find(ItemUses::Experience), Events::up_jingyanchaoji, Events::s_jingyanqiunext, "vip_item", -3610},
    {*BottleKind::find(ItemUses::Inner), Events::up_neigongqchaoji, Events::s_neigongqiunext, "vip_month", -3610},
    {*BottleKind::find(ItemUses::ZhiShen), Events::up_zhishengpingdata, Events::s_zhishengpingnext, nullptr, 0},
};
const BottlePage& kindOf(int32_t type) {
    return *std::ranges::find_if(pages, [&](const BottlePage& kind) { return kind.bottle.type == type; });
}

// Finds the next full one after the bag or the player's level has changed. One that can still be emptied today goes
// before the others, and one like the last before another kind.
struct BottleControl : Owner {
    BottleControl() {
        addEvent({Events::eqdata_update, Events::playerlvlup}, [this] { doOnce(100, &BottleControl::search); });
    }
    void search() {
        auto& uses = session<ItemUses>();
        for (const BottlePage& kind : pages) {
            auto& full = uses.*kind.bottle.full;
            auto rank = [&](const PropsVO& item) { return 2 * !uses.isUsedUp(item) + (full && item.cid == full->cid); };
            std::shared_ptr<PropsVO> next;
            for (const auto& item : session<ItemDataManager>().itemarr()) {
                bool isFull = item && item->type == kind.bottle.type && item->qiu_san == 2 &&
                              hasReached(item->uselvl) && ItemUses::isOfUse(*item);
                if (isFull && (!next || rank(*item) > rank(*next))) next = item;
            }
            full = next;
            if (!full) UIopenManager::closeDialog(kind.bottle.panel);
            else if (UIopenManager::isOpen(kind.bottle.panel)) SendEvent(kind.next);
        }
    }
};

const Controller<BottleControl> search;

// As long as he may drink a full one, and doesn't look at it.
template <ItemUses::Bottle type> int64_t calls() {
    const BottleKind& kind = kindOf(type).bottle;
    const auto& uses = session<ItemUses>();
    const auto& full = uses.*kind.full;
    return full && !uses.isUsedUp(*full) && ItemUses::isOfUse(*full) && !UIopenManager::isOpen(kind.panel);
}
const Calling toExperience(6, calls<ItemUses::Experience>), toInner(22, calls<ItemUses::Inner>),
    toLevels(23, calls<ItemUses::ZhiShen>);

const OnFight filled(4, [](PlayerData&, int64_t, int32_t seq, int32_t amount) {
    auto bottle = session<ItemDataManager>().getVobyseq(seq);
    if (!bottle) return;
    int32_t gain = amount - bottle->exp_qiu;
    int32_t text = bottle->type == ItemUses::Experience ? 101223 : bottle->type == ItemUses::Inner ? 109223 : 0;
    if (gain > 0 && text) Prompts::received(language(text, gain));
    bottle->exp_qiu = amount;
    if (bottle->type == ItemUses::Inner) SendEvent(Events::r_wakuangci);
    bottle->qiu_san = amount <= 0 ? 0 : amount < bottle->item_copper ? 1 : 2;
    session<ItemDataManager>().announce(bottle);
});

struct BottleUse : BaseControl {
    BottleUse() {
        addEvent(Events::s_jingyanqiu, [this](const OwnSlot& slot, int32_t mode) {
            auto bottle = slot.find();
            if (bottle && BottleKind::find(bottle->type))
                con.Send(102255, slot, mode, bottle->type, Aside{bottle->cid});
        });
        reply(502255, [](Asked<int32_t>, Asked<int32_t> mode, Asked<int32_t> type, Asked<int32_t> cid) {
            count(kindOf(type), cid, mode);
            session<BottleControl>().search();
            SendEvent(kindOf(type).used, mode);
        });
    }
    static void count(const BottlePage& kind, int32_t cid, int32_t mode) {
        if (kind.privileges) {
            auto& [times, paid] = (*session<ItemUses>().drunk)[kind.bottle.type];
            ++times;
            paid += mode >= Paid;
        } else {
            for (const auto& alike : session<ItemDataManager>().getItemArrByItemCid(cid)) ++alike->exp_ci;
        }
    }
};

const Controller<BottleUse> use;

// A full bottle, and the ways in which it can be emptied.
class BottleView : public chaojijingyanqiuUI {
public:
    explicit BottleView(ItemUses::Bottle type) : kind_(kindOf(type)) {
        light_.mouseEnabled = false;
        light_.setPosition(jingyanqiu.x() + jingyanqiu.width() / 2, jingyanqiu.y() + jingyanqiu.height() / 2);
        light_.setSourcedata("effect", "guanyin", true);
        none_.type = type;
        if (!kind_.privileges) {  // the only button stands in the middle
            btn_yi.x(btn_er.x());
            lab_1.x(lab_2.x());
        }
        click(btn_yi, [this] { use(Plain); });
        click(btn_er, [this] { use(Privileged); });
        click(btn_san, [this] { use(Paid); });
        addEvent(kind_.next, &BottleView::isVip);
        addEvent(kind_.used, &BottleView::isVip);
    }
    void opened() override { isVip(); }
    void close(const std::string& type) override {
        chaojijingyanqiuUI::close(type);
        grey(false);
        jingyanqiu.clear();
    }

private:
    const PropsVO* item() const { return static_cast<const PropsVO*>(jingyanqiu.data().get()); }
    // Those that count together do so also when the last one is gone.
    const PropsVO& counted() const { return item() ? *item() : none_; }
    bool isUsedUp() const { return uses_.isUsedUp(counted()); }
    int32_t freeLeft() const {
        int32_t free = table("VIP")[kind_.privileges][myself().tequanLvl - 1].i("jingyanyu_gold");
        return std::max(0, free - valueIn(*uses_.drunk, kind_.bottle.type).paid);
    }
    static int32_t price() { return table("fight_sundry")[5][1].i(); }

    // Nobody uses it in the bag meanwhile.
    void grey(bool on) const {
        if (item() && SequenceUtil::Check(item()->id, SequenceUtil::sBag))
            SendEvent(Events::bag_item_is_the_grey, item()->id, on);
    }
    void isVip() {
        grey(false);
        jingyanqiu.data(uses_.*kind_.bottle.full);
        grey(true);
        if (item()) lab_title.text(item()->name);
        number.text(item() ? colored("#ffd200", std::to_string(item()->exp_qiu)) +
                                 Html("/" + std::to_string(item()->item_copper))
                           : Html(""));
        setCishu();
    }
    void setCishu() {
        if (item() || kind_.privileges)
            clip_1.text(std::to_string(uses_.today(counted())) + "/" + std::to_string(ItemUses::mostToday(counted())));
        showIf(kind_.privileges, btn_er, btn_san, lab_2, lab_3);
        if (!kind_.privileges) return;
        bool mayPay = myself().tequanLvl >= paidPrivilege, isFree = mayPay && freeLeft() > 0;
        showIf(!mayPay, lab_3);
        showIf(isFree, lab_mfcishu);
        showIf(mayPay && !isFree, yuanbao, lab_yuanbao);
        lab_mfcishu.fillIn(freeLeft());
        lab_yuanbao.text(std::to_string(price()));
        ObjFilterUtil::showEffect(btn_er, !mayPay);
        ObjFilterUtil::showEffect(btn_san, mayPay);
    }

    void use(Mode mode) {
        if (isUsedUp()) return alertLanguage(Texts::noneLeft);
        if (!item()) return;
        if (mode == Privileged && myself().tequanLvl < 1) return AlertCode(kind_.tooLow);
        Order send{Events::s_jingyanqiu, OwnSlot(*item()), int32_t{mode}};
        if (mode != Paid) return send();
        if (myself().tequanLvl < paidPrivilege) return UIopenManager::Open({"quanli"});
        if (freeLeft() > 0) return send();
        auto drinking = [](const Order& send) -> Asking {
            return paying({MoneyUtil::Yuanbao, price(), false}, language(Texts::askToUse), send);
        };
        MessageAlert({drinking, send}, {.cancel = true});
    }

    const BottlePage& kind_;
    PropsVO none_;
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

#include "animations/GameClip2D.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "mobile_shangUI.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/EffectFly.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "session/hud/events.h"
#include "session/messages.h"
#include "velm/Dialog.h"
#include "velm/StageObj.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/KeyboardControl.h"
#include "world/player/Player.h"

namespace {

const Screen<UIBase3D> quickItems("RightBagView");
const Screen<Dialog> codexPacket("XinTuJianRedTishi");

constexpr const char *bosses = "bossshuaxin", *guildPackets = "hongbao", *guideToFight = "zidong";
constexpr double buffsX = -192, buffsY = 156;  // below what he has just got, and beside what he is offered

// What is gained in a special way flies into the bag.
struct BagControl : BaseControl {
    explicit BagControl(const UIBase3D& bag) : bag_(bag) {
        reply(plantGathered, [this] {
            EffectFly({StageObj::startWidth / 2, StageObj::startHeight / 2}, getBagpoint());
        });
    }
    UIPoint getBagpoint() const { return StageObj::toUI(bag_.devicePlace(bag_.width() / 2, bag_.height() / 2)); }

private:
    const UIBase3D& bag_;
};

// Some of the player's states are worth a large icon beside his hand. They begin at the red packets.
class Buffs : public UIBase3D {
public:
    Buffs() {
        for (const auto& [id, state] : session<StateMap>().own()) add(state);
        addEvent(Events::addbuf, &Buffs::add);
        addEvent(Events::removebuf, &Buffs::remove);
    }

private:
    void add(const StateVO& state) {
        if (!UserStateUtil::isRightState(state.id)) return;
        auto& icon = icons_[state.id];
        if (icon) return icon->upStates(state);
        icon = make<ComState>(state, ComState::Large);
        addChild(icon);
        layOut();
    }
    void remove(int32_t state) {
        auto icon = icons_.extract(state);
        if (!icon) return;
        icon.mapped()->removeSelf();
        layOut();
    }
    void layOut() {
        constexpr int pitch = 80, columns = 3, most = 6;
        for (int i = 0; i < numChildren(); ++i) {
            children()[static_cast<size_t>(i)]->setPosition(-i % columns * pitch, i / columns * pitch);
            children()[static_cast<size_t>(i)]->visible(i < most);
        }
    }
    std::map<int32_t, std::shared_ptr<ComState>> icons_;
};

// The bag, fighting by itself, the mount, and the items that are quickly at hand.
class BagOpenView : public mobile_shangUI {
public:
    BagOpenView() {
        vie_kj.addChild(quickItems.fresh());
        click(but_bb, [] { UIopenManager::Open({"beibao"}); });
        click(btn_guaji, &BagOpenView::hookClick);
        click(but_3, &BagOpenView::sendAddMonster);
        click(btn_boss, [] { UIopenManager::Open({bosses}); });
        addEvent(Events::hookstatechange, [this](bool on) {
            UIeffadd::glow(fights_, btn_guaji, "guajizhong", on);
            if (on) session<NewbieControl>().removeFormlast(guideToFight);
        });
        addEvent(Events::minmapChangeid, [this](int32_t) {
            constexpr int untilSeen = 1500;
            session<NewbieControl>().removeFormlast(guideToFight);
            doOnce(untilSeen, &BagOpenView::guide);
        });
        addEvent(Events::showred_tujianredbag, [this](std::optional<int32_t> waiting) {
            if (!waiting) return;
            showIf(*waiting > 0, tujianhongbao);
            lab_num.text(std::to_string(*waiting));
        });
        click(tujianhongbao, [] { codexPacket.shared().show(); });
        click(hongbao, [] { UIopenManager::Open({guildPackets, 0, MenuParams::OPEN}); });
        add<Buffs>().setPosition(buffsX, buffsY);
        auto& keys = session<KeyboardControl>();
        keys.addPanelKey(but_bb, Key{'B'}, "beibao");
        keys.addUiClickEvent(btn_guaji, Key{'Z'}, "Z");
        keys.addUiClickEvent(but_3, Key{'E'}, "E");
        follow(*this, [] { return Running::isOn(guildPackets); }).tell([this](bool on) { hongbao.visible(on); });
        follow(*this, [] { return session<GameStatic>().mcid; }).tell([this](int32_t mount) { but_3.visible(mount); });
        follow(*this, [] { return myself().mountsid; }).tell([this](int32_t rides) {
            UIeffadd::glow(rides_, but_3, "guajizhong", rides);
        });
        // Those that the player wants to hear of.
        follow(*this, [] { return Running::isOn(bosses); }).tell([this](bool on) { btn_boss.visible(on); });
        followTishi(btn_boss, btn_boss.width() - 22, -4, [] { return RedDot::isOn(bosses); });
        followTishi(but_bb, but_bb.width() - 22, -4, [] { return RedDot::isOn("beibao"); });
        // He may wonder why he picks up nothing.
        follow(*this, [] {
            const auto& bag = session<ItemDataManager>();
            return bag.userItemNum() && bag.IsBagfall();
        }).tell([this](bool on) { box_man.visible(on); });
    }
    UIPoint getBagpoint() const { return control_.getBagpoint(); }

private:
    // In his first dungeons somebody new is shown how to fight.
    void guide() {
        if (MapUtil::isDuplicate() && !fight().isHook()) session<NewbieControl>().show(guideToFight, btn_guaji);
    }
    using Glow = std::shared_ptr<GameClip2D>;
    void hookClick() {
        if (!fight().isHook()) return fight().startHook();
        avatar().halt();
    }
    void sendAddMonster() {
        if (!MapUtil::isCanAddzuoji()) return AlertCode(215192);
        if (int32_t& byItself = FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi]; myself().mountsid && byItself) {
            byItself = 0;
            SendEvent(Events::s_savefuzhudata);
        }
        SendEvent(Events::s_addmounts);
    }

    Glow fights_, rides_;
    BagControl control_{but_bb};
};

const Registered<BagOpenView> cluster;
// Whichever part of the main screen they ask: it is where things fly to.
const OfferMember flyTo("getBagpoint", [](UIBase3D&) { return session<BagOpenView>().getBagpoint(); });

}  // namespace

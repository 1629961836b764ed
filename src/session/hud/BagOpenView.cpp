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

constexpr const char *bag = "beibao", *bosses = "bossshuaxin", *guildPackets = "hongbao";  // keys of panels
constexpr const char* fightGuide = "zidong";   // the arrow that shows how to fight
constexpr double buffsX = -192, buffsY = 156;  // a free place between the other parts of the main screen

// Lets the picture of a gathered plant fly into the bag.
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

// The large icons of the player's important states, such as buffs.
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
        constexpr int iconDistance = 80, columns = 3, mostIcons = 6;
        for (int i = 0; i < numChildren(); ++i) {
            auto& icon = *children()[static_cast<size_t>(i)];
            int column = i % columns, row = i / columns;
            icon.setPosition(-column * iconDistance, row * iconDistance);
            icon.visible(i < mostIcons);
        }
    }
    std::map<int32_t, std::shared_ptr<ComState>> icons_;
};

// The buttons at the right edge of the main screen: the bag, the automatic fight, the mount, the items of the skill
// bar, red packets and bosses.
class BagOpenView : public mobile_shangUI {
public:
    // Connects the buttons with what they open, and with their keys on a computer.
    BagOpenView() {
        quickItemsBox_.addChild(quickItems.fresh());
        click(bagButton_, [] { UIopenManager::Open({bag}); });
        click(fightButton_, &BagOpenView::hookClick);
        click(mountButton_, &BagOpenView::sendAddMonster);
        click(bossesButton_, [] { UIopenManager::Open({bosses}); });
        guideBeginners();
        addRedPackets();
        add<Buffs>().setPosition(buffsX, buffsY);
        auto& keys = session<KeyboardControl>();
        keys.addPanelKey(bagButton_, Key{'B'}, bag);
        keys.addUiClickEvent(fightButton_, Key{'Z'}, "Z");
        keys.addUiClickEvent(mountButton_, Key{'E'}, "E");
        followMounts();
        follow(*this, [] { return Running::isOn(bosses); }).tell([this](bool on) { bossesButton_.visible(on); });
        followTishi(bossesButton_, bossesButton_.width() - 22, -4, [] { return RedDot::isOn(bosses); });
        followTishi(bagButton_, bagButton_.width() - 22, -4, [] { return RedDot::isOn(bag); });
        // The button of the bag says that it is full, because nothing is picked up then.
        follow(*this, [] {
            const auto& items = session<ItemDataManager>();
            return items.userItemNum() && items.IsBagfall();
        }).tell([this](bool isFull) { bagFullBox_.visible(isFull); });
    }
    UIPoint getBagpoint() const { return control_.getBagpoint(); }

private:
    // The button of the mount is only shown if the player has chosen one. It glows while he rides.
    void followMounts() {
        follow(*this, [] { return session<GameStatic>().mcid; }).tell([this](int32_t chosenMount) {
            mountButton_.visible(chosenMount);
        });
        follow(*this, [] { return myself().mountsid; }).tell([this](int32_t presentMount) {
            UIeffadd::glow(mountGlow_, mountButton_, "guajizhong", presentMount);
        });
    }
    // In the first dungeons an arrow shows beginners the button of the automatic fight, until they use it.
    void guideBeginners() {
        addEvent(Events::hookstatechange, [this](bool isFighting) {
            UIeffadd::glow(fightGlow_, fightButton_, "guajizhong", isFighting);
            if (isFighting) session<NewbieControl>().removeFormlast(fightGuide);
        });
        addEvent(Events::minmapChangeid, [this](int32_t) {  // the player has entered another scene
            constexpr int pause = 1500;                     // milliseconds until the new scene is seen
            session<NewbieControl>().removeFormlast(fightGuide);
            doOnce(pause, &BagOpenView::guide);
        });
    }
    void guide() {
        if (MapUtil::isDuplicate() && !fight().isHook()) session<NewbieControl>().show(fightGuide, fightButton_);
    }
    // Two buttons show the red packets (红包) that wait for the player: those of the codex (图鉴) and those of the
    // guild.
    void addRedPackets() {
        addEvent(Events::showred_tujianredbag, [this](std::optional<int32_t> count) {
            if (!count) return;
            showIf(*count > 0, codexPacketsButton_);
            codexPacketsLabel_.text(std::to_string(*count));
        });
        click(codexPacketsButton_, [] { codexPacket.shared().show(); });
        click(guildPacketsButton_, [] { UIopenManager::Open({guildPackets, 0, MenuParams::OPEN}); });
        follow(*this, [] { return Running::isOn(guildPackets); }).tell([this](bool on) {
            guildPacketsButton_.visible(on);
        });
    }
    using Glow = std::shared_ptr<GameClip2D>;
    void hookClick() {
        if (!fight().isHook()) return fight().startHook();
        avatar().halt();
    }
    // Mounts or dismounts. If the player dismounts, his setting for mounting automatically is switched off.
    void sendAddMonster() {
        constexpr int32_t notHere = 215192;
        if (!MapUtil::isCanAddzuoji()) return AlertCode(notHere);
        int32_t& mountsByItself = FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi];
        if (myself().mountsid && mountsByItself) {
            mountsByItself = 0;
            SendEvent(Events::s_savefuzhudata);
        }
        SendEvent(Events::s_addmounts);
    }

    // English names for parts of the shared layout.
    Button &bagButton_ = but_bb, &fightButton_ = btn_guaji, &mountButton_ = but_3, &bossesButton_ = btn_boss;
    Button &codexPacketsButton_ = tujianhongbao, &guildPacketsButton_ = hongbao;
    Label& codexPacketsLabel_ = lab_num;
    Box& bagFullBox_ = box_man;
    View& quickItemsBox_ = vie_kj;
    Glow fightGlow_, mountGlow_;
    BagControl control_{but_bb};
};

const Registered<BagOpenView> cluster;
// Scripts ask any part of the main screen for the place of the bag.
const OfferMember flyTo("getBagpoint", [](UIBase3D&) { return session<BagOpenView>().getBagpoint(); });

}  // namespace

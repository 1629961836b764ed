#include "session/hud/HudModes.h"

#include "animations/MovieClip2D.h"
#include "base/report.h"
#include "combat/events.h"
#include "config/Config.h"
#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "script/Screen.h"
#include "session/hud/events.h"
#include "velm/Image.h"
#include "velm/Tween.h"
#include "velm/UIButton.h"
#include "velm/UILayout.h"
#include "world/entities/ThingSprite.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

using enum Anchor::Edge;

enum Care : int8_t { ByItself, Placed, Whole };  // what is done for a part

// Where a part rests, and which way it leaves.
struct PartPlace {
    Screen<UIBase3D> view;
    Care care = ByItself;
    Hud part = Hud::Count;
    Anchor rest;
    double awayX = 0, awayY = 0;
    double in = .1, out = .5;  // seconds on the way
};

constexpr double chatFromEdge = 12;

// All parts of the main screen, from the lowest on.
const PartPlace places[] = {
    {"GamePidView"},     // the stick that a thumb walks with
    {"MobileTaskView"},  // tasks, at the left edge
    {"MenuLiaotianView", Whole, Hud::Chat, Near, Far, chatFromEdge, 15, 0, 150, .5},
    {"MliaotianList"},                                             // the channels of the chat
    {"MZhuKong3D", Whole, Hud::Panel, Middle, Far, 0, 0, 0, 150},  // orbs, bars and the menu
    {"BagOpenView", Whole, Hud::Bag, Far, Near, 8, 186, 0, 0, .3, .3},
    {"MobileZuoShangTiShi3DView", Whole, Hud::Goal, Near, Near, 345, -3, 0, -150},
    {"SuperVipView", Whole, Hud::Portrait, Near, Near, 378, 118, -150, 0},  // below the goal
    {"MinMap3d", Whole, Hud::Minimap, Far, Near, 0, 5, 0, -60},
    {"KaiQiYouView", Whole, Hud::Minimap, Far, Near, 0, 112},                // what opens next
    {"NewYouShangView", Whole, Hud::Activities, Far, Near, 205, 0, 0, -60},  // their buttons, left of the minimap
    {"HHZhaoJiView", Placed, Hud::Activities, Far, Near, 535, 382},          // calls the guild, beside what is offered
    {"NpcYouDi"},                                                            // what guides through a place
    {"NpcTeShuTaskPanel"},                                                   // or the tasks that are done there
    {"TaskButtonPanel"},                                                     // and the tabs for all of them
    {"MSkill3D", Placed, Hud::Skills, Far, Far},
    {"XinCangBaoTuView", Placed, Hud::Activities, Far, Near, 226, 230},  // left of the red packets, above the states
    {"YinCangBaoBtn", Placed, Hud::Activities, Far, Near, 226, 230},
    {"MRoleView3D", Whole, Hud::Portrait, Near, Near, 0, 0, -150, 0},
    {"SeverRollView3D"},  // what the servers announce
    {"Mother3DView"},     // whom the player has chosen: another player
    {"MbossShow3DView"},  // or a boss
};

const Screen<UIBase3D> channels("MliaotianList"), chatStrip("MenuLiaotianView");

constexpr double listSlide = .2, listHeight = 250;
constexpr int bannerTime = 1500;
constexpr double bannerTop = 200;

Rectangle onDevice(const UIBase3D& part, const Rectangle& own) {
    DevicePoint from = part.devicePlace(own.x, own.y), to = part.devicePlace(own.right(), own.bottom());
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// Buttons, plates and words, as far as `frame` shows them. One sees through the stick, and through glows.
void addSeen(Node3D& node, Rectangle frame, const UIBase3D* stick, std::vector<Rectangle>& all) {
    if (!node.visible()) return;
    auto* part = dynamic_cast<UIBase3D*>(&node);
    if (part && (part->alpha() < .1 || part == stick || dynamic_cast<MovieClip2D*>(part))) return;
    if (auto clip = part ? part->scrollRect() : nullptr) frame = frame.intersection(onDevice(*part, *clip));
    auto* label = dynamic_cast<UILabel*>(part);
    if (label ? !label->text().empty() : dynamic_cast<UIButton*>(part) || dynamic_cast<Image*>(part))
        all.push_back(frame.intersection(onDevice(*part, {0, 0, part->width(), part->height()})));
    else
        for (const auto& child : node.children()) addSeen(*child, frame, stick, all);
}

void slide(const PartPlace& place, UIBase3D& part, bool on, Callback gone) {
    if (on) part.visible(true);
    UIPoint to = place.rest.placeOf(part);
    Tween::Goal goal{.x = to.x + (on ? 0 : place.awayX), .y = to.y + (on ? 0 : place.awayY), .alpha = on ? 1 : 0};
    Tween::to(part, on ? place.in : place.out, goal, std::move(gone));
}

}  // namespace

HudParts HudMode::shown() const {
    auto without = [](std::initializer_list<Hud> parts) {
        HudParts left = HudParts().set();
        for (Hud part : parts) left.reset(static_cast<size_t>(part));
        return left;
    };
    HudParts left = HudParts().set();
    if (isJingJian) left &= without({Hud::Tracker, Hud::Activities, Hud::Goal, Hud::Chat, Hud::Panel});
    if (isIntoFuBen) left &= without({Hud::Tracker, Hud::Activities, Hud::Goal, Hud::Chat, Hud::Panel, Hud::Portrait});
    // A window changes nothing more where little is left anyway; the tracker folds by itself.
    if (panel && !isJingJian && !isIntoFuBen)
        left = without(
            {Hud::Portrait, Hud::Skills, Hud::Minimap, Hud::Bag, Hud::Chat, Hud::Activities, Hud::Goal, Hud::Panel});
    if (panel && mapStays) left.set(static_cast<size_t>(Hud::Minimap));
    // The menu is a part of the panel, and gone with it.
    if (menu && left[static_cast<size_t>(Hud::Panel)]) left &= without({Hud::Skills});
    if (noChat) left &= without({Hud::Chat});
    if (noActivities) left &= without({Hud::Activities});
    if (target || unfolded) left &= without({Hud::Goal});
    return left & ~hidden;
}

bool HudModes::addPart(Node3D& screen, size_t number) {
    if (number == std::size(places)) {
        screen.addChild(session<HudModes>());
        return false;
    }
    guarded("main screen", [&] { screen.addChild(places[number].view.shared()); });
    return true;
}

HudModes::HudModes() {
    mode_.mapStays = !Config::isVostra;
    addEvent(Events::mobiletask_show, [this](bool on) {
        mode_.panel = !on;
        change();
    });
    addEvent(Events::s_liaotianshow, [this](bool on) {
        mode_.noChat = !on;
        change();
    });
    addEvent(Events::MobileJingJianMoShi, &HudModes::jingJianMoShi);
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        if (MapUtil::isDuplicate(scene)) jingJianMoShi(false);
        mode_.noActivities = MapUtil::notClickMap(scene);
        mode_.hidden.reset();
        change();
    });
    addEvent(Events::MobileIntoFuBenJingJian, [this](std::optional<bool> on) {
        mode_.isIntoFuBen = on.value_or(mode_.isIntoFuBen);
        change();
    });
    addEvent(Events::MObileHideRightUp, [this](bool unfolded) {
        mode_.unfolded = unfolded;
        change();
    });
    addEvent(Events::Click_Boss, [this](const AnData* boss) { choose(boss_, boss); });
    addEvent(Events::Click_other, [this](const AnData* other) { choose(other_, other); });
    addEvent(Events::channa_updata, [this](bool) { upChanneldata(); });
    addEvent(Events::mobileskill_visible, [this](bool on) {
        if (on && !isShown(Hud::Skills)) SendEvent(Events::mobileskill_visible, false);  // a script has asked for them
    });
    addEvent(Events::mobile_zhukong_visible, [this](bool on) {
        if (on != isShown(Hud::Panel)) show(Hud::Panel, on);  // so has a script
    });
    addEvent(Events::s_liaotianshow_bool, [] { UIopenManager::Open({"mobileChat"}); });
    doLoop(250, [this] {
        auto& covered = session<ThingSprite>().mainScreen;
        const Rectangle display{0, 0, StageObj::screenResolutionX, StageObj::screenResolutionY};
        covered.clear();
        // Clocks and banners stand beside the main screen.
        Node3D* screen = parent();
        if (screen) addSeen(screen->parent() ? *screen->parent() : *screen, display, places[0].view.made(), covered);
    });
}

void HudModes::addedToStage() {
    UIopenManager::Open({.type = "mobileChat", .action = MenuParams::CLOSE});  // it hears what is said from now on
    layOut();
}

void HudModes::updateLayout() {
    UIBase3D::updateLayout();
    layOut();
}

void HudModes::layOut() {
    if (UIBase3D* list = channels.made()) {
        Tween::stop(*list);
        list->visible(false);
    }
    for (const PartPlace& place : places) {
        UIBase3D* part = place.care ? place.view.made() : nullptr;
        if (!part) continue;
        bool on = isShown(place.part);
        UIPoint to = place.rest.placeOf(*part);
        Tween::stop(*part);
        part->setPosition(to.x + (on ? 0 : place.awayX), to.y + (on ? 0 : place.awayY));
        if (place.care == Whole) {
            part->alpha(on);
            part->visible(on);
        }
    }
}

void HudModes::show(Hud part, bool on) {
    mode_.hidden.set(static_cast<size_t>(part), !on);
    change();
}

void HudModes::choose(bool& kind, bool on) {
    if (kind != on) {
        kind = on;
        change();
    }
}

void HudModes::change() {
    mode_.target = boss_ || other_;
    HudParts changed = std::exchange(shown_, mode_.shown()) ^ shown_;
    auto has = [&](Hud part) { return changed[static_cast<size_t>(part)]; };
    if (has(Hud::Panel)) SendEvent(Events::mobile_zhukong_visible, isShown(Hud::Panel));
    if (has(Hud::Skills)) SendEvent(Events::mobileskill_visible, isShown(Hud::Skills));
    if (has(Hud::Tracker)) SendEvent(Events::mobile_renwu_visible, isShown(Hud::Tracker));
    for (const PartPlace& place : places)
        if (UIBase3D* part = place.care == Whole && has(place.part) ? place.view.made() : nullptr)
            slide(place, *part, isShown(place.part), then([this, at = &place] {
                      if (UIBase3D* gone = at->view.made()) gone->visible(isShown(at->part));
                  }));
    if (!isShown(Hud::Chat))
        if (UIBase3D* list = channels.made(); list && list->visible()) upChanneldata();
}

void HudModes::jingJianMoShi(bool on) {
    if (mode_.isJingJian == on) return;
    mode_.isJingJian = on;
    if (!banner_) banner_ = make<Image>();
    banner_->mouseEnabled = false;
    banner_->skin(on ? "png.zhiyin.jinru" : "png.zhiyin.tuichu");
    standInColumn(*banner_, Rank::News, Near, bannerTop);
    addChild(banner_);
    doOnce(bannerTime, [this] { banner_->removeSelf(); });
    change();
}

// The channels unfold over the chat strip.
void HudModes::upChanneldata() {
    UIBase3D *list = channels.made(), *strip = chatStrip.made();
    if (!list || !strip) return;
    bool on = !list->visible();
    double x = UILayout::getOff() + chatFromEdge, y = strip->y() - list->height();
    if (on) {
        list->setPosition(x, y + listHeight);
        list->alpha(0);
        list->visible(true);
    }
    Tween::to(*list, listSlide, {.y = on ? y : y + listHeight, .alpha = on ? 1 : 0}, then([] {
        if (UIBase3D* list = channels.made()) list->visible(list->alpha() > 0);
    }));
}

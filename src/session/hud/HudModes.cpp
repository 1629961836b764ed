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

// Says what HudModes does with a part of the main screen: nothing, only placing it, or placing and hiding it.
enum Care : int8_t { ByItself, Placed, Whole };

// A part of the main screen: where it stands, and how it slides away when it is hidden.
struct PartPlace {
    Screen<UIBase3D> view;
    Care care = ByItself;
    Hud part = Hud::Count;
    Anchor rest;
    double awayX = 0, awayY = 0;       // the way out, in pixels
    double timeIn = .1, timeOut = .5;  // seconds
};

constexpr double chatFromEdge = 12;

// All parts of the main screen. Later ones lie above earlier ones.
const PartPlace places[] = {
    {"GamePidView"},     // the on-screen stick
    {"MobileTaskView"},  // the list of tasks at the left edge
    {"MenuLiaotianView", Whole, Hud::Chat, Near, Far, chatFromEdge, 15, 0, 150, .5},
    {"MliaotianList"},                                             // the channels of the chat
    {"MZhuKong3D", Whole, Hud::Panel, Middle, Far, 0, 0, 0, 150},  // the globe of life and mana, and the menu
    {"BagOpenView", Whole, Hud::Bag, Far, Near, 8, 186, 0, 0, .3, .3},
    {"MobileZuoShangTiShi3DView", Whole, Hud::Goal, Near, Near, 345, -3, 0, -150},
    {"SuperVipView", Whole, Hud::Portrait, Near, Near, 378, 118, -150, 0},  // below the goal
    {"MinMap3d", Whole, Hud::Minimap, Far, Near, 0, 5, 0, -60},
    {"KaiQiYouView", Whole, Hud::Minimap, Far, Near, 0, 112},                // the feature that opens next
    {"NewYouShangView", Whole, Hud::Activities, Far, Near, 205, 0, 0, -60},  // the activity bar, left of the minimap
    {"HHZhaoJiView", Placed, Hud::Activities, Far, Near, 535, 382},          // calls the members of the guild
    {"NpcYouDi"},                                                            // the guide panel of a scene
    {"NpcTeShuTaskPanel"},                                                   // the tasks of a scene
    {"TaskButtonPanel"},                                                     // the tabs for tasks and guide panels
    {"MSkill3D", Placed, Hud::Skills, Far, Far},
    {"XinCangBaoTuView", Placed, Hud::Activities, Far, Near, 226, 230},  // treasure maps
    {"YinCangBaoBtn", Placed, Hud::Activities, Far, Near, 226, 230},
    {"MRoleView3D", Whole, Hud::Portrait, Near, Near, 0, 0, -150, 0},
    {"SeverRollView3D"},  // the announcements of the servers
    {"Mother3DView"},     // the portrait of the selected player
    {"MbossShow3DView"},  // the portrait of the selected boss
};

const Screen<UIBase3D> channels("MliaotianList"), chatStrip("MenuLiaotianView");

constexpr double listSlide = .2, listHeight = 250;
constexpr int bannerTime = 1500;
constexpr double bannerTop = 200;

// The area of a part on the device's screen. `own` is given in the part's own pixels.
Rectangle onDevice(const UIBase3D& part, const Rectangle& own) {
    DevicePoint from = part.devicePlace(own.x, own.y), to = part.devicePlace(own.right(), own.bottom());
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// Adds the areas of all buttons, images and texts below `node`, as far as `frame` doesn't clip them. The scene is seen
// through the stick and through glowing effects, so these are left out.
void addCovered(Node3D& node, Rectangle frame, const UIBase3D* stick, std::vector<Rectangle>& areas) {
    if (!node.visible()) return;
    auto* part = dynamic_cast<UIBase3D*>(&node);
    bool isTransparent = part && (part->alpha() < .1 || part == stick || dynamic_cast<MovieClip2D*>(part));
    if (isTransparent) return;
    if (auto clip = part ? part->scrollRect() : nullptr) frame = frame.intersection(onDevice(*part, *clip));
    auto* label = dynamic_cast<UILabel*>(part);
    bool isPicture = dynamic_cast<UIButton*>(part) || dynamic_cast<Image*>(part);
    bool covers = label ? !label->text().empty() : isPicture;
    if (covers) {
        areas.push_back(frame.intersection(onDevice(*part, {0, 0, part->width(), part->height()})));
        return;
    }
    for (const auto& child : node.children()) addCovered(*child, frame, stick, areas);
}

// Slides a part in or out. `done` is called at the end.
void slide(const PartPlace& place, UIBase3D& part, bool on, Callback done) {
    if (on) part.visible(true);
    UIPoint rest = place.rest.placeOf(part);
    Tween::Goal goal{.x = rest.x, .y = rest.y, .alpha = 1};
    if (!on) goal = {.x = rest.x + place.awayX, .y = rest.y + place.awayY, .alpha = 0};
    Tween::to(part, on ? place.timeIn : place.timeOut, goal, std::move(done));
}

}  // namespace

// The parts of the main screen that are visible in this mode.
HudParts HudMode::shown() const {
    auto without = [](std::initializer_list<Hud> parts) {
        HudParts others = HudParts().set();
        for (Hud part : parts) others.reset(static_cast<size_t>(part));
        return others;
    };
    HudParts parts = HudParts().set();
    if (isJingJian) parts &= without({Hud::Tracker, Hud::Activities, Hud::Goal, Hud::Chat, Hud::Panel});
    if (isIntoFuBen) parts &= without({Hud::Tracker, Hud::Activities, Hud::Goal, Hud::Chat, Hud::Panel, Hud::Portrait});
    // In these two modes a window hides nothing more. The list of tasks folds up by itself when a window opens.
    if (panel && !isJingJian && !isIntoFuBen)
        parts = without(
            {Hud::Portrait, Hud::Skills, Hud::Minimap, Hud::Bag, Hud::Chat, Hud::Activities, Hud::Goal, Hud::Panel});
    if (panel && mapStays) parts.set(static_cast<size_t>(Hud::Minimap));
    bool isMenuShown = menu && parts[static_cast<size_t>(Hud::Panel)];  // the menu belongs to the panel
    if (isMenuShown) parts &= without({Hud::Skills});
    if (noChat) parts &= without({Hud::Chat});
    if (noActivities) parts &= without({Hud::Activities});
    if (target || unfolded) parts &= without({Hud::Goal});
    return parts & ~hidden;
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
    hearFeatures();
    hearScripts();
    doLoop(250, [this] { findCovered(); });
}

// Keeps `mode_` up to date, which has all reasons to hide parts of the main screen.
void HudModes::hearFeatures() {
    addEvent(Events::mobiletask_show, [this](bool isScreenFree) {  // false while a window covers the screen
        mode_.panel = !isScreenFree;
        change();
    });
    addEvent(Events::s_liaotianshow, [this](bool showsChat) {
        mode_.noChat = !showsChat;
        change();
    });
    addEvent(Events::MobileJingJianMoShi, &HudModes::jingJianMoShi);
    addEvent(Events::minmapChangeid, [this](int32_t scene) {  // the player has entered another scene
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
    addEvent(Events::Click_Boss, [this](const AnData* boss) { select(hasBoss_, boss); });
    addEvent(Events::Click_other, [this](const AnData* player) { select(hasPlayer_, player); });
    // The player has tapped the button for the chat channels.
    addEvent(Events::channa_updata, [this](bool) { upChanneldata(); });
}

// Scripts also send the events by which HudModes itself shows and hides parts. If such an event doesn't suit the
// present mode, the part is hidden again, or the script's wish is kept.
void HudModes::hearScripts() {
    addEvent(Events::mobileskill_visible, [this](bool on) {
        if (on && !isShown(Hud::Skills)) SendEvent(Events::mobileskill_visible, false);
    });
    addEvent(Events::mobile_zhukong_visible, [this](bool on) {
        if (on != isShown(Hud::Panel)) show(Hud::Panel, on);
    });
    addEvent(Events::s_liaotianshow_bool, [] { UIopenManager::Open({"mobileChat"}); });
}

// Tells the scene which areas of the screen are covered. It moves the names of players and monsters beside them.
void HudModes::findCovered() {
    auto& covered = session<ThingSprite>().mainScreen;
    const Rectangle display{0, 0, StageObj::screenResolutionX, StageObj::screenResolutionY};
    covered.clear();
    Node3D* screen = parent();
    if (!screen) return;
    // Clocks and banners aren't in the main screen but beside it.
    Node3D& all = screen->parent() ? *screen->parent() : *screen;
    const UIBase3D* stick = places[0].view.made();
    addCovered(all, display, stick, covered);
}

void HudModes::addedToStage() {
    // Makes the chat, which keeps all messages from now on.
    UIopenManager::Open({.type = "mobileChat", .action = MenuParams::CLOSE});
    layOut();
}

void HudModes::updateLayout() {
    UIBase3D::updateLayout();
    layOut();
}

// Puts all parts into their places at once, without sliding.
void HudModes::layOut() {
    if (UIBase3D* list = channels.made()) {
        Tween::stop(*list);
        list->visible(false);
    }
    for (const PartPlace& place : places) {
        UIBase3D* part = place.care ? place.view.made() : nullptr;
        if (!part) continue;
        bool on = isShown(place.part);
        UIPoint rest = place.rest.placeOf(*part);
        Tween::stop(*part);
        part->setPosition(rest.x + (on ? 0 : place.awayX), rest.y + (on ? 0 : place.awayY));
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

// Keeps whether the player has selected a boss or another player. The portrait of the target hides other parts.
void HudModes::select(bool& isSelected, bool on) {
    if (isSelected == on) return;
    isSelected = on;
    change();
}

// Compares the new mode with the visible parts, and shows or hides those that have changed.
void HudModes::change() {
    mode_.target = hasBoss_ || hasPlayer_;
    HudParts before = shown_;
    shown_ = mode_.shown();
    HudParts changed = before ^ shown_;
    auto hasChanged = [&](Hud part) { return changed[static_cast<size_t>(part)]; };
    if (hasChanged(Hud::Panel)) SendEvent(Events::mobile_zhukong_visible, isShown(Hud::Panel));
    if (hasChanged(Hud::Skills)) SendEvent(Events::mobileskill_visible, isShown(Hud::Skills));
    if (hasChanged(Hud::Tracker)) SendEvent(Events::mobile_renwu_visible, isShown(Hud::Tracker));
    for (const PartPlace& place : places) {
        bool slides = place.care == Whole && hasChanged(place.part);
        UIBase3D* part = slides ? place.view.made() : nullptr;
        if (!part) continue;
        slide(place, *part, isShown(place.part), then([this, place = &place] {
                  if (UIBase3D* part = place->view.made()) part->visible(isShown(place->part));
              }));
    }
    UIBase3D* channelList = channels.made();
    if (!isShown(Hud::Chat) && channelList && channelList->visible()) upChanneldata();  // closes it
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

// Opens or closes the list of chat channels. It slides up from the chat.
void HudModes::upChanneldata() {
    UIBase3D *list = channels.made(), *strip = chatStrip.made();
    if (!list || !strip) return;
    bool opens = !list->visible();
    double x = UILayout::getOff() + chatFromEdge, shownY = strip->y() - list->height(), hiddenY = shownY + listHeight;
    if (opens) {
        list->setPosition(x, hiddenY);
        list->alpha(0);
        list->visible(true);
    }
    Tween::to(*list, listSlide, {.y = opens ? shownY : hiddenY, .alpha = opens ? 1 : 0}, then([] {
        if (UIBase3D* list = channels.made()) list->visible(list->alpha() > 0);
    }));
}

#include "screens/Column.h"

#include "animations/MovieClip2D.h"
#include "base/clock.h"
#include "base/lists.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/NewbieControl.h"
#include "script/registry.h"
#include "velm/App.h"
#include "velm/covers.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/UIButton.h"
#include "velm/UIMouseMgr.h"
#include "velm/View.h"

#include <cmath>
#include <ranges>

namespace {

struct Member {
    UIBase3D* part;
    Callback life;  // alive as long as the part
    Rank rank;
    std::optional<Anchor> wanted;  // none: the part has a fixed place
    double toRead = 0;             // milliseconds until `over` is called
    Callback over = {};
    double shift = 0;  // how far down the part was moved from the wanted place
    double appearedAt = CacheTimer::time;

    bool isVisible() const {
        for (const Node3D* node = part; node; node = node->parent())
            if (!node->visible()) return false;
        return part->scene();
    }
};
std::vector<Member> members;   // sorted by rank
std::vector<Rectangle> taken;  // the areas that the next member has to avoid

void add(UIBase3D& part, Rank rank, const std::optional<Anchor>& wanted) {
    drop(members, [&](const Member& known) { return !known.life.alive() || known.part == &part; });
    members.insert(std::ranges::upper_bound(members, rank, {}, &Member::rank), {&part, part.then([] {}), rank, wanted});
}

// The position of the part's parent on the canvas.
UIPoint originOf(const UIBase3D& part) {
    UIPoint origin;
    for (const Node3D* at = part.parent(); dynamic_cast<const UIBase3D*>(at); at = at->parent()) {
        origin.x += at->x();
        origin.y += at->y();
    }
    return origin;
}

bool isMember(const UIBase3D& part) {
    return any(members, [&](const Member& member) { return member.part == &part && member.life.alive(); });
}

// The bounds of all that is drawn of a part. Its own size isn't enough, because some parts show more or fewer of their
// children from time to time. Children that are members of the column themselves don't count.
struct VisibleBounds {
    double left = INFINITY, top = INFINITY, right = -INFINITY, bottom = -INFINITY;

    // Extends the bounds by a part and its children. `x` and `y` are the position of the part on the canvas, and
    // `scale` is the scale of its parent.
    void add(UIBase3D& part, double x, double y, double scale = 1) {
        bool mayBeCovered = dynamic_cast<MovieClip2D*>(&part) || dynamic_cast<NewbieView*>(&part);
        if (mayBeCovered) return;  // animations, and arrows that point at a component
        scale *= part.scaleX();
        bool isClipped = part.scrollRect();
        bool hasVisibleChildren = !isClipped && addChildren(part, x, y, scale);
        if (hasVisibleChildren) return;  // they have extended the bounds already
        bool isEmptyBox = dynamic_cast<Box*>(&part) && !isClipped;
        if (isEmptyBox) return;
        Rectangle own = isClipped ? *part.scrollRect() : Rectangle{0, 0, part.width(), part.height()};
        if (auto* image = dynamic_cast<Image*>(&part)) {  // its position is that of a point inside the picture
            own.x -= image->offsetX() * own.width;
            own.y -= image->offsetY() * own.height;
        }
        left = std::min(left, x + own.x * scale);
        right = std::max(right, x + own.right() * scale);
        top = std::min(top, y + own.y * scale);
        bottom = std::max(bottom, y + own.bottom() * scale);
    }

private:
    // Adds the visible children of a part. Returns false when there are none.
    bool addChildren(const UIBase3D& part, double x, double y, double scale) {
        bool hasVisible = false;
        for (const auto& node : part.children()) {
            auto* child = dynamic_cast<UIBase3D*>(node.get());
            if (!child || !child->visible() || isMember(*child)) continue;
            hasVisible = true;
            add(*child, x + child->x() * scale, y + child->y() * scale, scale);
        }
        return hasVisible;
    }
};
// An empty rectangle when nothing of the part is drawn.
Rectangle visibleAreaOf(UIBase3D& part) {
    VisibleBounds bounds;
    UIPoint origin = originOf(part);
    bounds.add(part, origin.x + part.x(), origin.y + part.y());
    if (bounds.left > bounds.right) return {};
    return {bounds.left, bounds.top, bounds.right - bounds.left, bounds.bottom - bounds.top};
}

// Whether the area is free and on the canvas after it was moved down by `shift`.
bool hasRoom(const Rectangle& area, double shift) {
    Rectangle moved{area.x, area.y + shift, area.width, area.height};
    return moved.y >= 0 && moved.bottom() <= StageObj::startHeight &&
           !any(taken, [&](const Rectangle& other) { return moved.intersection(other).width > 0; });
}
// How far the area has to be moved down, or up if negative, to the nearest free height. Nothing when there is none.
std::optional<double> shiftToRoom(const Rectangle& area) {
    constexpr double gap = 4;
    std::vector<double> shifts{0};
    for (const Rectangle& other : taken) {
        double above = other.y - area.bottom() - gap, below = other.bottom() - area.y + gap;
        shifts.push_back(above);
        shifts.push_back(below);
    }
    std::ranges::sort(shifts, {}, [](double shift) { return std::abs(shift); });
    auto nearest = std::ranges::find_if(shifts, [&](double shift) { return hasRoom(area, shift); });
    return nearest == shifts.end() ? std::nullopt : std::optional(*nearest);
}

// Finds the areas that messages shouldn't cover: buttons, slots with an item, and texts. A component counts only if the
// player can touch it now, and if messages of this width could cover it at some height.
struct Coverable {
    const Rectangle area;
    std::vector<Rectangle> buttons = {}, items = {}, texts = {};

    void add(const Node3D& node) {
        if (!node.visible()) return;
        auto* slot = dynamic_cast<const Basebox*>(&node);
        auto* text = dynamic_cast<const Label*>(&node);
        if (slot && slot->data()) add(*slot, slot, items);
        else if (text && text->textWidth()) add(*text, dynamic_cast<const UIBase3D*>(text->parent()), texts);
        else if (auto* button = dynamic_cast<const UIButton*>(&node)) add(*button, button, buttons);
        for (const auto& child : node.children()) add(*child);
    }

private:
    // `touched` is the component that gets the touches on this part.
    void add(const UIBase3D& part, const UIBase3D* touched, std::vector<Rectangle>& kind) {
        UIPoint origin = originOf(part);
        Rectangle own{origin.x + part.x(), origin.y + part.y(), part.width(), part.height()};
        bool isBeside = own.right() <= area.x || own.x >= area.right();
        if (!isBeside && touched && UIMouseMgr::isInReach(*touched, UIMouseMgr::middleOf(part))) kind.push_back(own);
    }
};

// Adds the areas of the open windows in a layer to `taken`, so that the parts of the column avoid them. Large windows
// count only with `withLarge`, and of those only the strip with their tabs: the title and the content may be covered.
void addWindows(const Node3D& layer, bool withLarge) {
    constexpr double largeWidth = 800, largeHeight = 400;
    constexpr double tabsTop = 56, tabsBottom = 112;  // measured from the upper edge of a large window
    for (const auto& child : layer.children()) {
        auto* window = dynamic_cast<const View*>(child.get());
        if (!window) {
            if (dynamic_cast<const Box*>(child.get())) addWindows(*child, withLarge);  // a layer inside this one
            continue;
        }
        if (!window->visible()) continue;
        bool isLarge = window->width() >= largeWidth && window->height() >= largeHeight;
        if (isLarge && !withLarge) continue;
        bool isInColumn = any(members, [&](const Member& member) { return member.part == window && member.wanted; });
        if (isInColumn) continue;
        Rectangle area = areaOf(*window);
        if (isLarge) {
            // The player doesn't see what lies wholly behind the window, so that needs no room.
            drop(taken, [&](const Rectangle& other) { return other.intersection(area) == other; });
            area.y += tabsTop;
            area.height = tabsBottom - tabsTop;
        }
        taken.push_back(area);
    }
}

// Adds the members that messages never cover: all that are more important, and gains at the edge of the canvas. Other
// gains move out of the way of the messages, so they don't count.
void addMembersAboveMessages() {
    for (const Member& member : members) {
        if (!member.life.alive() || !member.isVisible()) continue;
        bool isGain = member.rank == Rank::Gain;
        Rectangle area = visibleAreaOf(*member.part);
        if (isGain) area.y -= member.shift;
        bool isAtEdge = area.y <= 0 || area.bottom() >= StageObj::startHeight;
        if (member.rank < Rank::Message || (isGain && isAtEdge)) taken.push_back(area);
    }
}

// How far the messages have to be moved down to cover as little as possible. At first they avoid buttons, items, texts
// and small windows. While there is no such height, they may also cover the windows, then the texts, then the items.
// Each time the function looks for room for as many lines as there can be, so that messages don't jump when another
// line comes, and then for the lines that are shown. If all that fails, at least the last line covers no button.
double shiftOfMessages(const UIBase3D& messages) {
    constexpr double lineHeight = 37, fadedSide = 40;
    std::vector<Rectangle> takenByOthers = std::exchange(taken, {});
    Rectangle whole = areaOf(messages);
    Rectangle area{whole.x + fadedSide, whole.y, whole.width - 2 * fadedSide, whole.height};
    auto lastLines = [&](int lines) {
        return Rectangle{area.x, area.bottom() - lines * lineHeight, area.width, lines * lineHeight};
    };
    Coverable coverable{area};
    coverable.add(App::getBottom());
    coverable.add(DialogManager::current());

    addMembersAboveMessages();
    std::vector<size_t> avoided;  // the size of `taken` with the buttons, with the items as well, and so on
    for (const auto* kind : {&coverable.buttons, &coverable.items, &coverable.texts}) {
        taken.insert(taken.end(), kind->begin(), kind->end());
        avoided.push_back(taken.size());
    }
    addWindows(DialogManager::current(), false);
    avoided.push_back(taken.size());

    std::optional<double> shift;
    for (size_t count : avoided | std::views::reverse) {
        taken.resize(count);
        if (!shift) shift = shiftToRoom(area);
        if (!shift) shift = shiftToRoom(lastLines(messages.numChildren()));
    }
    if (!shift) shift = shiftToRoom(lastLines(1));
    taken = std::move(takenByOthers);
    return shift.value_or(0);
}
// Moves the messages down to a height at which they cover no buttons. It is called in each frame, but computes the new
// height only four times a second, because it takes long to find out which buttons can be touched.
void moveOffButtons(UIBase3D& messages) {
    constexpr double interval = 250;  // milliseconds
    static double shift = 0, computedAt = -interval;
    if (!messages.numChildren()) {
        computedAt = -interval;  // so that the height for the next message is computed at once
        return;
    }
    if (CacheTimer::time - computedAt >= interval) {
        shift = shiftOfMessages(messages);
        computedAt = CacheTimer::time;
    }
    messages.addPosition(0, shift);
}

// Whether the member should stay where it is, although its wanted place may be free now. This is for gains with a
// button, because the player may be about to tap it. During the first moment a gain may still move: when a window
// opens, the main screen slides away and frees better places.
bool keepsPlace(const Member& member, const Rectangle& wantedArea) {
    constexpr double slidingTime = 500;  // milliseconds
    bool mayBeTapped = member.part->mouseEnabled && CacheTimer::time - member.appearedAt > slidingTime;
    return member.rank == Rank::Gain && mayBeTapped && hasRoom(wantedArea, member.shift);
}

// Moves a part of the column to the free height that is nearest to its wanted place, and returns the area that it takes
// there. A part for which there is no room is moved out of sight.
Rectangle place(Member& member) {
    UIBase3D& part = *member.part;
    UIPoint parentOrigin = originOf(part), wantedPlace = member.wanted->placeOf(part);
    part.setPosition(wantedPlace.x - parentOrigin.x, wantedPlace.y - parentOrigin.y);
    if (member.rank == Rank::Message) {
        moveOffButtons(part);
        return visibleAreaOf(part);
    }
    Rectangle area = visibleAreaOf(part);
    std::optional<double> shift = keepsPlace(member, area) ? member.shift : shiftToRoom(area);
    if (!shift && member.rank == Rank::Bar) shift = 0;  // a bar that is partly covered is better than none
    bool isMovedHint = member.rank == Rank::Hint && shift && *shift != 0;  // hints are shown only at the wanted place
    bool isHidden = !shift || isMovedHint;
    if (isHidden) shift = -area.bottom();  // moves the part out of the canvas, above its upper edge
    part.addPosition(0, *shift);
    area.y += *shift;
    member.shift = *shift;
    return area;
}

// Arranges the members in each frame, after everything else has happened and before the frame is drawn.
struct Column : Owner {
    Column() {
        doFrameLoop(1, [this] { RenderManager::callLater(then(&Column::arrange)); });
    }
    // Places the parts of the column, the most important ones first. Each avoids the areas in `taken`: those of the
    // parts before it, and for less important ranks also the player's own figure and the open windows.
    void arrange() {
        taken.clear();
        std::optional<Rank> previousRank;
        double sinceLastFrame = CacheTimer::time - arrangedAt_;
        arrangedAt_ = CacheTimer::time;
        for (Member& member : members) {
            if (!member.life.alive() || !member.isVisible()) {
                member.shift = 0;
                member.appearedAt = CacheTimer::time;
                continue;
            }
            bool isFadingOut = member.rank == Rank::Gain && member.part->alpha() < 1;
            if (isFadingOut) continue;  // it needs no room any more
            // True for the first member with this rank or a less important one.
            auto isFirstFrom = [&](Rank rank) { return member.rank >= rank && previousRank < rank; };
            if (isFirstFrom(Rank::Clock)) taken.push_back(ownFigure());
            if (isFirstFrom(Rank::News)) addWindows(DialogManager::current(), false);
            if (isFirstFrom(Rank::Gain)) addWindows(DialogManager::current(), true);
            previousRank = member.rank;
            bool isMovable = member.wanted.has_value();
            taken.push_back(isMovable ? place(member) : visibleAreaOf(*member.part));
            bool isOnCanvas = taken.back().bottom() > 0;
            if (isOnCanvas) countTimeToRead(member, sinceLastFrame);
        }
    }

private:
    // Calls the callback of whenRead() when the player has seen this part for long enough.
    static void countTimeToRead(Member& member, double milliseconds) {
        if (member.toRead <= 0) return;
        member.toRead -= milliseconds;
        if (member.toRead <= 0) RenderManager::callLater(member.over);
    }

    double arrangedAt_ = CacheTimer::time;
};
const Controller<Column> column;

}  // namespace

void standInColumn(UIBase3D& part, Rank rank, Anchor::Edge from, double distance) {
    Anchor wanted{Anchor::Middle, from, 0, distance};
    add(part, rank, wanted);
    // Before the part is shown, `hasRoom` already looks at the place where it will stand. Before the login no Column
    // runs, and the part stays at this place.
    if (!part.parent()) UILayout::layout(part, wanted);
}
void whenRead(UIBase3D& part, int milliseconds, const Callback& over) {
    if (Member* member = findIn(members, &part, &Member::part)) {
        member->toRead = milliseconds;
        member->over = over;
    }
}
void keepClearOf(UIBase3D& part, Rank rank) { add(part, rank, {}); }
bool isFreeInColumn(const UIBase3D& part, const Rectangle& place) {
    const Member* own = findIn(members, &part, &Member::part);
    if (own && own->life.alive() && own->wanted) {
        UIPoint to = own->wanted->placeOf(part);
        return own->isVisible() || shiftToRoom({to.x, to.y, part.width(), part.height()});
    }
    return !any(members, [&](const Member& member) {
        bool mustStayVisible = member.rank == Rank::Bar || member.rank == Rank::List;
        return member.life.alive() && mustStayVisible && member.isVisible() &&
               covers(visibleAreaOf(*member.part), place);
    });
}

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
    Callback life;  // as long as the part's
    Rank rank;
    std::optional<Anchor> wanted;  // none: it stays where it is
    double toRead = 0;             // milliseconds that are left
    Callback over = {};
    double way = 0;  // how far it stands from there, as long as it is seen
    double came = CacheTimer::time;

    bool isSeen() const {
        for (const Node3D* at = part; at; at = at->parent())
            if (!at->visible()) return false;
        return part->scene();
    }
};
std::vector<Member> members;   // by their rank
std::vector<Rectangle> taken;  // by them, and by all that they keep clear of

void add(UIBase3D& part, Rank rank, const std::optional<Anchor>& wanted) {
    drop(members, [&](const Member& known) { return !known.life.alive() || known.part == &part; });
    members.insert(std::ranges::upper_bound(members, rank, {}, &Member::rank), {&part, part.then([] {}), rank, wanted});
}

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

// What one sees of a part: some show now more of what is in them, and now less. What stands in the column by itself is
// no part of it.
struct Seen {
    double left = INFINITY, top = INFINITY, right = -INFINITY, bottom = -INFINITY;

    void add(UIBase3D& part, double x, double y, double scale = 1) {
        if (dynamic_cast<MovieClip2D*>(&part) || dynamic_cast<NewbieView*>(&part)) return;  // they only point at it
        bool isEmpty = true;
        scale *= part.scaleX();
        for (const auto& child : part.children())
            if (auto* piece = dynamic_cast<UIBase3D*>(child.get());
                piece && piece->visible() && !part.scrollRect() && !isMember(*piece)) {
                isEmpty = false;
                add(*piece, x + piece->x() * scale, y + piece->y() * scale, scale);
            }
        if (!isEmpty || (dynamic_cast<Box*>(&part) && !part.scrollRect())) return;  // a box by itself isn't seen
        Rectangle own = part.scrollRect() ? *part.scrollRect() : Rectangle{0, 0, part.width(), part.height()};
        if (auto* image = dynamic_cast<Image*>(&part))  // some stand with their middle there
        {
            own.x -= image->offsetX() * own.width;
            own.y -= image->offsetY() * own.height;
        }
        left = std::min(left, x + own.x * scale);
        right = std::max(right, x + own.right() * scale);
        top = std::min(top, y + own.y * scale);
        bottom = std::max(bottom, y + own.bottom() * scale);
    }
};
Rectangle seenOf(UIBase3D& part) {
    Seen seen;
    UIPoint origin = originOf(part);
    seen.add(part, origin.x + part.x(), origin.y + part.y());
    if (seen.left > seen.right) return {};
    return {seen.left, seen.top, seen.right - seen.left, seen.bottom - seen.top};
}

bool hasRoom(const Rectangle& area, double way) {
    Rectangle moved{area.x, area.y + way, area.width, area.height};
    return moved.y >= 0 && moved.bottom() <= StageObj::startHeight &&
           !any(taken, [&](const Rectangle& other) { return moved.intersection(other).width > 0; });
}
// How far it has to move up or down.
std::optional<double> wayToRoom(const Rectangle& area) {
    constexpr double gap = 4;
    std::vector<double> ways{0};
    for (const Rectangle& other : taken) {
        ways.push_back(other.y - area.bottom() - gap);
        ways.push_back(other.bottom() - area.y + gap);
    }
    std::ranges::sort(ways, {}, [](double way) { return std::abs(way); });
    auto nearest = std::ranges::find_if(ways, [&](double way) { return hasRoom(area, way); });
    return nearest == ways.end() ? std::nullopt : std::optional(*nearest);
}

// Buttons that a finger reaches, as far as they lie below or above the area, such slots with things, and texts.
struct Below {
    const Rectangle area;
    std::vector<Rectangle> buttons = {}, things = {}, texts = {};

    void add(const Node3D& node) {
        if (!node.visible()) return;
        auto* slot = dynamic_cast<const Basebox*>(&node);
        auto* text = dynamic_cast<const Label*>(&node);
        if (slot && slot->data()) add(*slot, slot, things);
        else if (text && text->textWidth()) add(*text, dynamic_cast<const UIBase3D*>(text->parent()), texts);
        else if (auto* button = dynamic_cast<const UIButton*>(&node)) add(*button, button, buttons);
        for (const auto& child : node.children()) add(*child);
    }

private:
    void add(const UIBase3D& part, const UIBase3D* touched, std::vector<Rectangle>& kind) {
        UIPoint origin = originOf(part);
        Rectangle own{origin.x + part.x(), origin.y + part.y(), part.width(), part.height()};
        bool isBeside = own.right() <= area.x || own.x >= area.right();
        if (!isBeside && touched && UIMouseMgr::isInReach(*touched, UIMouseMgr::middleOf(part))) kind.push_back(own);
    }
};

// What comes to be read stands beside small windows. A large one hides what lies behind it, and keeps its tabs free;
// what is low enough stands above them, on its title.
void addWindows(const Node3D& sheet, bool withLarge) {
    constexpr double wide = 800, high = 400, title = 56, head = 112;
    for (const auto& child : sheet.children()) {
        auto* window = dynamic_cast<const View*>(child.get());
        auto isPlaced = [&](const Member& member) { return member.part == window && member.wanted; };
        if (!window && dynamic_cast<const Box*>(child.get())) addWindows(*child, withLarge);
        bool isLarge = window && window->width() >= wide && window->height() >= high;
        if (!window || !window->visible() || (isLarge && !withLarge) || any(members, isPlaced)) continue;
        Rectangle area = areaOf(*window);
        if (isLarge) drop(taken, [&](const Rectangle& other) { return other.intersection(area) == other; });
        if (isLarge) {
            area.y += title;
            area.height = head - title;
        }
        taken.push_back(area);
    }
}

// Where there is room for all lines at once, so that none of them moves when others come or go; or else for those that
// are shown, or for the last. Small windows can still be read, or else all texts; or no thing is covered, or at least
// no button.
double wayOffButtons(const UIBase3D& messages) {
    constexpr double line = 37, faded = 40;
    std::vector<Rectangle> others = std::exchange(taken, {});
    Rectangle whole = areaOf(messages), area{whole.x + faded, whole.y, whole.width - 2 * faded, whole.height};
    auto last = [&](int lines) { return Rectangle{area.x, area.bottom() - lines * line, area.width, lines * line}; };
    Below below{area};
    below.add(App::getBottom());
    below.add(DialogManager::current());
    for (const Member& member : members) {
        if (!member.life.alive() || !member.isSeen()) continue;
        Rectangle own = seenOf(*member.part);
        own.y -= member.rank == Rank::Gain ? member.way : 0;
        bool isAtEdge = own.y <= 0 || own.bottom() >= StageObj::startHeight;  // beside a window it has no other place
        if (member.rank < Rank::Message || (member.rank == Rank::Gain && isAtEdge)) taken.push_back(own);
    }
    std::vector<size_t> clears;
    for (const auto* kind : {&below.buttons, &below.things, &below.texts}) {
        taken.insert(taken.end(), kind->begin(), kind->end());
        clears.push_back(taken.size());
    }
    addWindows(DialogManager::current(), false);
    clears.push_back(taken.size());
    std::optional<double> way;
    for (size_t clear : clears | std::views::reverse) {
        taken.resize(clear);
        if (!way) way = wayToRoom(area);
        if (!way) way = wayToRoom(last(messages.numChildren()));
    }
    if (!way) way = wayToRoom(last(1));
    taken = std::move(others);
    return way.value_or(0);
}
// What a finger reaches takes long to find out: not in each frame.
void moveOffButtons(UIBase3D& messages) {
    constexpr double pause = 250;
    static double way = 0, lookedAt = -pause;
    if (!messages.numChildren()) {
        lookedAt = -pause;
        return;
    }
    if (CacheTimer::time - lookedAt >= pause) {
        way = wayOffButtons(messages);
        lookedAt = CacheTimer::time;
    }
    messages.addPosition(0, way);
}

Rectangle place(Member& member) {
    UIBase3D& part = *member.part;
    UIPoint origin = originOf(part), to = member.wanted->placeOf(part);
    part.setPosition(to.x - origin.x, to.y - origin.y);
    if (member.rank == Rank::Message) {
        moveOffButtons(part);
        return seenOf(part);
    }
    Rectangle area = seenOf(part);
    constexpr double settled = 500;  // by then what slides away from an opened window is gone
    bool isUnderFinger = part.mouseEnabled && CacheTimer::time - member.came > settled;
    bool stays = isUnderFinger && member.rank == Rank::Gain && hasRoom(area, member.way);
    auto way = stays ? member.way : wayToRoom(area);
    if (!way && member.rank == Rank::Bar) way = 0;                          // partly covered is better than gone
    if (!way || (*way && member.rank == Rank::Hint)) way = -area.bottom();  // out of sight
    part.addPosition(0, *way);
    area.y += *way;
    member.way = *way;
    return area;
}

// After all that happens in a frame, and before it is drawn.
struct Column : Owner {
    Column() {
        doFrameLoop(1, [this] { RenderManager::callLater(then(&Column::arrange)); });
    }
    // Whom the player has chosen has the frame above, whatever stands below it.
    void arrange() {
        taken.clear();
        std::optional<Rank> before;
        double passed = CacheTimer::time - std::exchange(arranged_, CacheTimer::time);
        for (Member& member : members) {
            if (!member.life.alive() || !member.isSeen()) {
                member.way = 0;
                member.came = CacheTimer::time;
                continue;
            }
            if (member.rank == Rank::Gain && member.part->alpha() < 1)
                continue;  // it fades, and holds no place any more
            auto begins = [&](Rank rank) { return member.rank >= rank && before < rank; };
            if (begins(Rank::Clock)) taken.push_back(ownFigure());
            if (begins(Rank::News)) addWindows(DialogManager::current(), false);
            if (begins(Rank::Gain)) addWindows(DialogManager::current(), true);
            before = member.rank;
            taken.push_back(member.wanted ? place(member) : seenOf(*member.part));
            if (member.toRead > 0 && taken.back().bottom() > 0) {
                member.toRead -= passed;
                if (member.toRead <= 0) RenderManager::callLater(member.over);
            }
        }
    }

private:
    double arranged_ = CacheTimer::time;
};
const Controller<Column> column;

}  // namespace

void standInColumn(UIBase3D& part, Rank rank, Anchor::Edge from, double distance) {
    Anchor wanted{Anchor::Middle, from, 0, distance};
    add(part, rank, wanted);
    if (!part.parent()) UILayout::layout(part, wanted);  // `hasRoom` looks there, and so does whoever isn't in the game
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
        return own->isSeen() || wayToRoom({to.x, to.y, part.width(), part.height()});
    }
    return !any(members, [&](const Member& member) {
        return member.life.alive() && (member.rank == Rank::Bar || member.rank == Rank::List) && member.isSeen() &&
               covers(seenOf(*member.part), place);
    });
}

#include "arrangement.h"

#include "base/text.h"
#include "engine/text/TextField.h"
#include "screens/widgets/Basebox.h"
#include "velm/CheckBox.h"
#include "velm/Clip.h"
#include "velm/LinkButton.h"
#include "velm/List.h"
#include "velm/Panel.h"
#include "velm/ScrollBar.h"
#include "velm/TextInput.h"
#include "velm/View.h"

#include <sstream>

namespace {

constexpr double tolerance = 3;         // overlaps and overhangs up to this many units can't be seen
constexpr double leastButtonSize = 36;  // a smaller button is hard to tap with a thumb

struct Area {
    double x = 0, y = 0, width = 0, height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    bool overlaps(const Area& other) const {
        Area common = clippedTo(other);
        return common.width > tolerance && common.height > tolerance;
    }
    // The part of this area that lies in the other one. Its width or height is negative if there is none.
    Area clippedTo(const Area& other) const {
        double left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::min(right(), other.right()) - left, std::min(bottom(), other.bottom()) - top};
    }
    bool contains(const Area& other) const {
        bool hasColumns = other.x >= x - tolerance && other.right() <= right() + tolerance;
        bool hasRows = other.y >= y - tolerance && other.bottom() <= bottom() + tolerance;
        return hasColumns && hasRows;
    }
};

std::ostream& operator<<(std::ostream& out, const Area& area) {
    return out << area.width << "x" << area.height << " at " << area.x << "," << area.y;
}

// A text, button, slot or input that the player reads or taps.
struct Spot {
    std::string name;  // for the report
    Area area;         // in the coordinates of the screen
    const View* view;  // the innermost view with a layout of its own that contains it
    bool isText = false;
};

// Collects all visible texts, buttons, slots and inputs of a screen and compares each two of them.
class Survey {
public:
    Survey(const UIBase3D& screen, bool isPlayed) : screen_(screen), isPlayed_(isPlayed) {
        for (const auto& child : screen.children()) visit(*child, {}, dynamic_cast<const View*>(&screen));
        for (size_t i = 0; i < spots_.size(); ++i)
            for (size_t j = i + 1; j < spots_.size(); ++j) compare(spots_[i], spots_[j]);
    }
    std::vector<std::string> blemishes;

private:
    // Where a component is on the screen.
    struct Place {
        double x = 0, y = 0, scaleX = 1, scaleY = 1;
        Area visibleArea{-1e6, -1e6, 2e6, 2e6};  // the list or panel around it clips it to this area
    };

    template <class... Part> void complain(const Part&... parts) {
        std::ostringstream line;
        (line << ... << parts);
        blemishes.push_back(line.str());
    }

    // Adds the component or, if it is a container, its children. `parentPlace` and `view` are those of its parent.
    void visit(const Node3D& node, const Place& parentPlace, const View* view) {
        auto* part = dynamic_cast<const UIBase3D*>(&node);
        if (!part || !part->visible()) return;
        Place place = parentPlace;
        place.x += part->x() * place.scaleX;
        place.y += part->y() * place.scaleY;
        place.scaleX *= part->scaleX();
        place.scaleY *= part->scaleY();
        if (auto* button = dynamic_cast<const UIButton*>(part)) return addButton(*button, place, view);
        if (auto* label = dynamic_cast<const UILabel*>(part)) return addLabel(*label, place, view);
        if (auto* slot = dynamic_cast<const Basebox*>(part)) return addSpot("a slot", *slot, place, view);

        auto* list = dynamic_cast<const List*>(part);
        if (list || dynamic_cast<const Panel*>(part)) place.visibleArea = areaAt(place, part->width(), part->height());
        if (list && isPlayed_ && hidesFurtherRows(*list))
            complain("nothing shows that the list of ", list->length(), " rows at ", place.x, ",", place.y, " goes on");
        if (auto* innerView = dynamic_cast<const View*>(part); innerView && !innerView->layout().empty())
            view = innerView;
        for (const auto& child : part->children()) visit(*child, place, view);
    }

    // Whether a list can be scrolled further, but the player can't see that: no row is cut off at its end, and there is
    // no arrow beside it.
    static bool hidesFurtherRows(const List& list) {
        constexpr double leastVisible = 12;
        const ScrollBar* bar = list.scrollBar();
        if (!bar || bar->max() - bar->value() < leastVisible) return false;
        for (const auto& sibling : list.parent()->children()) {
            auto* clip = dynamic_cast<const Clip*>(sibling.get());
            if (clip && clip->skin() == "png.comp.xiala") return false;  // the arrow
        }
        for (const auto& content : list.children())
            for (const auto& row : content->children()) {
                auto* part = dynamic_cast<const UIBase3D*>(row.get());
                if (!part || !part->visible()) continue;
                double start = bar->vertical() ? content->y() + part->y() : content->x() + part->x();
                double end = start + (bar->vertical() ? part->height() : part->width());
                double listEnd = bar->vertical() ? list.height() : list.width();
                bool isCutOff = start < listEnd - leastVisible && end > listEnd + tolerance;
                if (isCutOff) return false;
            }
        return true;
    }

    static Area areaAt(const Place& place, double width, double height) {
        return {place.x, place.y, width * place.scaleX, height * place.scaleY};
    }
    void addSpot(const std::string& name, const UIBase3D& part, const Place& place, const View* view) {
        spots_.push_back({name, areaAt(place, part.width(), part.height()).clippedTo(place.visibleArea), view});
    }

    void addButton(const UIButton& button, const Place& place, const View* view) {
        std::string name = "the button " + (button.label().empty() ? button.skin() : button.label());
        // The text of a check box or a link stands beside it and may be tapped, too.
        bool hasTextBeside = dynamic_cast<const CheckBox*>(&button) || dynamic_cast<const LinkButton*>(&button);
        if (!hasTextBeside) {
            if (button.uilabel && button.uilabel->textWidth() > button.width())
                complain(name, " is narrower than its text");
            if (button.mouseEnabled && std::min(button.width(), button.height()) < leastButtonSize)
                complain(name, " is small");
        }
        addSpot(name, button, place, view);
    }

    // Adds the area of the text itself, which is often smaller than its label.
    void addLabel(const UILabel& label, const Place& place, const View* view) {
        if (dynamic_cast<const TextInput*>(&label)) return addSpot("an input", label, place, view);
        double textWidth = label.textWidth(), textHeight = label.textHeight();
        if (label.text().empty()) return;
        double freeWidth = label.width() - textWidth;
        if (freeWidth < -tolerance || textHeight > label.height() + tolerance)
            complain("no room for the text ", label.text());

        Place textPlace = place;
        const std::string& align = label.nativeText.autoSize();
        if (align == "center") textPlace.x += freeWidth / 2 * place.scaleX;
        if (align == "right") textPlace.x += freeWidth * place.scaleX;
        Area area = areaAt(textPlace, textWidth, textHeight).clippedTo(place.visibleArea);
        spots_.push_back({"the text " + label.text(), area, view, true});
    }

    // Reports two parts that overlap, unless the upper one is a text that stands completely on a button or a slot.
    void compare(const Spot& below, const Spot& above) {
        // Inner views may overlap each other, because the game usually shows only one of them at a time.
        bool areInnerViews = below.view != &screen_ && above.view != &screen_;
        bool takeTurns = !isPlayed_ && areInnerViews && below.view != above.view;
        bool isCaption = above.isText && !below.isText && below.area.contains(above.area);
        if (below.area.overlaps(above.area) && !takeTurns && !isCaption)
            complain(above.name, " (", above.area, ") lies on ", below.name, " (", below.area, ")");
    }

    const UIBase3D& screen_;
    const bool isPlayed_;
    std::vector<Spot> spots_;
};

Area areaOf(const UIBase3D& part) { return {part.x(), part.y(), part.width(), part.height()}; }

// Calls `handle` for each component of the type Part in `node`, at any depth. `handle` may add children.
template <class Part, class F> void forEachPart(Node3D& node, F handle) {
    for (size_t i = 0; i < node.children().size(); ++i) {
        Node3D& child = *node.children()[i];
        if (auto* part = dynamic_cast<Part*>(&child)) handle(*part);
        forEachPart<Part>(child, handle);
    }
}

// Makes the list show empty boxes as its rows. They have the size that the layout leaves for a row.
void addEmptyRows(List& list) {
    constexpr double gap = 16;  // more than any list has between its rows
    double width = list.width() / list.repeatX() - gap, height = list.height() / list.repeatY() - gap;
    list.itemRender([=]() -> std::shared_ptr<UIBase3D> {
        auto row = make<Box>();
        row->setSize(width, height);
        return row;
    });
}

}  // namespace

std::vector<std::string> blemishes(const UIBase3D& screen, bool isPlayed) { return Survey(screen, isPlayed).blemishes; }

void showFirstInTurn(UIBase3D& screen) {
    std::vector<Area> shownAreas;
    for (const auto& child : screen.children()) {
        auto* view = dynamic_cast<View*>(child.get());
        if (!view || view->layout().empty() || view->children().empty() || !view->visible()) continue;
        Area area = areaOf(*view);
        bool isFree = std::ranges::none_of(shownAreas, [&](const Area& shown) { return shown.overlaps(area); });
        view->visible(isFree);
        if (isFree) {
            shownAreas.push_back(area);
            showFirstInTurn(*view);
        }
    }
}

std::vector<std::string> listsThatEndTooEarly(UIBase3D& screen) {
    std::vector<std::string> faults;
    forEachPart<List>(screen, [&](List& list) {
        if (list.cells().empty()) addEmptyRows(list);
        int count = list.repeatX() * list.repeatY() * 3, last = count - 1;
        list.array(std::vector<Value>(static_cast<size_t>(count)));
        list.scrollTo(last);

        const UIBase3D& row = *list.getCell(last);
        bool isVertical = list.scrollBar()->vertical();
        double listSize = isVertical ? list.height() : list.width();
        double start = isVertical ? row.parent()->y() + row.y() : row.parent()->x() + row.x();
        double end = start + (isVertical ? row.height() : row.width());
        bool isReached = row.visible() && start > -tolerance && end < listSize + tolerance;
        if (isReached) return;
        std::ostringstream line;
        line << "the last of " << count << " rows lies from " << start << " to " << end << " in a list of " << listSize;
        faults.push_back(line.str());
    });
    return faults;
}

void fillWithSamples(UIBase3D& screen) {
    forEachPart<List>(screen, [](List& list) {
        list.array(std::vector<Value>(static_cast<size_t>(list.repeatX() * list.repeatY())));
    });
    forEachPart<UILabel>(screen, [](UILabel& label) {
        if (label.text().find('{') != std::string::npos) label.text(fillIn(label.text(), {"12", "50"}));
    });
}

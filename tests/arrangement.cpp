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

constexpr double slack = 3;   // units that nobody sees
constexpr double thumb = 36;  // the least width and height of what is tapped

struct Area {
    double x = 0, y = 0, width = 0, height = 0;

    bool meets(const Area& other) const {
        return std::min(x + width, other.x + other.width) - std::max(x, other.x) > slack &&
               std::min(y + height, other.y + other.height) - std::max(y, other.y) > slack;
    }
    Area within(const Area& frame) const {
        double left = std::max(x, frame.x), top = std::max(y, frame.y);
        return {left, top, std::min(x + width, frame.x + frame.width) - left,
                std::min(y + height, frame.y + frame.height) - top};
    }
    bool holds(const Area& other) const {
        return other.x >= x - slack && other.y >= y - slack && other.x + other.width <= x + width + slack &&
               other.y + other.height <= y + height + slack;
    }
};

std::ostream& operator<<(std::ostream& out, const Area& area) {
    return out << area.width << "x" << area.height << " at " << area.x << "," << area.y;
}

// Something that is read or tapped, on the screen's own scale.
struct Spot {
    std::string what;
    Area area;
    const View* home;  // the layout that it belongs to
    bool isText = false;
};

class Survey {
public:
    Survey(const UIBase3D& screen, bool isPlayed) : screen_(screen), isPlayed_(isPlayed) {
        for (const auto& child : screen.children()) visit(*child, {}, dynamic_cast<const View*>(&screen));
        for (size_t i = 0; i < spots_.size(); ++i)
            for (size_t j = i + 1; j < spots_.size(); ++j) compare(spots_[i], spots_[j]);
    }
    std::vector<std::string> blemishes;

private:
    struct Place {
        double x = 0, y = 0, scaleX = 1, scaleY = 1;
        Area seen{-1e6, -1e6, 2e6, 2e6};  // of what scrolls only a part is
    };

    template <class... Part> void complain(const Part&... parts) {
        std::ostringstream line;
        (line << ... << parts);
        blemishes.push_back(line.str());
    }

    void visit(const Node3D& node, Place place, const View* home) {
        auto* part = dynamic_cast<const UIBase3D*>(&node);
        if (!part || !part->visible()) return;
        place.x += part->x() * place.scaleX;
        place.y += part->y() * place.scaleY;
        place.scaleX *= part->scaleX();
        place.scaleY *= part->scaleY();
        if (auto* button = dynamic_cast<const UIButton*>(part)) return add(*button, place, home);
        if (auto* label = dynamic_cast<const UILabel*>(part)) return add(*label, place, home);
        if (auto* slot = dynamic_cast<const Basebox*>(part)) return spot("a slot", *slot, place, home);
        if (auto* view = dynamic_cast<const View*>(part); view && !view->layout().empty()) home = view;
        if (dynamic_cast<const Panel*>(part) || dynamic_cast<const List*>(part))
            place.seen = area(place, part->width(), part->height());
        if (auto* list = dynamic_cast<const List*>(part); list && isPlayed_ && endsUnseen(*list))
            complain("nothing shows that the list of ", list->length(), " rows at ", place.x, ",", place.y, " goes on");
        for (const auto& child : part->children()) visit(*child, place, home);
    }

    // It goes on, and its edge lies between two rows. A mark beside it says so as well.
    static bool endsUnseen(const List& list) {
        constexpr double glimpse = 12;
        const ScrollBar* bar = list.scrollBar();
        if (!bar || bar->max() - bar->value() < glimpse) return false;
        for (const auto& beside : list.parent()->children())
            if (auto* mark = dynamic_cast<const Clip*>(beside.get()); mark && mark->skin() == "png.comp.xiala")
                return false;
        double edge = bar->vertical() ? list.height() : list.width();
        for (const auto& content : list.children())
            for (const auto& row : content->children()) {
                double begin = bar->vertical() ? content->y() + row->y() : content->x() + row->x();
                auto* part = dynamic_cast<const UIBase3D*>(row.get());
                double end = begin + (!part ? 0 : bar->vertical() ? part->height() : part->width());
                if (part && part->visible() && begin < edge - glimpse && end > edge + slack) return false;
            }
        return true;
    }

    static Area area(const Place& place, double width, double height) {
        return {place.x, place.y, width * place.scaleX, height * place.scaleY};
    }
    void spot(const std::string& what, const UIBase3D& part, const Place& place, const View* home) {
        spots_.push_back({what, area(place, part.width(), part.height()).within(place.seen), home});
    }

    // The texts of check boxes and links stand beside them.
    void add(const UIButton& button, const Place& place, const View* home) {
        std::string what = "the button " + (button.label().empty() ? button.skin() : button.label());
        if (!dynamic_cast<const CheckBox*>(&button) && !dynamic_cast<const LinkButton*>(&button)) {
            if (button.uilabel && button.uilabel->textWidth() > button.width())
                complain(what, " is narrower than its text");
            if (button.mouseEnabled && std::min(button.width(), button.height()) < thumb) complain(what, " is small");
        }
        spot(what, button, place, home);
    }

    void add(const UILabel& label, const Place& place, const View* home) {
        if (dynamic_cast<const TextInput*>(&label)) return spot("an input", label, place, home);
        double width = label.textWidth(), height = label.textHeight(), rest = label.width() - width;
        if (label.text().empty()) return;
        if (rest < -slack || height > label.height() + slack) complain("no room for the text ", label.text());
        Place start = place;
        const std::string& align = label.nativeText.autoSize();
        start.x += (align == "center" ? rest / 2 : align == "right" ? rest : 0) * place.scaleX;
        spots_.push_back({"the text " + label.text(), area(start, width, height).within(place.seen), home, true});
    }

    // A text may stand on a button or a slot.
    void compare(const Spot& below, const Spot& above) {
        bool takeTurns = !isPlayed_ && below.home != above.home && below.home != &screen_ && above.home != &screen_;
        bool isCaption = above.isText && !below.isText && below.area.holds(above.area);
        if (below.area.meets(above.area) && !takeTurns && !isCaption)
            complain(above.what, " (", above.area, ") lies on ", below.what, " (", below.area, ")");
    }

    const UIBase3D& screen_;
    const bool isPlayed_;
    std::vector<Spot> spots_;
};

Area areaOf(const UIBase3D& part) { return {part.x(), part.y(), part.width(), part.height()}; }

template <class Part, class F> void eachBelow(Node3D& node, F f) {
    for (size_t i = 0; i < node.children().size(); ++i) {
        Node3D& child = *node.children()[i];
        if (auto* part = dynamic_cast<Part*>(&child)) f(*part);
        eachBelow<Part>(child, f);
    }
}

}  // namespace

std::vector<std::string> blemishes(const UIBase3D& screen, bool isPlayed) { return Survey(screen, isPlayed).blemishes; }

void showFirstInTurn(UIBase3D& screen) {
    std::vector<Area> taken;
    for (const auto& child : screen.children()) {
        auto* view = dynamic_cast<View*>(child.get());
        if (!view || view->layout().empty() || view->children().empty() || !view->visible()) continue;
        Area area = areaOf(*view);
        view->visible(std::ranges::none_of(taken, [&](const Area& other) { return other.meets(area); }));
        if (view->visible()) {
            taken.push_back(area);
            showFirstInTurn(*view);
        }
    }
}

std::vector<std::string> listsThatEndTooEarly(UIBase3D& screen) {
    constexpr double gap = 16;  // more than any list has between its rows
    std::vector<std::string> all;
    eachBelow<List>(screen, [&](List& list) {
        double width = list.width() / list.repeatX() - gap, height = list.height() / list.repeatY() - gap;
        if (list.cells().empty())
            list.itemRender([=]() -> std::shared_ptr<UIBase3D> {
                auto row = make<Box>();
                row->setSize(width, height);
                return row;
            });
        int last = list.repeatX() * list.repeatY() * 3 - 1;
        list.array(std::vector<Value>(static_cast<size_t>(last) + 1));
        list.scrollTo(last);
        const UIBase3D& row = *list.getCell(last);
        bool isDown = list.scrollBar()->vertical();
        double room = isDown ? list.height() : list.width(),
               begin = isDown ? row.parent()->y() + row.y() : row.parent()->x() + row.x(),
               end = begin + (isDown ? row.height() : row.width());
        if (row.visible() && begin > -slack && end < room + slack) return;
        std::ostringstream line;
        line << "of " << last + 1 << " rows the last one is seen from " << begin << " to " << end << ", in " << room;
        all.push_back(line.str());
    });
    return all;
}

void fillWithSamples(UIBase3D& screen) {
    eachBelow<List>(screen, [](List& list) {
        list.array(std::vector<Value>(static_cast<size_t>(list.repeatX() * list.repeatY())));
    });
    eachBelow<UILabel>(screen, [](UILabel& label) {
        if (label.text().find('{') != std::string::npos) label.text(fillIn(label.text(), {"12", "50"}));
    });
}

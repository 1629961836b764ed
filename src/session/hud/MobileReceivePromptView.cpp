#include "gamedata/Prompts.h"
#include "screens/alerts/Toasts.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/covers.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "velm/View.h"

namespace {

// The list of what the player has just received, one line for each item. New lines appear at the bottom and push the
// others up, and each line disappears after a while. The list avoids other parts of the screen: it stands lower if the
// activity bar is open, and beside an open window. If there is no room beside the window, the lines stand side by side
// below it.
class MobileReceivePromptView : public Toasts {
public:
    MobileReceivePromptView() : Toasts(110, 3, 250) {
        mouseEnabled = false;
        follow(*this, [this] { return findPlace(); }).tell([this](const Place& place) {
            setPosition(place.x, place.y);
            isRow_ = place.isRow;
            arrange();
        });
    }
    void push(const std::string& text) {
        if (!parent()) DialogManager::current().getTextBox().addChild(*this);
        tell(text);
    }
    using Toasts::clear;

private:
    struct Place {
        double x, y;
        bool isRow = false;
        bool operator==(const Place&) const = default;
    };
    static constexpr double lineHeight = 22, margin = 12;

    // Where the list can stand now.
    Place findPlace() const {
        constexpr double usualLowering = 134;  // pixels below the usual place
        constexpr Anchor usualPlace{Anchor::Far, Anchor::Near, 160, 206};
        auto [x, y] = usualPlace.placeOf(*this);
        if (!isFreeInColumn(*this, {x, y, width(), height()})) y += usualLowering;
        Rectangle window = windowOver({x, y, width(), height()});
        return window.width ? placeBeside(window, y) : Place{x, y};
    }
    // The area of the open window that covers a place. Of several windows it is the one that reaches farthest to the
    // right. Its width is 0 when there is none.
    static Rectangle windowOver(const Rectangle& place) {
        Rectangle rightmost;
        for (const auto& window : openWindows()) {
            Rectangle area = areaOf(*window);
            bool covers = window->visible() && area.intersection(place).width > 0;
            if (covers && area.right() > rightmost.right()) rightmost = area;
        }
        return rightmost;
    }
    Place placeBeside(const Rectangle& window, double y) const {
        constexpr double narrowest = 190;  // pixels that the lines need
        if (StageObj::startWidth - window.right() >= narrowest) return {window.right() + margin, y};
        double middleBelow = (window.bottom() + StageObj::startHeight - lineHeight) / 2;
        return {StageObj::startWidth - width() - margin, middleBelow - bottomTextY_ + lineHeight, true};
    }

    // Makes a line of text with a dark background.
    std::shared_ptr<UIBase3D> makeLine(const std::string& text) const override {
        constexpr double fadingEdge = 30;  // pixels at both ends of the background
        auto line = make<Label>();
        line->size(20);
        line->color(0xDCC587);
        line->isHtml(true);
        line->setSize(250, 28);
        line->text(text);
        auto background = make<Image>("png.comp.xiaoxibeijing");  // so that the text can be read on any colour
        background->setSize(line->textWidth() + 2 * fadingEdge, lineHeight);
        background->setPosition(-fadingEdge, 2);
        line->addChildAt(background, 0);
        return line;
    }
    void come(UIBase3D&) override { arrange(); }
    // Moves the lines to their places: above each other, or side by side with the newest one at the right.
    void arrange() {
        constexpr double gap = 24, longestRow = 470;
        double left = width() + gap;
        int newest = numChildren() - 1;
        for (int i = newest; i >= 0; --i) {
            auto& line = dynamic_cast<Label&>(*getChildAt(i));
            left -= line.textWidth() + gap;
            double rightmost = StageObj::startWidth - margin - x() - line.textWidth();  // still on the screen
            line.x(isRow_ ? left : std::min(0., rightmost));
            bool hasRoom = !isRow_ || width() - left <= longestRow;
            line.visible(hasRoom);
            int linesUp = isRow_ ? 1 : numChildren() - i;
            Tween::to(line, .3, {.y = bottomTextY_ - linesUp * lineHeight});
        }
    }

    bool isRow_ = false;
};

const Registered<MobileReceivePromptView> mobileReceivePromptView;
const Answer received(Prompts::received,
                      [](const std::string& text) { session<MobileReceivePromptView>().push(text); });
const OfferMember listCalls[] = {{"push", &MobileReceivePromptView::push},
                                 {"pushTextStr", &MobileReceivePromptView::push},
                                 {"cleartAll", &MobileReceivePromptView::clear}};

}  // namespace

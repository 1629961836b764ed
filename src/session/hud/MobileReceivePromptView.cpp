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

// What the player has just got, line by line. The lines rise as new ones come, and leave one after the other. Below the
// rows of activities, or another open list, they stand lower, and right of an open window. Where that is too wide they
// stand side by side below it.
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

    Place findPlace() const {
        constexpr double room = 190, lower = 134;
        constexpr Anchor usual{Anchor::Far, Anchor::Near, 160, 206};
        auto [x, y] = usual.placeOf(*this);
        if (!isFreeInColumn(*this, {x, y, width(), height()})) y += lower;
        Rectangle area{x, y, width(), height()}, beside;
        for (const auto& window : openWindows())
            if (Rectangle other = areaOf(*window); window->visible() && other.intersection(area).width > 0)
                if (other.right() > beside.right()) beside = other;
        if (!beside.width) return {x, y};
        if (StageObj::startWidth - beside.right() >= room) return {beside.right() + margin, y};
        double below = (beside.bottom() + StageObj::startHeight - lineHeight) / 2;
        return {StageObj::startWidth - width() - margin, below - bottomTextY_ + lineHeight, true};
    }

    std::shared_ptr<UIBase3D> makeLine(const std::string& text) const override {
        constexpr double faded = 30;
        auto line = make<Label>();
        line->size(20);
        line->color(0xDCC587);
        line->isHtml(true);
        line->setSize(250, 28);
        line->text(text);
        auto ground = make<Image>("png.comp.xiaoxibeijing");  // or one couldn't read it on the grass
        ground->setSize(line->textWidth() + 2 * faded, lineHeight);
        ground->setPosition(-faded, 2);
        line->addChildAt(ground, 0);
        return line;
    }
    void come(UIBase3D&) override { arrange(); }
    void arrange() {
        constexpr double apart = 24, longest = 470;  // beside what stands in the middle
        double left = width() + apart;
        for (int i = numChildren(); i-- > 0;) {
            auto& line = dynamic_cast<Label&>(*getChildAt(i));
            left -= line.textWidth() + apart;
            line.x(isRow_ ? left : std::min(0., StageObj::startWidth - margin - x() - line.textWidth()));
            line.visible(!isRow_ || width() - left <= longest);
            Tween::to(line, .3, {.y = bottomTextY_ - (isRow_ ? 1 : numChildren() - i) * lineHeight});
        }
    }

    bool isRow_ = false;
};

const Registered<MobileReceivePromptView> mobileReceivePromptView;
const Answer told(Prompts::received, [](const std::string& text) { session<MobileReceivePromptView>().push(text); });
const OfferMember said[] = {{"push", &MobileReceivePromptView::push},
                            {"pushTextStr", &MobileReceivePromptView::push},
                            {"cleartAll", &MobileReceivePromptView::clear}};

}  // namespace

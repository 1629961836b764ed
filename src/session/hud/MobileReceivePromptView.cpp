#include "gamedata/Prompts.h"
#include "screens/alerts/Toasts.h"
#include "screens/Column.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"

namespace {

// What the player has just got, line by line. The lines rise as new ones come, and leave one after the other. Below the
// rows of activities, or another open list, they stand lower.
class MobileReceivePromptView : public Toasts {
public:
    MobileReceivePromptView() : Toasts(110, 3, 250) {
        mouseEnabled = false;
        follow(*this, [this] {
            UIPoint place = usual.placeOf(*this);
            return isFreeInColumn(*this, {place.x, place.y, width(), height()});
        }).tell([this](bool isFree) { UILayout::layout(*this, isFree ? usual : below); });
    }
    void push(const std::string& text) { tell(text); }
    using Toasts::clear;

private:
    static constexpr Anchor usual{Anchor::Far, Anchor::Near, 160, 206}, below{Anchor::Far, Anchor::Near, 160, 340};
    static constexpr double lineHeight = 22;

    std::shared_ptr<UIBase3D> makeLine(const std::string& text) const override {
        constexpr double margin = 30;
        auto line = make<Label>();
        line->size(20), line->color(0xDCC587), line->isHtml(true);
        line->setSize(250, 28);
        line->text(text);
        auto ground = make<Image>("png.comp.xiaoxibeijing");  // or one couldn't read it on the grass
        ground->setSize(line->textWidth() + 2 * margin, lineHeight);
        ground->setPosition(-margin, 2);
        line->addChildAt(ground, 0);
        return line;
    }
    void come(UIBase3D&) override {
        for (int i = 0; i < numChildren(); ++i)
            Tween::to(*getChildAt(i), .3, {.y = bottomTextY_ - (numChildren() - i) * lineHeight});
    }
};

const Registered<MobileReceivePromptView> mobileReceivePromptView;
const Answer told(Prompts::received, [](const std::string& text) { session<MobileReceivePromptView>().push(text); });
const OfferMember said[] = {{"push", &MobileReceivePromptView::push},
                            {"pushTextStr", &MobileReceivePromptView::push},
                            {"cleartAll", &MobileReceivePromptView::clear}};

}  // namespace

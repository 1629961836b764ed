#include "gamedata/Prompts.h"
#include "screens/alerts/Toasts.h"
#include "screens/Column.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"

namespace {

// What the player has just got, line by line. The lines rise as new ones come, and leave one after the other. Below the
// rows of activities, or another open list, they stand lower, and beside an open window.
class MobileReceivePromptView : public Toasts {
public:
    MobileReceivePromptView() : Toasts(110, 3, 250) {
        mouseEnabled = false;
        follow(*this, [this] {
            UIPoint place = places[Usual].placeOf(*this);
            if (UIopenManager::isOpenModule()) return Beside;
            return isFreeInColumn(*this, {place.x, place.y, width(), height()}) ? Usual : Below;
        }).tell([this](Place place) { UILayout::layout(*this, places[place]), arrange(); });
    }
    void push(const std::string& text) {
        if (!parent()) DialogManager::current().getTextBox().addChild(*this);
        tell(text);
    }
    using Toasts::clear;

private:
    enum Place { Usual, Below, Beside };
    static constexpr double lineHeight = 22, room = 140;  // beside a window; longer ones begin on it
    static constexpr Anchor places[] = {{Anchor::Far, Anchor::Near, 160, 206},
                                        {Anchor::Far, Anchor::Near, 160, 340},
                                        {Anchor::Far, Anchor::Near, room - 250, 206}};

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
    void come(UIBase3D&) override { arrange(); }
    void arrange() {
        for (int i = 0; i < numChildren(); ++i) {
            auto& line = dynamic_cast<Label&>(*getChildAt(i));
            line.x(UIopenManager::isOpenModule() ? std::min(0., room - line.textWidth()) : 0);
            Tween::to(line, .3, {.y = bottomTextY_ - (numChildren() - i) * lineHeight});
        }
    }
};

const Registered<MobileReceivePromptView> mobileReceivePromptView;
const Answer told(Prompts::received, [](const std::string& text) { session<MobileReceivePromptView>().push(text); });
const OfferMember said[] = {{"push", &MobileReceivePromptView::push},
                            {"pushTextStr", &MobileReceivePromptView::push},
                            {"cleartAll", &MobileReceivePromptView::clear}};

}  // namespace

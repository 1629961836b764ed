#include "session/hud/MobileReceivePromptView.h"

#include "gamedata/Prompts.h"
#include "script/registry.h"
#include "script/session.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"

static constexpr double lineHeight = 22;

MobileReceivePromptView::MobileReceivePromptView() : Toasts(110, 3, 250) {
    mouseEnabled = false;
    UILayout::layout(*this, {Anchor::Far, Anchor::Near, 160, 214});
}

std::shared_ptr<UIBase3D> MobileReceivePromptView::makeLine(const std::string& text) const {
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

void MobileReceivePromptView::come(UIBase3D&) {
    for (int i = 0; i < numChildren(); ++i)
        Tween::to(*getChildAt(i), .3, {.y = bottomTextY_ - (numChildren() - i) * lineHeight});
}

static const Registered<MobileReceivePromptView> mobileReceivePromptView;
static const Answer told(Prompts::received,
                         [](const std::string& text) { session<MobileReceivePromptView>().push(text); });

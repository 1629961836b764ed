#include "gamedata/Prompts.h"
#include "screens/Column.h"
#include "script/Offer.h"
#include "velm/Dialog.h"
#include "velm/Image.h"
#include "velm/UILabel.h"

namespace {

constexpr double width = 800, height = 40;
constexpr int shownFor = 3000;

// A sentence that is shown for three seconds when the player has done a main task.
struct TaskshowinfoView : Dialog {
    UILabel& text = add<UILabel>();

    // Puts a dark picture with an empty label into the upper part of the screen. showText() fills in the label. Taps go
    // through the picture to the world.
    TaskshowinfoView() {
        closeOther = false;
        popupCenter(false);
        mouseEnabled = mouseChildren = false;
        standInColumn(*this, Rank::News, Anchor::Far, 210 - ::height);
        auto background = make<Image>("png.comp.xiaoxibeijing");
        background->width(::width);
        background->height(::height);
        addAt(background);
        text.size(22);
        text.color(0xDCC587);
        text.align("center");
        text.width(::width);
        text.height(::height);
        text.y(5);
    }
    void showText(const std::string& sentence) {
        if (sentence.empty()) return;
        text.text(sentence);
        show();
        whenRead(*this, shownFor, then([this] { close(); }));
    }
};

const Offer<&TaskshowinfoView::showText> sentences;
const Answer chapterEnds(Prompts::taskInfo,
                         [](const std::string& text) { session<TaskshowinfoView>().showText(text); });

}  // namespace

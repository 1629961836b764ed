#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/screen.h"
#include "session/hud/events.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Label.h"

#include <deque>

namespace {

constexpr double barWidth = 600, barHeight = 45;  // pixels
constexpr double speed = 2;                       // pixels a frame
constexpr double nextFrom = 700;  // where the next text begins, so that there is a gap between two texts

// The bar with the announcements of the servers. Each text runs through it once. It is also shown over windows.
class SeverRollView3D : public UIBase3D {
public:
    // At first the bar is hidden. It appears with the first announcement.
    SeverRollView3D() {
        mouseEnabled = bar_->mouseEnabled = bar_->mouseChildren = false;
        bar_->scrollRect({0, 0, barWidth, barHeight});
        background_.setSize(barWidth, 40);
        text_.isHtml(true);
        text_.size(26);
        text_.color(0xF5EDDF);
        text_.setPosition(barWidth, 4);
        bar_->visible(false);
        standInColumn(*bar_, Rank::News, Anchor::Near, 5);
        addChild(bar_);
        // An open window covers the main screen. Until it is closed the bar moves to a layer above it.
        addEvent(Events::mobiletask_show, [this](bool isScreenFree) {
            if (isScreenFree) addChild(bar_);
            else DialogManager::current().getTopBox().addChild(bar_);
        });
        // A new announcement waits until the others have run through the bar.
        addEvent(Events::sendsevergonggao, [this](const std::string& text) {
            txtArr_.push_back(text);
            if (!bar_->visible()) next();
        });
    }

private:
    // Begins the next text, or hides the bar if there is none.
    void next() {
        bar_->visible(!txtArr_.empty());
        if (txtArr_.empty()) return clearTimer(&SeverRollView3D::move);
        text_.text(txtArr_.front());
        txtArr_.pop_front();
        doFrameLoop(1, &SeverRollView3D::move);
    }
    void move() {
        bool isVisible = text_.x() > -text_.textWidth();
        if (isVisible) {
            text_.x(text_.x() - speed);
        } else {
            text_.x(nextFrom);
            next();
        }
    }

    const std::shared_ptr<UIBase3D> bar_ = make<UIBase3D>();
    Image& background_ = bar_->add<Image>("png.comp.piaodongwenzidi");
    Label& text_ = bar_->add<Label>();
    std::deque<std::string> txtArr_;
};

const Registered<SeverRollView3D> marquee;

}  // namespace

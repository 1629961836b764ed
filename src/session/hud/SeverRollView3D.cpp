#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/screen.h"
#include "session/hud/events.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/Label.h"

#include <deque>

namespace {

constexpr double barWidth = 600, barHeight = 45, speed = 2;  // units a frame
constexpr double nextFrom = 700;                             // there is a gap between two texts

// What the servers announce runs through a bar above, each text once, also over windows.
class SeverRollView3D : public UIBase3D {
public:
    SeverRollView3D() {
        mouseEnabled = bar_->mouseEnabled = bar_->mouseChildren = false;
        bar_->scrollRect({0, 0, barWidth, barHeight});
        ground_.setSize(barWidth, 40);
        text_.isHtml(true);
        text_.size(26);
        text_.color(0xF5EDDF);
        text_.setPosition(barWidth, 4);
        bar_->visible(false);
        standInColumn(*bar_, Rank::News, Anchor::Near, 5);
        addChild(bar_);
        addEvent(Events::mobiletask_show, [this](bool isFree) {
            if (isFree) addChild(bar_);
            else DialogManager::current().getTopBox().addChild(bar_);
        });
        addEvent(Events::sendsevergonggao, [this](const std::string& text) {
            txtArr_.push_back(text);
            if (!bar_->visible()) next();
        });
    }

private:
    void next() {
        bar_->visible(!txtArr_.empty());
        if (txtArr_.empty()) return clearTimer(&SeverRollView3D::move);
        text_.text(txtArr_.front());
        txtArr_.pop_front();
        doFrameLoop(1, &SeverRollView3D::move);
    }
    void move() {
        if (text_.x() > -text_.textWidth()) text_.x(text_.x() - speed);
        else {
            text_.x(nextFrom);
            next();
        }
    }

    const std::shared_ptr<UIBase3D> bar_ = make<UIBase3D>();
    Image& ground_ = bar_->add<Image>("png.comp.piaodongwenzidi");
    Label& text_ = bar_->add<Label>();
    std::deque<std::string> txtArr_;
};

const Registered<SeverRollView3D> marquee;

}  // namespace

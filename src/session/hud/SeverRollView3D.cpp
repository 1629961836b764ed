#include "screens/screen.h"
#include "session/hud/events.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/StageObj.h"

#include <deque>

namespace {

constexpr double barWidth = 600, barHeight = 45, speed = 2;  // units a frame
constexpr double nextFrom = 700;                             // there is a gap between two texts
constexpr double fromTop = 5;                                // the frames of targets lie over it

// What the servers announce runs through a bar above, each text once.
class SeverRollView3D : public UIBase3D {
public:
    SeverRollView3D() {
        mouseEnabled = mouseChildren = false;
        scrollRect({0, 0, barWidth, barHeight});
        ground_.setSize(barWidth, 40);
        text_.isHtml(true), text_.size(26), text_.color(0xF5EDDF), text_.setPosition(barWidth, 4);
        visible(false);
        place();
        addEvent(Events::sendsevergonggao, [this](const std::string& text) {
            txtArr_.push_back(text);
            if (!visible()) next();
        });
    }
    void updateLayout() override {
        UIBase3D::updateLayout();
        place();
    }

private:
    void place() { setPosition((StageObj::startWidth - barWidth) / 2, fromTop); }
    void next() {
        visible(!txtArr_.empty());
        if (txtArr_.empty()) return clearTimer(&SeverRollView3D::move);
        text_.text(txtArr_.front());
        txtArr_.pop_front();
        doFrameLoop(1, &SeverRollView3D::move);
    }
    void move() {
        if (text_.x() > -text_.textWidth()) text_.x(text_.x() - speed);
        else text_.x(nextFrom), next();
    }

    Image& ground_ = add<Image>("png.comp.piaodongwenzidi");
    Label& text_ = add<Label>();
    std::deque<std::string> txtArr_;
};

const Registered<SeverRollView3D> marquee;

}  // namespace

#include "app/developers/MobileDebugPanel.h"

#include "app/developers/Stats.h"
#include "base/Log.h"
#include "config/ServerConfig.h"
#include "engine/core/Engine3D.h"
#include "velm/App.h"
#include "velm/Button.h"
#include "velm/DragManager.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"
#include "velm/VBox.h"

namespace {

// The log on the screen: shows what is written from the moment it appears.
class LogField : public UILabel {
public:
    LogField() {
        size(20);
        color(0xFF0000);
        wordWrap(true);
        mouseEnabled = false;
    }
    ~LogField() override { removedFromStage(); }

    void addedToStage() override {
        shown_ = this;
        Log::textField = &LogField::append;
    }
    void removedFromStage() override {
        if (shown_ == this) {
            shown_ = nullptr;
            Log::textField = nullptr;
        }
    }

private:
    static void append(const std::string& line) {
        constexpr size_t longest = 4000;  // older lines make room
        std::string all = shown_->text() + "\n" + line;
        if (all.size() > longest) all.erase(0, std::min(all.find('\n', all.size() - longest), all.rfind('\n')));
        shown_->show(all);
        shown_->scrollV(1);
    }
    static inline LogField* shown_ = nullptr;
};

}  // namespace

MobileDebugPanel::MobileDebugPanel(BasicEngine3D& engine) {
    name = "MobileDebugPanel";
    x(300);  // beside the player's portrait and his tasks
    auto& column = add<VBox>();
    column.space(30);
    auto button = [&](std::string_view label) -> Button& {
        return column.addChild<Button>("png.comp.btn.btn_tongyong", label);
    };
    auto hides = [&](std::string_view label, auto hide) { click(button(label), hide); };

    Button& title = button("标题");
    title.width(200);
    listen(title, UIEvent::mouseDown,
           [this](const UIMouseEvent& event) { DragManager::doDrag(event.touchPointID, *this); });
    hides("隐藏ui", [] { App::getBottom().visible(!App::getBottom().visible()); });
    hides("隐藏地图", [all = &engine] { turn(all->rootmap); });
    hides("隐藏人物", [all = &engine] { turn(all->root3d); });
    hides("隐藏效果", [all = &engine] {
        turn(all->eff3d);
        turn(all->eff3d0);
    });
    hides("隐藏ui", [all = &engine] {
        turn(all->ui);
        turn(all->screen);
    });
    hides("显示重绘", [this] { outline_->parent() ? void(outline_->removeSelf()) : App::addChild(outline_); });
    button(ServerConfig::effect);

    // The picture is drawn as a whole in each frame.
    outline_->mouseEnabled = outline_->mouseChildren = false;
    for (bool isFar : {false, true})
        for (bool isUpright : {false, true}) {
            auto& edge = outline_->add<Image>("1");
            edge.color(0xFF0000);
            edge.setSize(isUpright ? 2 : StageObj::startWidth, isUpright ? StageObj::startHeight : 2);
            if (isFar)
                edge.setPosition(isUpright ? StageObj::startWidth - 2 : 0, isUpright ? 0 : StageObj::startHeight - 2);
        }

    add<Stats>(Stats::Panel).x(400);
    auto& log = add<LogField>();
    log.x(220);
    log.y(260);
    log.setSize(700, 300);
}

void MobileDebugPanel::turn(Layer& layer) { layer.node->visible(!layer.node->visible()); }

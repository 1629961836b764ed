/*
 * Builds a panel from a column of buttons, a statistics view and a log view, all created once in
 * the constructor. The first button drags the panel. Most of the others flip the visibility of a
 * part of the picture, reading the current state from the part itself, so no flags are kept here.
 * The log view connects itself to Log when it comes on the stage and disconnects when it leaves.
 */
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

// Shows the lines that are logged while this part is on the screen.
class LogField : public UILabel {
public:
    LogField() {
        size(20);
        color(0xFF0000);
        wordWrap(true);
        mouseEnabled = false;
    }
    // Log calls a plain function that works through shown_, so a field destroyed while it is shown
    // has to unhook itself. Otherwise the next logged line would reach a dead object.
    ~LogField() override { removedFromStage(); }

    void addedToStage() override {
        shown_ = this;
        Log::textField = &LogField::append;
    }
    void removedFromStage() override {
        // Only the field that holds the hook releases it. If a second field was shown later,
        // removing the first one leaves the hook alone, and a repeated call does nothing.
        if (shown_ == this) {
            shown_ = nullptr;
            Log::textField = nullptr;
        }
    }

private:
    // Adds a line, and removes the oldest lines if the text gets too long.
    static void append(const std::string& line) {
        constexpr size_t maxSize = 4000;
        std::string text = shown_->text() + "\n" + line;
        if (text.size() > maxSize) {
            // With 4100 bytes the search starts at byte 100, and everything before the next line
            // break goes, so whole lines remain. If the newest line alone exceeds the limit, no
            // break is found, and the minimum picks the last break, which keeps that line
            // complete.
            size_t firstKeptLine = text.find('\n', text.size() - maxSize);
            size_t lastLine = text.rfind('\n');
            text.erase(0, std::min(firstKeptLine, lastLine));
        }
        shown_->show(text);
        shown_->scrollV(1);
    }
    static inline LogField* shown_ = nullptr;
};

}  // namespace

MobileDebugPanel::MobileDebugPanel(BasicEngine3D& engine) {
    name = "MobileDebugPanel";
    x(300);  // to the right of the player's portrait and his tasks
    auto& column = add<VBox>();
    column.space(30);
    auto button = [&](std::string_view label) -> Button& {
        return column.addChild<Button>("png.comp.btn.btn_tongyong", label);
    };
    auto hideButton = [&](std::string_view label, auto hide) { click(button(label), hide); };

    Button& title = button("标题");
    title.width(200);
    listen(title, UIEvent::mouseDown,
           [this](const UIMouseEvent& event) { DragManager::doDrag(event.touchPointID, *this); });
    hideButton("隐藏ui", [] { App::getBottom().visible(!App::getBottom().visible()); });
    // The handlers keep the engine's address, so the engine has to outlive this panel.
    hideButton("隐藏地图", [layers = &engine] { toggle(layers->rootmap); });
    hideButton("隐藏人物", [layers = &engine] { toggle(layers->root3d); });
    hideButton("隐藏效果", [layers = &engine] {
        toggle(layers->eff3d);
        toggle(layers->eff3d0);
    });
    // Same label as the first hiding button, but this one works on two engine layers. Each is
    // flipped by its own state, so layers that differ before a click still differ after it.
    hideButton("隐藏ui", [layers = &engine] {
        toggle(layers->ui);
        toggle(layers->screen);
    });
    // Having a parent means that the outline is shown. The member pointer keeps it alive after its
    // removal, so it can be added again without being redrawn.
    hideButton("显示重绘", [this] { outline_->parent() ? void(outline_->removeSelf()) : App::addChild(outline_); });
    button(ServerConfig::effect);
    drawOutline();

    add<Stats>(Stats::Panel).x(400);
    auto& log = add<LogField>();
    log.x(220);
    log.y(260);
    log.setSize(700, 300);
}

// The outline marks the redrawn area. That is always the whole screen, because each frame is drawn completely.
void MobileDebugPanel::drawOutline() {
    constexpr double thickness = 2;
    constexpr uint32_t red = 0xFF0000;
    double width = StageObj::startWidth, height = StageObj::startHeight;
    // On a stage of 1000 by 600 the lower edge starts at y = 598 and the right one at x = 998, so
    // all four lie just inside the screen.
    const Rectangle edges[] = {{0, 0, width, thickness},
                               {0, 0, thickness, height},
                               {0, height - thickness, width, thickness},
                               {width - thickness, 0, thickness, height}};
    outline_->mouseEnabled = outline_->mouseChildren = false;
    for (const Rectangle& place : edges) {
        auto& edge = outline_->add<Image>("1");
        edge.color(red);
        edge.setSize(place.width, place.height);
        edge.setPosition(place.x, place.y);
    }
}

void MobileDebugPanel::toggle(Layer& layer) { layer.node->visible(!layer.node->visible()); }

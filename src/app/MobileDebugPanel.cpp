/*
 * Builds a panel for testing: a column of buttons that switch parts of the picture off and on,
 * beside statistics and a log.
 */
#include "app/MobileDebugPanel.h"

#include "app/LogField.h"
#include "app/Stats.h"
#include "config/ServerConfig.h"
#include "engine/core/Engine3D.h"
#include "velm/Button.h"
#include "velm/DragManager.h"
#include "velm/VBox.h"

MobileDebugPanel::MobileDebugPanel(BasicEngine3D& engine) {
    name = "MobileDebugPanel";
    auto& column = add<VBox>();
    column.space(30);
    auto button = [&](std::string_view label) -> Button& {
        return column.addChild<Button>("png.comp.btn.btn_tongyong", label);
    };
    auto hides = [&](std::string_view label, auto hide) { click(button(label), hide); };

    // It reacts to the press and not to the click, so the whole panel can be dragged by this
    // button.
    listen(button("标题"), UIEvent::mouseDown, [this] { DragManager::doDrag(*this); });
    // The handlers keep a pointer to the engine, which therefore must outlive the panel.
    hides("隐藏地图", [all = &engine] { turn(all->rootmap); });
    hides("隐藏人物", [all = &engine] { turn(all->root3d); });
    hides("隐藏效果", [all = &engine] { turn(all->eff3d), turn(all->eff3d0); });
    hides("隐藏ui", [all = &engine] { turn(all->ui), turn(all->screen); });
    button(ServerConfig::effect);

    add<Stats>().x(200);
    auto& log = add<LogField>();
    log.x(200), log.y(260);
    log.setSize(700, 300);
}

// Each click inverts the present state, so a second one shows the layer again.
void MobileDebugPanel::turn(Layer& layer) { layer.node->visible(!layer.node->visible()); }

#include "features/dungeons/tower/FloorCleared.h"

#include "gamedata/ErrorUtil.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "session/hud/NpcPkdaojishi.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

FloorCleared::FloorCleared(std::string_view document) : tongtianta_guoguanUI(document) {
    award_.targetObj(0, width());
    click(but_1, [this] { choose(true); });
    click(but_2, [this] { choose(false); });
    left_.overHandler(then([this] { choose(static_cast<bool>(over_.next)); }));
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        if (!MapUtil::isTower(scene)) isOver_ = true, close();
    });
}

void FloorCleared::begin(const FloorOver& over) {
    session<NpcPkdaojishi>().close();
    lab_1.fillIn(over.lvl);
    showIf(static_cast<bool>(over.next), but_1);
    setAwaditem(award_, over.brought["award_item"], over.brought["award_num"], false);
    over_ = over, isOver_ = false;
    left_.start(over.seconds);
}

void FloorCleared::close(const std::string& type) {
    if (!isOver_) return;
    left_.stop();
    tongtianta_guoguanUI::close(type);
}

void FloorCleared::showLeft(int64_t seconds) {
    over_.next ? wenzi.fillIn(seconds) : wenzi.text(std::to_string(seconds) + "秒后离开");
}

void FloorCleared::choose(bool isNext) {
    isOver_ = true;
    close("guanbi");
    (isNext ? over_.next : over_.exit)();
}

namespace {

struct DaoJiShiView : FloorCleared {
    void show() override {
        constexpr int32_t isCleared = 215247;
        popup();
        auto* over = std::any_cast<FloorOver>(&tag);
        if (!over) return;
        begin(*over);
        lab_1.text(language(isCleared, over->lvl));
    }
};

const Registered<DaoJiShiView> countdown(MenuParams::DAOJISHI);

}  // namespace

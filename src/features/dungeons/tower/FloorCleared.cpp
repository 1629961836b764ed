#include "features/dungeons/tower/FloorCleared.h"

#include "gamedata/ErrorUtil.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "session/hud/NpcPkdaojishi.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

FloorCleared::FloorCleared(std::string_view document) : tongtianta_guoguanUI(document) {
    award_.setPosition(0, item1.y());
    award_.targetObj(0, width());
    for (Image* place : item) place->removeSelf();
    click(but_1, [this] { choose(true); });
    click(but_2, [this] { choose(false); });
    left_.overHandler(then([this] { choose(hasNext_); }));
    addEvent(Events::minmapChangeid, [this](int32_t scene) {
        if (!MapUtil::isTower(scene)) isOver_ = true, close();
    });
}

void FloorCleared::begin(const std::string& title, const Value& brought, bool hasNext, int seconds) {
    session<NpcPkdaojishi>().close();
    lab_1.text(title);
    showIf(hasNext, but_1);
    setAwaditem(award_, brought["award_item"], brought["award_num"], false);
    hasNext_ = hasNext, isOver_ = false;
    left_.start(seconds);
}

void FloorCleared::close(const std::string& type) {
    if (!isOver_) return;
    left_.stop();
    tongtianta_guoguanUI::close(type);
}

void FloorCleared::showLeft(int64_t seconds) {
    wenzi.text(fillIn(hasNext_ ? onward_ : "{0}秒后离开", {std::to_string(seconds)}));
}

void FloorCleared::choose(bool isNext) {
    isOver_ = true;
    close("guanbi");
    if (isNext) next();
    else leave();
}

namespace {

constexpr int32_t isCleared = 215247;

class DaoJiShiView : public FloorCleared {
public:
    void show() override {
        popup();
        auto* over = std::any_cast<FloorOver>(&tag);
        if (!over) return;
        over_ = *over;
        begin(language(isCleared, over_.lvl), over_.brought, static_cast<bool>(over_.next), over_.seconds);
    }

private:
    void next() override { over_.next(); }
    void leave() override { over_.exit(); }
    FloorOver over_;
};

const Registered<DaoJiShiView> countdown(MenuParams::DAOJISHI);

}  // namespace

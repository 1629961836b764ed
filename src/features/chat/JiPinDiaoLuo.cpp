#include "features/chat/JiPinDiaoLuo.h"

#include "base/text.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "jipindiaoluoUI.h"
#include "screens/panels/room.h"
#include "screens/Watcher.h"
#include "screens/widgets/Basebox.h"
#include "script/Offer.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"

namespace {

constexpr int seconds = 11;

class JiPinDiaoLuo : public jipindiaoluoUI {
public:
    JiPinDiaoLuo() {
        popupCenter(false);
        follow(*this, [] { return session<GameStatic>().isUnfolded; }).tell([this](bool) { goToCorner(); });
        closeOther = false;
        slot_.scale(.75);
        lab_wanjia.color(0x00FF00);
        for (Image* plate : {&mingzidi, &bossdi, &zhuangbeikuang}) plate->mouseEnabled = false;
        click(di, &JiPinDiaoLuo::slideAway);
    }
    void showData(const std::string& player, const std::string& scene, const std::string& monster, int32_t cid) {
        const Value& row = table("item")[cid];
        if (denglu.selected() || row.isNull()) return;
        lab_wanjia.text(player);
        lab_boss.text(monster);
        lab_name5.fillIn(scene);
        slot_.show(cid);
        lab_zhuangbei.text(row.s("name"));
        lab_zhuangbei.color(ColorUtil::getStrByColor(row.i("color")));
        if (isPopup()) stay();
        else comeIn();
        doOnce(seconds * 1000, &JiPinDiaoLuo::wasRead);
    }

    void closeChannel() {
        denglu.selected(false);
        clearTimer(&JiPinDiaoLuo::wasRead);
        close(slid);
    }
    // It goes by itself, whatever the player does meanwhile.
    void close(const std::string& type = {}) override {
        if (type == slid) jipindiaoluoUI::close(type);
    }

private:
    static constexpr const char* slid = "slid";

    // Beside the clock and the buttons below it, and below the rows of activities.
    void goToCorner() {
        UILayout::layout(*this, {Anchor::Far, Anchor::Near, 355, session<GameStatic>().isUnfolded ? 384. : 104.});
    }
    void comeIn() {
        show();
        DialogManager::current().toBottom(*this);  // the cross of a window stays in reach
        goToCorner();
        scrollRect({0, 0, width(), 0});
        doFrameLoop(1, &JiPinDiaoLuo::unroll);
    }
    void unroll() {
        constexpr int frames = 36;
        Rectangle& seen = *scrollRect();
        seen.height = std::min(seen.height + height() / frames, height());
        if (seen.height == height()) clearTimer(&JiPinDiaoLuo::unroll);
    }
    // Also when it was on its way out.
    void stay() {
        Tween::stop(*this);
        goToCorner();
    }
    // What lay below the result of a fight is read behind it.
    void wasRead() {
        if (hasRoom(*this)) slideAway();
        else doOnce(seconds * 1000, &JiPinDiaoLuo::wasRead);
    }
    void slideAway() {
        clearTimer(&JiPinDiaoLuo::wasRead);
        Taps::leaves(*this);
        Tween::to(*this, 0.2, {.x = StageObj::stageWidth()}, then([this] { close(slid); }));
    }

    Basebox& slot_ = addOver<Basebox>(item);
};

}  // namespace

void showRareDrop(const std::string& player, const std::string& scene, const std::string& monster, int32_t item) {
    session<JiPinDiaoLuo>().showData(player, scene, monster, item);
}

static const Offer<&JiPinDiaoLuo::closeChannel> closeChannel;
static const OfferAs dropOfScripts("JiPinDiaoLuo.showData", [](Value told) {
    showRareDrop(told.s("pname"), told.s("sname"), told.s("mname"), told.i("icid"));
});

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

constexpr int secondsToRead = 11;

// The small window for a rare drop (极品掉落). It slides away by itself.
class JiPinDiaoLuo : public jipindiaoluoUI {
public:
    JiPinDiaoLuo() {
        popupCenter(false);
        follow(*this, [] { return session<GameStatic>().isUnfolded; }).tell([this](bool) { goToCorner(); });
        closeOther = false;
        slot_.scale(.75);
        playerLabel.color(0x00FF00);
        for (Image* plate : {&playerPlate, &monsterPlate, &itemPlate}) plate->mouseEnabled = false;
        click(backgroundImage, &JiPinDiaoLuo::slideAway);
    }
    // Shows which player has got which item, from which monster and in which scene. `cid` is the item's catalogue id.
    void showData(const std::string& player, const std::string& scene, const std::string& monster, int32_t cid) {
        const Value& row = table("item")[cid];
        bool isMuted = muteCheck.selected();
        if (isMuted || row.isNull()) return;
        playerLabel.text(player);
        monsterLabel.text(monster);
        sceneLabel.fillIn(scene);
        slot_.show(cid);
        itemLabel.text(row.s("name"));
        itemLabel.color(ColorUtil::getStrByColor(row.i("color")));
        if (isPopup()) cancelSliding();
        else unrollWindow();
        doOnce(secondsToRead * 1000, &JiPinDiaoLuo::slideAwayIfSeen);
    }

    void closeChannel() {
        muteCheck.selected(false);
        clearTimer(&JiPinDiaoLuo::slideAwayIfSeen);
        close(slid);
    }
    // The window closes only after it has slid away. It ignores all other requests, such as closing all open windows.
    void close(const std::string& type = {}) override {
        if (type == slid) jipindiaoluoUI::close(type);
    }

private:
    static constexpr const char* slid = "slid";

    // Places the window below the buttons of activities. If the player has unfolded them, there are more rows.
    void goToCorner() {
        constexpr double fromRight = 355, belowFolded = 104, belowUnfolded = 384;
        double top = session<GameStatic>().isUnfolded ? belowUnfolded : belowFolded;
        UILayout::layout(*this, {Anchor::Far, Anchor::Near, fromRight, top});
    }
    void unrollWindow() {
        show();
        DialogManager::current().toBottom(*this);  // so that it doesn't cover the close button of another window
        goToCorner();
        scrollRect({0, 0, width(), 0});
        doFrameLoop(1, &JiPinDiaoLuo::unroll);
    }
    void unroll() {
        constexpr int frames = 36;
        Rectangle& visiblePart = *scrollRect();
        visiblePart.height = std::min(visiblePart.height + height() / frames, height());
        if (visiblePart.height == height()) clearTimer(&JiPinDiaoLuo::unroll);
    }
    // The window may be sliding away while the next drop arrives. Then it comes back.
    void cancelSliding() {
        Tween::stop(*this);
        goToCorner();
    }
    // While something else covers the window, it stays, so that the player can still read it afterwards.
    void slideAwayIfSeen() {
        if (hasRoom(*this)) slideAway();
        else doOnce(secondsToRead * 1000, &JiPinDiaoLuo::slideAwayIfSeen);
    }
    void slideAway() {
        clearTimer(&JiPinDiaoLuo::slideAwayIfSeen);
        Taps::leaves(*this);
        Tween::to(*this, 0.2, {.x = StageObj::stageWidth()}, then([this] { close(slid); }));
    }

    Basebox& slot_ = addOver<Basebox>(itemPlace);
};

}  // namespace

void showRareDrop(const std::string& player, const std::string& scene, const std::string& monster, int32_t item) {
    session<JiPinDiaoLuo>().showData(player, scene, monster, item);
}

static const Offer<&JiPinDiaoLuo::closeChannel> closeChannel;
static const OfferAs dropOfScripts("JiPinDiaoLuo.showData", [](Value drop) {
    showRareDrop(drop.s("pname"), drop.s("sname"), drop.s("mname"), drop.i("icid"));
});

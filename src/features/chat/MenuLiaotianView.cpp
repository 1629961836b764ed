#include "features/chat/ChatText.h"
#include "features/chat/ChatUtil.h"
#include "features/chat/events.h"
#include "features/chat/Speaking.h"
#include "liaotian_xia_listUI.h"
#include "liaotian_xiaUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "session/hud/events.h"
#include "velm/Taps.h"
#include "velm/UIMouseMgr.h"
#include "world/events.h"
#include "world/map/MapSprite.h"
#include "world/notices/events.h"

namespace {

constexpr int longPress = 500;

// The strip on the main screen: the newest line, and a button to speak.
class MenuLiaotianView : public liaotian_xiaUI {
public:
    MenuLiaotianView() {
        lab_name.removeSelf();
        btn_liaotian.scaleEffect = false;
        ChatObjVO hint;
        hint.type = ChatObjVO::World;
        hint.cont = language(101890);
        showLine(hint);
        click(btn_liaotian, [] { SendEvent(Events::s_liaotianshow_bool); });
        listen(btn_yuying, UIEvent::mouseDown, &MenuLiaotianView::press);
        listen(btn_yuying, UIEvent::mouseUp, &MenuLiaotianView::release);
        listen(btn_yuying, UIEvent::rollOut, &MenuLiaotianView::leave);
        addEvent(Events::MobileZhuKongChat, &MenuLiaotianView::showLine);
        addEvent(Events::minmapChangeid, [this](int32_t) {
            if (line_ && line_->line().type >= ChatObjVO::Camp && !ChatUtil::isShowZhen()) line_->removeSelf();
        });
        addEvent(Events::deleteChatByName, [this](const std::string& name) {
            if (line_ && line_->line().sendName == name) line_->removeSelf();
        });
        addEvent(Events::channa_updatachose, [this](int32_t channel, const std::string& skin) {
            selectType_ = channel;
            btn_yuying.skin(skin);
        });
        follow(*this, &WalkGuard::isHeld).tell([this](bool walks) {
            alpha(walks ? .3 : 1);  // the stick lies over it
        });
    }

    // What leaves the screen under the finger is let go.
    void removedFromStage() override {
        isTap_ = false;
        release();
    }
    // The window holds the link to the chat's server, also while nobody looks at it.
    void start() override { UIopenManager::Open({.type = "mobileChat", .action = MenuParams::CLOSE}); }

private:
    void showLine(const ChatObjVO& line) {
        if (line_) line_->removeSelf();
        line_ = make<ChatText>(std::make_shared<const ChatObjVO>(line), lab_name.width(), false);
        line_->setPosition(lab_name.x(), lab_name.y());
        line_->mouseChildren = false;
        addChild(line_);
    }
    void press(const UIMouseEvent& touch) {
        isHeld_ = false;
        isTap_ = UIMouseMgr::isTap(touch.touchPointID);
        doOnce(longPress, &MenuLiaotianView::speak);
    }
    void speak() {
        isTap_ = false;
        isHeld_ = session<Speaking>().press(selectType_);
        if (isHeld_) SendEvent(Events::chat_btnyinevent, "mouseDown");
    }
    void release() {
        clearTimer(&MenuLiaotianView::speak);
        if (std::exchange(isHeld_, false)) {
            session<Speaking>().release();
            SendEvent(Events::chat_btnyinevent, "mouseUp");
        } else if (std::exchange(isTap_, false)) {
            Taps::appeared(btn_yuying);
            SendEvent(Events::channa_updata, true);
        }
    }
    void leave() {
        clearTimer(&MenuLiaotianView::speak);
        isTap_ = false;
        if (std::exchange(isHeld_, false)) {
            session<Speaking>().leave();
            SendEvent(Events::chat_btnyinevent, "mouseOut");
        }
    }

    std::shared_ptr<ChatText> line_;
    int32_t selectType_ = ChatObjVO::World;
    bool isTap_ = false, isHeld_ = false;
};

// The channel for what is spoken there.
struct MliaotianList : liaotian_xia_listUI {
    MliaotianList() {
        click(btn_sj, [this] { choose(ChatObjVO::World, btn_sj); });
        click(btn_zd, [this] { choose(ChatObjVO::Team, btn_zd); });
        click(btn_hh, [this] { choose(ChatObjVO::Guild, btn_hh); });
    }
    void choose(int32_t channel, const UIButton& button) {
        if (!Speaking::checkChannel(channel)) return;
        SendEvent(Events::channa_updatachose, channel, button.skin());
        SendEvent(Events::channa_updata, false);
    }
};

const Registered<MenuLiaotianView, MliaotianList> strip;

}  // namespace

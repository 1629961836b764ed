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

constexpr int longPress = 500;  // milliseconds

// The strip of the chat on the main screen. It shows the newest line, and has a button for voice messages: while the
// player holds it, he speaks, and a short tap opens the menu of channels.
class MenuLiaotianView : public liaotian_xiaUI {
public:
    MenuLiaotianView() {
        lineLabel.removeSelf();  // it only marks the place of the line
        showHint();
        openButton.scaleEffect = false;
        click(openButton, [] { SendEvent(Events::s_liaotianshow_bool); });  // opens the chat window
        listen(voiceButton, UIEvent::mouseDown, &MenuLiaotianView::press);
        listen(voiceButton, UIEvent::mouseUp, &MenuLiaotianView::release);
        listen(voiceButton, UIEvent::rollOut, &MenuLiaotianView::cancel);
        addEvent(Events::MobileZhuKongChat, &MenuLiaotianView::showLine);
        // The player has chosen the channel for his voice messages.
        addEvent(Events::channa_updatachose, [this](int32_t channel, const std::string& skin) {
            channel_ = channel;
            voiceButton.skin(skin);
        });
        removeOutdatedLines();
        follow(*this, &WalkGuard::isHeld).tell([this](bool isWalking) {
            alpha(isWalking ? .3 : 1);  // the virtual stick for walking lies over the strip
        });
    }

    // If the player is speaking, the message ends here: the button can't be released any more.
    void removedFromStage() override {
        isTap_ = false;
        release();
    }
    // Creates the chat window without showing it, because the window has the connection to the chat server.
    void start() override { UIopenManager::Open({.type = "mobileChat", .action = MenuParams::CLOSE}); }

private:
    // Before the first line arrives, the strip tells the player that he can tap it to chat.
    void showHint() {
        constexpr int32_t tapToChat = 101890;
        ChatObjVO hint;
        hint.type = ChatObjVO::World;
        hint.cont = language(tapToChat);
        showLine(hint);
    }
    // A line disappears when its speaker was banned from the chat, and a line of a camp when the player leaves the
    // scene with the camps.
    void removeOutdatedLines() {
        addEvent(Events::minmapChangeid, [this](int32_t) {
            bool isFromCamp = line_ && line_->line().type >= ChatObjVO::Camp;
            if (isFromCamp && !ChatUtil::isShowZhen()) line_->removeSelf();
        });
        addEvent(Events::deleteChatByName, [this](const std::string& name) {
            if (line_ && line_->line().sendName == name) line_->removeSelf();
        });
    }
    void showLine(const ChatObjVO& line) {
        if (line_) line_->removeSelf();
        line_ = make<ChatText>(std::make_shared<const ChatObjVO>(line), lineLabel.width(), false);
        line_->setPosition(lineLabel.x(), lineLabel.y());
        line_->mouseChildren = false;
        addChild(line_);
    }
    void press(const UIMouseEvent& touch) {
        isSpeaking_ = false;
        isTap_ = UIMouseMgr::isTap(touch.touchPointID);
        doOnce(longPress, &MenuLiaotianView::speak);
    }
    void speak() {
        isTap_ = false;
        isSpeaking_ = session<Speaking>().press(channel_);
        if (isSpeaking_) SendEvent(Events::chat_btnyinevent, "mouseDown");
    }
    // The finger was lifted: sends the message, or opens the menu of channels after a short tap.
    void release() {
        clearTimer(&MenuLiaotianView::speak);
        bool wasSpeaking = std::exchange(isSpeaking_, false);
        if (wasSpeaking) {
            session<Speaking>().release();
            SendEvent(Events::chat_btnyinevent, "mouseUp");
            return;
        }
        bool wasTap = std::exchange(isTap_, false);
        if (wasTap) {
            Taps::appeared(voiceButton);
            SendEvent(Events::channa_updata, true);
        }
    }
    // The finger has left the button: the message isn't sent.
    void cancel() {
        clearTimer(&MenuLiaotianView::speak);
        isTap_ = false;
        bool wasSpeaking = std::exchange(isSpeaking_, false);
        if (!wasSpeaking) return;
        session<Speaking>().leave();
        SendEvent(Events::chat_btnyinevent, "mouseOut");
    }

    std::shared_ptr<ChatText> line_;
    int32_t channel_ = ChatObjVO::World;  // for voice messages
    bool isTap_ = false;                  // the finger is on the button, and so far this can be a short tap
    bool isSpeaking_ = false;
};

// The menu in which the player chooses the channel for his voice messages.
struct MliaotianList : liaotian_xia_listUI {
    MliaotianList() {
        click(worldButton, [this] { choose(ChatObjVO::World, worldButton); });
        click(teamButton, [this] { choose(ChatObjVO::Team, teamButton); });
        click(guildButton, [this] { choose(ChatObjVO::Guild, guildButton); });
    }
    void choose(int32_t channel, const UIButton& button) {
        if (!Speaking::checkChannel(channel)) return;
        SendEvent(Events::channa_updatachose, channel, button.skin());
        SendEvent(Events::channa_updata, false);
    }
};

const Registered<MenuLiaotianView, MliaotianList> strip;

}  // namespace

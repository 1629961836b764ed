#include "features/chat/Speaking.h"

#include "features/chat/ChatControl.h"
#include "features/chat/ChatUtil.h"
#include "features/chat/ChatVoice.h"
#include "features/chat/events.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/Column.h"
#include "screens/widgets/UserGNControl.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "yuyin_luyinUI.h"

namespace {

// The hint that the player sees while he speaks: how to send the message and how to cancel it.
struct LuYinTiShiView : yuyin_luyinUI {
    void show() {
        standInColumn(*this, Rank::Bar, Anchor::Far, 200 - height());
        App::dialog->getTopBox().addChild(self());
    }
};
const Registered<LuYinTiShiView> luYinTiShiView;

}  // namespace

// To speak to the guild or to the team, the player has to be in one. Everybody can use the other channels.
bool Speaking::checkChannel(int32_t channel) {
    if (UserGNControl::refusesSpeech()) return false;
    if (channel == ChatObjVO::Guild && !myself().familyId) {
        constexpr int32_t notInGuild = 101925;
        alertLanguage(notInGuild);
        return false;
    }
    if (channel == ChatObjVO::Team && myself().teamKind <= 0) {
        Alert("当前没有队伍");
        return false;
    }
    return true;
}

// Whether a voice message can be sent now, to the partner or on the channel. If not, the player is told why.
static bool checkMessage(int32_t channel, const std::string& partner) {
    if (channel == ChatObjVO::Private && partner.empty()) {
        constexpr int32_t choosePartner = 101922;
        alertLanguage(choosePartner);
        return false;
    }
    if (!ChatControl::isHeard(channel)) {
        alertLanguage(ChatControl::linkLost);
        return false;
    }
    return channel != ChatObjVO::World || ChatUtil::meliaotime(channel, Aloud);  // the world needs a pause in between
}

bool Speaking::press(int32_t channel, const std::string& partner) {
    if (hint_) return true;  // it has begun already
    if (!checkChannel(channel) || !checkMessage(channel, partner)) return false;
    channel_ = channel;
    partner_ = partner;
    auto hint = makeObject<LuYinTiShiView>();
    hint->show();
    hint_ = hint;
    constexpr int longerThanATap = 100;  // milliseconds
    doOnce(longerThanATap, &Speaking::record);
    return true;
}

void Speaking::record() {
    if (!session<ChatVoice>().startRecord()) {
        endPress();
        Alert("没有可以使用的麦克风");
    }
}

// Hides the hint. Returns false when no button was held.
bool Speaking::endPress() {
    clearTimer(&Speaking::record);
    isHangHui = 0;
    if (!hint_) return false;
    auto hint = std::exchange(hint_, {});
    hint->removeSelf();
    return true;
}

void Speaking::release() {
    bool wasHeld = endPress();
    if (!wasHeld || !session<ChatVoice>().isRecord()) return;
    ++lastMessage_;
    ChatObjVO& message = unstored_[lastMessage_];
    message.type = channel_;
    message.otherName = partner_;
    session<ChatVoice>().stopRecord(then([this, number = lastMessage_](const std::string& url, double milliseconds) {
        sendStored(number, url, milliseconds);
    }));
}

void Speaking::leave() {
    if (!endPress()) return;
    if (session<ChatVoice>().isRecord()) Alert("取消发送语音");
    session<ChatVoice>().cancelRecord();
}

void Speaking::sendStored(int64_t number, const std::string& url, double milliseconds) {
    ChatObjVO message = std::move(unstored_[number]);
    unstored_.erase(number);
    if (url.empty()) return Alert("语音没有发送成功，请再说一次");
    message.cont = ChatUtil::voiceText(url, milliseconds);
    SendEvent(Events::spoken, message);
}

// For scripts.
static const Offer<&LuYinTiShiView::show> showHint;
static const Offer<&Speaking::isHangHui> channelOfScript("GameStatic");
static const OfferAs setChannel("GameStatic.isHangHui=", [](int32_t channel) {
    session<Speaking>().isHangHui = channel >= ChatObjVO::World && channel <= ChatObjVO::Team ? channel : 0;
});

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

// What he sees while he speaks.
struct LuYinTiShiView : yuyin_luyinUI {
    void show() {
        standInColumn(*this, Rank::Bar, Anchor::Far, 200 - height());
        App::dialog->getTopBox().addChild(self());
    }
};
const Registered<LuYinTiShiView> luYinTiShiView;

}  // namespace

bool Speaking::checkChannel(int32_t channel) {
    if (UserGNControl::refusesSpeech()) return false;
    if (channel == ChatObjVO::Guild && !myself().familyId) {
        alertLanguage(101925);
        return false;
    }
    if (channel == ChatObjVO::Team && myself().teamKind <= 0) {
        Alert("当前没有队伍");
        return false;
    }
    return true;
}

bool Speaking::press(int32_t channel, const std::string& partner) {
    if (sign_) return true;
    if (!checkChannel(channel)) return false;
    if (channel == ChatObjVO::Private && partner.empty()) {
        alertLanguage(101922);
        return false;
    }
    if (!ChatControl::isHeard(channel)) {
        alertLanguage(ChatControl::linkLost);
        return false;
    }
    if (channel == ChatObjVO::World && !ChatUtil::meliaotime(channel, Aloud)) return false;
    channel_ = channel;
    partner_ = partner;
    auto sign = makeObject<LuYinTiShiView>();
    sign->show();
    sign_ = sign;
    constexpr int longerThanATap = 100;
    doOnce(longerThanATap, &Speaking::record);
    return true;
}

void Speaking::record() {
    if (!session<ChatVoice>().startRecord()) {
        letGo();
        Alert("没有可以使用的麦克风");
    }
}

// False when nobody has pressed it.
bool Speaking::letGo() {
    clearTimer(&Speaking::record);
    isHangHui = 0;
    auto sign = std::exchange(sign_, {});
    if (sign) sign->removeSelf();
    return sign != nullptr;
}

void Speaking::release() {
    if (!letGo() || !session<ChatVoice>().isRecord()) return;
    ChatObjVO& said = said_[++last_];
    said.type = channel_;
    said.otherName = partner_;
    session<ChatVoice>().stopRecord(then(
        [this, message = last_](const std::string& url, double milliseconds) { stored(message, url, milliseconds); }));
}

void Speaking::leave() {
    if (!letGo()) return;
    if (session<ChatVoice>().isRecord()) Alert("取消发送语音");
    session<ChatVoice>().cancelRecord();
}

void Speaking::stored(int64_t message, const std::string& url, double milliseconds) {
    ChatObjVO said = std::move(said_[message]);
    said_.erase(message);
    if (url.empty()) return Alert("语音没有发送成功，请再说一次");
    said.cont = ChatUtil::voiceText(url, milliseconds);
    SendEvent(Events::spoken, said);
}

static const Offer<&LuYinTiShiView::show> signOfTheirs;
static const Offer<&Speaking::isHangHui> chosen("GameStatic");
static const OfferAs choose("GameStatic.isHangHui=", [](int32_t channel) {
    session<Speaking>().isHangHui = channel >= ChatObjVO::World && channel <= ChatObjVO::Team ? channel : 0;
});

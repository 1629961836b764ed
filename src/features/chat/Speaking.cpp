#include "features/chat/Speaking.h"

#include "features/chat/ChatUtil.h"
#include "features/chat/ChatVoice.h"
#include "features/chat/events.h"
#include "screens/Column.h"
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

void Speaking::press(int32_t channel, const std::string& partner) {
    if (isSending_ || sign_) return;
    if (channel == ChatObjVO::World && !ChatUtil::meliaotime(channel, Aloud)) return;
    said_.type = channel, said_.otherName = partner;
    auto sign = makeObject<LuYinTiShiView>();
    sign->show();
    sign_ = sign;
    constexpr int longerThanATap = 100;
    doOnce(longerThanATap, &Speaking::record);
}

void Speaking::record() { session<ChatVoice>().startRecord(); }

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
    isSending_ = true;
    session<ChatVoice>().stopRecord(then(&Speaking::stored));
}

void Speaking::leave() {
    if (!letGo()) return;
    if (session<ChatVoice>().isRecord()) Alert("取消发送语音");
    session<ChatVoice>().cancelRecord();
}

void Speaking::stored(const std::string& url, double milliseconds) {
    isSending_ = false;
    if (url.empty()) return;
    said_.cont = ChatUtil::voiceText(url, milliseconds);
    SendEvent(Events::spoken, said_);
}

static const Offer<&LuYinTiShiView::show> signOfTheirs;
static const Offer<&Speaking::isHangHui> chosen("GameStatic");
static const OfferAs choose("GameStatic.isHangHui=", [](int32_t channel) {
    session<Speaking>().isHangHui = channel >= ChatObjVO::World && channel <= ChatObjVO::Team ? channel : 0;
});

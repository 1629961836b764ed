#include "bangdingshouji_xiaoUI.h"
#include "bangdingshoujiUI.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "features/welfare/phone/events.h"
#include "platform/Http.h"
#include "platform/HTTPParser.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

// Decodes a text in base64. Other characters are ignored.
std::string fromBase64(std::string_view text) {
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string bytes;
    uint32_t buffer = 0;
    int bits = 0;  // the number of bits in the buffer that aren't in the result yet
    for (char letter : text) {
        size_t value = alphabet.find(letter);
        if (value == alphabet.npos) continue;
        buffer = buffer << 6 | static_cast<uint32_t>(value);
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        bytes += static_cast<char>(buffer >> bits & 0xFF);
    }
    return bytes;
}

// Reads an answer of the account server. The server combines each byte with a fixed number, which is in the
// configuration.
Value answerIn(const std::string& body) {
    std::string text = fromBase64(urlDecode(body));
    for (char& byte : text) byte = static_cast<char>(byte ^ MobileConfig::config.i("accountveil"));
    return parseJson(text).value_or(Value());
}
bool isDone(const Value& answer) { return answer.i("code") == 1; }

// Sends a request to the account server. `phone` has the fields with the phone number, and is null for requests without
// one.
void ask(const char* action, const Value& phone, const Callback& answered) {
    if (ServerConfig::userID.empty()) return;
    const Value& config = MobileConfig::config;
    Value query = Value::object({{"ac", action}});
    for (const Value::Field& field : phone.fields()) query.set(field.name(), field.value);
    query.set("userid", ServerConfig::userID);
    query.set("appid", MobileConfig::appid());
    constexpr int32_t phoneRequest = 20;
    if (!phone.isNull()) query.set("type", phoneRequest);
    Http::send({.url = config.s("accountserver", config.s("server")) + "sdkapi.php", .query = query}, answered);
}

// The window in which the player binds his phone to his account. He gets a code on the phone and enters it here.
class ShoujiBangDingAlert : public bangdingshouji_xiaoUI {
public:
    ShoujiBangDingAlert() {
        closeOther = false;
        phoneInput.restrict("0-9");
        for (TextInput* input : {&phoneInput, &codeInput})
            listen(*input, UIEvent::focusIn, [input] { input->text(""); });
        click(sendCodeButton, &ShoujiBangDingAlert::askForCode);
        click(bindButton, [this] {
            Value request = phone();
            request.set("code", codeInput.text());
            ask("bindaccount", request, then(&ShoujiBangDingAlert::finish));
        });
    }

private:
    Value phone() const { return Value::object({{"username", phoneInput.text()}, {"email", phoneInput.text()}}); }
    void askForCode() {
        constexpr int secondsToNextCode = 60;
        ask("checkcode", phone(), then(&ShoujiBangDingAlert::showSent));
        waitingTime_.start(secondsToNextCode);
    }
    void showSent(const HttpAnswer& answer) {
        if (!answer.ok()) return Alert("获取服务器列表失败,请重试");
        Value result = answerIn(answer.body);
        Alert(isDone(result) ? "验证码已发送" : result.s("msg", "发送失败"));
    }
    void showWaitingTime(int64_t seconds) {
        sendCodeButton.label(seconds ? "等待中(" + std::to_string(seconds) + ")" : usualLabel_);
        sendCodeButton.disabled(seconds > 0);
    }
    void finish(const HttpAnswer& answer) {
        Value result = answerIn(answer.body);
        if (!isDone(result)) return Alert(result.s("msg", "验证失败"));
        Alert("验证成功");
        SendEvent(Events::yanzhengchenggong);
        close("ok");
    }

    const std::string usualLabel_ = sendCodeButton.label();
    Countdown waitingTime_{then(&ShoujiBangDingAlert::showWaitingTime)};
};

// Asks the account server whether a phone is bound to the player's account.
class PhoneBinding : public BaseControl {
public:
    PhoneBinding() { addEvent(Events::yanzhengchenggong, &PhoneBinding::start); }
    void start() override {
        ask("checkbind", {}, then([this](const HttpAnswer& answer) {
                if (!answer.ok()) return;
                isBound = isDone(answerIn(answer.body));
                SendEvent(Events::upzhuce_info_state);
            }));
    }
    bool isBound = false;
};

// The page with the reward for binding a phone.
class ShouJiBangDingView : public bangdingshoujiUI, public ActivityRowsPanel {
public:
    ShouJiBangDingView() {
        rewards_.targetObj(rewardsImage);
        click(bindButton, [] { session<ShoujiBangDingAlert>().show(); });
        addEvent(Events::upzhuce_info_state, &ShouJiBangDingView::showState);
    }
    // Sets the activity that the page shows, and asks the account server again whether a phone is bound, because the
    // player may have bound his phone outside of the game.
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        SendEvent(Events::yanzhengchenggong);
    }

private:
    void redraw() override {
        std::vector<ShownRow> todaysRows = rows();
        if (todaysRows.empty()) return;
        const Value& reward = todaysRows[0].data;
        setAwaditem(rewards_, reward["award_items"], reward["award_num"]);
        showState();
    }
    void showState() {
        bool isBound = session<PhoneBinding>().isBound;
        showIf(isBound, boundImage);
        showIf(!isBound, bindButton);
    }

    BaseBoxpanel& rewards_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 10});
};
const Controller<PhoneBinding> phoneControl;
const ActivityKind<ShouJiBangDingView> shouJiBangDingView(70);
const ActivityRule phoneRule(1022, nullptr, [] { return session<PhoneBinding>().isBound; });
const OfferAs isPhoneBound("XinHuoDongGanS.zhuceBoo", &PhoneBinding::isBound);

}  // namespace

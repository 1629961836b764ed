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

// Characters that don't belong there are passed over.
std::string fromBase64(std::string_view text) {
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string bytes;
    uint32_t held = 0;
    int bits = 0;
    for (char letter : text) {
        size_t value = alphabet.find(letter);
        if (value == alphabet.npos) continue;
        held = held << 6 | static_cast<uint32_t>(value);
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        bytes += static_cast<char>(held >> bits & 0xFF);
    }
    return bytes;
}

// The service that keeps the accounts veils its answers with a number of its own.
Value answerIn(const std::string& body) {
    std::string text = fromBase64(urlDecode(body));
    for (char& byte : text) byte = static_cast<char>(byte ^ MobileConfig::config.i("accountveil"));
    return parseJson(text).value_or(Value());
}
bool isDone(const Value& answer) { return answer.i("code") == 1; }

// `about` a phone, unless it is about the account only.
void ask(const char* action, const Value& about, const Callback& answered) {
    if (ServerConfig::userID.empty()) return;
    const Value& config = MobileConfig::config;
    Value query = Value::object({{"ac", action}});
    for (const Value::Field& field : about.fields()) query.set(field.name(), field.value);
    query.set("userid", ServerConfig::userID);
    query.set("appid", MobileConfig::appid());
    if (!about.isNull()) query.set("type", 20);
    Http::send({.url = config.s("accountserver", config.s("server")) + "sdkapi.php", .query = query}, answered);
}

// A code is sent to the phone, and whoever knows it has that phone.
class ShoujiBangDingAlert : public bangdingshouji_xiaoUI {
public:
    ShoujiBangDingAlert() {
        closeOther = false;
        text_num.restrict("0-9");
        for (TextInput* input : {&text_num, &text_num1}) listen(*input, UIEvent::focusIn, [input] { input->text(""); });
        click(btn_yanzhengma, &ShoujiBangDingAlert::askForCode);
        click(but_bangding, [this] {
            Value known = phone();
            known.set("code", text_num1.text());
            ask("bindaccount", known, then(&ShoujiBangDingAlert::bound));
        });
    }

private:
    Value phone() const { return Value::object({{"username", text_num.text()}, {"email", text_num.text()}}); }
    void askForCode() {
        constexpr int pause = 60;
        ask("checkcode", phone(), then([](const HttpAnswer& answer) {
                if (!answer.ok()) return Alert("获取服务器列表失败,请重试");
                Value result = answerIn(answer.body);
                Alert(isDone(result) ? "验证码已发送" : result.s("msg", "发送失败"));
            }));
        left_.start(pause);
    }
    void wait(int64_t seconds) {
        btn_yanzhengma.label(seconds ? "等待中(" + std::to_string(seconds) + ")" : label_);
        btn_yanzhengma.disabled(seconds > 0);
    }
    void bound(const HttpAnswer& answer) {
        Value result = answerIn(answer.body);
        if (!isDone(result)) return Alert(result.s("msg", "验证失败"));
        Alert("验证成功");
        SendEvent(Events::yanzhengchenggong);
        close("ok");
    }

    const std::string label_ = btn_yanzhengma.label();
    Countdown left_{then(&ShoujiBangDingAlert::wait)};
};

// The account's service knows whether it has a phone.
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

// A gift for whoever binds a phone to his account.
class ShouJiBangDingView : public bangdingshoujiUI, public ActivityRowsPanel {
public:
    ShouJiBangDingView() {
        awards_.targetObj(dagezi);
        click(btn_lingqu, [] { session<ShoujiBangDingAlert>().show(); });
        addEvent(Events::upzhuce_info_state, &ShouJiBangDingView::showState);
    }
    // He may have bound it elsewhere meanwhile.
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        SendEvent(Events::yanzhengchenggong);
    }

private:
    void redraw() override {
        std::vector<ShownRow> all = rows();
        if (all.empty()) return;
        setAwaditem(awards_, all[0].data["award_items"], all[0].data["award_num"]);
        showState();
    }
    void showState() {
        bool isBound = session<PhoneBinding>().isBound;
        showIf(isBound, yibangding);
        showIf(!isBound, btn_lingqu);
    }

    BaseBoxpanel& awards_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 10});
};
const Controller<PhoneBinding> phoneControl;
const ActivityKind<ShouJiBangDingView> shouJiBangDingView(70);
const ActivityRule phoneRule(1022, nullptr, [] { return session<PhoneBinding>().isBound; });
const OfferAs isPhoneBound("XinHuoDongGanS.zhuceBoo", &PhoneBinding::isBound);

}  // namespace

#include "base/text.h"
#include "combat/assist/events.h"
#include "config/GlobalConfig.h"
#include "features/character/password/events.h"
#include "features/character/password/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "mima_erjiUI.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "velm/Dialog.h"
#include "world/replication/updates.h"

#include <openssl/hmac.h>

namespace {

class SecondPassword : public BaseControl {
public:
    SecondPassword() {
        addEvent(Events::S_PassWordClearReset, [this] { con.Send(keepSecondPassword); });
        addEvent(Events::S_PassWordManage, &SecondPassword::manage);
        reply(secondPasswordState, *this, &SecondPassword::stateCame);
        reply(keepSecondPassword, [this] {
            stateCame({});
            UIopenManager::closeDialog("PassWordTwo");
            Alert(language(Texts::cancel) + language(21061));
        });
        reply({setSecondPassword, enterSecondPassword, clearSecondPassword},
              [] { UIopenManager::closeDialog("PassWordTwo"); });
        reply(secondPasswordNeeded,
              [this] { passWordStateData.state == PassWordState::Locked ? passWordLockHint() : open(1); });
    }

    bool isClearPassWord() const { return passWordStateData.state == PassWordState::None; }
    void passWordLockHint() const {
        constexpr int64_t minute = 60;
        int64_t left = GlobalConfig::daojishi(passWordStateData.time);
        Alert(language(21064, std::max<int64_t>((left + minute - 1) / minute, 0)));
    }
    // Whoever has come so far has something to protect.
    void offer() {  // to one who has none
        if (!isClearPassWord() || !takeTurn(Turn::Offer, then(&SecondPassword::offer))) return;
        HuiMangestAlert(language(21078), [] { UIopenManager::Open({"PassWordTwo", 0, MenuParams::OPEN}); });
    }
    // Nobody but the player knows it: what is sent and kept is a seal of it.
    void set(const std::string& password) { con.Send(setSecondPassword, seal(password)); }
    void enter(const std::string& password) { con.Send(enterSecondPassword, seal(password)); }
    void clear() { con.Send(clearSecondPassword); }
    PassWordState passWordStateData;

private:
    static std::string seal(const std::string& password) {
        const std::string own = std::to_string(myself().id);
        unsigned char seal[32];
        HMAC(EVP_sha256(), own.data(), static_cast<int>(own.size()),
             reinterpret_cast<const unsigned char*>(password.data()), password.size(), seal, nullptr);
        return base64(std::string(reinterpret_cast<char*>(seal), sizeof seal));
    }
    static void open(int32_t mode) {  // 0 to set one, 1 to enter it
        UIopenManager::Open({.type = "PassWordTwo", .index = mode, .action = MenuParams::OPEN, ._isCloseOther = false});
    }
    void manage() {  // what the settings offer, as things stand
        switch (passWordStateData.state) {
            case PassWordState::Locked: return passWordLockHint();
            case PassWordState::Clearing: return MyAlert(keeping);
            default: open(!isClearPassWord());
        }
    }
    static Asking keeping() {
        bool isClearing = session<SecondPassword>().passWordStateData.state == PassWordState::Clearing;
        return isClearing ? Asking{language(21077), Events::S_PassWordClearReset} : Asking();
    }
    // The player hears of it in time, if somebody else wants it gone, until that has ended. And who has been wrong too
    // often learns how long he has to wait: until then the right one wouldn't help him either.
    void stateCame(const PassWordState& now) {
        int32_t before = std::exchange(passWordStateData, now).state;
        if (now.state == PassWordState::Locked && UIopenManager::isOpen("PassWordTwo")) {
            UIopenManager::closeDialog("PassWordTwo");
            passWordLockHint();
        }
        if (before == now.state) return;
        if (now.state == PassWordState::Clearing) HuiMangestAlert(language(21069), {}, [] { MyAlert(keeping); });
        else if (Dialog* notice = shownHuiMangestAlert(); notice && before == PassWordState::Clearing) notice->close();
    }
};

const Controller<SecondPassword> secondPassword;
const Offer<&SecondPassword::passWordStateData, &SecondPassword::isClearPassWord, &SecondPassword::passWordLockHint>
    passwordForScripts("ShieldDataControl");
const OnInfo risen(20, [](PlayerData&, int32_t vip) {
    if (vip == table("zaxiang")["erjisuo"].i("value", -1)) session<SecondPassword>().offer();
});

// Six digits on keys of its own, so that no keyboard learns them.
struct PassWordTwo : mima_erjiUI {
    static constexpr size_t length = 6;
    std::string typed, first;  // a new one is typed twice

    PassWordTwo() {
        for (int64_t digit = 1; digit <= 10; ++digit) click(*jian_[digit - 1], [this, digit] { type(digit % 10); });
        click(btn_shanchu, [this] {
            if (!typed.empty()) typed.pop_back();
            showTyped();
        });
        click(btn_wangji,
              [this] { MyAlert("清除二级密码需要三天，确定吗？", [] { session<SecondPassword>().clear(); }); });
    }
    void startOver() override {
        typed.clear();
        first.clear();
    }
    void close(const std::string& type = {}) override {
        startOver();
        mima_erjiUI::close(type);
    }
    void opened() override {
        lab_tishi.text(index ? "请输入二级密码" : first.empty() ? "请设置六位数字密码" : "请再输入一次");
        btn_wangji.visible(index != 0);
        showTyped();
    }
    void showTyped() {
        for (size_t i = 0; i < length; ++i)
            dian_[i]->skin(i < typed.size() ? "png.comp.tipsxing" : "png.comp.tipsxinghui");
    }
    void type(int64_t digit) {
        if (typed.size() == length) return;
        typed += std::to_string(digit);
        showTyped();
        if (typed.size() == length) doOnce(150, &PassWordTwo::finish);
    }
    void finish() {
        if (typed.size() < length) return;  // he has thought better of it
        std::string password = std::exchange(typed, {});
        if (index) session<SecondPassword>().enter(password);
        else if (first.empty()) first = password;
        else {
            std::string typedBefore = std::exchange(first, {});
            if (typedBefore == password) session<SecondPassword>().set(password);
            else Alert("两次输入不一致");
        }
        opened();
    }
};

const Registered<PassWordTwo> passWordTwo("PassWordTwo");

}  // namespace

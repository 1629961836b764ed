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

// Keeps the state of the player's second password, and sends the commands that change it.
class SecondPassword : public BaseControl {
public:
    enum Mode : int32_t { SetNew, Enter };  // what the player does in the window; its `index`

    SecondPassword() {
        addEvent(Events::S_PassWordClearReset, [this] { con.Send(keepSecondPassword); });
        addEvent(Events::S_PassWordManage, &SecondPassword::manage);
        reply(secondPasswordState, *this, &SecondPassword::stateCame);
        // The request to clear the password has been cancelled.
        reply(keepSecondPassword, [this] {
            constexpr int32_t clearPassword = 21061;
            stateCame({});
            UIopenManager::closeDialog("PassWordTwo");
            Alert(language(Texts::cancel) + language(clearPassword));
        });
        reply({setSecondPassword, enterSecondPassword, clearSecondPassword},
              [] { UIopenManager::closeDialog("PassWordTwo"); });
        // The server needs the password before it carries out a command.
        reply(secondPasswordNeeded, [this] {
            if (passWordStateData.state == PassWordState::Locked) passWordLockHint();
            else open(Enter);
        });
    }

    bool isClearPassWord() const { return passWordStateData.state == PassWordState::None; }
    // Tells the player how many minutes he has to wait before he can enter the password again.
    void passWordLockHint() const {
        constexpr int32_t lockedForMinutes = 21064;
        constexpr int64_t minute = 60;
        int64_t secondsLeft = GlobalConfig::daojishi(passWordStateData.time);
        Alert(language(lockedForMinutes, std::max<int64_t>((secondsLeft + minute - 1) / minute, 0)));
    }
    // Suggests a second password to a player who has none. This happens at a high VIP level, because such a player has
    // much to lose.
    void offer() {
        constexpr int32_t suggestion = 21078;
        if (!isClearPassWord() || !takeTurn(Turn::Offer, then(&SecondPassword::offer))) return;
        HuiMangestAlert(language(suggestion), [] { UIopenManager::Open({"PassWordTwo", SetNew, MenuParams::OPEN}); });
    }
    void set(const std::string& password) { con.Send(setSecondPassword, hashOf(password)); }
    void enter(const std::string& password) { con.Send(enterSecondPassword, hashOf(password)); }
    void clear() { con.Send(clearSecondPassword); }
    PassWordState passWordStateData;

private:
    // The client sends only a hash, so that the server doesn't know the password. The id of the player is the key, so
    // that equal passwords of two players have different hashes.
    static std::string hashOf(const std::string& password) {
        const std::string key = std::to_string(myself().id);
        unsigned char hash[32];
        HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
             reinterpret_cast<const unsigned char*>(password.data()), password.size(), hash, nullptr);
        return base64(std::string(reinterpret_cast<char*>(hash), sizeof hash));
    }
    static void open(Mode mode) {
        UIopenManager::Open({.type = "PassWordTwo", .index = mode, .action = MenuParams::OPEN, ._isCloseOther = false});
    }
    // The button in the settings. What it does depends on the state of the password.
    void manage() {
        switch (passWordStateData.state) {
            case PassWordState::Locked: return passWordLockHint();
            case PassWordState::Clearing: return MyAlert(askToKeep);
            default: open(isClearPassWord() ? SetNew : Enter);
        }
    }
    static Asking askToKeep() {
        constexpr int32_t question = 21077;
        bool isClearing = session<SecondPassword>().passWordStateData.state == PassWordState::Clearing;
        return isClearing ? Asking{language(question), Events::S_PassWordClearReset} : Asking();
    }
    // When the password is going to be cleared, a notice tells the player, because somebody else may have asked for it.
    // The notice closes when the password is no longer going to be cleared. A locked password can't be entered, so its
    // window is closed and the player reads how long he has to wait.
    void stateCame(const PassWordState& newState) {
        constexpr int32_t clearingNotice = 21069;
        int32_t oldState = passWordStateData.state;
        passWordStateData = newState;
        if (newState.state == PassWordState::Locked && UIopenManager::isOpen("PassWordTwo")) {
            UIopenManager::closeDialog("PassWordTwo");
            passWordLockHint();
        }
        if (oldState == newState.state) return;
        if (newState.state == PassWordState::Clearing) {
            HuiMangestAlert(language(clearingNotice), {}, [] { MyAlert(askToKeep); });
        } else if (oldState == PassWordState::Clearing) {
            Dialog* notice = shownHuiMangestAlert();
            if (notice) notice->close();
        }
    }
};

const Controller<SecondPassword> secondPassword;
const Offer<&SecondPassword::passWordStateData, &SecondPassword::isClearPassWord, &SecondPassword::passWordLockHint>
    passwordForScripts("ShieldDataControl");
const OnInfo vipLevelChanged(20, [](PlayerData&, int32_t vipLevel) {
    int32_t offerLevel = table("zaxiang")["erjisuo"].i("value", -1);
    if (vipLevel == offerLevel) session<SecondPassword>().offer();
});

// The window in which the player enters his second password, or sets a new one. It has six digits. The window has its
// own keys, so that the keyboard of the phone can't record them.
struct PassWordTwo : mima_erjiUI {
    static constexpr size_t length = 6;
    std::string typed;
    std::string firstEntry;  // the player has to type a new password twice

    PassWordTwo() {
        for (int64_t digit = 1; digit <= 10; ++digit) click(*keyButton[digit - 1], [this, digit] { type(digit % 10); });
        click(deleteButton, [this] {
            if (!typed.empty()) typed.pop_back();
            showTyped();
        });
        click(forgottenButton,
              [this] { MyAlert("清除二级密码需要三天，确定吗？", [] { session<SecondPassword>().clear(); }); });
    }
    bool isNewPassword() const { return index == SecondPassword::SetNew; }
    void startOver() override {
        typed.clear();
        firstEntry.clear();
    }
    void close(const std::string& type = {}) override {
        startOver();
        mima_erjiUI::close(type);
    }
    void opened() override {
        if (!isNewPassword()) hintLabel.text("请输入二级密码");
        else if (firstEntry.empty()) hintLabel.text("请设置六位数字密码");
        else hintLabel.text("请再输入一次");
        forgottenButton.visible(!isNewPassword());
        showTyped();
    }
    void showTyped() {
        for (size_t i = 0; i < length; ++i)
            digitImage[i]->skin(i < typed.size() ? "png.comp.tipsxing" : "png.comp.tipsxinghui");
    }
    void type(int64_t digit) {
        constexpr int untilFinished = 150;  // milliseconds in which the player sees the last digit
        if (typed.size() == length) return;
        typed += std::to_string(digit);
        showTyped();
        if (typed.size() == length) doOnce(untilFinished, &PassWordTwo::finish);
    }
    void finish() {
        if (typed.size() < length) return;  // the player has deleted the last digit
        std::string password = std::exchange(typed, {});
        if (!isNewPassword()) session<SecondPassword>().enter(password);
        else if (firstEntry.empty()) firstEntry = password;
        else setIfEqual(std::exchange(firstEntry, {}), password);
        opened();
    }
    static void setIfEqual(const std::string& first, const std::string& second) {
        if (first == second) session<SecondPassword>().set(second);
        else Alert("两次输入不一致");
    }
};

const Registered<PassWordTwo> passWordTwo("PassWordTwo");

}  // namespace

/*
 * Tracks the state of the player's second password and turns server replies and events into
 * windows, alerts and commands. State messages go through stateCame, which stores them in
 * passWordStateData; manage, offer and the reply handlers then decide from that stored state what
 * to show. A password passes through seal before it is sent. The statics at the end register the
 * controller and call offer when the VIP level reaches a configured value.
 */
#include "features/character/password/SecondPassword.h"

#include "base/text.h"
#include "combat/assist/events.h"
#include "config/GlobalConfig.h"
#include "features/character/password/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "velm/Dialog.h"
#include "world/replication/updates.h"

#include <openssl/hmac.h>

SecondPassword::SecondPassword() {
    addEvent(Events::S_PassWordClearReset, [this] { con.Send(103412); });
    addEvent(Events::S_PassWordManage, &SecondPassword::manage);
    reply(503413, *this, &SecondPassword::stateCame);
    reply(503412, [this] {
        // This handler gets no state, so it is set by hand; otherwise manage would still treat the
        // password as being cleared.
        passWordStateData.state = PassWordState::Set;
        UIopenManager::closeDialog(MenuParams::PassWordTwo);
        Alert(language(Texts::cancel) + language(21061));
    });
    for (int32_t answer : {503410, 503411, 503414})
        reply(answer, [] { UIopenManager::closeDialog(MenuParams::PassWordTwo); });
    reply(800254, [this] { passWordStateData.state == PassWordState::Locked ? passWordLockHint() : open(1); });
}

void SecondPassword::open(int32_t mode) {
    UIopenManager::Open(
        {.type = MenuParams::PassWordTwo, .index = mode, .action = MenuParams::OPEN, .isCloseOther = false});
}

// Whoever has come so far has something to protect.
void SecondPassword::offer() {
    if (!isClearPassWord()) return;
    // The retry runs the whole method again, so a password set in the meantime ends the waiting.
    if (!isAtLeisure()) return doOnce(untilNextTurn, &SecondPassword::offer);
    HuiMangestAlert(language(21078), [] { UIopenManager::Open({MenuParams::PassWordTwo, 0, MenuParams::OPEN}); });
}

// The player hears of it in time, if somebody else wants it gone. And who has been wrong too often learns how long he
// has to wait: until then the right one wouldn't help him either.
void SecondPassword::stateCame(const PassWordState& now) {
    // Must be worked out before the old state is overwritten. A repeated Clearing message gives
    // false and shows no second notice.
    bool begins = now.state == PassWordState::Clearing && passWordStateData.state != now.state;
    passWordStateData = now;
    if (now.state == PassWordState::Locked && UIopenManager::isOpen(MenuParams::PassWordTwo)) {
        UIopenManager::closeDialog(MenuParams::PassWordTwo);
        passWordLockHint();
    }
    if (!begins) return;
    auto keep = [] {
        // The constructor's listener for this event sends the command 103412.
        SendEvent(Events::S_PassWordClearReset);
        if (Dialog* notice = shownHuiMangestAlert()) notice->close();
    };
    HuiMangestAlert(language(21069), {}, keep);
}

void SecondPassword::passWordLockHint() const {
    constexpr int64_t minute = 60;
    int64_t left = GlobalConfig::daojishi(passWordStateData.time);
    // Rounds up to whole minutes: 61 seconds give 120 / 60 = 2, and 0 seconds give 59 / 60 = 0.
    Alert(language(21064, std::max<int64_t>((left + minute - 1) / minute, 0)));
}

void SecondPassword::manage() {
    switch (passWordStateData.state) {
        case PassWordState::Locked: return passWordLockHint();
        case PassWordState::Clearing: return MyAlert(language(21077), {Events::S_PassWordClearReset});
        // False becomes 0 (set one), true becomes 1 (enter it).
        default: open(!isClearPassWord());
    }
}

std::string SecondPassword::seal(const std::string& password) {
    // As the key, the id makes equal passwords of two players differ.
    const std::string own = std::to_string(myself().id);
    unsigned char seal[32];
    HMAC(EVP_sha256(), own.data(), static_cast<int>(own.size()),
         reinterpret_cast<const unsigned char*>(password.data()), password.size(), seal, nullptr);
    return base64(std::string(reinterpret_cast<char*>(seal), sizeof seal));
}

static const Controller<SecondPassword> secondPassword;
static const OnInfo risen(20, [](PlayerData&, int32_t vip) {
    // Only an exact match counts; a missing entry gives -1.
    if (vip == table("zaxiang")["erjisuo"].i("value", -1)) session<SecondPassword>().offer();
});

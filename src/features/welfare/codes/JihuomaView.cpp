#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "jihuomaUI.h"
#include "platform/Http.h"
#include "screens/panels/ActivityPanel.h"

namespace {

constexpr const char* placeholder = "请在此输入激活码序号";

// The page on which the player enters a code (激活码) that he has got outside of the game. The server sends him the
// gift for it.
struct JihuomaView : jihuomaUI, ActivityPanel {
    JihuomaView() {
        codeInput.restrict("0-9a-zA-Z");
        listen(codeInput, UIEvent::focusIn, [this] { codeInput.text(""); });
        click(redeemButton, &JihuomaView::redeem);
    }
    void startOver() override { codeInput.text(placeholder); }
    void setDate(int32_t, int32_t) override {}

    void redeem() {
        std::string code = codeInput.text();
        if (code.empty() || code == placeholder) return;
        const Value& config = MobileConfig::config;
        Http::send({.url = config.s("server") + "servertool/new_gift.aspx",
                    .query = Value::object({{"sid", ServerConfig::isp},
                                            {"oid", config["pid"]},
                                            {"account", ServerConfig::userID},
                                            {"card", code},
                                            {"roleid", std::to_string(myself().id)}})},
                   then(&JihuomaView::showResult));
    }
    // The answer is 0 for a valid code, and a number from -1 to -3 for the reason why it isn't.
    void showResult(const HttpAnswer& answer) {
        constexpr int32_t received = 17009, unknownCode = -3701, usedCode = 20069, expiredCode = -3702;
        constexpr int32_t texts[] = {received, unknownCode, usedCode, expiredCode};
        if (!answer.ok()) return alertLanguage(unknownCode);
        int32_t result = -parseJson(answer.body).value_or(Value(-1)).i(-1);
        if (result >= 0 && result < 4) alertLanguage(texts[result]);
    }
};
const ActivityKind<JihuomaView> jihuomaView(21);

}  // namespace

#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "jihuomaUI.h"
#include "platform/Http.h"
#include "screens/panels/ActivityPanel.h"

namespace {

constexpr const char* placeholder = "请在此输入激活码序号";

// Codes that players got elsewhere are worth a gift here. What it is comes from the server.
struct JihuomaView : jihuomaUI, ActivityPanel {
    JihuomaView() {
        jihuoma.restrict("0-9a-zA-Z");
        listen(jihuoma, UIEvent::focusIn, [this] { jihuoma.text(""); });
        click(btn_lingqu, &JihuomaView::redeem);
    }
    void startOver() override { jihuoma.text(placeholder); }
    void setDate(int32_t, int32_t) override {}

    void redeem() {
        std::string code = jihuoma.text();
        if (code.empty() || code == placeholder) return;
        const Value& config = MobileConfig::config;
        Http::send({.url = config.s("server") + "servertool/new_gift.aspx",
                    .query = Value::object({{"sid", ServerConfig::isp},
                                            {"oid", config["pid"]},
                                            {"account", ServerConfig::userID},
                                            {"card", code},
                                            {"roleid", std::to_string(myself().id)}})},
                   then(&JihuomaView::answered));
    }
    void answered(const HttpAnswer& answer) {
        constexpr int32_t texts[] = {17009, -3701, 20069, -3702};  // taken, unknown, used already, too late
        int32_t result = answer.ok() ? -parseJson(answer.body).value_or(Value(-1)).i(-1) : 1;
        if (result >= 0 && result < 4) alertLanguage(texts[result]);
    }
};
const ActivityKind<JihuomaView> jihuomaView(21);

}  // namespace

#include "screens/alerts/alerts.h"

#include "base/Tell.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "screens/alerts/Toasts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"

namespace {

// An error after which the game opens a panel, because the player can get there what he lacks.
struct Remedy {
    int code;
    const char* panel;
};
constexpr Remedy remedies[] = {{-3603, "viptishi"}, {-3601, "viptishi"}, {-3610, "quanli"}};

bool lacksIngots(const std::string& text) {
    constexpr int32_t tooFewIngots = 200773;
    return text == language(Texts::tooPoor) || text == language(tooFewIngots);
}

// Asks the player whether he wants to buy ingots. `ingots` is the price that he couldn't pay, or 0 if it isn't known.
void offerRecharge(int64_t ingots) {
    auto asking = [](int64_t ingots) -> Asking {
        std::string price = ingots ? "需要" + std::to_string(ingots) + "元宝，" : "";
        return {price + "你的元宝不足，是否前往充值？", [] { MoneyUtil::chongzhi(); }};
    };
    MessageAlert({asking, ingots}, {.ok = "前往充值", .cancel = true});
}

}  // namespace

void Alert(const std::string& text) {
    if (Quietly::all) return;
    OnlyLooks::told(text);
    if (text == "角色已死亡") Hooks::died();
    if (text.empty() || text.find("操作成功") != text.npos) return;
    for (const Remedy& remedy : remedies)
        if (text == language(remedy.code)) UIopenManager::Open({remedy.panel, 0, MenuParams::OPEN});
    if (lacksIngots(text) && MoneyUtil::isOpenCZ()) offerRecharge(0);
    NewsErrAlert::push(text);
}

// Shows the text of an error code. Nothing is shown for 0, which has no text.
void AlertCode(int32_t code) {
    if (code) Alert(language(code));
}
void alertLanguage(int32_t id) { Alert(language(id)); }

static const Answer toasts(Prompts::alert, Alert);
static const Answer recharge(Prompts::recharge, offerRecharge);

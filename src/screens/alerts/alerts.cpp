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

// Some refusals also lead to where they can be mended.
struct Way {
    int code;
    const char* panel;
};
constexpr Way ways[] = {{-3603, "viptishi"}, {-3601, "viptishi"}, {-3610, "quanli"}};

bool lacksIngots(const std::string& text) { return text == language(Texts::tooPoor) || text == language(200773); }

// `ingots` is what something costs, if it is known.
void offerRecharge(int64_t ingots) {
    auto offer = [](int64_t ingots) -> Asking {
        std::string price = ingots ? "需要" + std::to_string(ingots) + "元宝，" : "";
        return {price + "你的元宝不足，是否前往充值？", [] { MoneyUtil::chongzhi(); }};
    };
    MessageAlert({offer, ingots}, {.ok = "前往充值", .cancel = true});
}

}  // namespace

void Alert(const std::string& text) {
    if (Quietly::all) return;
    OnlyLooks::told(text);
    if (text == "角色已死亡") Hooks::died();
    if (text.empty() || text.find("操作成功") != text.npos) return;
    for (const Way& way : ways)
        if (text == language(way.code)) UIopenManager::Open({way.panel, 0, MenuParams::OPEN});
    if (lacksIngots(text) && MoneyUtil::isOpenCZ()) offerRecharge(0);
    NewsErrAlert::push(text);
}

// Who refuses without a reason has none to tell.
void AlertCode(int32_t code) {
    if (code) Alert(language(code));
}
void alertLanguage(int32_t id) { Alert(language(id)); }

static const Answer toasts(Prompts::alert, Alert);
static const Answer recharge(Prompts::recharge, offerRecharge);

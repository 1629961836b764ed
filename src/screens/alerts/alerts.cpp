#include "screens/alerts/alerts.h"

#include "gamedata/ErrorUtil.h"
#include "gamedata/Prompts.h"
#include "net/MessageListener.h"
#include "screens/alerts/Toasts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"

namespace {

// Some refusals also lead to where they can be mended.
struct Way {
    int code;
    const char* panel;
};
constexpr Way ways[] = {{-3603, "viptishi"}, {-3601, "viptishi"}, {-3610, "quanli"}};

}  // namespace

void Alert(const std::string& text) {
    if (text == "角色已死亡") Hooks::died();
    if (text.empty() || text.find("操作成功") != text.npos) return;
    for (const Way& way : ways)
        if (text == language(way.code)) UIopenManager::Open({way.panel, 0, MenuParams::OPEN});
    NewsErrAlert::push(text);
}

void AlertCode(int32_t code) { Alert(language(code)); }
void alertLanguage(int32_t id) { Alert(language(id)); }

static const bool entered = (MessageListener::toast = AlertCode, Prompts::alert = Alert, true);

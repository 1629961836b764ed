// Functions with which scripts ask whether the player can improve something, such as a skill or his wings. The answer
// is whether the window for it has a red dot.
#include "gamedata/Definitions.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"

namespace {

struct GrowthQuestion {
    std::string name;  // of the script's function
    std::string key;   // of the window
    int tab;
};
const GrowthQuestion growthQuestions[] = {
    {"JueseTishi.jineng", "jineng", 0},
    {"JueseTishi.neigong", "juese", 2},
    {"JueseTishi.zhuangsheng", "juese", 3},
    {"ChengZhangTishi.chibang", "chibang", 0},
    {"ChengzhangGan.guanzhiPromptVisiable", "guanzhi", PanelRule::Whole},
    {"ChengzhangGan.zhukongPromptVisiable", "guanzhi", PanelRule::Whole},
    {"ChengzhangGan.ShengWangTishi", "shengwang", PanelRule::Whole},
    {"ChengZhangTishiScript.ShengWangTishi", "shengwang", PanelRule::Whole},
    {"ChengzhangGan.shenShiGan", "bossjifen", 0},
    {"ChengzhangGan.bossJIFenTishi", "bossjifen", 0},
};
const bool growthIsOffered = [] {
    for (const auto& [name, key, tab] : growthQuestions) OfferAs(name, [key, tab] { return RedDot::isOn(key, tab); });
    return true;
}();
const OfferAs breakthrough("JueseTishi.getTuPoData", [](int32_t skill) { return table("skill_up")[skill]; });

}  // namespace

/*
 * Tells scripts when the answer behind a red dot or a button changes, and offers them the names of
 * the menu's buttons. Each row of `notices` pairs an event with a question; ForScripts follows the
 * questions and raises the event with the new answer. The lists of names and the lookup of a row
 * read the same table, `menuButtons`, so their row numbers agree.
 */
#include "base/listeners.h"
#include "combat/StateMap.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "screens/panels/rules.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "session/hud/menuButtons.h"
#include "session/hud/SuperVipRule.h"

namespace {

// An event for scripts about a red dot or a button of the main screen. It is sent when `isOn` gives another answer. The
// game's own screens follow the rules of the dots directly.
struct ScriptNotice {
    Event event;
    // A plain function pointer, so the lambdas in the table must not capture anything.
    bool (*isOn)();
};
bool isSiege() { return DateUtil::GongChengState() == DateUtil::Running; }

// These names stand again as text in `notices`; a changed name has to be changed in both places.
const ScriptEvent<bool> named[] = {ScriptEvent<bool>("updateShengLingHongDian"),
                                   ScriptEvent<bool>("DUOBAO_STATE_CHANGE"), ScriptEvent<bool>("r_chengjiu")};
constexpr ScriptNotice notices[] = {
    {Events::up_tolvek_state, isSiege},
    {Events::up_gongchengzhaoji_btn, isSiege},
    {Events::update_shijiebosssstime, [] { return DateUtil::OpenTimeStart(table("activity")[2]); }},
    {Events::upqianghua_gan, [] { return RedDot::isOn("zb_zhuzao"); }},
    {Events::s_qianghuaistrue, [] { return RedDot::isOn("zb_zhuzao", 0); }},
    {Events::upzhaunsehng_redpoint, [] { return RedDot::isOn("juese", 3); }},
    {Events::return_shengxing_gantanhao, [] { return RedDot::isOn("yuanshen"); }},
    {Events::showShenBingGan, [] { return RedDot::isOn("shenbinglu"); }},
    {Events::up_hero_showgan, [] { return RedDot::isOn("hero"); }},
    {Events::uphero_chibangboo, [] { return RedDot::isOn("hero", 2); }},
    {Events::upzuoqi_showtishigan, [] { return RedDot::isOn("zuoqi"); }},
    {Events::updateChengjiuTishi, [] { return RedDot::isOn("chengjiu"); }},
    {{"r_chengjiu"}, [] { return RedDot::isOn("chengjiu"); }},
    {Events::return_email_gantanhao, [] { return RedDot::isOn("youjian"); }},
    {Events::upmezhukong_redpoint, [] { return RedDot::isOn("tejie"); }},
    {Events::upshenshi_gan, [] { return RedDot::isOn("bossjifen"); }},
    {Events::updatebagtishi, [] { return RedDot::isOn("beibao"); }},
    {Events::huishoutishi, [] { return RedDot::isOn("beibao", 2); }},
    {Events::upqiling_gantanhaotishi, [] { return RedDot::isOn("rongzhuang", 0); }},
    {{"updateShengLingHongDian"}, [] { return RedDot::isOn("shengling", 0); }},
    {{"DUOBAO_STATE_CHANGE"}, [] { return session<StateMap>().own().contains(StateMap::TREASURE); }},
    {Events::baozangxian, [] { return RedDot::isOn("baozang"); }},
    {Events::bianqiantishi_gan, [] { return RedDot::isOn("strong"); }},
    {Events::send_vip_libaoTi, [] { return RedDot::isOn("quanli", 1); }},
    {Events::chongzhi_supershowboo, SuperVipRule::isReached},
};

struct ForScripts : Owner {
    ForScripts() {
        // The lambdas below keep the row's address. It stays valid because `notices` is static and
        // the rows are taken by reference, not copied.
        for (const ScriptNotice& row : notices)
            follow(*this, [notice = &row] {
                // Without a listener the answer is false, and the question isn't asked. So a dot
                // that is already on counts as a change once a script listens.
                return isHeard(notice->event) && notice->isOn();
            }).tell([notice = &row](bool on) {
                // The array points to the parameter `on`, so it is only valid until this lambda
                // returns.
                const void* const values[] = {&on, nullptr};  // events without a value ignore it
                raiseEvent(notice->event, values);
            });
    }
};
const Controller<ForScripts> forScripts;

// The names of the buttons in one row of the menu.
template <MenuButton::Row row> std::vector<std::string> namesIn() {
    // The order of the table is kept: Social gives btn_hy, btn_yj, but_zd.
    std::vector<std::string> names;
    for (const MenuButton& button : menuButtons)
        if (button.row == row) names.emplace_back(button.name);
    return names;
}
const OfferAs menuRows[] = {
    {"ZhuKongPanel.zbArr", Told{namesIn<MenuButton::Equipment>}},
    {"ZhuKongPanel.czArr", Told{namesIn<MenuButton::Growth>}},
    {"ZhuKongPanel.sjArr", Told{namesIn<MenuButton::Social>}},
    {"ZhuKongPanel.panelArr", Told{[] {
         // The position in the outer list is the value of the row: Equipment 0, Growth 1, Social
         // 2.
         return std::vector{namesIn<MenuButton::Equipment>(), namesIn<MenuButton::Growth>(),
                            namesIn<MenuButton::Social>()};
     }}},
    {"ZhuKongPanel.getIndex",
     [](std::string name) {
         const MenuButton* button = findIn(menuButtons, name, &MenuButton::name);
         // For btn_cj this is 1, the place of its row in panelArr. Unknown names and buttons of
         // the menu itself, such as but_js, give -1; Main would be 3, beyond the three lists.
         return button && button->row != MenuButton::Main ? int32_t{button->row} : -1;
     }},
};

// The red dot of a button that only some editions of the game have.
const RedDot achievements("guanghuizhilu", [] { return RedDot::isOn("chengjiu"); });

}  // namespace

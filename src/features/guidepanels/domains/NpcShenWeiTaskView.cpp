#include "combat/HookDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/SceneHours.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shenweiyuUI.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"
#include "session/guide/floors.h"
#include "session/messages.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/PlayerRoute.h"

namespace {

// The panel at the left edge of the screen in the divine domain (神威域). It shows the boss of the floor, and how many
// passes the player needs for the next floor.
class NpcShenWeiTaskView : public renwuyindao_shenweiyuUI {
public:
    // Connects the buttons that lead the player to the boss and to the next floor, and keeps the labels up to date.
    NpcShenWeiTaskView() {
        follow(*this, [] { return openLeft(MAP_SHENWEI, DateUtil::getMiaoNum()); }).tell([this](int32_t secondsLeft) {
            if (secondsLeft) timeLabel.fillIn(DateUtil::getPeriodTimes(secondsLeft));
            else timeLabel.text("");
        });
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        click(bossImage, &NpcShenWeiTaskView::goToBoss);
        click(bossLabel, &NpcShenWeiTaskView::goToBoss);
        click(nextFloorButton, [this] { lead(buttons_.next()); });
        // The server has sent whether the boss of the floor is alive.
        addEvent(Events::up_shenweiboss, &NpcShenWeiTaskView::updateBoss);
        // The player needs passes (通行证) for the next floor. The label shows how many he has.
        follow(*this, [this] { return passesText(); }).tell([this](const std::string& text) {
            passesLabel.text(text);
        });
    }
    void dataSource(const Value&) override {
        constexpr int32_t noGates = 0;  // in the domain only NPCs lead to the next floor
        boss_ = floorBoss();
        buttons_.find(noGates, FloorButtons::First);
        showBoss(false);
    }

private:
    static void lead(const std::optional<AutoRouteVO>& goal) {
        if (goal) session<PlayerRoute>().leaveFor(*goal);
    }
    void goToBoss() { lead(getThingVo(MapUtil::here(), boss_)); }
    // The row of the table "post" for the way to the next floor, with its price. An NPC takes the player there.
    const Value& station() const {
        int32_t guide = buttons_.next() ? buttons_.next()->thingId : 0;
        return table("post")[table("robot")[guide].i("type")];
    }
    // How many passes the player has, and how many he needs. Empty if the way up is free.
    std::string passesText() const {
        constexpr int32_t tooFew = 130072, enough = 130073;
        const Value& pass = station()["type1"][0];
        if (pass.isNull()) return "";
        int64_t held = heldOf(pass.i()), needed = station()["type1_num"][0].i();
        return "通 行 证：" + language(held < needed ? tooFew : enough, held, needed);
    }
    void updateBoss(const std::vector<EliteMonster>& bosses) {
        if (auto* boss = findIn(bosses, boss_, &EliteMonster::mid)) showBoss(boss->mstate > 0);
    }
    void showBoss(bool isDead) {
        session<HookDataControl>().shenweiBoss = isDead;
        if (!boss_) return bossLabel.text("");
        std::string name = table("robot")[boss_].s("name") + " ";
        if (isDead) bossLabel.text(colored(TaskUtil::GREEN, name + language(Texts::bossKilled)));
        else
            bossLabel.text(hrefAndU(name, "", TaskUtil::GREEN) +
                           colored(Color::PALE_RED_S, language(Texts::bossAppeared)));
    }

    FloorButtons buttons_{*this, nextFloorButton, leaveButton};
    int32_t boss_ = 0;  // the id of the floor's boss, 0 if there is none
};

const Registered<NpcShenWeiTaskView> npcShenWeiTaskView;

}  // namespace

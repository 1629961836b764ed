/*
 * Runs the page of the final boss. show() reads three numbers from the activity's text, fills the
 * page and requests the monsters of the portal's scene; showLife() handles the answer later. go()
 * checks level and items before it asks the player to confirm the trip. The other methods use the
 * numbers that show() stores, so it has to come first.
 */
#include "features/opsactivities/bosses/ZhongJiBossView.h"

#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/setAwaditem.h"
#include "session/events.h"
#include "world/replication/FlyControl.h"

namespace {

// askToGo takes the next number, 180319, so a name put before it would shift it.
enum { isThere = 17008, tooFew = 180318, askToGo };

int32_t itemOf(const Value& station) { return station["type1"][0].i(); }
int32_t countOf(const Value& station) { return station["type1_num"][0].i(); }

}  // namespace

ZhongJiBossView::ZhongJiBossView() {
    BossActionControl(podium.figure);
    awards_.targetObj(item0.x(), 560);
    click(lab_dm, &ZhongJiBossView::go);
    ConnectionManager::getConnection().addEventListener(500131, MessageListener::to(*this, &ZhongJiBossView::showLife));
    // The player's items can change before show() has run; while station_ is 0 there is no portal
    // to compare them with.
    addEvent(Events::eqdata_update, [this] {
        if (station_) showNeeds();
    });
}

void ZhongJiBossView::show(const ActivityVO& activity) {
    std::vector<std::string_view> fields = split(activity.info, '|');
    // Pads a short text with empty fields and cuts a long one, so the loop stays within `numbers`.
    // "80|12|305" gives level_ 80, station_ 12 and boss_ 305.
    fields.resize(3);
    int32_t* numbers[] = {&level_, &station_, &boss_};
    for (size_t i = 0; i < fields.size(); ++i) *numbers[i] = Value(std::string(fields[i])).i();
    const Value &boss = table("robot")[boss_], &award = table("backstage_award_info")[activity.type][0];
    boss_img.text(boss.s("name") + "  " + zhuanHuan(boss.i("lvl")));
    podium.show(std::to_string(boss_));
    setAwaditem(awards_, award["award_items"], award["award_num"], false);
    showNeeds();
    SendEvent(Events::sgetmosterfash, station()["scene"][0].i());
}

const Value& ZhongJiBossView::station() const { return table("post")[station_]; }

bool ZhongJiBossView::hasItems() const { return heldOf(itemOf(station())) >= countOf(station()); }

void ZhongJiBossView::showNeeds() {
    int64_t held = heldOf(itemOf(station()));
    lab_dj.text(zhuanHuan(level_));
    lab_dj.color(reachLvl(level_) ? Color::GREEN : Color::RED);
    tiaojian.text(table("item")[itemOf(station())].s("name") + " " + share(held, countOf(station())));
    tiaojian.color(hasItems() ? Color::GREEN : Color::RED);
}

// Drops a list for another scene. A boss that is missing from the list counts as alive, because it
// takes a matching monster with mstate above 0 to show it as dead.
void ZhongJiBossView::showLife(int32_t where, const std::vector<EliteMonster>& monsters) {
    if (where != station()["scene"][0].i()) return;
    bool isDead =
        any(monsters, [this](const EliteMonster& monster) { return monster.mid == boss_ && monster.mstate > 0; });
    lab_dj1.text(isDead ? "已死亡" : language(isThere));
    lab_dj1.color(isDead ? Color::RED : Color::ALIVE);
}

void ZhongJiBossView::go() {
    if (!reachLvl(level_, true)) return;
    if (!hasItems()) return AlertCode(tooFew);
    // Captures nothing and gets the row as its argument, so it doesn't use the page when it runs.
    auto go = [](int32_t station) {
        session<FlyControl>().chuansong(station);
        UIopenManager::closeDialog("quanmingdaguai");
    };
    MyAlert(language(askToGo, countOf(station())), {go, station_});
}

#include "app/GlobalConfig.h"
#include "features/guidepanels/bosses/nextFloor.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/UserData.h"
#include "renwuyindao_benyuanshendian_listUI.h"
#include "renwuyindao_ludrashendianUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/Color.h"
#include "session/MainControl.h"
#include "world/map/MapUtil.h"

namespace {

constexpr uint32_t lives = 0x89FA96;

struct BossHere {
    int32_t id, lvl;
    int64_t back;  // in seconds of the server; 0 while it lives
};

struct TaskGuideBenyuanItem : renwuyindao_benyuanshendian_listUI {
    int32_t id = 0;
    TaskGuideBenyuanItem() {
        click(btn_name, [this] {
            if (auto route = RouteTarget{.scene = MapUtil::here(), .thing = id}.route())
                SendEvent("player_automove", *route);
        });
    }
    void dataSource(const BossHere& boss) {
        constexpr int32_t isKilled = 130075, isBack = 130074;
        id = boss.id;
        int32_t left = boss.back ? GlobalConfig::daojishi(boss.back) : 0;
        lab_name.text(table("robot")[id].s("name"));
        lab_time1.text(!boss.back              ? zhuanHuan(boss.lvl)
                       : MapUtil::isTeShuMap() ? language(isKilled)  // nobody lives there twice
                       : left > 0              ? DateUtil::getPeriodTimes(left)
                                               : language(isBack));
        for (Label* label : {&lab_name, &lab_time1}) label->color(left > 0 ? Color::PALE_RED : lives);
    }
};

// Leads through a temple: who lives there, when the others come back, and the way to the next floor.
class BossGuide : public renwuyindao_ludrashendianUI {
public:
    BossGuide() {
        click(but_tuichu, [] { SendEvent("bigactivity_exit"); });
        click(but_tuichu1, [this] {
            if (next_) SendEvent("player_automove", *next_, true);
        });
        addEvent("player_jymonster", [this](const std::vector<EliteMonster>&) { showBosses(); });
        addEvent("boss_died", [this](int32_t scene, int32_t) {
            if (parent() && scene == MapUtil::here()) SendEvent("sgetmosterfash");
        });
        addEvent("BENYUNANTIME_UPDATE", &BossGuide::readTime);
    }
    // The list comes by itself as soon as the server has let the player in.
    void dataSource(const Value&) override {
        list_boss.array<TaskGuideBenyuanItem>(std::vector<BossHere>());
        lab_namehd.text(MapUtil::getScene().s("name"));
        next_ = nextFloor();
        showIf(next_.has_value(), but_tuichu1);
        but_tuichu.x(next_ ? exitX_ : (width() - but_tuichu.width()) / 2);
        readTime();
        doLoop(1000, &BossGuide::tick);
    }
    void removedFromStage() override {
        clearTimer(&BossGuide::tick);
        renwuyindao_ludrashendianUI::removedFromStage();
    }

private:
    void showBosses() {
        if (!parent()) return;
        std::vector<BossHere> bosses;
        int64_t now = GlobalConfig::serverTime() / 1000;
        for (const EliteMonster& elite : session<MainControl>().JingYingMoster)
            if (const Value& row = table("robot")[elite.mid]; !row.isNull())
                bosses.push_back({elite.mid, row.i("lvl"), elite.mstate > 0 ? now + elite.mstate : 0});
        sortBy(bosses, [](const BossHere& boss) { return std::pair(boss.back > 0, -boss.lvl); });
        list_boss.array<TaskGuideBenyuanItem>(std::move(bosses));
    }
    void readTime() { time_ = myself().go_mapTime; }
    void tick() {
        list_boss.refresh();
        lab_sj.text(time_ > 0 ? DateUtil::getPeriodTimes(time_) : "");
        if (time_ > 0 && !--time_) SendEvent("s_ext_maptime");
    }

    std::optional<AutoRouteVO> next_;
    const double exitX_ = but_tuichu.x();
    int32_t time_ = 0;  // that the player may stay
};

struct TaskGuideLudra : BossGuide {};
struct TaskGuideBenyuan : BossGuide {};
struct TaskGuideXiuluo : BossGuide {};
const Registered<TaskGuideLudra, TaskGuideBenyuan, TaskGuideXiuluo> entered;

}  // namespace

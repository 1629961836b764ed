#include "app/App.h"
#include "app/GlobalConfig.h"
#include "features/guidepanels/pk/NpcPkdaojishi.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Tower.h"
#include "renwuyindao_tongtiantaUI.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "session/session.h"
#include "tongtianta_jishiUI.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "world/map/MapData.h"

namespace {

// The number of a floor, large over the scene as its fight begins.
class TongTianTaJinRuView : public tongtianta_jishiUI {
public:
    TongTianTaJinRuView() {
        mouseEnabled = mouseChildren = false;
        clip_num.removeSelf();
    }
    void updatetime(int32_t floor) {
        constexpr double seen = 3;
        digits_.text(std::to_string(floor));
        digits_.setPosition((width() - digits_.width()) / 2, clip_num.y());
        setPosition((StageObj::stageWidth() - width()) / 2, (StageObj::stageHeight() - height()) / 2 - 100);
        App::addChild(std::static_pointer_cast<Node3D>(self()));
        Tween::stop(*this);
        alpha(1);
        Tween::to(*this, seen, {.alpha = 0}, then([this] { removeSelf(); }), Ease::quadIn);
    }

private:
    ClipText& digits_ = add<ClipText>();
};

// Leads through a floor of the tower.
class TongTianTaTaskView : public renwuyindao_tongtiantaUI {
public:
    TongTianTaTaskView() {
        award_.setPosition(item1.x(), item1.y());
        for (UIBase3D* place : std::initializer_list<UIBase3D*>{&item1, &item2, &item3}) place->removeSelf();
        addEvent("s_tongtiantadatas", &TongTianTaTaskView::updatasetDate);
        addEvent("tongtianbossdied", [this] { count(session<Tower>().guaiwu - 1); });
        addEvent("tongtianok", [this] { count(0), isCleared_ = true; });
        click(but_tuichu, [this] { MessageAlert(language(1016225), then([] { SendEvent("s_tongtiantuichu"); })); });
    }
    void dataSource(const Value&) override { SendEvent("s_tongtianxinxi"); }

private:
    void updatasetDate() {
        if (!parent()) return;
        int32_t cleared = session<Tower>().maxGuan, floor = session<MapData>().dangguan;
        if (table("tongguan")[floor].isNull()) floor = cleared;
        const Value& row = table("tongguan")[floor];
        isCleared_ = false;
        dqcengshu.text(std::to_string(floor));
        tjzhanli.text(row.s("fight"));
        total_ = 0;
        for (const Value& monsters : row["monster_num"].items()) total_ += monsters.i();
        count(session<Tower>().guaiwu);
        const Value& brings = floor > cleared ? row["first_award"] : row;
        setAwaditem(award_, brings["award_item"], brings["award_num"], false);

        int32_t left = row.i("time") - (GlobalConfig::lastServerTime() - session<Tower>().jointime);
        if (left > 0) session<NpcPkdaojishi>().updatetime(left, NpcPkdaojishi::Clock);
        else session<NpcPkdaojishi>().close();
        session<TongTianTaJinRuView>().updatetime(floor);
    }
    void count(int32_t left) {
        if (isCleared_) return;
        session<Tower>().guaiwu = std::max(left, 0);
        lab_num.text(fillIn(monsters_, {std::to_string(session<Tower>().guaiwu) + "/" + std::to_string(total_)}));
    }

    const std::string monsters_ = lab_num.text();
    int32_t total_ = 0;
    bool isCleared_ = false;
    BaseBoxpanel& award_ = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 8, .autohide = true});
};

const Registered<TongTianTaTaskView> entered;

}  // namespace

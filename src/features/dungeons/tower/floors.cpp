// What ends the fight for a floor: it is cleared, or one has failed.
#include "combat/HookDataControl.h"
#include "features/guidepanels/pk/NpcPkdaojishi.h"
#include "gamedata/Definitions.h"
#include "gamedata/Tower.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "tongtianta_guoguanUI.h"
#include "tongtianta_shibaiUI.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

// Goes on by itself, and only its buttons take it away before that.
class TongTianTaChengGongGuan : public tongtianta_guoguanUI {
public:
    TongTianTaChengGongGuan() {
        award_.setPosition(0, item1.y());
        award_.targetObj(0, width());
        // The layout's three slots give way to award_, which takes over only the height of the
        // first.
        for (UIBase3D* place : std::initializer_list<UIBase3D*>{&item1, &item2, &item3}) place->removeSelf();
        click(but_1, &TongTianTaChengGongGuan::next);
        click(but_2, [this] { end(), SendEvent("s_tongtiantuichu"); });
    }
    void show() override {
        tongtianta_guoguanUI::show();
        session<NpcPkdaojishi>().close();
        showFloor();
        left_ = 8;
        wenzi.text(fillIn(countdown_, {std::to_string(left_)}));
        doLoop(1000, &TongTianTaChengGongGuan::tick);
    }
    // While the countdown runs, a call from elsewhere has no effect. end() gets past this check by
    // setting left_ to 0 first.
    void close(const std::string& type = {}) override {
        if (left_ > 0) return;
        clearTimer(&TongTianTaChengGongGuan::tick);
        tongtianta_guoguanUI::close(type);
    }

private:
    void showFloor() {
        auto& tower = session<Tower>();
        int32_t floor = session<MapData>().dangguan;
        const Value& row = table("tongguan")[floor];
        // This must be compared before maxGuan is raised below. With maxGuan 11 and floor 12, the
        // first reward is shown and maxGuan becomes 12; when floor 12 is cleared again, the usual
        // reward of the row is shown.
        bool isFirst = floor > tower.maxGuan;
        const Value& brought = isFirst ? row["first_award"] : row;
        // Raised before the event at the end, so that a listener already reads the new value.
        // std::max keeps a repeated lower floor from reducing it.
        tower.maxGuan = std::max(tower.maxGuan, floor);
        // A floor without a following row is the last one. Its button for going on is hidden, and
        // the countdown then leads out of the tower.
        isLast_ = table("tongguan")[floor + 1].isNull();
        showIf(!isLast_, but_1);
        lab_1.text(fillIn(title_, {std::to_string(floor)}));
        setAwaditem(award_, brought["award_item"], brought["award_num"], false);
        if (UIopenManager::isOpen(MenuParams::TongTianTa)) SendEvent("s_tongtiangeng");
    }
    // show() has already written 8, so the ticks write 7 to 1, and the eighth goes on without a
    // click.
    void tick() {
        if (--left_ > 0) return wenzi.text(fillIn(countdown_, {std::to_string(left_)}));
        next();
    }
    // Serves both the button and the end of the countdown. The window closes in any case, but
    // nothing is sent if the player has left the tower's scene meanwhile.
    void next() {
        end();
        if (MapUtil::here() != Tower::scene) return;
        if (isLast_) return SendEvent("s_tongtiantuichu");
        // Sends dangguan as it stands, the same value that showFloor() takes for the cleared
        // floor; no 1 is added here.
        SendEvent("s_tongtiannext", session<MapData>().dangguan);
        session<HookDataControl>().startHook();
    }
    void end() { left_ = 0, close("guanbi"); }

    // The labels' first texts are the patterns with the gaps. They are copied before show()
    // overwrites them, because a filled text has no gap left for the next number.
    const std::string title_ = lab_1.text(), countdown_ = wenzi.text();
    int left_ = 0;
    bool isLast_ = false;
    BaseBoxpanel& award_ = add<BaseBoxpanel>(3, 1, SlotLook{.autohide = true, .big = true});
};

// Leads out, and before that to what makes one stronger.
class TongTianTaShiBai : public tongtianta_shibaiUI {
public:
    TongTianTaShiBai() {
        for (UIButton* link : {&link_zb, &link_bs, &link_qh, &link_sl})
            click(*link, [link] { GongnengIsOpen::OpenModler(link->name); });
        click(but_tuichu, &TongTianTaShiBai::leave);
    }
    void show() override {
        popup();
        session<NpcPkdaojishi>().close();
        // The direct call of tick() takes one off at once, so the first number shown is 15, and
        // the player is led out 15 seconds later.
        left_ = 15 + 1;
        tick();
        doLoop(1000, &TongTianTaShiBai::tick);
    }
    // This only stops the countdown and hides the window. Leaving the tower takes leave(), which
    // closes first so that no further tick can send the event twice.
    void close(const std::string& type = {}) override {
        clearTimer(&TongTianTaShiBai::tick);
        tongtianta_shibaiUI::close(type);
    }

private:
    void tick() {
        if (--left_ <= 0) return leave();
        wenzi.text(fillIn(countdown_, {std::to_string(left_)}));
    }
    void leave() {
        close();
        SendEvent("s_tongtiantuichu");
    }

    const std::string countdown_ = wenzi.text();
    int left_ = 0;
};

const Registered<TongTianTaChengGongGuan> cleared(MenuParams::TongTianTaChengGuan);
const Registered<TongTianTaShiBai> failed(MenuParams::TongTianTaShiBai);

}  // namespace

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Tower.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "tongtiantaUI.h"
#include "world/entities/GameClip2D.h"
#include "world/map/MapData.h"

namespace {

constexpr int32_t sweptOut = -3402, isFree = 190019;

const Value& floorRow(int32_t floor) { return table("tongguan")[floor]; }

struct TongTianTaControl : BaseControl {
    TongTianTaControl() {
        request<int32_t>("s_tongtiansaodang", 103111);
        reply(503111, [] {
            session<MapData>().dangguan = session<Tower>().maxGuan + 1;
            ++session<Tower>().saodang;
            SendEvent("s_tongtiangeng");
        });
    }
};

// How high the player has climbed, what waits on the next floor, and what it brings.
class TongTianTaView : public tongtiantaUI {
public:
    TongTianTaView() {
        first_.setPosition(img_wp4.x(), img_wp4.y()), again_.setPosition(img_wp1.x(), img_wp1.y());
        power_.setPosition(clip_zdl.x(), clip_zdl.y());
        guard_.setPosition(di.x() + di.width() / 2, 430);
        for (UIBase3D* place : std::initializer_list<UIBase3D*>{&img_wp1, &img_wp4, &clip_zdl}) place->removeSelf();
        click(but_start, &TongTianTaView::challenge);
        click(but_yjsd, &TongTianTaView::sweep);
        addEvent("s_tongtiangeng", &TongTianTaView::setShuju);
        addEvent("s_tongtianstart", [this] { but_start.disabled(false); });
    }
    void show() override {
        tongtiantaUI::show();
        but_start.disabled(false);
        SendEvent("s_tongtianxinxi");
        setShuju();
    }

private:
    void setShuju() {
        auto top = static_cast<int32_t>(table("tongguan").fields().size());
        int32_t next = std::clamp(session<MapData>().dangguan, 1, top), cleared = session<Tower>().maxGuan;
        const Value &ahead = floorRow(next), &behind = floorRow(std::max(cleared, 1));
        clip_cs1.text("第" + std::to_string(next) + "层");
        clip_cs2.text(cleared ? "第" + std::to_string(cleared) + "层" : "无");
        setAwaditem(first_, ahead["first_award"]["award_item"], ahead["first_award"]["award_num"]);
        setAwaditem(again_, behind["award_item"], behind["award_num"]);
        power_.text(std::to_string(ahead.i("fight")));
        guard_.setSourcedata("neiguan", ahead["monster_id"][0].s(), true);

        bool free = isSweepFree();
        showIf(!free, money_text, bdyb);
        price_ = behind["saodang_by"];
        lab_bd.text(free ? language(isFree) : price_[1].s());
        bdyb.skin(MoneyUtil::showMoneyIcon(price_[0].i()));
    }
    static bool isSweepFree() {
        return myself().tequanLvl > 0 && session<UserData>().getCurrTeQuan()["saodang"].truthy();
    }
    static bool isReady() { return reachLvl(table("scene")[Tower::scene].i("lvl"), true); }

    void challenge() {
        if (!isReady()) return;
        but_start.disabled(true);
        SendEvent("s_tongtianjoin", session<MapData>().dangguan);
        close();
    }
    void sweep() {
        if (!isReady()) return;
        if (session<Tower>().saodang >= floorRow(1).i("saodang")) return AlertCode(sweptOut);
        if (isSweepFree() || MoneyUtil::haveMoenyByType(price_[1].d(), price_[0].i()))
            SendEvent("s_tongtiansaodang", session<Tower>().maxGuan);
    }

    GameClip2D& guard_ = add<GameClip2D>();
    ClipText& power_ = add<ClipText>();
    BaseBoxpanel& first_ = add<BaseBoxpanel>(4, 1, SlotLook{.autohide = true});
    BaseBoxpanel& again_ = add<BaseBoxpanel>(4, 1, SlotLook{.autohide = true});
    Value price_;
};

const Registered<TongTianTaControl> requests;
const Registered<TongTianTaView> tower(MenuParams::TongTianTa);

}  // namespace

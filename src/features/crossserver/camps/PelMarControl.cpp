#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/opening.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "lingdizhan_zhenyingUI.h"
#include "pelmarzyjifenUI.h"
#include "screens/Column.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "session/NewHeroZhaoHuan.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/Player.h"
#include "world/WarVar.h"
#include "zhenying_jiesuanUI.h"

namespace {

// Over the battle: the points of both camps, and who is ahead.
class PelMarZYjifenView : public pelmarzyjifenUI {
public:
    PelMarZYjifenView() {
        mouseEnabled = mouseChildren = false;
        standInColumn(*this, Rank::Clock, Anchor::Near, 96);
        left_.clipWidth(120);
        left_.align("right");
        addEvent(Events::sangshiuptate, &PelMarZYjifenView::showPoints);
    }
    void showView() {
        App::getBottom().addChild(*this);
        showPoints();
    }

private:
    void showPoints() {
        const auto& scores = *session<KuaFuDataControl>().sangShiData;
        int32_t total = scores.one + scores.two;
        double share = total ? static_cast<double>(scores.one) / total : .5;
        left_.text(std::to_string(scores.one) + "分");
        right_.text(std::to_string(scores.two) + "分");
        jindutiao.visible(share > 0);
        jindutiao.width(jindutiao_di.width() * share);
        xiaoguo.x(jindutiao.x() + jindutiao_di.width() * share - xiaoguo.width() / 2);
    }
    ClipText& digitsOver(Clip& place) {
        auto& digits = addOver<ClipText>(place);
        digits.setSkin(place.skin(), "0123456789分", 1, 11);
        return digits;
    }
    ClipText &left_ = digitsOver(clip_zhuque), &right_ = digitsOver(clip_qinglong);
};

// Tells the player for whom he fights.
class PelMarTishiScript : public lingdizhan_zhenyingUI {
public:
    PelMarTishiScript() {
        closeOther = false;
        closesWithScene(*this);
    }
    void showView() {
        constexpr int pause = 1000;
        doOnce(pause, &PelMarTishiScript::appear);
    }
    void close(const std::string& type = {}) override {
        clearTimer(&PelMarTishiScript::appear);
        lingdizhan_zhenyingUI::close(type);
    }

private:
    void appear() {
        int32_t camp = session<WarVar>().myCamp;
        if (*session<KuaFuDataControl>().winState) return;
        if (!camp) return showView();  // nobody has told it yet
        showIf(camp == 1, zy1);
        showIf(camp != 1, zy2);
        show();
    }
};

// Which camp has won, and what the player gets for his place. The winners go on to the chest.
class PMOverAlertView : public LeadsOut<zhenying_jiesuanUI> {
public:
    PMOverAlertView() {
        award_.targetObj(0, width());
        click(btn_zidong, [this] { close(); });
    }
    void setData(bool isWon, int32_t winner, int32_t place) {
        enum Frame { Won = 0, Lost = 2 };
        const Value& awards = campTerms()["rank_award"];
        int row = std::max(MoreUtil::rankOf(awards["rank"], place), 0);
        clip_jiesuan.index(isWon ? Won : Lost);
        clip_suoyouquan.index(isWon ? Won : Lost);
        clip_sl.index(winner - 1);
        place_.text(std::to_string(place));
        setAwaditem(award_, awards["award_item"][row], awards["award_num"][row]);
        lab_time.pattern(isWon ? "{0}秒后前往宝箱" : "{0}秒后自动关闭");
        session<WayOut>().open(*this, toRead, isWon ? Order{goToChest, btn_zidong.name} : Order{stay}, lab_time);
    }

private:
    static constexpr int toRead = 10;

    // Nobody is led out yet.
    static void stay() { session<WayOut>().close(); }
    static void goToChest(const std::string& way) {
        stay();
        auto route = getAutoVobyTaskStr(way);
        if (!route) return;
        fight().stophook();
        SendEvent(Events::player_automove, *route);
    }

    ClipText& place_ = addOver<ClipText>(clip_zdl, "png.comp.num.clip_shuzi", 1, 11);
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 10, 1);
};

struct PelMarControl : BaseControl {
    PelMarControl() {
        reply(battleEnded, [this](const BattleResult& result) {
            constexpr int32_t notRanked = 30;
            if (result.id != MAP_PELMAR_WAR || std::exchange(*isTold_, true)) return;
            int32_t place = session<KuaFuDataControl>().sangShiData->index;
            session<PelMarTishiScript>().close();
            session<PMOverAlertView>().setData(result.first == session<WarVar>().myCamp, result.first,
                                               place ? place : notRanked);
        });
        addEvent(Events::minmapChangeid, [this](int32_t scene) {
            start();
            if (scene == MAP_PELMAR_WAR) {
                session<PelMarTishiScript>().showView();
                return session<PelMarZYjifenView>().showView();
            }
            if (auto* shown = session().find<PelMarZYjifenView>()) shown->removeSelf();
        });
    }
    void start() override {
        if (MapUtil::here() != MAP_PELMAR_WAR) return;
        session<KuaFuDataControl>().s_zhanLing();
        session<KuaFuDataControl>().openBaoXiang(KuaFuDataControl::Ask);
    }

    Here<bool> isTold_;  // who comes back over a lost line has read how it ended
};

// Whoever stands by a stone for a while takes it for his camp.
void occupy(int32_t stone) {
    constexpr int32_t alreadyOursText = 215464;
    constexpr int steps = 5;
    if (session<KuaFuDataControl>().getNpcState(stone) == session<WarVar>().myCamp)
        return alertLanguage(alreadyOursText);
    auto take = [](int32_t stone) { session<KuaFuDataControl>().s_zhanLing(stone); };
    session<NewHeroZhaoHuan>().showView({take, stone}, NewHeroZhaoHuan::Occupy, steps);
}

const Controller<PelMarControl> pelMarControl;
void showCamp() { session<PelMarTishiScript>().showView(); }
void hideCamp() { session<PelMarTishiScript>().close(); }
const Offer<&PelMarZYjifenView::showView> points;
const OfferAs forScripts[] = {
    {"PelMarTishi.showView", showCamp},
    {"PelMarTishi.remove", hideCamp},
    {"PelMarTishi.remove2", hideCamp},
    {"PelMarTishi.close", hideCamp},
    {"PelMarTishiScript.showView", showCamp},
    {"PelMarTishiScript.remove2", hideCamp},
    {"PMOverAlertView.setData",
     [](int32_t frame, int32_t camp, int32_t place) { session<PMOverAlertView>().setData(!frame, camp + 1, place); }},
};
const NpcService stone(398, occupy, MAP_PELMAR_WAR);
// Only the winners may open it.
const NpcService chest(221, [](int32_t) {
    constexpr int32_t onlyForWinners = 215466;
    int32_t winner = *session<KuaFuDataControl>().winState;
    if (!winner || winner != session<WarVar>().myCamp) return AlertCode(onlyForWinners);
    UIopenManager::Open({.type = "pelmarbaoxiang", .action = MenuParams::OPEN});
});

}  // namespace

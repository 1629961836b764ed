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

// The bar at the top of the screen during the battle of the camps. It shows the points of both camps, and which of them
// is ahead.
class PelMarZYjifenView : public pelmarzyjifenUI {
public:
    PelMarZYjifenView() {
        mouseEnabled = mouseChildren = false;
        standInColumn(*this, Rank::Clock, Anchor::Near, 96);
        firstPoints_.clipWidth(120);
        firstPoints_.align("right");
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
        double shareOfFirst = total ? static_cast<double>(scores.one) / total : .5;
        double widthOfFirst = barBackground.width() * shareOfFirst;
        firstPoints_.text(std::to_string(scores.one) + "分");
        secondPoints_.text(std::to_string(scores.two) + "分");
        barImage.visible(shareOfFirst > 0);
        barImage.width(widthOfFirst);
        barEndImage.x(barImage.x() + widthOfFirst - barEndImage.width() / 2);
    }
    ClipText& digitsOver(Clip& place) {
        auto& digits = addOver<ClipText>(place);
        digits.setSkin(place.skin(), "0123456789分", 1, 11);
        return digits;
    }
    ClipText &firstPoints_ = digitsOver(firstPointsClip), &secondPoints_ = digitsOver(secondPointsClip);
};

// Tells the player at the beginning of the battle for which camp he fights.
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
        if (!camp) return showView();  // the server hasn't sent it yet, so this tries again in a second
        showIf(camp == 1, firstCampImage);
        showIf(camp != 1, secondCampImage);
        show();
    }
};

// The result of the battle: which camp has won, and the player's place and reward. Afterwards the winners are led to
// the treasure chest.
class PMOverAlertView : public LeadsOut<zhenying_jiesuanUI> {
public:
    PMOverAlertView() {
        award_.targetObj(0, width());
        click(continueButton, [this] { close(); });
    }
    // Shows the result. `winner` is the number of the camp that has won, from 1 on, and `isWon` says whether it is the
    // player's camp. `place` is the player's place in the ranking.
    void setData(bool isWon, int32_t winner, int32_t place) {
        constexpr int secondsToRead = 10;
        enum Frame { Won = 0, Lost = 2 };
        resultClip.index(isWon ? Won : Lost);
        ownershipClip.index(isWon ? Won : Lost);
        winnerClip.index(winner - 1);
        place_.text(std::to_string(place));

        const Value& awards = campTerms()["rank_award"];
        int awardRow = std::max(MoreUtil::rankOf(awards["rank"], place), 0);
        setAwaditem(award_, awards["award_item"][awardRow], awards["award_num"][awardRow]);

        // After the countdown a winner walks to the treasure chest. The layout has the link to the chest as the name of
        // the button. For the other players the window only closes.
        timeLabel.pattern(isWon ? "{0}秒后前往宝箱" : "{0}秒后自动关闭");
        Order afterCountdown = isWon ? Order{goToChest, continueButton.name} : Order{stay};
        session<WayOut>().open(*this, secondsToRead, afterCountdown, timeLabel);
    }

private:
    // Closes the window without leading the player out of the scene.
    static void stay() { session<WayOut>().close(); }
    // Leads the player to the treasure chest. `link` names its place, as links in texts do.
    static void goToChest(const std::string& link) {
        stay();
        auto route = getAutoVobyTaskStr(link);
        if (!route) return;
        fight().stophook();
        SendEvent(Events::player_automove, *route);
    }

    ClipText& place_ = addOver<ClipText>(placeClip, "png.comp.num.clip_shuzi", 1, 11);
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 10, 1);
};

// Shows the windows of the battle of the camps while the player is in it.
struct PelMarControl : BaseControl {
    PelMarControl() {
        reply(battleEnded, *this, &PelMarControl::showResult);
        addEvent(Events::minmapChangeid, [this](int32_t scene) {
            start();
            if (scene == MAP_PELMAR_WAR) {
                session<PelMarTishiScript>().showView();
                return session<PelMarZYjifenView>().showView();
            }
            if (auto* points = session().find<PelMarZYjifenView>()) points->removeSelf();
        });
    }
    void start() override {
        if (MapUtil::here() != MAP_PELMAR_WAR) return;
        session<KuaFuDataControl>().s_zhanLing();
        session<KuaFuDataControl>().openBaoXiang(KuaFuDataControl::Ask);
    }

private:
    void showResult(const BattleResult& result) {
        constexpr int32_t placeOfUnranked = 30;
        if (result.id != MAP_PELMAR_WAR || *isResultShown_) return;
        *isResultShown_ = true;
        int32_t place = session<KuaFuDataControl>().sangShiData->index;
        int32_t winner = result.first;
        session<PelMarTishiScript>().close();
        session<PMOverAlertView>().setData(winner == session<WarVar>().myCamp, winner, place ? place : placeOfUnranked);
    }

    Here<bool> isResultShown_;  // after a lost connection the server sends the result once more
};

// Occupies a stone for the player's camp. The player has to stand beside it for some seconds.
void occupy(int32_t stone) {
    constexpr int32_t alreadyOursText = 215464;
    constexpr int steps = 5;
    if (session<KuaFuDataControl>().getNpcState(stone) == session<WarVar>().myCamp)
        return alertLanguage(alreadyOursText);
    auto sendOccupation = [](int32_t stone) { session<KuaFuDataControl>().s_zhanLing(stone); };
    session<NewHeroZhaoHuan>().showView({sendOccupation, stone}, NewHeroZhaoHuan::Occupy, steps);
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
// The treasure chest. Only players of the winning camp can open it.
const NpcService chest(221, [](int32_t) {
    constexpr int32_t onlyForWinners = 215466;
    int32_t winner = *session<KuaFuDataControl>().winState;
    if (!winner || winner != session<WarVar>().myCamp) return AlertCode(onlyForWinners);
    UIopenManager::Open({.type = "pelmarbaoxiang", .action = MenuParams::OPEN});
});

}  // namespace

#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "saiji_jiesuanUI.h"
#include "saiji_querenUI.h"
#include "saiji_xuanzezhiyeUI.h"
#include "screens/panels/room.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"
#include "world/player/Player.h"

namespace {

// How a match of the season ended, and the others of the day. Whoever wasn't there hears of it when he has time.
class SaiJiOverView : public LeadsOut<saiji_jiesuanUI> {
public:
    SaiJiOverView() {
        click(btn_zidong, [this] { close(); });
    }
    void setData(int32_t result, int32_t wins, int32_t total) {
        clip_jiesuan.index(result);
        clip_cc1.text(std::to_string(total));
        clip_cc2.text(std::to_string(wins));
        clip_cc3.text(std::to_string(total - wins));
        showIf(MapUtil::here() == Map_Saiji, lab_time);
        if (MapUtil::here() != Map_Saiji) return tell();
        avatar().halt();
        session<WayOut>().open(*this, toRead, {Events::MobileKuaFuExitBattleground, Map_Saiji}, lab_time);
    }

private:
    static constexpr int toRead = 5;

    void tell() {
        if (!takeTurn(Turn::News, then(&SaiJiOverView::tell), this, !isInFight())) return;
        popup();
        doOnce(toRead * 1000, [this] { close(); });
    }
};

const Refusal seasonNotices(Never, {newSeasonNotice});

// Before a match of the knockout one may fight as another of one's classes.
class SiJiXuanZhiView : public saiji_xuanzezhiyeUI {
public:
    SiJiXuanZhiView() {
        closesWithScene(*this);
        UILayout::layout(*this, {Anchor::Middle, Anchor::Near, 0, 190});
        UIButton* buttons[] = {&clip_z, &clip_f, &clip_d};
        for (int32_t i = 0; i < 3; ++i)
            click(*buttons[i], [this, faction = int64_t{i + 1}] {
                SendEvent(Events::playerzhuanzhi, static_cast<int32_t>(faction));
                close();
            });
    }
    // Above all windows, so that he may look at his things meanwhile. Who has nothing to choose sees it only for what
    // his opponent is.
    void showView(int32_t seconds) {
        visible(session<UserData>().funArr.size() > 1);
        UIButton* buttons[] = {&clip_z, &clip_f, &clip_d};
        for (int32_t i = 0; i < 3; ++i)
            buttons[i]->disabled(i + 1 == myself().faction || !std::ranges::count(session<UserData>().funArr, i + 1));
        clip_zy.text("");
        DialogManager::current().getTopBox().addChild(*this);
        doOnce(seconds * 1000, &SiJiXuanZhiView::end);
        doLoop(500, &SiJiXuanZhiView::updateZhiye);
    }
    void removedFromStage() override {
        clearTimer(&SiJiXuanZhiView::end);
        clearTimer(&SiJiXuanZhiView::updateZhiye);
    }

private:
    void end() { close(); }
    void updateZhiye() {
        session<ThingSprite>().eachThing([this](Thing& thing) {
            auto* user = dynamic_cast<User*>(&thing);
            if (!user || user->usData().id == myself().id) return;
            clip_zy.text("对手：" + MoreUtil::jobName(user->usData().faction));
            visible(true);
            clearTimer(&SiJiXuanZhiView::updateZhiye);
        });
    }
};

// A match is looked for, or somebody waits for the player. Put away, it comes back by its button on the main screen.
class SiJiTishiAlert : public saiji_querenUI {
public:
    SiJiTishiAlert() {
        closeOther = false;
        left_.overHandler(then(&SiJiTishiAlert::over));
        for (UIButton* button : {&but_queding, &but_guanbi, &but_goumai}) click(*button, &SiJiTishiAlert::closeThis);
        click(but_shiyong, [] { session<SaiJiControl>().s_enterMap(); });
    }
    void showData() {
        constexpr int32_t searchingText = 180303;
        begin(false, language(searchingText), SaiJiControl::getJsonData().i("pipei_time"));
    }
    void showOther(const SeasonNotice& notice) {
        constexpr int32_t waits = 180304;
        auto now = GlobalConfig::serverSeconds();
        begin(true, language(waits, SaiJiControl::divisionName(notice.division), notice.name), notice.deadline - now);
    }
    void closeAll() {
        left_.stop();
        SendEvent(Events::guanzhutishi, prompt);
        closeThis();
    }
    void closeThis() { close(byHand); }
    // Nothing else that he does puts it away.
    void close(const std::string& type = {}) override {
        if (type == byHand) saiji_querenUI::close(type);
    }

private:
    static constexpr int32_t prompt = 40;
    static constexpr const char* byHand = "ok";
    void begin(bool isChallenge, const std::string& message, int32_t seconds) {
        isChallenge_ = isChallenge;
        text.text(message);
        showIf(!isChallenge, but_queding);
        showIf(isChallenge, but_shiyong, but_goumai);
        SendEvent(Events::zhutishi, prompt);
        show();
        left_.start(seconds);
    }
    void over() {
        auto& season = session<SaiJiControl>();
        session<KuaFuDataControl>().s_State(Map_Saiji);
        season.s_taskList();
        if (isChallenge_) session<SaiJiOverView>().setData(2, 0, SaiJiControl::getDataObj().awardnum + 1);
        closeAll();
    }

    Countdown left_{text_1, DateUtil::getPeriodTimes_b};
    bool isChallenge_ = false;
};

// Hears of the matches that the player has.
struct SeasonMatches : BaseControl {
    SeasonMatches() {
        reply(battleEnded, [](const BattleResult& result) {
            if (result.id == Map_Saiji) session<SaiJiOverView>().setData(result.first, result.second, result.third);
        });
        reply(newSeasonNotice, [](const SeasonNotice& notice) {
            if (!SaiJiControl::getDataObj().state) session<SiJiTishiAlert>().showOther(notice);
        });
        reply(matchFound, [](int32_t battleground, int32_t) {
            if (auto* shown = session().find<SiJiTishiAlert>(); shown && battleground == Map_Saiji) shown->closeAll();
        });
        reply(joinBattleground, [](const BattlegroundMatch& match) {
            if (match.id == Map_Saiji && match.state && isKnockout()) session<SiJiTishiAlert>().showData();
        });
        follow(*this, [] {
            return MapUtil::here() == Map_Saiji && isKnockout() && SaiJiControl::getDataObj().toBegin();
        }).tell([](bool isAwaited) {
            if (isAwaited) session<SiJiXuanZhiView>().showView(SaiJiControl::getDataObj().toBegin());
        });
    }
    static bool isKnockout() { return SaiJiControl::now().getState() == SeasonCalendar::Knockout; }
};
const Controller<SeasonMatches> seasonMatches;
const Registered<SiJiTishiAlert> prompt("saijitishi", BesideTheWorld);
const Offer<&SaiJiOverView::setData, &SiJiTishiAlert::showData, &SiJiTishiAlert::closeThis, &SiJiTishiAlert::closeAll>
    windowsOfMatches;
const OfferAs moreOfMatches[] = {
    {"SiJiTishiAlert.open", [] { session<SiJiTishiAlert>().show(); }},
    {"SiJiTishiAlert.showOther",
     [](int32_t division, std::string opponent, int32_t deadline) {
         session<SiJiTishiAlert>().showOther({division, opponent, deadline});
     }},
    {"SiJiXuanZhiView.showView",
     [] { session<SiJiXuanZhiView>().showView(SaiJiControl::getJsonData().i("ready_time")); }},
};

}  // namespace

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

// The result of a match of the season, with the player's matches of the day. After the match it leads the player out.
// If he has missed the match and is elsewhere, the window waits until he isn't fighting.
class SaiJiOverView : public LeadsOut<saiji_jiesuanUI> {
public:
    SaiJiOverView() {
        click(leaveButton, [this] { close(); });
    }
    // `wins` and `total` count the player's matches of the day.
    void setData(int32_t result, int32_t wins, int32_t total) {
        resultClip.index(result);
        matchesLabel.text(std::to_string(total));
        winsLabel.text(std::to_string(wins));
        defeatsLabel.text(std::to_string(total - wins));
        bool isInMatch = MapUtil::here() == Map_Saiji;
        showIf(isInMatch, timeLabel);
        if (!isInMatch) return tell();
        avatar().halt();
        session<WayOut>().open(*this, secondsToRead, {Events::MobileKuaFuExitBattleground, Map_Saiji}, timeLabel);
    }

private:
    static constexpr int secondsToRead = 5;

    void tell() {
        bool mayShow = takeTurn(Turn::News, then(&SaiJiOverView::tell), this, !isInFight());
        if (!mayShow) return;
        popup();
        doOnce(secondsToRead * 1000, [this] { close(); });
    }
};

const Refusal seasonNotices(Never, {newSeasonNotice});

// Before a match of the knockout the player can change to another of his classes. The window also shows the class of
// his opponent.
class SiJiXuanZhiView : public saiji_xuanzezhiyeUI {
public:
    SiJiXuanZhiView() {
        closesWithScene(*this);
        UILayout::layout(*this, {Anchor::Middle, Anchor::Near, 0, 190});
        for (size_t i = 0; i < buttons_.size(); ++i)
            click(*buttons_[i], [this, chosenClass = int64_t{classOf(i)}] {
                SendEvent(Events::playerzhuanzhi, static_cast<int32_t>(chosenClass));
                close();
            });
    }
    // Shows the window for some seconds, above all other windows, so that the player can look at his equipment
    // meanwhile. A player with a single class has nothing to choose. For him the window stays invisible until
    // updateZhiye() knows the class of his opponent.
    void showView(int32_t seconds) {
        const auto& ownClasses = session<UserData>().funArr;
        visible(ownClasses.size() > 1);
        for (size_t i = 0; i < buttons_.size(); ++i) {
            bool isPresent = classOf(i) == myself().faction;
            bool isOwn = std::ranges::count(ownClasses, classOf(i));
            buttons_[i]->disabled(isPresent || !isOwn);
        }
        opponentLabel.text("");
        DialogManager::current().getTopBox().addChild(*this);
        doOnce(seconds * 1000, &SiJiXuanZhiView::end);
        doLoop(500, &SiJiXuanZhiView::updateZhiye);
    }
    void removedFromStage() override {
        clearTimer(&SiJiXuanZhiView::end);
        clearTimer(&SiJiXuanZhiView::updateZhiye);
    }

private:
    static int32_t classOf(size_t button) { return static_cast<int32_t>(button) + 1; }
    void end() { close(); }
    // Runs until the opponent has come into view, and then shows his class.
    void updateZhiye() {
        session<ThingSprite>().eachThing([this](Thing& thing) {
            auto* user = dynamic_cast<User*>(&thing);
            if (!user || user->usData().id == myself().id) return;
            opponentLabel.text("对手：" + MoreUtil::jobName(user->usData().faction));
            visible(true);
            clearTimer(&SiJiXuanZhiView::updateZhiye);
        });
    }

    const std::array<UIButton*, 3> buttons_{&warriorButton, &mageButton, &taoistButton};
};

// Tells the player that an opponent is searched for, or that one is waiting for him. When he closes the window, a
// button on the main screen opens it again.
class SiJiTishiAlert : public saiji_querenUI {
public:
    SiJiTishiAlert() {
        closeOther = false;
        left_.overHandler(then(&SiJiTishiAlert::over));
        for (UIButton* button : {&okButton, &closeButton, &laterButton}) click(*button, &SiJiTishiAlert::closeThis);
        click(enterButton, [] { session<SaiJiControl>().s_enterMap(); });
    }
    void showData() {
        constexpr int32_t searchingText = 180303;
        begin(false, language(searchingText), SaiJiControl::getJsonData().i("pipei_time"));
    }
    void showOther(const SeasonNotice& notice) {
        constexpr int32_t opponentWaitsText = 180304;
        int32_t secondsLeft = notice.deadline - GlobalConfig::serverSeconds();
        begin(true, language(opponentWaitsText, SaiJiControl::divisionName(notice.division), notice.name), secondsLeft);
    }
    void closeAll() {
        left_.stop();
        SendEvent(Events::guanzhutishi, prompt);
        closeThis();
    }
    void closeThis() { close(byHand); }
    // The window stays open when another window opens. Only closeThis() closes it.
    void close(const std::string& type = {}) override {
        if (type == byHand) saiji_querenUI::close(type);
    }

private:
    static constexpr int32_t prompt = 40;  // the number of the button on the main screen
    static constexpr const char* byHand = "ok";

    // With `isChallenge` an opponent is waiting, and the player can enter the match.
    void begin(bool isChallenge, const std::string& message, int32_t seconds) {
        isChallenge_ = isChallenge;
        messageLabel.text(message);
        showIf(!isChallenge, okButton);
        showIf(isChallenge, enterButton, laterButton);
        SendEvent(Events::zhutishi, prompt);
        show();
        left_.start(seconds);
    }
    // The time is over. If an opponent was waiting, the player has lost the match.
    void over() {
        constexpr int32_t defeat = 2;
        auto& season = session<SaiJiControl>();
        session<KuaFuDataControl>().s_State(Map_Saiji);
        season.s_taskList();
        if (isChallenge_) session<SaiJiOverView>().setData(defeat, 0, SaiJiControl::getDataObj().awardnum + 1);
        closeAll();
    }

    Countdown left_{timeLabel, DateUtil::getPeriodTimes_b};
    bool isChallenge_ = false;
};

// Opens the windows for the player's matches of the season.
struct SeasonMatches : BaseControl {
    // Connects the server's messages with the windows.
    SeasonMatches() {
        // A match is over.
        reply(battleEnded, [](const BattleResult& result) {
            if (result.id == Map_Saiji) session<SaiJiOverView>().setData(result.first, result.second, result.third);
        });
        // An opponent is waiting for the player.
        reply(newSeasonNotice, [](const SeasonNotice& notice) {
            bool isSearching = SaiJiControl::getDataObj().state;
            if (!isSearching) session<SiJiTishiAlert>().showOther(notice);
        });
        // The search for an opponent begins in the knockout, and ends when an opponent was found.
        reply(joinBattleground, [](const BattlegroundMatch& match) {
            bool isSearching = match.id == Map_Saiji && match.state;
            if (isSearching && isKnockout()) session<SiJiTishiAlert>().showData();
        });
        reply(matchFound, [](int32_t battleground, int32_t) {
            auto* openPrompt = session().find<SiJiTishiAlert>();
            if (openPrompt && battleground == Map_Saiji) openPrompt->closeAll();
        });
        // Before a match of the knockout the player can change his class.
        follow(*this, [] {
            return MapUtil::here() == Map_Saiji && isKnockout() && SaiJiControl::getDataObj().toBegin();
        }).tell([](bool isBeforeMatch) {
            if (isBeforeMatch) session<SiJiXuanZhiView>().showView(SaiJiControl::getDataObj().toBegin());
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

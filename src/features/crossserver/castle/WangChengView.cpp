#include "base/maps.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/messages.h"
#include "features/crossserver/castle/TolVeK.h"
#include "gamedata/DateUtil.h"
#include "gamedata/daysUntil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/BigitemBox.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "wangchengzhengbaUI.h"
#include "wangchenzhengba_guizeUI.h"
#include "wangchenzhengba_qianwangUI.h"
#include "world/replication/FlyControl.h"

namespace {

enum Page : int32_t { Castle = 1, Rules };

// The row of the siege in the table of activities, with its days and hours.
const Value& siege() { return table("activity")[19]; }

std::string nextSiege() {
    int32_t weekDay = DateUtil::getwhatDay() + daysUntil(siege()["open_week"], 1);
    return DateUtil::weekDayName(weekDay) + siege().s("show_time");
}

// Says when the next siege begins, or that it is running. The first siege takes place on a fixed day after the server
// was opened or merged, and the following ones on fixed days of the week.
std::string schedule() {
    constexpr int32_t todayText = 215257, runningText = 215258, overText = 215259, daysToFirstText = 215260;
    const Value& row = siege();
    int32_t today = DateUtil::openday() + 1;  // counted from the day on which the server was opened or merged
    bool isAfterMerge = DateUtil::isHeOrOpen() && row["hefu_day"].size();
    int32_t firstDay = row[isAfterMerge ? "hefu_day" : "kaifu_day"][0].i();
    if (today < firstDay) return language(daysToFirstText, firstDay - today);
    bool isSiegeToday = today == firstDay || DateUtil::isToDayOpen(row["open_week"]);
    if (!isSiegeToday) return nextSiege();
    int32_t begin = row["open_time"][0].i(), end = row["open_time"][1].i();
    switch (DateUtil::activityIsEnd(begin, end)) {
        case DateUtil::Coming: return language(todayText, row.s("show_time"));
        case DateUtil::Running: return language(runningText);
        default: return language(overText, nextSiege());
    }
}

// The page with the officers of the guild that holds the castle. The server sends the looks of each officer separately.
class WangchengTolvek : public wangchenzhengba_qianwangUI {
public:
    WangchengTolvek() {
        click(goButton, &WangchengTolvek::go);
        click(rulesButton, [] { SendEvent(Events::WANGCHENG_CHANGE_VIEW, int32_t{Rules}); });
        click(claimButton, [] { castle().sendReceive(); });
        redrawOn(Events::up_tolveka, &WangchengTolvek::showOfficers);
        follow(*this, schedule).tell([this](const std::string& when) { scheduleLabel.text(when); });
        updateInfo();
        server_.reply(askCastle, *this, &WangchengTolvek::updateInfo);
        server_.reply(claimCastleReward, *this, &WangchengTolvek::refreshReceiveState);
    }
    void dataSource(const Value&) override {
        castle().usDatas.clear();
        castle().requestTolvekinfo();
        showOfficers();
    }

private:
    static constexpr size_t seats = 5;
    // The place in the row for each seat: the leader stands in the middle, beside him his deputies, outside the elders.
    static constexpr size_t places[seats] = {2, 1, 3, 0, 4};
    static TolVeK& castle() { return session<TolVeK>(); }

    void updateInfo() {
        constexpr int32_t noGuildText = 101160;
        const GuoZhanTVKVO& owner = castle().owner;
        guildLabel.text(owner.gonghuiName.empty() ? language(noGuildText) : owner.gonghuiName);
        showOfficers();
        refreshReceiveState();
        for (int64_t officer : owner.getIdArr())
            if (!castle().usDatas.contains(officer)) castle().sendLookOther(officer);
    }
    void refreshReceiveState() {
        bool canClaim = session<WangchengGan>().tolvekGanBoo();
        claimButton.disabled(!canClaim);
        SendEvent(Events::GONGCHENG_GAN, canClaim);
    }

    // Shows the figures and names of the guild's officers. The leader wears a robe. Until the server has sent how an
    // officer looks, his seat is shown as vacant.
    void showOfficers() {
        constexpr size_t leaderSeat = 0;
        constexpr int32_t robeOfMen = 103013011, robeOfWomen = 103013012;
        auto officers = castle().owner.getIdArr();
        for (size_t seat = 0; seat < seats; ++seat) {
            bool isLeader = seat == leaderSeat;
            const UsData* officer = valueIn(castle().usDatas, officers[seat]).get();  // null until it was sent
            size_t place = places[seat];                                              // from left to right
            showIf(!officer, *vacantSeatImage[place]);
            officerNameLabel[seat]->text(officer ? officer->nickname : nameOfUnseen(isLeader));
            if (officer && isLeader)
                officerFigure[place]->setRobed(*officer, officer->gender == 1 ? robeOfMen : robeOfWomen);
            else officerFigure[place]->setData(officer);
        }
    }
    // The text for a seat whose officer hasn't been sent yet, or is missing. Only the name of the leader is known
    // earlier.
    static std::string nameOfUnseen(bool isLeader) {
        const std::string& leader = castle().owner.huizhangName;
        return isLeader && !leader.empty() ? leader : language(Texts::vacant);
    }

    // Takes the player into the running siege. At other times he goes to the herald, with whom guilds apply for it.
    void go() {
        UIopenManager::closeDialog("wangchengzhengba");
        if (DateUtil::GongChengState() == DateUtil::Running) return session<GameStatic>().sendes(siege());
        constexpr int32_t herald = 800500455;
        const Value& npc = table("scene")[MAP_TOLVEK_B]["npc"][herald];
        Cell cell = npc.isNull() ? Cell{89, 81} : Cell{npc.i("posX"), npc.i("posY")};
        session<FlyControl>().Fly({.sceneId = MAP_TOLVEK_B, .thingId = herald, .cell = cell}, FlyControl::OnWay);
    }

    BaseControl server_;
};

// The page with the rules of the siege and its rewards, which grow with the level of the player's guild.
class WangchengRule : public wangchenzhengba_guizeUI {
public:
    WangchengRule() {
        outfit_.show(terms()["equip"][myself().gender - 1].i());
        mount_.show(terms().i("mount"));
        UIeffadd::addEffect(850, 160, "1000200", this);
        click(backButton, [] { SendEvent(Events::WANGCHENG_CHANGE_VIEW, int32_t{Castle}); });
    }
    void dataSource(const Value&) override {
        int32_t level = std::max(myself().familyLvl - 1, 0);
        showAward(leaders_, terms()["chengzhu"], level);
        showAward(members_, terms()["member"], level);
    }

private:
    static const Value& terms() { return table("league_battle")[MAP_TOLVEK]; }
    static void showAward(BigitemBox& slot, const Value& award, int32_t level) {
        slot.show(award["award_item"][level].i(), award["award_num"][level].d());
    }

    BigitemBox &outfit_ = addOver<BigitemBox>(outfitSlot), &mount_ = addOver<BigitemBox>(mountSlot);
    BigitemBox &leaders_ = addOver<BigitemBox>(leaderRewardSlot), &members_ = addOver<BigitemBox>(memberRewardSlot);
};

// The window of the castle, with a page for its owner and one for the throne. The page with the rules covers them.
class WangChengView : public wangchengzhengbaUI {
public:
    WangChengView() {
        tabs_.setPosition(20, 104);
        tabs_.additem<WangchengTolvek>(castleTab);
        tabs_.additem(throneTab, "WangzuozhengbaView");
        rules_.setPosition(20, 104);
        rules_.visible(false);
        addEvent(Events::WANGCHENG_CHANGE_VIEW, &WangChengView::change);
    }
    void startOver() override { rules_.visible(false); }
    void opened() override { tabs_.setindex(index, true); }

private:
    void change(int32_t view) {
        UIBase3D* page = tabs_.getSelectComponent();
        rules_.visible(view == Rules);
        if (!page) return;
        page->visible(view == Castle);
        UIBase3D& shownPage = view == Rules ? static_cast<UIBase3D&>(rules_) : *page;
        shownPage.dataSource(Value());
    }
    TabPane& tabs_ = add<TabPane>(then([this](int) { change(rules_.visible() ? Rules : Castle); }));
    WangchengRule& rules_ = add<WangchengRule>();
};

const Registered<WangChengView> castle("wangchengzhengba");

}  // namespace

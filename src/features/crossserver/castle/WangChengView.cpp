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

const Value& siege() { return table("activity")[19]; }

std::string nextSiege() {
    return DateUtil::weekDayName(DateUtil::getwhatDay() + daysUntil(siege()["open_week"], 1)) + siege().s("show_time");
}

std::string schedule() {
    constexpr int32_t today = 215257, runs = 215258, siegeOverText = 215259, wait = 215260;
    const Value& row = siege();
    int32_t day = DateUtil::openday() + 1;
    int32_t first = row[DateUtil::isHeOrOpen() && row["hefu_day"].size() ? "hefu_day" : "kaifu_day"][0].i();
    if (day < first) return language(wait, first - day);
    if (day > first && !DateUtil::isToDayOpen(row["open_week"])) return nextSiege();
    switch (DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i())) {
        case DateUtil::Coming: return language(today, row.s("show_time"));
        case DateUtil::Running: return language(runs);
        default: return language(siegeOverText, nextSiege());
    }
}

// The officers of the guild that holds the castle. The server tells of each how he looks.
class WangchengTolvek : public wangchenzhengba_qianwangUI {
public:
    WangchengTolvek() {
        click(btn_qianwang, &WangchengTolvek::go);
        click(but_guize, [] { SendEvent(Events::WANGCHENG_CHANGE_VIEW, int32_t{Rules}); });
        click(but_jiangli, [] { castle().sendReceive(); });
        redrawOn(Events::up_tolveka, &WangchengTolvek::showOfficers);
        follow(*this, schedule).tell([this](const std::string& when) { lab_time.text(when); });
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
    static constexpr size_t places[seats] = {2, 1, 3, 0, 4};  // the leader in the middle, the elders outside
    static TolVeK& castle() { return session<TolVeK>(); }

    void updateInfo() {
        constexpr int32_t nobody = 101160;
        const GuoZhanTVKVO& owner = castle().owner;
        hanghui.text(owner.gonghuiName.empty() ? language(nobody) : owner.gonghuiName);
        showOfficers();
        refreshReceiveState();
        for (int64_t officer : owner.getIdArr())
            if (!castle().usDatas.contains(officer)) castle().sendLookOther(officer);
    }
    void refreshReceiveState() {
        bool waits = session<WangchengGan>().tolvekGanBoo();
        but_jiangli.disabled(!waits);
        SendEvent(Events::GONGCHENG_GAN, waits);
    }

    void showOfficers() {
        auto officers = castle().owner.getIdArr();
        for (size_t seat = 0; seat < seats; ++seat) {
            const UsData* officer = valueIn(castle().usDatas, officers[seat]).get();
            showIf(!officer, *xuwei_[places[seat]]);
            std::string lord = seat ? "" : castle().owner.huizhangName;  // he is known before he was seen
            names_[seat]->text(officer ? officer->nickname : lord.empty() ? language(Texts::vacant) : lord);
            if (officer && seat == 0)
                renwu[places[seat]]->setRobed(*officer, officer->gender == 1 ? 103013011 : 103013012);
            else renwu[places[seat]]->setData(officer);
        }
    }
    void go() {
        UIopenManager::closeDialog("wangchengzhengba");
        if (DateUtil::GongChengState() == DateUtil::Running) return session<GameStatic>().sendes(siege());
        constexpr int32_t herald = 800500455;  // with whom guilds sign up until then
        const Value& place = table("scene")[MAP_TOLVEK_B]["npc"][herald];
        Cell cell = place.isNull() ? Cell{89, 81} : Cell{place.i("posX"), place.i("posY")};
        session<FlyControl>().Fly({.sceneId = MAP_TOLVEK_B, .thingId = herald, .cell = cell}, FlyControl::OnWay);
    }

    const std::array<Label*, seats> names_{&name1, &name2, &name3, &name4, &name5};
    BaseControl server_;
};

// How the siege goes, and what the guild gets for the castle. The higher its level, the more.
class WangchengRule : public wangchenzhengba_guizeUI {
public:
    WangchengRule() {
        outfit_.show(terms()["equip"][myself().gender - 1].i());
        mount_.show(terms().i("mount"));
        UIeffadd::addEffect(850, 160, "1000200", this);
        click(but_fh, [] { SendEvent(Events::WANGCHENG_CHANGE_VIEW, int32_t{Castle}); });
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

    BigitemBox &outfit_ = addOver<BigitemBox>(img_wp1), &mount_ = addOver<BigitemBox>(img_wp2);
    BigitemBox &leaders_ = addOver<BigitemBox>(img_wp3), &members_ = addOver<BigitemBox>(img_wp4);
};

class WangChengView : public wangchengzhengbaUI {
public:
    WangChengView() {
        tabs_.setPosition(20, 104);
        tabs_.additem<WangchengTolvek>(but_1);
        tabs_.additem(btn_3, "WangzuozhengbaView");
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
        (view == Rules ? rules_ : *page).dataSource(Value());
    }
    TabPane& tabs_ = add<TabPane>(then([this](int) { change(rules_.visible() ? Rules : Castle); }));
    WangchengRule& rules_ = add<WangchengRule>();
};

const Registered<WangChengView> castle("wangchengzhengba");

}  // namespace

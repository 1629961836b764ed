#include "animations/GameClip2D.h"
#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/hub/WorldDataMange.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "meirihuodong_boss_itemUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "world/replication/FlyControl.h"
#include "yongzhezhilu_xiyouUI.h"

namespace {

using Bosses = BossTiaoZhanMangeS;

constexpr int32_t returnsInText = 130354, noPriceText = 215526;
constexpr int32_t guideToWilds = 800500289, guideToLevels = 800500302;  // NPCs who lead the player to bosses

// The levels for which a boss is meant, as text: 60级-80级, or 60级以上 if the range ends with a transmigration.
std::string levelsOf(const Value& row) {
    const Value& levels = row["lvl_xianshi"];
    if (levels.isNull()) return zhuanHuan(table("scene")[row["scene"][0].i()].i("lvl"));
    constexpr int32_t andHigherText = 115017, transmigrations = 1000;
    int32_t low = levels[0].i(), high = levels[1].i();
    if (low <= transmigrations && high > transmigrations) return language(andHigherText, low);
    return zhuanHuan(low) + "-" + zhuanHuan(high);
}

// Whether the player has exactly this level, which some scenes demand. Above 1000 his transmigrations count. A scene
// that isn't open yet has the level 9999. With `Aloud` the player is told why he can't enter.
bool isAtLevel(int32_t level, Tell tell) {
    constexpr int32_t notOpenYet = 9999, transmigrations = 1000;
    constexpr int32_t notOpenText = 215387, transmigrationsText = 15009, levelText = 15007;
    bool isOpen = level < notOpenYet;
    bool countsTransmigrations = level > transmigrations;
    int32_t needed = level % transmigrations;
    int32_t own = countsTransmigrations ? myself().trangeLvl : myself().lvl;
    bool isRight = isOpen && own == needed;
    if (isRight || !tell) return isRight;
    if (!isOpen) Alert(language(notOpenText));
    else Alert(language(countsTransmigrations ? transmigrationsText : levelText, needed));
    return false;
}
const OfferAs atLevel("MapUtil.reachLvl_2", isAtLevel, false);

// Takes the player to a guide, or to the boss itself if there is no way to a guide.
void flyTo(const RouteTarget& guide, const RouteTarget& boss, FlyControl::How how) {
    auto route = guide.route();
    if (!route) route = boss.route();
    if (route) session<FlyControl>().Fly(*route, how);
    else session<FlyControl>().Fly({.sceneId = boss.scene, .thingId = boss.thing});
}

// Whether the player has a level for which the boss is meant.
bool isSuited(const Value& row) {
    const Value& levels = row["lvl_xianshi"];
    if (levels.isNull()) return reachLvl(table("scene")[row["scene"][0].i()].i("lvl"), Silently);
    return Bosses::bossCanlvl(levels);
}

// Returns the price of the way to a boss as text, or an empty text if the way is free. `door` has the number of a
// station and the index of the scene in the station's list.
std::string priceOf(const Value& door) {
    if (!door.size()) return "";
    int32_t station = door[0].i(), index = door[1].i();
    std::string price = WorldDataMange::tiaoStr(station, index);
    bool isInScrolls = table("post")[station]["type1"][index].i() == MoneyUtil::XMJZ;
    return isInScrolls ? MoneyUtil::getMoneyTypeStr(1, MoneyUtil::XMJZ, false) + "x" + price : price;
}

// Whether an activity is running in which this boss drops twice as much. It applies only to some kinds of bosses on the
// island.
bool isDoubled(const Bosses::Entry& boss) {
    constexpr int32_t activity = ActivityVO::DoubleBosses;
    bool isRunning = session<ActivityControlS>().find(activity);
    if (boss.row->i("type") != Bosses::Island || !isRunning) return false;
    int32_t kindOfBoss = table("robot")[boss.id].i("kill_type");
    return any(table("backstage_award_info")[activity][0]["sub_item"].items(),
               [&](const Value& kind) { return kind.i() == kindOfBoss; });
}

// A boss in the list on the left side.
struct BossTiaoZhanItem : meirihuodong_boss_itemUI {
    BossTiaoZhanItem() {
        lab_lvl.removeSelf();
        img_kn.index(4);
    }
    void dataSource(const Bosses::Entry& boss) {
        constexpr int32_t allBosses = 8;  // a task for killing any bosses
        bool isWanted = session<WorldDataMange>().qmboss == allBosses;
        showIf(isWanted, img_kn);
        lab_name.text(boss.row->s("name"));
        showIf(boss.isKilled, img_jisha2);
        showIf(!boss.isKilled && isDoubled(boss), shuangbei);
    }
};

// Stars above the button of a scene. They show how strong the boss has become there.
struct BossXingScript : Regxing {
    void changeXing(int32_t count, const UIBase3D* button) {
        constexpr double halfAStar = 13, distance = 30;
        show(count, count);
        if (!button) return;
        double middle = button->x() + button->width() / 2;
        setPosition(middle - halfAStar * count, button->y() - distance);
    }
};

// The page for one set of bosses: a list of the bosses, and a button for each scene in which the selected boss lives.
class XinBossLieBiaoView : public yongzhezhilu_xiyouUI {
public:
    explicit XinBossLieBiaoView(Bosses::Set set) {
        BossActionControl(podium.figure);
        showSet(set);
        bossesList.clickRest = true;
        bossesList.selectHandler(then([this](int) { showSelectedBoss(); }));
        click(remindBox, &XinBossLieBiaoView::askToHear);
        for (int64_t i = 0; i < std::ssize(placeButton); ++i) click(*placeButton[i], [this, i] { go(i); });
        WorldDataMange::setbossnums(scrollsLabel);
        WorldDataMange::setbosstimenums(nextScrollLabel);
        // The player's reminders have changed.
        addEvent(Events::bosstixing_infos, [this] {
            if (selectedBoss()) remindBox.selected(session<Bosses>().wantsToHear(selectedBoss()->id));
        });
        // The server has sent when bosses come back, or how strong they have become.
        addEvent(Events::refreshBossTiaoZhanBossData, &XinBossLieBiaoView::fillList);
        redrawOn(Events::upanimer_xinglvldata, &XinBossLieBiaoView::showStars);
        // A script selects a boss.
        addEvent(Events::refreshBossEff, [this](int32_t boss) {
            bool isSelected = selectedBoss() && selectedBoss()->id == boss;
            if (scene() && !isSelected) choose(boss);
        });
    }
    // Changes the set. Only scripts call this, because they use a single page for all sets.
    void buttonSelect(int32_t mode) {
        constexpr std::pair<int32_t, Bosses::Set> setOfMode[] = {
            {4, Bosses::ForLevels}, {1, Bosses::Classic}, {BossLives::Island, Bosses::Island}};
        auto* wanted = findIn(setOfMode, mode, &std::pair<int32_t, Bosses::Set>::first);
        if (!wanted || wanted->second == set_) return;
        for (int i = 0; i < pages_->length(); ++i) pages_->getBut(i)->removeSelf();
        pages_->removeSelf();
        showSet(wanted->second);
        if (scene()) addedToStage();
    }
    void choose(int32_t boss) {
        session<Bosses>().gotoIndex = boss;
        fillList();
    }
    void startOver() override { bossesList.selectedIndex(-1); }
    // Selects the page that was requested by BossTiaoZhanMangeS::kfBossIndex. While a task sends the player to a
    // certain boss, he can't change the page.
    void addedToStage() override {
        SendEvent(Events::boss_refresh_info, int32_t{set_ == Bosses::Island ? BossLives::Island : BossLives::Ordinary});
        auto pageCount = static_cast<int>(numbers_.size());
        bool canChangePage = set_ != Bosses::ForLevels || !Bosses::isTeshuTask();
        if (pageCount > 1) pages_->refreashButton();
        for (int i = 0; i < pageCount; ++i) pages_->getBut(i)->mouseEnabled = canChangePage;
        int page = session<Bosses>().kfBossIndex;
        session<Bosses>().kfBossIndex = -1;
        if (page < 0) page = pages_->index();
        pages_->setindex(std::clamp(page, 0, std::max(pageCount - 1, 0)), true);
    }
    void removedFromStage() override { clearTimer(&XinBossLieBiaoView::count); }

private:
    // A scene in which the selected boss lives.
    struct Place {
        int32_t mapid;
        int64_t index;     // the scene's place in the boss's row
        int32_t mosterid;  // the monster that is the boss there; it can have another number
    };
    // Creates the tabs for the pages of a set. A single page needs no tab.
    void showSet(Bosses::Set set) {
        constexpr const char* nameOfSet[] = {"jingdian", "", "", "kuafu", "xiyou"};
        set_ = set;
        name = nameOfSet[set];  // the name under which tables have the conditions of the pages
        std::vector<std::string> labels;
        numbers_.clear();
        for (const auto& [number, label] : session<Bosses>().getTabrr(set_)) {
            numbers_.push_back(number);
            labels.push_back(label);
        }
        pages_ = &add<TabPane>(then([this](int) { fillList(); }));
        pages_->addRow(*this, labels);
        bool hasSinglePage = numbers_.size() == 1;
        if (hasSinglePage) pages_->getBut(0)->visible(false);
    }
    std::vector<Bosses::Entry> bossesNow() const {
        return session<Bosses>().getDatarr(set_, numbers_[static_cast<size_t>(pages_->index())]);
    }
    // Fills the list again. If BossTiaoZhanMangeS::gotoIndex names a boss, it is selected; otherwise the selection
    // stays.
    void fillList() {
        if (numbers_.empty() || pages_->index() < 0) return;
        int32_t requestedBoss = session<Bosses>().gotoIndex;
        session<Bosses>().gotoIndex = 0;
        bosses_ = bossesNow();
        bossesList.array<BossTiaoZhanItem>(bosses_);
        if (requestedBoss) bossesList.choose(std::max(indexOf(bosses_, requestedBoss, &Bosses::Entry::id), 0));
        else bossesList.keep();
    }
    // Shows the selected boss, or nothing if the page has no bosses.
    void showSelectedBoss() {
        const Bosses::Entry* boss = selectedBoss();
        showIf(boss != nullptr, nameLabel, descriptionLabel, levelLabel, returnTimeLabel, priceLabel, award_, podium,
               remindBox);
        showIf(false, placeButton1, placeButton2, placeButton3);
        clearTimer(&XinBossLieBiaoView::count);
        places_.clear();
        if (!boss) return showStars();
        showTexts(*boss);
        remindBox.selected(session<Bosses>().wantsToHear(boss->id));
        podium.show(std::to_string(boss->id));
        setAwaditem(award_, dropsToday((*boss->row)["showitem_time"], (*boss->row)["show_item"]), {});
        findPlaces(*boss);
        labelButtons();
        showStars();
        doLoop(1000, &XinBossLieBiaoView::count);  // keeps the times up to date
    }
    // Runs each second, because bosses are killed and come back while the player looks at the page.
    void count() {
        if (bossesNow() != bosses_ || !selectedBoss()) return fillList();
        showTexts(*selectedBoss());
        labelButtons();
    }
    void showTexts(const Bosses::Entry& boss) {
        const Value& row = *boss.row;
        nameLabel.text(row.s("name") + "  " + zhuanHuan(table("robot")[boss.id].i("lvl")));
        descriptionLabel.text(row.s("desc"));
        if (isWild()) levelCaption.text("进入条件:");
        else levelCaption.fillIn();
        levelLabel.text(isWild() ? "消耗蛮荒卷轴" : levelsOf(row));
        levelLabel.color(isWild() || isSuited(row) ? normalColor_ : Color::PALE_RED);
        returnTimeLabel.text(language(Texts::minutes, row.i("time") / 60));
        showPrice(row);
    }
    // Shows what the way costs, in pale red if the player can't go there.
    void showPrice(const Value& row) {
        const Value& door = row["path"][0];
        std::string price = priceOf(door);
        priceLabel.text(price.empty() ? language(noPriceText) : price);
        bool canGo = door.size() ? FlyToMapControl::chuansongBoo(door[0].i(), door[1].i(), Silently)
                                 : reachLvl(table("scene")[row["scene"][0].i()].i("lvl"), Silently);
        priceLabel.color(canGo ? normalColor_ : Color::PALE_RED);
    }
    // Switches the reminder for the selected boss on or off. The tap has changed the check box already: if the boss
    // isn't meant for the player's level, the box is cleared again.
    void askToHear() {
        if (!selectedBoss()) return;
        bool isForHisLevel = Bosses::bossCanlvl((*selectedBoss()->row)["lvl_xianshi"]);
        if (isForHisLevel) return SendEvent(Events::sendBosstixing, selectedBoss()->id, remindBox.selected());
        remindBox.selected(false);
        AlertCode(Texts::mayNotGo);
    }
    // Finds the scenes in which the boss lives. Each gets a button, and scenes that are open stand first. Until a
    // killed boss comes back, only its main scene from the column "xunluzb" is shown, if there is one.
    void findPlaces(const Bosses::Entry& boss) {
        const Value &scenes = (*boss.row)["scene"], &monsters = (*boss.row)["shifou_jid"];
        auto addPlace = [&](int32_t scene, int64_t index) {
            places_.push_back({scene, index, monsters[index].i(boss.id)});
        };
        int32_t mainScene = (*boss.row)["xunluzb"][0].i();
        if (mainScene && boss.isKilled) {
            addPlace(mainScene, 0);
        } else {
            for (int64_t i = 0; i < std::ssize(scenes.items()); ++i) addPlace(scenes[i].i(), i);
        }
        // Asks the server how strong the boss has become in each scene.
        for (const Place& place : places_) SendEvent(Events::sendanimerxing_lvl, place.mapid, place.mosterid);
        sortBy(places_, [](const Place& place) { return Bosses::openTime(place.mapid); });
        size_t buttonCount = stars_.size();
        if (places_.size() > buttonCount) places_.resize(buttonCount);
        centreButtons();
    }
    void centreButtons() {
        constexpr double middle = 661, pitch = 214, margin = 7;
        double left = middle - pitch / 2 * static_cast<double>(places_.size()) + margin;
        for (size_t i = 0; i < places_.size(); ++i)
            placeButton[static_cast<int64_t>(i)]->x(left + pitch * static_cast<double>(i));
    }
    // Labels the button of each scene: with the time until the scene is opened, with the time until the boss comes
    // back, or with the name of the scene.
    void labelButtons() {
        const Bosses::Entry* boss = selectedBoss();
        if (!boss) return;
        for (size_t i = 0; i < places_.size(); ++i) {
            UIButton& button = *placeButton[static_cast<int64_t>(i)];
            int32_t scene = places_[i].mapid;
            int32_t returnTime = session<Bosses>().getDieTimeNum(set_, boss->id, scene);
            int64_t secondsToOpening = Bosses::openTime(scene);
            std::string label = table("scene")[scene].s("name");
            if (secondsToOpening) label = "解封:" + DateUtil::getPeriodTimes(secondsToOpening);
            else if (returnTime)
                label = language(returnsInText, DateUtil::getPeriodTimes(GlobalConfig::daojishi(returnTime)));
            button.visible(true);
            button.gray(secondsToOpening || returnTime);
            button.label(label);
        }
    }
    void showStars() {
        for (size_t i = 0; i < stars_.size(); ++i) {
            bool hasPlace = selectedBoss() && i < places_.size();
            int count = hasPlace ? session<Bosses>().starsOf(places_[i].mosterid, places_[i].mapid) : 0;
            stars_[i]->changeXing(count, placeButton[static_cast<int64_t>(i)]);
        }
    }
    void go(int64_t button) {
        const Bosses::Entry* boss = selectedBoss();
        if (!boss || button >= std::ssize(places_)) return;
        const Place& place = places_[static_cast<size_t>(button)];
        if (Bosses::walk(place.mapid, boss->id)) return UIopenManager::closeDialog("yongzhezhilu");
        int32_t stationOfTask = Bosses::huntStation();
        if (stationOfTask && set_ == Bosses::ForLevels) return Bosses::ride(stationOfTask, 0, place.mapid, boss->id);
        if (!mayGo(*boss, place) || Bosses::openTime(place.mapid)) return AlertCode(Texts::mayNotGo);
        travel(*boss, place);
    }
    // Whether the player's level allows him to go to the boss. A station takes players of any level, except to bosses
    // of the set for levels.
    bool mayGo(const Bosses::Entry& boss, const Place& place) const {
        if (isWild()) return true;
        bool hasStation = (*boss.row)["path"][place.index].size() && set_ != Bosses::ForLevels;
        bool isForHisLevel = hasStation || Bosses::bossCanlvl((*boss.row)["lvl_xianshi"]);
        return isForHisLevel && reachLvl(table("scene")[place.mapid].i("lvl"), Silently);
    }
    // Takes the player to one of the scenes in which the boss lives. The way depends on the boss.
    void travel(const Bosses::Entry& boss, const Place& place) const {
        RouteTarget toBoss{.scene = place.mapid, .thing = boss.id};
        bool isForLevels = set_ == Bosses::ForLevels;
        bool hasLevels = (*boss.row)["lvl_xianshi"].size();
        // The player flies to the scene and walks on to the boss.
        if (isForLevels && hasLevels)
            return session<FlyControl>().Fly({.sceneId = place.mapid}, FlyControl::Freely, toBoss.route());
        // The column "path" has a station and the number of the scene in its list.
        const Value& door = (*boss.row)["path"][place.index];
        if (door.size()) return Bosses::ride(door[0].i(), door[1].i(), place.mapid, boss.id);
        if (!isForLevels) return fly(boss, place);
        // A guide in the camp leads the player on.
        if (isAtLevel(table("scene")[place.mapid].i("lvl"), Aloud))
            flyTo({.scene = MAP_CAMP, .thing = guideToLevels}, toBoss, FlyControl::OnWay);
    }
    // Takes the player to a boss to which no station leads.
    void fly(const Bosses::Entry& boss, const Place& place) const {
        bool hasGuide = (*boss.row)["xunluzb"].size();
        if (hasGuide) return flyByGuide(boss, place);
        // The table "cszb" can have the cell at which the player arrives in the scene.
        const Value& arrival = table("cszb")[place.mapid];
        if (!arrival.isNull()) {
            Cell cell{arrival.i("postx"), arrival.i("posty")};
            return session<FlyControl>().Fly({.sceneId = place.mapid, .thingId = boss.id, .cell = cell});
        }
        RouteTarget toBoss{.scene = place.mapid, .thing = boss.id};
        RouteTarget toGuide{.scene = place.mapid, .thing = guideToWilds};
        flyTo(isWild() ? toGuide : toBoss, toBoss, FlyControl::Anywhere);
    }
    // Lets an NPC lead the player to the boss. The column "xunluzb" has the NPC's scene and id, and the cell from which
    // the player walks to him. In the wilds the player flies directly to the NPC.
    void flyByGuide(const Bosses::Entry& boss, const Place& place) const {
        const Value& guide = (*boss.row)["xunluzb"];
        auto routeToGuide = RouteTarget{.scene = guide[0].i(), .thing = guide[1].i()}.route();
        if (isWild() && routeToGuide) return session<FlyControl>().Fly(*routeToGuide, FlyControl::OnWay);
        int32_t sceneOfBoss = (*boss.row)["scene"][place.index].i();
        Cell arrival{guide[2].i(), guide[3].i()};
        session<FlyControl>().Fly({.sceneId = sceneOfBoss, .thingId = boss.id, .cell = arrival}, FlyControl::OnWay,
                                  routeToGuide);
    }
    // Whether the page with the bosses of the wilds is shown, which is the second page of the classic bosses. A guide
    // lets the player into the wilds for a scroll.
    bool isWild() const {
        constexpr int32_t wildPage = 2;
        if (set_ != Bosses::Classic || pages_->index() < 0) return false;
        return numbers_[static_cast<size_t>(pages_->index())] == wildPage;
    }
    const Bosses::Entry* selectedBoss() const { return bossesList.selectedItem<Bosses::Entry>(); }

    Bosses::Set set_{};
    std::vector<int32_t> numbers_;  // the numbers of the pages
    std::vector<Bosses::Entry> bosses_;
    std::vector<Place> places_;  // the scenes of the selected boss, one for each button
    TabPane* pages_ = nullptr;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 2);
    std::array<BossXingScript*, 3> stars_{&add<BossXingScript>(), &add<BossXingScript>(), &add<BossXingScript>()};
    const uint32_t normalColor_ = levelLabel.color();
};

struct BossesForLevels : XinBossLieBiaoView {
    BossesForLevels() : XinBossLieBiaoView(Bosses::ForLevels) {}
};
struct ClassicBosses : XinBossLieBiaoView {
    ClassicBosses() : XinBossLieBiaoView(Bosses::Classic) {}
};
struct IslandBosses : XinBossLieBiaoView {
    IslandBosses() : XinBossLieBiaoView(Bosses::Island) {}
};
const Registered<BossesForLevels, ClassicBosses, IslandBosses, BossXingScript> bossSets;
const Offer<&BossXingScript::changeXing> changeXing;
const OfferRow<BossTiaoZhanItem> eliteRow(&Bosses::entryIn);
const OfferMember setOfBosses[] = {
    {"buttonSelect", &XinBossLieBiaoView::buttonSelect},
    {"refreshBossEff", &XinBossLieBiaoView::choose},
};

}  // namespace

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

constexpr int32_t backIn = 130354, noPrice = 215526;
constexpr int32_t guideToWilds = 800500289, guideToLevels = 800500302;

std::string levelsOf(const Value& row) {
    const Value& levels = row["lvl_xianshi"];
    if (levels.isNull()) return zhuanHuan(table("scene")[row["scene"][0].i()].i("lvl"));
    constexpr int32_t andMore = 115017, rebirths = 1000;
    int32_t low = levels[0].i(), high = levels[1].i();
    if (low <= rebirths && high > rebirths) return language(andMore, low);
    return zhuanHuan(low) + "-" + zhuanHuan(high);
}

// Some lairs are for one level alone, and some for none yet.
bool isAtLevel(int32_t level, Tell tell) {
    constexpr int32_t closed = 9999, notOpen = 215387, rebirths = 1000, rebornText = 15009, levelText = 15007;
    bool isReborn = level > rebirths;
    bool isRight = level < closed && (isReborn ? myself().trangeLvl : myself().lvl) == level % rebirths;
    if (!isRight && tell)
        Alert(level >= closed ? language(notOpen) : language(isReborn ? rebornText : levelText, level % rebirths));
    return isRight;
}
const OfferAs atLevel("MapUtil.reachLvl_2", isAtLevel, false);

// To a guide, or to the boss himself where there is none.
void flyTo(const RouteTarget& guide, const RouteTarget& boss, FlyControl::How how) {
    auto route = guide.route();
    if (!route) route = boss.route();
    if (route) session<FlyControl>().Fly(*route, how);
    else session<FlyControl>().Fly({.sceneId = boss.scene, .thingId = boss.thing});
}

bool isSuited(const Value& row) {
    const Value& levels = row["lvl_xianshi"];
    return levels.isNull() ? reachLvl(table("scene")[row["scene"][0].i()].i("lvl"), Silently)
                           : Bosses::bossCanlvl(levels);
}

// What the way there costs or asks for; empty for a free one.
std::string priceOf(const Value& door) {
    if (!door.size()) return "";
    std::string price = WorldDataMange::tiaoStr(door[0].i(), door[1].i());
    bool isScrolls = table("post")[door[0].i()]["type1"][door[1].i()].i() == MoneyUtil::XMJZ;
    return isScrolls ? MoneyUtil::getMoneyTypeStr(1, MoneyUtil::XMJZ, false) + "x" + price : price;
}

// The operator has bosses of some kinds leave twice as much for a while.
bool isDoubled(const Bosses::Entry& boss) {
    constexpr int32_t type = ActivityVO::DoubleBosses;
    if (boss.row->i("type") != Bosses::Island || !session<ActivityControlS>().find(type)) return false;
    return any(table("backstage_award_info")[type][0]["sub_item"].items(),
               [&](const Value& kind) { return kind.i() == table("robot")[boss.id].i("kill_type"); });
}

struct BossTiaoZhanItem : meirihuodong_boss_itemUI {
    BossTiaoZhanItem() {
        lab_lvl.removeSelf();
        img_kn.index(4);
    }
    void dataSource(const Bosses::Entry& boss) {
        constexpr int32_t allTogether = 8;
        showIf(session<WorldDataMange>().qmboss == allTogether, img_kn);
        lab_name.text(boss.row->s("name"));
        showIf(boss.isKilled, img_jisha2);
        showIf(!boss.isKilled && isDoubled(boss), shuangbei);
    }
};

// How strong a boss is, over the button of a place.
struct BossXingScript : Regxing {
    void changeXing(int32_t count, const UIBase3D* button) {
        show(count, count);
        if (button) setPosition(button->x() + button->width() / 2 - 13 * count, button->y() - 30);
    }
};

// The bosses of one set, page by page, and where each can be met.
class XinBossLieBiaoView : public yongzhezhilu_xiyouUI {
public:
    explicit XinBossLieBiaoView(Bosses::Set set) {
        BossActionControl(podium.figure);
        showSet(set);
        list_boss.clickRest = true;
        list_boss.selectHandler(then([this](int) { refreshBossEff(); }));
        click(check_tixing, &XinBossLieBiaoView::askToHear);
        for (int64_t i = 0; i < std::ssize(but_map); ++i) click(*but_map[i], [this, i] { go(i); });
        WorldDataMange::setbossnums(lab_shenyu);
        WorldDataMange::setbosstimenums(lab_daojishi);
        addEvent(Events::bosstixing_infos, [this] {
            if (chosen()) check_tixing.selected(session<Bosses>().wantsToHear(chosen()->id));
        });
        addEvent(Events::refreshBossTiaoZhanBossData, &XinBossLieBiaoView::refreshBossInfo);
        redrawOn(Events::upanimer_xinglvldata, &XinBossLieBiaoView::showStars);
        addEvent(Events::refreshBossEff, [this](int32_t boss) {
            if (!scene() || (chosen() && chosen()->id == boss)) return;
            choose(boss);
        });
    }
    // Scripts have one page for all sets.
    void buttonSelect(int32_t mode) {
        constexpr std::pair<int32_t, Bosses::Set> modes[] = {
            {4, Bosses::ForLevels}, {1, Bosses::Classic}, {BossLives::Island, Bosses::Island}};
        auto* wanted = findIn(modes, mode, &std::pair<int32_t, Bosses::Set>::first);
        if (!wanted || wanted->second == set_) return;
        for (int i = 0; i < pages_->length(); ++i) pages_->getBut(i)->removeSelf();
        pages_->removeSelf();
        showSet(wanted->second);
        if (scene()) addedToStage();
    }
    void choose(int32_t boss) {
        session<Bosses>().gotoIndex = boss;
        refreshBossInfo();
    }
    void startOver() override { list_boss.selectedIndex(-1); }
    void addedToStage() override {
        SendEvent(Events::boss_refresh_info, int32_t{set_ == Bosses::Island ? BossLives::Island : BossLives::Ordinary});
        if (numbers_.size() > 1) pages_->refreashButton();
        for (int i = 0; i < static_cast<int>(numbers_.size()); ++i)
            pages_->getBut(i)->mouseEnabled = set_ != Bosses::ForLevels || !Bosses::isTeshuTask();
        int page = std::exchange(session<Bosses>().kfBossIndex, -1);
        pages_->setindex(std::clamp(page < 0 ? pages_->index() : page, 0, std::max(int(numbers_.size()) - 1, 0)), true);
    }
    void removedFromStage() override { clearTimer(&XinBossLieBiaoView::count); }

private:
    struct Place {
        int32_t mapid;
        int64_t index;     // in the boss's row
        int32_t mosterid;  // who stands for the boss there
    };
    void showSet(Bosses::Set set) {
        constexpr const char* names[] = {"jingdian", "", "", "kuafu", "xiyou"};
        set_ = set;
        name = names[set];  // by which tables open the pages
        std::vector<std::string> labels;
        numbers_.clear();
        for (const auto& [number, label] : session<Bosses>().getTabrr(set_)) {
            numbers_.push_back(number);
            labels.push_back(label);
        }
        pages_ = &add<TabPane>(then([this](int) { refreshBossInfo(); }));
        pages_->addRow(*this, labels);
        if (numbers_.size() < 2 && !numbers_.empty()) pages_->getBut(0)->visible(false);
    }
    std::vector<Bosses::Entry> bossesNow() const {
        return session<Bosses>().getDatarr(set_, numbers_[static_cast<size_t>(pages_->index())]);
    }
    // Whoever looks at a boss goes on doing so when it is killed meanwhile.
    void refreshBossInfo() {
        if (numbers_.empty() || pages_->index() < 0) return;
        int32_t wanted = std::exchange(session<Bosses>().gotoIndex, 0);
        bosses_ = bossesNow();
        list_boss.array<BossTiaoZhanItem>(bosses_);
        wanted ? list_boss.choose(std::max(indexOf(bosses_, wanted, &Bosses::Entry::id), 0)) : list_boss.keep();
    }
    void refreshBossEff() {
        const Bosses::Entry* boss = chosen();
        showIf(boss != nullptr, lab_name, lab_desc, lab_lvl, lab_time, lab_tiaojian, award_, podium, check_tixing);
        showIf(false, but_map1, but_map2, but_map3);
        clearTimer(&XinBossLieBiaoView::count);
        places_.clear();
        if (!boss) return showStars();
        showTexts(*boss);
        check_tixing.selected(session<Bosses>().wantsToHear(boss->id));
        podium.show(std::to_string(boss->id));
        setAwaditem(award_, dropsToday((*boss->row)["showitem_time"], (*boss->row)["show_item"]), {});
        showMonsterDate(*boss);
        showBttonDate();
        showStars();
        doLoop(1000, &XinBossLieBiaoView::count);
    }
    // Bosses are killed and come back while he looks on.
    void count() {
        if (bossesNow() != bosses_ || !chosen()) return refreshBossInfo();
        showTexts(*chosen());
        showBttonDate();
    }
    void showTexts(const Bosses::Entry& boss) {
        const Value& row = *boss.row;
        lab_name.text(row.s("name") + "  " + zhuanHuan(table("robot")[boss.id].i("lvl")));
        lab_desc.text(row.s("desc"));
        isWild() ? lab_dengji.text("进入条件:") : lab_dengji.fillIn();
        lab_lvl.text(isWild() ? "消耗蛮荒卷轴" : levelsOf(row));
        lab_lvl.color(isWild() || isSuited(row) ? normal_ : Color::PALE_RED);
        const Value& door = row["path"][0];
        std::string price = priceOf(door);
        lab_tiaojian.text(price.empty() ? language(noPrice) : price);
        bool isMet = door.size() ? FlyToMapControl::chuansongBoo(door[0].i(), door[1].i(), Silently)
                                 : reachLvl(table("scene")[row["scene"][0].i()].i("lvl"), Silently);
        lab_tiaojian.color(isMet ? normal_ : Color::PALE_RED);
        lab_time.text(language(Texts::minutes, row.i("time") / 60));
    }
    // The box has turned over already.
    void askToHear() {
        if (!chosen()) return;
        bool isSuited = Bosses::bossCanlvl((*chosen()->row)["lvl_xianshi"]);
        if (isSuited) return SendEvent(Events::sendBosstixing, chosen()->id, check_tixing.selected());
        check_tixing.selected(false);
        AlertCode(Texts::mayNotGo);
    }
    // Those that are open come first. Who has a place to which no station leads is missed there alone.
    void showMonsterDate(const Bosses::Entry& boss) {
        const Value &scenes = (*boss.row)["scene"], &figures = (*boss.row)["shifou_jid"];
        auto place = [&](int32_t scene, int64_t i) { places_.push_back({scene, i, figures[i].i(boss.id)}); };
        if (int32_t lair = (*boss.row)["xunluzb"][0].i(); lair && boss.isKilled) place(lair, 0);
        else
            for (int64_t i = 0; i < std::ssize(scenes.items()); ++i) place(scenes[i].i(), i);
        for (const Place& one : places_) SendEvent(Events::sendanimerxing_lvl, one.mapid, one.mosterid);
        sortBy(places_, [](const Place& place) { return Bosses::openTime(place.mapid); });
        if (places_.size() > stars_.size()) places_.resize(stars_.size());
        constexpr double pitch = 214;
        double first = 661 - pitch / 2 * static_cast<double>(places_.size());
        for (size_t i = 0; i < places_.size(); ++i) but_map[static_cast<int64_t>(i)]->x(first + pitch * double(i) + 7);
    }
    // A button for each place: its name, or how long the boss is still away.
    void showBttonDate() {
        const Bosses::Entry* boss = chosen();
        if (!boss) return;
        for (size_t i = 0; i < places_.size(); ++i) {
            UIButton& button = *but_map[static_cast<int64_t>(i)];
            int32_t scene = places_[i].mapid, back = session<Bosses>().getDieTimeNum(set_, boss->id, scene);
            int64_t sealed = Bosses::openTime(scene);
            button.visible(true);
            button.gray(sealed || back);
            button.label(sealed ? "解封:" + DateUtil::getPeriodTimes(sealed)
                         : back ? language(backIn, DateUtil::getPeriodTimes(GlobalConfig::daojishi(back)))
                                : table("scene")[scene].s("name"));
        }
    }
    void showStars() {
        for (size_t i = 0; i < stars_.size(); ++i) {
            int count =
                i < places_.size() && chosen() ? session<Bosses>().starsOf(places_[i].mosterid, places_[i].mapid) : 0;
            stars_[i]->changeXing(count, but_map[static_cast<int64_t>(i)]);
        }
    }
    void go(int64_t button) {
        const Bosses::Entry* boss = chosen();
        if (!boss || button >= std::ssize(places_)) return;
        const Place& place = places_[static_cast<size_t>(button)];
        if (Bosses::walk(place.mapid, boss->id)) return UIopenManager::closeDialog("yongzhezhilu");
        if (int32_t station = Bosses::huntStation(); station && set_ == Bosses::ForLevels)
            return Bosses::ride(station, 0, place.mapid, boss->id);
        // A station lets in whoever can pay, unless the whole set is for some levels only.
        bool isPaid = (*boss->row)["path"][place.index].size() && set_ != Bosses::ForLevels;
        bool isSuited = isPaid || Bosses::bossCanlvl((*boss->row)["lvl_xianshi"]);
        bool isReached = isWild() || (isSuited && reachLvl(table("scene")[place.mapid].i("lvl"), Silently));
        if (!isReached || Bosses::openTime(place.mapid)) return AlertCode(Texts::mayNotGo);
        travel(*boss, place);
    }
    void travel(const Bosses::Entry& boss, const Place& place) const {
        const Value& door = (*boss.row)["path"][place.index];
        bool isForLevels = set_ == Bosses::ForLevels, hasLevels = (*boss.row)["lvl_xianshi"].size();
        if (isForLevels && !hasLevels && !door.size()) {
            if (!isAtLevel(table("scene")[place.mapid].i("lvl"), Aloud)) return;
            flyTo({.scene = MAP_CAMP, .thing = guideToLevels}, {.scene = place.mapid, .thing = boss.id},
                  FlyControl::OnWay);
        } else if (!isForLevels && !door.size()) {
            fly(boss, place);
        } else if (isForLevels && hasLevels) {
            session<FlyControl>().Fly({.sceneId = place.mapid}, FlyControl::Freely,
                                      RouteTarget{.scene = place.mapid, .thing = boss.id}.route());
        } else {
            Bosses::ride(door[0].i(), door[1].i(), place.mapid, boss.id);
        }
    }
    // Where no station leads there. "xunluzb" names a scene and who stands there, and the cell to walk from; some
    // scenes have a cell of their own for whoever arrives.
    void fly(const Bosses::Entry& boss, const Place& place) const {
        const Value &lair = (*boss.row)["xunluzb"], &arrival = table("cszb")[place.mapid];
        auto& fly = session<FlyControl>();
        if (lair.size()) {
            auto route = RouteTarget{.scene = lair[0].i(), .thing = lair[1].i()}.route();
            if (isWild() && route) return fly.Fly(*route, FlyControl::OnWay);
            Cell from{lair[2].i(), lair[3].i()};
            return fly.Fly({.sceneId = (*boss.row)["scene"][place.index].i(), .thingId = boss.id, .cell = from},
                           FlyControl::OnWay, route);
        }
        if (!arrival.isNull()) {
            Cell cell{arrival.i("postx"), arrival.i("posty")};
            return fly.Fly({.sceneId = place.mapid, .thingId = boss.id, .cell = cell});
        }
        RouteTarget lives{.scene = place.mapid, .thing = boss.id};
        flyTo(isWild() ? RouteTarget{.scene = place.mapid, .thing = guideToWilds} : lives, lives, FlyControl::Anywhere);
    }
    // On the second page of the classic ones a scroll opens the way, and a guide knows it.
    bool isWild() const {
        return set_ == Bosses::Classic && pages_->index() >= 0 && numbers_[static_cast<size_t>(pages_->index())] == 2;
    }
    const Bosses::Entry* chosen() const { return list_boss.selectedItem<Bosses::Entry>(); }

    Bosses::Set set_{};
    std::vector<int32_t> numbers_;  // of the pages
    std::vector<Bosses::Entry> bosses_;
    std::vector<Place> places_;  // behind the buttons
    TabPane* pages_ = nullptr;
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 4, 2);
    std::array<BossXingScript*, 3> stars_{&add<BossXingScript>(), &add<BossXingScript>(), &add<BossXingScript>()};
    const uint32_t normal_ = lab_lvl.color();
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

#include "features/character/reincarnation/events.h"
#include "features/character/reincarnation/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemUses.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "juese_lunhui1UI.h"
#include "juese_lunhui2UI.h"
#include "juese_lunhuiUI.h"
#include "lunhui_fenpeiUI.h"
#include "net/Connection.h"
#include "screens/Deal.h"
#include "screens/panels/rules.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/TapAway.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"
#include "world/replication/events.h"

#include <numeric>

namespace {

constexpr size_t classCount = 3;
constexpr int32_t spendKind = PointsRequest::Spend, resetKind = PointsRequest::Reset;

// Reincarnations (轮回) are levels that need a kind of experience of their own. Each of them gives the player points,
// which he spends to become stronger against other classes.
struct LunHuiControl : BaseControl {
    LunHuiControl() {
        addEvent(Events::send_lunhui_fenpei, [this](int32_t kind, const std::vector<int32_t>& added) {
            PointsRequest request{kind};
            std::copy_n(added.begin(), std::min(added.size(), request.added.size()), request.added.begin());
            con.Send(spendReincarnationPoints, request);
        });
        reply(Events::send_lunhui_infos, *this, &LunHuiControl::received);
        reply(spendReincarnationPoints, *this, &LunHuiControl::pointsSpent);
        addEvent(Events::updataVitalityValue, [] { SendEvent(Events::up_lunhui_gantan); });
    }
    void start() override { con.Send(Events::send_lunhui_infos); }
    static const Value& rowOf(int32_t level) { return table("lunhui")["base"][level]; }
    // Whether the player has enough experience for the next level.
    static bool showBooGan() {
        const PlayerData& me = myself();
        return !rowOf(me.lunlvl + 1).isNull() && me.lunexp >= rowOf(me.lunlvl).i("exp");
    }

    std::array<Against, classCount> spent{};  // the points that the player has spent against each class

private:
    // Stores the state of the reincarnations. The spent points are stored twice, because scripts read them from the
    // player's data.
    void received(const Reincarnation& reincarnation) {
        PlayerData& me = myself();
        me.lunlvl = reincarnation.level;
        me.lunexp = reincarnation.exp;
        me.lunpoin = reincarnation.points;
        spent = reincarnation.classes;
        me.zhiyz.clear();
        me.zhidk.clear();
        for (const Against& job : reincarnation.classes) {
            me.zhiyz.push_back(job.strikes);
            me.zhidk.push_back(job.takes);
        }
        SendEvent(Events::up_lunhui_gantan);
    }
    // The answer doesn't contain the new points. So the client adds them up, and then asks the server for the true
    // ones.
    void pointsSpent(const Asked<PointsRequest>& request) {
        constexpr int32_t settingsSaved = 10036;
        for (size_t i = 0; i < spent.size(); ++i) {
            spent[i].strikes += request->added[i];
            spent[i].takes += request->added[i + classCount];
        }
        SendEvent(Events::up_lunhui_gantan);
        if (request->kind == spendKind) AlertCode(settingsSaved);
        SendEvent(Events::send_lunhui_infos);
    }
};

const OfUse pills(
    "lunhui",
    [](const Value& effect) {
        return Growth::portions(Growth::ofReincarnation(myself().lunlvl) - myself().lunexp, effect.i("value"));
    },
    "-2220");
const RedDot reincarnationWaits("juese", 6, LunHuiControl::showBooGan);
const Controller<LunHuiControl> lunHuiControl;

// The window in which the player spends the points of his reincarnations. For a price he can take all of them back.
// There are two values for each class: the damage that he does to it, and his resistance to it.
class LunHuiFenPeiView : public TapAway<lunhui_fenpeiUI> {
public:
    LunHuiFenPeiView() {
        for (size_t i = 0; i < valueCount; ++i) {
            click(*plusButton[i], [this, i] { add(i, 1); });
            click(*minusButton[i], [this, i] { add(i, -1); });
        }
        click(confirmButton, &LunHuiFenPeiView::confirm);
        click(resetButton, &LunHuiFenPeiView::askReset);
        click(closeButton, [this] { close(); });
        redrawOn(Events::up_lunhui_gantan, &LunHuiFenPeiView::UpFenData);
        server_.reply(spendReincarnationPoints, *this, &LunHuiFenPeiView::fulfilled);
        server_.unknown(spendReincarnationPoints, *this,
                        [this](const Asked<PointsRequest>& request) { fulfilled(request); });
    }
    void startOver() override { added_ = {}; }
    void opened() override { UpFenData(); }

private:
    // The values stand in the order of the layout: damage and resistance for the first class, then for the second.
    static constexpr size_t valueCount = 2 * classCount;

    static bool isResistance(size_t value) { return value % 2 == 1; }
    // The index of a value in PointsRequest, which first has the damage for all classes, and then the resistance.
    static size_t indexInRequest(size_t value) { return value / 2 + (isResistance(value) ? classCount : 0); }

    // Removes the points that the server has spent from those that the player has added. Points that he has added after
    // the request stay. A reset removes all of them.
    void fulfilled(const Asked<PointsRequest>& request) {
        if (request->kind == resetKind) startOver();
        for (size_t i = 0; i < valueCount; ++i) added_[i] = std::max(added_[i] - request->added[indexInRequest(i)], 0);
        UpFenData();
    }
    // Reads the spent points again. The points that the player has added and not yet confirmed stay.
    void UpFenData() {
        for (size_t i = 0; i < valueCount; ++i) {
            const Against& job = session<LunHuiControl>().spent[i / 2];
            spent_[i] = isResistance(i) ? job.takes : job.strikes;
        }
        draw();
    }
    void draw() {
        UILabel* labels[] = {&damageLabel1,     &resistanceLabel1, &damageLabel2,
                             &resistanceLabel2, &damageLabel3,     &resistanceLabel3};
        pointsLabel.text(std::to_string(pointsLeft()));
        for (size_t i = 0; i < valueCount; ++i) {
            labels[i]->text(std::to_string(spent_[i] + added_[i]));
            showIf(myself().lunpoin > 0, *plusButton[i], *minusButton[i]);
        }
    }
    // Adds a point to a value, or removes one that the player has added. `change` is 1 or -1.
    void add(size_t value, int32_t change) {
        bool isPossible = change > 0 ? pointsLeft() != 0 : added_[value] != 0;
        if (!isPossible) return;
        added_[value] += change;
        draw();
    }
    // Sends the added points. The window keeps showing them until the server has answered.
    void confirm() {
        std::vector<int32_t> added(valueCount);
        for (size_t i = 0; i < valueCount; ++i) added[indexInRequest(i)] = added_[i];
        SendEvent(Events::send_lunhui_fenpei, spendKind, added);
    }
    void askReset() {
        if (!any(spent_, [](int32_t points) { return points > 0; })) return Alert("当前没有点数可重置");
        MyAlert([]() -> Asking {
            constexpr int32_t askToReset = 215275;
            const Value& row = table("lunhui")["point"][1];
            return paying({row.i("money_type"), row.d("money_sub")}, language(askToReset),
                          {Events::send_lunhui_fenpei, resetKind, std::vector<int32_t>()});
        });
    }
    int32_t pointsLeft() const { return myself().lunpoin - std::accumulate(added_.begin(), added_.end(), 0); }

    // The points of each value: those that the server knows, and those that the player has added since.
    std::array<int32_t, valueCount> spent_{}, added_{};
    BaseControl server_;
};

constexpr int32_t levelsPerRing = 10;

// Shows ten levels as points on a ring. There are two pictures of rings, which are used alternately.
struct LunHuiLevelPanel : View {
    View* const rings[2] = {&add<juese_lunhui1UI>(), &add<juese_lunhui2UI>()};
    std::vector<std::shared_ptr<GameClip2D>> lights[2];  // the effects on the points of each ring
    int shownRing = 0;

    LunHuiLevelPanel() {
        mouseEnabled = mouseChildren = false;
        for (int ring : {0, 1})
            for (int i = 1; i <= levelsPerRing; ++i) {
                UIBase3D& point = pointOn(*rings[ring], i);
                lights[ring].push_back(UIeffadd::addEffect(point.x() + 31, point.y() + 27, "lunhuijihuo", rings[ring]));
            }
        selectView(0);
    }
    // `number` begins with 1.
    static UIBase3D& pointOn(View& ring, int number) {
        return dynamic_cast<UIBase3D&>(*ring.getChildByName("lunhui_" + std::to_string(number)));
    }
    void selectView(int32_t ring) {
        shownRing = ring % 2 != 0;
        for (View* view : rings) view->visible(view == rings[shownRing]);
        upLevelData(0);
    }
    // Lights up the first `litPoints` points of the ring.
    void upLevelData(int32_t litPoints) {
        for (int i = 1; i <= levelsPerRing; ++i) {
            bool isLit = i <= litPoints;
            pointOn(*rings[shownRing], i).gray(!isLit);
            lights[shownRing][static_cast<size_t>(i - 1)]->visible(isLit);
        }
    }
};

// The page of the character window that shows the reincarnations of the player.
struct LunHuiView : juese_lunhuiUI {
    LunHuiControl& control = session<LunHuiControl>();
    LunHuiLevelPanel& rings = part("view_1");
    ProTextShow attributes;

    LunHuiView() {
        attributes.setArr(attributeLabel, valueLabel, nextValueLabel);
        attributes.setJianArr(arrowImage);
        attributes.setImglabArr(rowImage);
        click(upgradeButton, [] {
            if (LunHuiControl::showBooGan()) SendEvent(Events::send_lunhui_uplevel);
            else Prompts::showKuaiJie("lunhuixiuwei");
        });
        click(spendButton, [] { session<LunHuiFenPeiView>().show(); });
        addEvent(Events::up_lunhui_gantan, &LunHuiView::reLunhuiDatas);
    }
    void dataSource(const Value&) override {
        reLunhuiDatas();
        SendEvent(Events::send_lunhui_infos);
    }

    void reLunhuiDatas() {
        for (size_t i = 0; i < control.spent.size(); ++i) {
            damageLabel[i]->text(std::to_string(control.spent[i].strikes));
            resistanceLabel[i]->text(std::to_string(control.spent[i].takes));
        }
        setDatas();
    }
    // Shows the player's level with its attributes, and the experience for the next level.
    void setDatas() {
        const PlayerData& me = myself();
        int32_t level = me.lunlvl;
        const Value &row = control.rowOf(level), &nextRow = control.rowOf(level + 1);
        bool isHighest = nextRow.isNull();

        int32_t ring = level ? (level - 1) / levelsPerRing : 0;
        rings.selectView(ring);
        rings.upLevelData(level - ring * levelsPerRing);

        pointsLabel.text(std::to_string(me.lunpoin));
        levelLabel.text(std::to_string(level));
        nextLevelLabel.text(isHighest ? "Max" : std::to_string(level + 1));
        attributes.setGrowth(row["property"], nextRow["property"], me.faction);
        showExperience(isHighest, me.lunexp, row.i("exp"));
    }
    void showExperience(bool isHighest, int32_t exp, int32_t neededExp) {
        showIf(!isHighest, expCaption, expLabel, barImage, expBar, expHintLabel, upgradeButton, barRightImage,
               expBackgroundImage, barLeftImage);
        showIf(isHighest, highestLevelImage);
        expLabel.text(isHighest ? "Max" : std::to_string(exp) + "/" + std::to_string(neededExp));
        Tween::to(expBar, .5, {.value = isHighest ? 0 : std::min(1., double(exp) / neededExp)});
        ObjFilterUtil::showEffect(upgradeButton, LunHuiControl::showBooGan());
    }
};

const Registered<LunHuiView, LunHuiLevelPanel> lunHuiView;

// For scripts: the points that the player has spent on the damage to each class, and on his resistance to it.
struct AgainstClasses {
    std::vector<int32_t> yzhirr, dkuanrr;
};
const OfferAs spentPoints("GlobalVar.lunHuiObj", Told{[] { return AgainstClasses{myself().zhiyz, myself().zhidk}; }});
const Offer<&LunHuiView::reLunhuiDatas, &LunHuiView::setDatas, &LunHuiLevelPanel::selectView,
            &LunHuiLevelPanel::upLevelData>
    shownAnew;
const OfferMember noneLit("cleartNu", [](LunHuiLevelPanel& rings) { rings.upLevelData(0); });
const OfferAs reincarnation[] = {
    {"LunHuiMange.showBooGan", LunHuiControl::showBooGan},
    {"LunHuiMange.getBases", [] { return table("lunhui")["base"]; }},
    {"LunHuiMange.getPoinb", [] { return table("lunhui")["point"]; }},
    {"LunHuiMange.MaxLevel", Told{[] {
         auto levels = rowIds(table("lunhui")["base"]);
         return levels.empty() ? 0 : levels.back();
     }}},
    {"LunHuiFenPeiView.setdata", [] { session<LunHuiFenPeiView>().show(); }},
};

}  // namespace

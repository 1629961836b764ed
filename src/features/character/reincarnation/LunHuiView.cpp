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

// Reincarnation: the player's last way to grow, with experience of its own and with points against other classes.
struct LunHuiControl : BaseControl {
    LunHuiControl() {
        addEvent(Events::send_lunhui_fenpei, [this](int32_t kind, const std::vector<int32_t>& added) {
            PointsRequest wish{kind};
            std::copy_n(added.begin(), std::min(added.size(), wish.added.size()), wish.added.begin());
            con.Send(spendReincarnationPoints, wish);
        });
        reply(Events::send_lunhui_infos, [this](const Reincarnation& now) {
            PlayerData& me = myself();
            me.lunlvl = now.level;
            me.lunexp = now.exp;
            me.lunpoin = now.points;
            spent = now.classes;
            me.zhiyz.clear();
            me.zhidk.clear();
            for (const Against& job : now.classes) {
                me.zhiyz.push_back(job.strikes);
                me.zhidk.push_back(job.takes);
            }
            SendEvent(Events::up_lunhui_gantan);
        });
        reply(spendReincarnationPoints, [this](const Asked<PointsRequest>& wish) {
            for (size_t i = 0; i < spent.size(); ++i) {
                spent[i].strikes += wish->added[i];
                spent[i].takes += wish->added[i + 3];
            }
            SendEvent(Events::up_lunhui_gantan);
            if (wish->kind == PointsRequest::Spend) AlertCode(10036);
            SendEvent(Events::send_lunhui_infos);  // the answer doesn't say how they are spent now
        });
        addEvent(Events::updataVitalityValue, [] { SendEvent(Events::up_lunhui_gantan); });
    }
    void start() override { con.Send(Events::send_lunhui_infos); }
    static const Value& rowOf(int32_t level) { return table("lunhui")["base"][level]; }
    static bool showBooGan() {  // the next level can be had
        const PlayerData& me = myself();
        return !rowOf(me.lunlvl + 1).isNull() && me.lunexp >= rowOf(me.lunlvl).i("exp");
    }

    std::array<Against, 3> spent{};
};

const OfUse pills(
    "lunhui",
    [](const Value& effect) {
        return Growth::portions(Growth::ofReincarnation(myself().lunlvl) - myself().lunexp, effect.i("value"));
    },
    "-2220");
const RedDot reincarnationWaits("juese", 6, LunHuiControl::showBooGan);
const Controller<LunHuiControl> lunHuiControl;

// Spends the points of reincarnations, or takes all of them back for a price.
class LunHuiFenPeiView : public TapAway<lunhui_fenpeiUI> {
public:
    LunHuiFenPeiView() {
        for (size_t i = 0; i < values; ++i) {
            click(*btn_jia[i], [this, i] { add(i, 1); });
            click(*btn_jian[i], [this, i] { add(i, -1); });
        }
        click(but_paiming, &LunHuiFenPeiView::confirm);
        click(but_haoyou, &LunHuiFenPeiView::askReset);
        click(nut_gb, [this] { close(); });
        redrawOn(Events::up_lunhui_gantan, &LunHuiFenPeiView::UpFenData);
        server_.reply(spendReincarnationPoints, *this, &LunHuiFenPeiView::fulfilled);
        server_.unknown(spendReincarnationPoints, *this, [this](const Asked<PointsRequest>& wish) { fulfilled(wish); });
    }
    void startOver() override { added_ = {}; }
    void opened() override { UpFenData(); }

private:
    static constexpr size_t values = 6;  // three classes, each with what one strikes and what one takes

    static size_t inRequest(size_t value) { return value / 2 + value % 2 * 3; }

    // What he has added since stays, and a reset takes all back.
    void fulfilled(const Asked<PointsRequest>& wish) {
        if (wish->kind == PointsRequest::Reset) startOver();
        for (size_t i = 0; i < values; ++i) added_[i] = std::max(added_[i] - wish->added[inRequest(i)], 0);
        UpFenData();
    }
    void UpFenData() {  // what he adds stays
        const auto& classes = session<LunHuiControl>().spent;
        for (size_t i = 0; i < values; ++i) spent_[i] = i % 2 ? classes[i / 2].takes : classes[i / 2].strikes;
        draw();
    }
    void draw() {
        UILabel* labels[] = {&lab_11, &lab_111, &lab_22, &lab_222, &lab_33, &lab_333};
        yongyou.text(std::to_string(left()));
        for (size_t i = 0; i < values; ++i) {
            labels[i]->text(std::to_string(spent_[i] + added_[i]));
            showIf(myself().lunpoin > 0, *btn_jia[i], *btn_jian[i]);
        }
    }
    void add(size_t value, int32_t change) {
        if (change > 0 ? !left() : !added_[value]) return;
        added_[value] += change;
        draw();
    }
    // His wish stays on view until the answer has fulfilled it.
    void confirm() {
        std::vector<int32_t> added(values);
        for (size_t i = 0; i < values; ++i) added[inRequest(i)] = added_[i];
        SendEvent(Events::send_lunhui_fenpei, int32_t{PointsRequest::Spend}, added);
    }
    void askReset() {
        if (!any(spent_, [](int32_t points) { return points > 0; })) return Alert("当前没有点数可重置");
        MyAlert([]() -> Asking {
            const Value& row = table("lunhui")["point"][1];
            return paying({row.i("money_type"), row.d("money_sub")}, language(215275),
                          {Events::send_lunhui_fenpei, int32_t{PointsRequest::Reset}, std::vector<int32_t>()});
        });
    }
    int32_t left() const { return myself().lunpoin - std::accumulate(added_.begin(), added_.end(), 0); }

    std::array<int32_t, values> spent_{}, added_{};
    BaseControl server_;
};

constexpr int32_t perRing = 10;

// Ten levels as the points of a ring. Two rings take turns.
struct LunHuiLevelPanel : View {
    View* const rings[2] = {&add<juese_lunhui1UI>(), &add<juese_lunhui2UI>()};
    std::vector<std::shared_ptr<GameClip2D>> lights[2];
    int shown = 0;

    LunHuiLevelPanel() {
        mouseEnabled = mouseChildren = false;
        for (int ring : {0, 1})
            for (int i = 1; i <= perRing; ++i) {
                UIBase3D& point = pointOn(*rings[ring], i);
                lights[ring].push_back(UIeffadd::addEffect(point.x() + 31, point.y() + 27, "lunhuijihuo", rings[ring]));
            }
        selectView(0);
    }
    static UIBase3D& pointOn(View& ring, int number) {
        return dynamic_cast<UIBase3D&>(*ring.getChildByName("lunhui_" + std::to_string(number)));
    }
    void selectView(int32_t ring) {
        shown = ring % 2 != 0;
        for (View* one : rings) one->visible(one == rings[shown]);
        upLevelData(0);
    }
    void upLevelData(int32_t lit) {
        for (int i = 1; i <= perRing; ++i) {
            pointOn(*rings[shown], i).gray(i > lit);
            lights[shown][static_cast<size_t>(i - 1)]->visible(i <= lit);
        }
    }
};

struct LunHuiView : juese_lunhuiUI {
    LunHuiControl& control = session<LunHuiControl>();
    LunHuiLevelPanel& rings = part("view_1");
    ProTextShow attributes;

    LunHuiView() {
        attributes.setArr(lab_sx, std::array{&lab_1, &lab_2, &lab_3, &lab_4, &lab_5}, lab_j);
        attributes.setJianArr(jiantou);
        attributes.setImglabArr(di);
        click(btn_sj, [] {
            if (LunHuiControl::showBooGan()) SendEvent(Events::send_lunhui_uplevel);
            else Prompts::showKuaiJie("lunhuixiuwei");
        });
        click(btn_fenpei, [] { session<LunHuiFenPeiView>().show(); });
        addEvent(Events::up_lunhui_gantan, &LunHuiView::reLunhuiDatas);
    }
    void dataSource(const Value&) override {
        reLunhuiDatas();
        SendEvent(Events::send_lunhui_infos);
    }

    void reLunhuiDatas() {
        UILabel *strikes[] = {&lab_11, &lab_22, &lab_33}, *takes[] = {&lab_111, &lab_222, &lab_333};
        for (size_t i = 0; i < control.spent.size(); ++i) {
            strikes[i]->text(std::to_string(control.spent[i].strikes));
            takes[i]->text(std::to_string(control.spent[i].takes));
        }
        setDatas();
    }
    void setDatas() {
        const PlayerData& me = myself();
        const Value &row = control.rowOf(me.lunlvl), &next = control.rowOf(me.lunlvl + 1);
        bool isTop = next.isNull();
        int32_t need = row.i("exp"), ring = me.lunlvl ? (me.lunlvl - 1) / perRing : 0;
        rings.selectView(ring);
        rings.upLevelData(me.lunlvl - ring * perRing);

        yongyou.text(std::to_string(me.lunpoin));
        lab_dj1.text(std::to_string(me.lunlvl));
        lab_dj9.text(isTop ? "Max" : std::to_string(me.lunlvl + 1));
        attributes.setGrowth(row["property"], next["property"], me.faction);

        showIf(!isTop, lab_shenyu, lab_jindu, tiao, jinengtiao, lab_xiaohao, btn_sj, jindutiao_you, jinengdi,
               jindutiao_zuo);
        showIf(isTop, shangxian);
        lab_jindu.text(isTop ? "Max" : std::to_string(me.lunexp) + "/" + std::to_string(need));
        Tween::to(jinengtiao, .5, {.value = isTop ? 0 : std::min(1., double(me.lunexp) / need)});
        ObjFilterUtil::showEffect(btn_sj, LunHuiControl::showBooGan());
    }
};

const Registered<LunHuiView, LunHuiLevelPanel> lunHuiView;
struct AgainstClasses {
    std::vector<int32_t> yzhirr, dkuanrr;
};
const OfferAs onBlackboard("GlobalVar.lunHuiObj", Told{[] { return AgainstClasses{myself().zhiyz, myself().zhidk}; }});

// For scripts.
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

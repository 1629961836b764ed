#include "engine/sprites/Arc.h"
#include "features/character/rebirth/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "lianhun_huodeUI.h"
#include "lianhunUI.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/UILoader.h"
#include "velm/UIMouseMgr.h"
#include "world/replication/events.h"

#include <span>

namespace {

const Refusal rebirths(Silent, {beReborn});

constexpr int32_t exchanges = 3, levelsDown = 5;

const Value& rowOf(int32_t level) { return table("transmigration")["data_base"][level]; }
int32_t topLevel() { return static_cast<int32_t>(table("transmigration")["data_base"].size()) - 1; }
int32_t held(const Value& row) { return heldOf(row.i("cultivation")); }

bool canRise() {
    const Value &row = rowOf(myself().trangeLvl), &next = rowOf(myself().trangeLvl + 1);
    return !next.isNull() && row.i("cultivation") && held(row) >= row.i("item_num") && myself().lvl >= row.i("level");
}

struct LianHunControl : BaseControl {
    LianHunControl() {
        reply(beReborn, [](int32_t level) {
            myself().trangeLvl = level;
            SendEvent(Events::renturnchangetranlvl);
        });
        refused(beReborn, [] {
            int32_t now = myself().trangeLvl;
            Alert(language(-3808, now + 1, rowOf(now).i("level")));
        });
    }
    void lvlUp() { con.Send(beReborn); }
    void duihuan() { con.Send(exchangeForRebirth); }
};

// Levels for pills: for those who are higher than they need to be.
struct LianHunDuiHuanView : lianhun_huodeUI {
    UIBase3D* opener = nullptr;  // the button that opens and closes it, unless a script does

    LianHunDuiHuanView() {
        click(but_guanbi, [this] { removeSelf(); });
        click(btn_duihuan, [] {
            if (myself().tranNum >= exchanges) AlertCode(-3807);
            else MessageAlert(askToSink, {.cancel = true});
        });
        addEvent(Events::renturnchangetranlvl, [this] { setData(); });
    }
    // The pills are for the next rebirth, which needs a level as well. The question begins with that level when the
    // player would be below it after the exchange.
    static Asking askToSink() {
        int32_t after = myself().lvl - levelsDown, needed = rowOf(myself().trangeLvl).i("level");
        std::string from = std::to_string(myself().lvl), to = std::to_string(after);
        std::string tooLow = "降到" + to + "级后，还不能转生，那要" + std::to_string(needed) + "级。";
        return {(after < needed ? tooLow : "") + "等级会从" + from + "级降到" + to + "级，不能退回。每个角色只能兑换" +
                    std::to_string(exchanges) + "次，等级越高，丹药越多。确定兑换吗？",
                [] { session<LianHunControl>().duihuan(); }};
    }
    void addedToStage() override {
        setData();
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&LianHunDuiHuanView::released));
    }
    void removedFromStage() override {
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&LianHunDuiHuanView::released));
    }
    void released(const UIMouseEvent& event) {
        if (!event.isOver(*this) && !(opener && event.isOver(*opener))) removeSelf();
    }
    // False when there is nothing for his level.
    bool setData() {
        int32_t level = myself().lvl, left = std::max(0, exchanges - myself().tranNum);
        const Value& row = table("transmigration")["data_down"][level];
        showIf(row.isNull(), youdi, lab_kaiqi);
        lab_lh.text(row["award_num"][0].s());
        lab_num.text(std::to_string(left) + " / " + std::to_string(exchanges));
        lab_num.color(left ? Color::GREEN : Color::RED);
        lab_dengji1.fillIn(level);
        lab_dengji2.fillIn(level - levelsDown);
        return !row.isNull();
    }
};

// Rebirths raise a character above his level, a step at a time. Six milestones make a stage, on a wheel that fills up.
struct LianHunView : lianhunUI {
    struct Milestone {
        std::string picture;
        int32_t level;
    };
    static constexpr size_t perStage = 6;
    static constexpr double radius = 185;

    std::vector<Milestone> milestones;
    std::vector<UILoader*> pictures;
    std::array<std::shared_ptr<GameClip2D>, perStage> flames;
    std::shared_ptr<MaskArc> sector = make<MaskArc>(radius, radius, 0xFF000000, 0, 0);
    Sheet<LianHunDuiHuanView>& exchange_ = add<Sheet<LianHunDuiHuanView>>();
    ProTextShow attributes;
    const std::string rises = btn_jh.label();

    LianHunView() {
        attributes.setArr(lab_sx, std::array{&lab_1, &lab_2, &lab_3, &lab_4, &lab_6}, lab_j);
        lab_zhongxindian.addChild(sector);
        for (int32_t level = 1; level <= topLevel(); ++level)
            if (auto image = rowOf(level)["image"].view(); !image.empty())
                milestones.push_back({std::string(split(image, '|')[0]), level});
        for (size_t i = 0; i < perStage; ++i) {
            pictures.push_back(&view_[i]->add<UILoader>());
            flames[i] = UIeffadd::addEffect(30, -6, "zs_huoyan", view_[i]);
        }
        click(btn_jh, &LianHunView::rise);
        click(btn_duihuan, [this] {
            if (LianHunDuiHuanView* exchange = exchange_.turn()) exchange->opener = &btn_duihuan;
        });
        addEvent(Events::updateproconts, [this](int32_t cid) {
            if (cid == rowOf(myself().trangeLvl).i("cultivation")) upDateLvl();
        });
    }
    void dataSource(const Value&) override {
        upDateLvl();
        session<NewbieControl>().show("kaiqizhuansheng", btn_jh, 1);
    }

    void upDateLvl() {
        int32_t level = myself().trangeLvl;
        clip_jingjie.text(std::to_string(level));
        for (int32_t reached = 0; reached <= level; ++reached)  // who has none yet may read something as well
            if (auto parts = split(rowOf(reached)["image"].view(), '|'); parts.size() > 1)
                lab_miaoshu.text(std::string(parts[1]));
        showWheel(level);
        showStep(level);
    }
    void showWheel(int32_t level) {
        size_t stages = milestones.size() / perStage, stage = 0;
        while (stage + 1 < stages && milestones[(stage + 1) * perStage - 1].level <= level) ++stage;
        clip_name.index(static_cast<int>(stage));
        for (size_t i = 0; i < perStage && stages; ++i) {
            const Milestone& milestone = milestones[stage * perStage + i];
            bool isReached = level >= milestone.level;
            pictures[i]->load(UrlManager::getLianHunimg(milestone.picture));
            pictures[i]->gray(!isReached);
            flames[i]->visible(isReached);
            xian[i]->visible(level > milestone.level || (isReached && level == topLevel()));
            xian[i]->mask(nullptr);
        }
        if (stages) fillBar(std::span(milestones).subspan(stage * perStage, perStage), level);
    }
    // The bar that leads to the next milestone of the stage is seen as far as the player has come.
    void fillBar(std::span<const Milestone> stage, int32_t level) {
        constexpr double slice = 60, begins = 15, bar = 45;  // degrees, clockwise from the top
        auto next = std::ranges::find_if(stage, [=](const Milestone& milestone) { return milestone.level >= level; });
        if (next == stage.begin() || next == stage.end()) return;
        auto last = next - 1;
        double share = double(level - last->level) / (next->level - last->level);
        double until = double(last - stage.begin()) * slice + begins + bar * share;
        sector->arcRange = until / 2;
        sector->arcRotation = until / 2 - 90;
        xian[last - stage.begin()]->mask(sector);
    }
    void showStep(int32_t level) {
        const Value &row = rowOf(level), &next = rowOf(level + 1);
        bool isTop = next.isNull(), isReady = canRise();
        lab_5.text(row.s("levelsx"));
        showShare(lab_yongyou, myself().lvl, row.i("level"));
        showShare(lab_xiaohao, held(row), row.i("item_num"));
        if (!isTop) icon_dan1.skin("png.juese.zhuansheng." + row.s("cultivation"));
        showIf(!isTop, btn_jh, lab_sj, icon_dan1, lab_xiaohao, lab_di1, lab_yy, lab_yongyou, lab_di3, btn_duihuan);
        showIf(isTop, lab_top);
        int64_t more = myself().exp - static_cast<int64_t>(table("title")["level"][myself().lvl].d("exp"));
        lab_ccdj1.text(MoneyUtil::getMoneyShowStr(static_cast<double>(std::max<int64_t>(0, more))));
        attributes.setGrowth(row["property"], next["property"], myself().faction, "max");
        ObjFilterUtil::showEffect(btn_jh, isReady);
        btn_jh.label(isReady ? rises : language(Texts::howToGet));
    }
    void rise() {
        if (canRise()) session<LianHunControl>().lvlUp();
        else Prompts::showKuaiJie("zhuansheng");
    }
};

const Registered<LianHunView> rebirth;
const RedDot rebirthWaits("juese", 3, canRise);

// For scripts.
const ScriptCommand exchangeEvent("conversionlevel", exchangeForRebirth);
const Offer<&LianHunControl::lvlUp, &LianHunControl::duihuan, &LianHunView::upDateLvl, &LianHunDuiHuanView::setData>
    forScripts;

}  // namespace

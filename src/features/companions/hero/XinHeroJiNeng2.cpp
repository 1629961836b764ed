#include "features/companions/hero/events.h"
#include "features/companions/hero/XinheroMange.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/ProTextShow.h"
#include "velm/ObjFilterUtil.h"
#include "yingxiong_jineng2UI.h"
#include "yingxiong_jingmai_11UI.h"
#include "yingxiong_jingmai_21UI.h"
#include "yingxiong_jingmai_31UI.h"

namespace {

constexpr int pointsOfStage = 10;

// The points of one stage; the lines that join them are bright as far as they are lit.
class LevelPanel : public UIBase3D {
public:
    LevelPanel() { mouseEnabled = mouseChildren = false; }
    void show(int figure, int lit) {
        View& view = figureAt(figure);
        if (!contains(view)) {
            removeAllChild();
            addChild(view);
        }
        for (int i = 1; i <= pointsOfStage; ++i) {
            auto* point = dynamic_cast<View*>(view.getComp("btn_buff" + std::to_string(i)));
            if (point) point->getComp("clip_texiao1")->visible(i <= lit);
            if (UIBase3D* line = view.getComp("tiao" + std::to_string(i))) {
                line->visible(true);
                line->alpha(i < lit ? 1 : .25);
            }
        }
    }

private:
    View& figureAt(int figure) {
        auto& known = figures_[figure];
        if (!known && figure == 0) known = make<yingxiong_jingmai_11UI>();
        if (!known && figure == 1) known = make<yingxiong_jingmai_21UI>();
        if (!known) known = make<yingxiong_jingmai_31UI>();
        return *known;
    }
    std::array<std::shared_ptr<View>, 3> figures_;
};

std::string shareOf(const Value& row) {
    constexpr int share = 23;  // the attribute that says by how much the heroes are stronger
    const Value& bonus = row["property"][share];
    return shortPercent((bonus.size() ? bonus[myself().faction - 1] : bonus).d());
}

// One training makes all heroes stronger, and the player with them.
class XinHeroJiNeng2 : public yingxiong_jineng2UI {
public:
    XinHeroJiNeng2() {
        own_.setArr(std::array{&lab_name2, &lab_name3, &lab_name4, &lab_name5},
                    std::array{&lab_2, &lab_3, &lab_4, &lab_5}, std::array{&lab_sx2, &lab_sx3, &lab_sx4, &lab_sx5});
        own_.setJianArr(std::array{&xiajie2, &xiajie3, &xiajie4, &xiajie5});
        own_.setImglabArr(std::array{&test_bar2, &test_bar3, &test_bar4, &test_bar5});
        click(btn_peiyan, &XinHeroJiNeng2::train);
        redrawOn(Events::up_hero_jnlevel, &XinHeroJiNeng2::redraw);
    }
    void dataSource(const Value&) override { redraw(); }

private:
    static int32_t levelOfHeroes() {
        auto first = XinheroMange::heroAt(0);
        return first ? std::min(first->jmlvl, XinheroMange::JNmaxLvl()) : 0;
    }

    void redraw() {
        int32_t level = levelOfHeroes(), stage = level / pointsOfStage, lit = level % pointsOfStage;
        if (!lit && level) {
            --stage;
            lit = pointsOfStage;
        }
        UIBase3D* places[] = {&view_1, &view_2, &view_3};
        figure_.setPosition(places[stage % 3]->x(), places[stage % 3]->y());
        figure_.show(stage % 3, lit);
        tejie_name.text(std::to_string(stage + 1) + "阶" + std::to_string(lit) + "级");
        showAttributes(level);
        bool isTop = level >= XinheroMange::JNmaxLvl();
        showIf(!isTop, jineng, jinengdi, jiao_zuo, jiao_you, shengjijindu, shegnjisuoxu, shengjisuoxu1, shengjisuoxu2);
        showIf(!isTop, btn_peiyan);
        showIf(isTop, lab_top);
        showIf(false, dier, disan);
        if (!isTop) showCost(table("pet_skill")[level]);
    }
    void showAttributes(int32_t level) {
        const Value &levels = table("pet_skill"), &row = levels[level], &next = levels[level + 1];
        lab_name1.text(language(215522) + ":");
        lab_1.text(level ? shareOf(row) : "0");
        lab_sx1.text(next.isNull() ? "max" : shareOf(next));
        own_.setGrowth(row["player"]["property"], next["player"]["property"], myself().faction, "max");
    }
    void showCost(const Value& row) {
        int32_t have = myself().jmexp, need = row.i("yuanqi");
        bool isReady = have >= need;
        jineng.value(need > 0 ? std::min(1., double(have) / need) : 1);
        shengjijindu.text(std::to_string(have) + "/" + std::to_string(need));
        btn_peiyan.label(language(isReady ? Texts::rises : Texts::howToGet));
        ObjFilterUtil::showEffect(btn_peiyan, isReady);
        if (!isReady || hasReached(row.i("level"))) return;
        btn_peiyan.visible(false);
        showIf(true, XinheroMange::isUnlocked(1) ? disan : dier);
    }
    void train() {
        int32_t level = levelOfHeroes();
        auto first = XinheroMange::heroAt(0);
        if (!first || level >= XinheroMange::JNmaxLvl()) return;
        if (myself().jmexp >= table("pet_skill")[level].i("yuanqi")) SendEvent(Events::up_skill_level, first->id);
        else Prompts::showKuaiJie("yx_jingmai");
    }

    LevelPanel& figure_ = add<LevelPanel>();
    ProTextShow own_;
};

const Registered<XinHeroJiNeng2> xinHeroJiNeng2;

}  // namespace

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

constexpr int levelsPerStage = 10, pictureCount = 3;

// Shows the ten levels of a stage as points that are joined by lines. There are three pictures, which are used in turn.
class LevelPanel : public UIBase3D {
public:
    LevelPanel() { mouseEnabled = mouseChildren = false; }
    // Lights up the first `litPoints` points and the lines between them. `picture` is 0, 1 or 2.
    void show(int picture, int litPoints) {
        constexpr double darkLineAlpha = .25;
        View& view = pictureAt(picture);
        if (!contains(view)) {
            removeAllChild();
            addChild(view);
        }
        for (int i = 1; i <= levelsPerStage; ++i) {
            auto* point = dynamic_cast<View*>(view.getComp("btn_buff" + std::to_string(i)));
            if (point) point->getComp("clip_texiao1")->visible(i <= litPoints);
            UIBase3D* line = view.getComp("tiao" + std::to_string(i));
            if (!line) continue;
            line->visible(true);
            line->alpha(i < litPoints ? 1 : darkLineAlpha);
        }
    }

private:
    View& pictureAt(int index) {
        auto& picture = pictures_[index];
        if (picture) return *picture;
        if (index == 0) picture = make<yingxiong_jingmai_11UI>();
        else if (index == 1) picture = make<yingxiong_jingmai_21UI>();
        else picture = make<yingxiong_jingmai_31UI>();
        return *picture;
    }
    std::array<std::shared_ptr<View>, pictureCount> pictures_;  // null until they are shown for the first time
};

// By how many per cent a level strengthens the heroes. The table has one value for all classes, or one for each.
std::string heroBonusOf(const Value& row) {
    constexpr int heroBonus = 23;
    const Value& bonus = row["property"][heroBonus];
    return shortPercent((bonus.size() ? bonus[myself().faction - 1] : bonus).d());
}

// The page of the hero window for the meridians (经脉). Training them strengthens all heroes, and also the player.
class XinHeroJiNeng2 : public yingxiong_jineng2UI {
public:
    XinHeroJiNeng2() {
        // The first row is for the heroes, see showAttributes(), and the other four for the player.
        own_.setArr(std::array{&attributeLabel2, &attributeLabel3, &attributeLabel4, &attributeLabel5},
                    std::array{&valueLabel2, &valueLabel3, &valueLabel4, &valueLabel5},
                    std::array{&nextValueLabel2, &nextValueLabel3, &nextValueLabel4, &nextValueLabel5});
        own_.setJianArr(std::array{&arrowImage2, &arrowImage3, &arrowImage4, &arrowImage5});
        own_.setImglabArr(std::array{&rowImage2, &rowImage3, &rowImage4, &rowImage5});
        click(trainButton, &XinHeroJiNeng2::train);
        redrawOn(Events::up_hero_jnlevel, &XinHeroJiNeng2::redraw);
    }
    void dataSource(const Value&) override { redraw(); }

private:
    // All heroes have the same level.
    static int32_t levelOfHeroes() {
        auto firstHero = XinheroMange::heroAt(0);
        return firstHero ? std::min(firstHero->jmlvl, XinheroMange::JNmaxLvl()) : 0;
    }

    // Shows the level of the meridians, the attributes that they give, and the energy for the next level.
    void redraw() {
        int32_t level = levelOfHeroes();
        int32_t stage = level ? (level - 1) / levelsPerStage : 0, levelInStage = level - stage * levelsPerStage;
        int picture = stage % pictureCount;
        UIBase3D* places[] = {&placeBox1, &placeBox2, &placeBox3};
        points_.setPosition(places[picture]->x(), places[picture]->y());
        points_.show(picture, levelInStage);
        levelLabel.text(std::to_string(stage + 1) + "阶" + std::to_string(levelInStage) + "级");
        showAttributes(level);

        bool isHighest = level >= XinheroMange::JNmaxLvl();
        showIf(!isHighest, energyBar, barBackgroundImage, barLeftImage, barRightImage, energyLabel, energyCaption,
               energyLeftImage, energyRightImage);
        showIf(!isHighest, trainButton);
        showIf(isHighest, highestLevelImage);
        showIf(false, secondHeroImage, thirdHeroImage);
        if (!isHighest) showCost(table("pet_skill")[level]);
    }
    void showAttributes(int32_t level) {
        constexpr int32_t allAttributesOfHeroes = 215522;
        const Value &levels = table("pet_skill"), &row = levels[level], &nextRow = levels[level + 1];
        attributeLabel1.text(language(allAttributesOfHeroes) + ":");
        valueLabel1.text(level ? heroBonusOf(row) : "0");
        nextValueLabel1.text(nextRow.isNull() ? "max" : heroBonusOf(nextRow));
        own_.setGrowth(row["player"]["property"], nextRow["player"]["property"], myself().faction, "max");
    }
    // Shows the energy for the next level. Some levels also need the second or the third hero. If he is missing, a
    // picture says so in place of the button.
    void showCost(const Value& row) {
        int32_t energy = myself().jmexp, neededEnergy = row.i("yuanqi");
        bool hasEnergy = energy >= neededEnergy;
        energyBar.value(neededEnergy > 0 ? std::min(1., double(energy) / neededEnergy) : 1);
        energyLabel.text(std::to_string(energy) + "/" + std::to_string(neededEnergy));
        trainButton.label(language(hasEnergy ? Texts::rises : Texts::howToGet));
        ObjFilterUtil::showEffect(trainButton, hasEnergy);
        bool isHeroMissing = hasEnergy && !hasReached(row.i("level"));
        if (!isHeroMissing) return;
        trainButton.visible(false);
        showIf(true, XinheroMange::isUnlocked(1) ? thirdHeroImage : secondHeroImage);
    }
    void train() {
        int32_t level = levelOfHeroes();
        auto firstHero = XinheroMange::heroAt(0);
        if (!firstHero || level >= XinheroMange::JNmaxLvl()) return;
        bool hasEnergy = myself().jmexp >= table("pet_skill")[level].i("yuanqi");
        if (hasEnergy) SendEvent(Events::up_skill_level, firstHero->id);
        else Prompts::showKuaiJie("yx_jingmai");
    }

    LevelPanel& points_ = add<LevelPanel>();
    ProTextShow own_;  // the attributes that the player gets
};

const Registered<XinHeroJiNeng2> xinHeroJiNeng2;

}  // namespace

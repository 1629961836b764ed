#include "features/character/talents/events.h"
#include "features/character/talents/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "juese_tianfu1UI.h"
#include "juese_tianfu2UI.h"
#include "juese_tianfu3UI.h"
#include "juese_tianfuUI.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

// The talents (天赋) have one common level, which the player raises with the points that he wins in fights.
struct NewTianFuControl : BaseControl {
    NewTianFuControl() {
        reply(Events::snewtianfudata, [this](int32_t newLevel, int32_t points) {
            level = newLevel;
            myself().tf = points;
            SendEvent(Events::rnewtianfudata);
            SendEvent(Events::uptianfu_gan);
        });
        reply(Events::snewtianfu_uplvl, [] {
            SendEvent(Events::rnewtianfu_uplvl);
            SendEvent(Events::snewtianfudata);  // asks for the new level, which this answer doesn't contain
        });
        // The player has got or has spent talent points.
        addEvent(Events::upnewtianfujifen, [] { SendEvent(Events::uptianfu_gan); });
    }
    void start() override { con.Send(Events::snewtianfudata); }
    static const Value& rowOf(int32_t level) { return table("new_talent")[level]; }
    bool canRise() const {
        const Value& next = rowOf(level + 1);
        return level >= 0 && !next.isNull() && myself().tf >= next.i("sub_value");
    }

    int32_t level = -1;  // -1 until the server has sent it
};

const RedDot talentsWait("juese", 4, [] { return session<NewTianFuControl>().canRise(); });
const OfUse pills(
    "tianfu",
    [](const Value& effect) {
        int32_t level = std::max(session<NewTianFuControl>().level, 0);
        return Growth::portions(Growth::ofTalents(level) - myself().tf, effect.i("value"));
    },
    "-2220");
const PowerSource talents(ZhanDouLi::Talents, [] {
    return ZhanDouLi::eqZhanli(NewTianFuControl::rowOf(session<NewTianFuControl>().level)["property"]);
});
const Controller<NewTianFuControl> newTianFuControl;

constexpr int32_t levelsPerTier = 10, levelsPerEffect = 5;

// Shows the ten levels of a tier as points on a path. There are three pictures of paths, which are used in turn.
struct TianFuZuoItem : View {
    struct Path {
        View* view;
        std::vector<UIBase3D*> points, links;  // a link is the line between two points
    };
    const std::vector<Path> paths{pathOn(add<juese_tianfu1UI>()), pathOn(add<juese_tianfu2UI>()),
                                  pathOn(add<juese_tianfu3UI>())};
    const Path* shownPath = nullptr;

    TianFuZuoItem() {
        mouseEnabled = mouseChildren = false;
        selectView(0);
    }
    // Finds the points and links in a layout, and draws each link from one point to the next.
    static Path pathOn(View& view) {
        Path path{&view};
        for (int i = 1; i <= levelsPerTier; ++i)
            path.points.push_back(dynamic_cast<UIBase3D*>(view.getChildByName("btn_buff" + std::to_string(i))));
        for (int i = 1; i < levelsPerTier; ++i)
            path.links.push_back(dynamic_cast<UIBase3D*>(view.getChildByName("tiao" + std::to_string(i))));
        for (size_t i = 0; i < path.links.size(); ++i) layLink(*path.links[i], *path.points[i], *path.points[i + 1]);
        return path;
    }
    static void layLink(UIBase3D& link, const UIBase3D& from, const UIBase3D& to) {
        double startX = from.x() + from.width() / 2, startY = from.y() + from.height() / 2;
        double endX = to.x() + to.width() / 2, endY = to.y() + to.height() / 2;
        double dx = endX - startX, dy = endY - startY;
        static_cast<Image&>(link).rotationAble(true);
        link.width(std::hypot(dx, dy));
        link.setPosition(startX, startY);
        link.rotationZ(std::atan2(dy, dx) * 180 / M_PI);
    }

    void selectView(int32_t tier) {
        shownPath = &paths[static_cast<size_t>(std::max(tier, 0)) % paths.size()];
        for (const Path& path : paths) path.view->visible(&path == shownPath);
    }
    // Lights up the first `litPoints` points and the links between them.
    void upLevelData(int32_t litPoints) {
        constexpr double darkLinkAlpha = .3;
        for (int32_t i = 0; i < levelsPerTier; ++i) {
            auto index = static_cast<size_t>(i);
            static_cast<View&>(*shownPath->points[index]).getComp("clip_texiao1")->visible(i < litPoints);
            bool hasLink = index < shownPath->links.size();
            if (hasLink) shownPath->links[index]->alpha(i + 1 < litPoints ? 1 : darkLinkAlpha);
        }
    }
    // Writes the special effects that the player gets at the middle and at the end of a tier. `tier` begins with 1.
    void setJipinData(int32_t tier) {
        for (int i = 1; i <= 2; ++i) {
            int32_t level = (tier - 1) * levelsPerTier + i * levelsPerEffect;
            auto& label = static_cast<UILabel&>(*shownPath->view->getComp("lab_" + std::to_string(i)));
            label.text(NewTianFuControl::rowOf(level).s("desc"));
        }
    }
};

// The page of the character window in which the player raises his talents.
struct NewTianFuView : juese_tianfuUI {
    NewTianFuControl& talents = session<NewTianFuControl>();
    TianFuZuoItem& path = part("view1");
    ProTextShow attributes;

    NewTianFuView() {
        attributes.setArr(attributeLabel, valueLabel, nextValueLabel);
        constexpr int32_t starPowerNames = 21123;
        for (size_t i = 0; i < powerCaption.size(); ++i) powerCaption[i]->text(languageList(starPowerNames, i) + ":");
        click(upgradeButton, &NewTianFuView::rise);
        addEvent({Events::rnewtianfudata, Events::uptianfu_gan}, &NewTianFuView::ReturnData);
        addEvent(Events::rnewtianfu_uplvl, [this] { UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 245, 250); });
    }
    void dataSource(const Value&) override {
        ReturnData();
        SendEvent(Events::snewtianfudata);
    }

    void rise() {
        constexpr int32_t tooFewPoints = -3401;
        if (talents.level < 0) return;  // the server hasn't sent it yet
        if (talents.rowOf(talents.level + 1).isNull()) return AlertCode(Texts::highestLevel);
        if (talents.canRise()) return SendEvent(Events::snewtianfu_uplvl);
        AlertCode(tooFewPoints);
        Prompts::showKuaiJie("tianfu");
    }
    // Shows the level of the talents, the attributes that they give now and at the next level, and the path with its
    // points.
    void ReturnData() {
        int32_t level = std::max(talents.level, 0), tier = level ? (level - 1) / levelsPerTier : 0;
        const Value &row = talents.rowOf(level), &nextRow = talents.rowOf(level + 1);
        bool isHighest = nextRow.isNull();
        attributes.setGrowth(row["property"], nextRow["property"], myself().faction);
        showStarPowers(row["shenlu"]);
        levelLabel.text(std::to_string(level) + "级");
        nextLevelLabel.text(isHighest ? "Max" : std::to_string(level + 1) + "级");
        showPoints(isHighest, nextRow.i("sub_value"));

        tierClip.index(tier);
        path.selectView(tier);
        path.upLevelData(level - tier * levelsPerTier);
        path.setJipinData(tier + 1);
    }
    // Writes by how many per cent the talents strengthen each of the player's stars. `percentages` has a list for each
    // star, with a number for each class.
    void showStarPowers(const Value& percentages) {
        for (size_t i = 0; i < powerLabel.size(); ++i) {
            const Value& ofStar = percentages[static_cast<int>(i)];
            powerLabel[i]->text(std::to_string(ofStar[myself().faction - 1].i()) + "%");
        }
    }
    void showPoints(bool isHighest, int32_t neededPoints) {
        int32_t points = myself().tf;
        pointsLabel.text(isHighest ? "Max" : std::to_string(points) + "/" + std::to_string(neededPoints));
        pointsBar.value(isHighest ? 1 : std::min(1., double(points) / neededPoints));
        showIf(!isHighest, upgradeButton);
        upgradeButton.label(language(talents.canRise() ? Texts::rises : Texts::howToGet));
        ObjFilterUtil::showEffect(upgradeButton, talents.canRise());
    }
};

const Registered<NewTianFuView, TianFuZuoItem> newTianFuView;

// For scripts: the level of the talents and the points for the next one.
struct Talents {
    int32_t level, jifen;
};
const Offer<&NewTianFuView::ReturnData, &TianFuZuoItem::selectView, &TianFuZuoItem::upLevelData,
            &TianFuZuoItem::setJipinData>
    shownAnew;
void setRecord(std::optional<Talents> record) {
    session<NewTianFuControl>().level = record ? record->level : -1;
    if (record) myself().tf = record->jifen;
}
const OfferAs talentRecord[] = {
    {"NewTianFuControl.isAwardBool", &NewTianFuControl::canRise},
    {"NewTianFuControl.showTishi", [] { SendEvent(Events::uptianfu_gan); }},
    {"NewTianFuControl.tianObj", Told{[] { return table("new_talent"); }}},
    {"NewTianFuControl.MaxLvl", Told{[] { return table("new_talent").size(); }}},
    {"NewTianFuControl.Data", Told{[] {
         int32_t level = session<NewTianFuControl>().level;
         return level < 0 ? std::optional<Talents>() : Talents{level, myself().tf};
     }}},
    {"NewTianFuControl.Data=", setRecord},
    {"NewTianFuControl.clearAll", [] { setRecord({}); }},
};

}  // namespace

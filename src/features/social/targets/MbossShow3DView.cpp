#include "base/number.h"
#include "boss_xuetiaoUI.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "features/social/targets/TargetFrame.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "script/Offer.h"
#include "velm/Tween.h"
#include "velm/UILoader.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"

namespace {

// The life of a boss with more than this is shown in five layers of different colours. They lie one over the other, and
// the uppermost one shrinks first.
constexpr int64_t mostForOneLayer = 100000;
constexpr int layers = 5;
// The life that the boss has just lost remains visible for a moment as a brighter part of the bar, which then shrinks.
constexpr int lostLifeStays = 300;      // milliseconds
constexpr double lostLifeShrinks = .2;  // seconds

struct Layer {
    int index;    // 0 for the lowest one
    double fill;  // how much of it is left, from 0 to 1
};
// The uppermost layer that still has some life. `maxLife` is the full life of the boss.
Layer layerOf(int64_t life, int64_t maxLife) {
    int64_t size = maxLife > mostForOneLayer ? (maxLife + layers) / layers : std::max(int64_t{1}, maxLife);
    if (life <= 0) return {0, 0};
    auto index = static_cast<int>((life - 1) / size);
    return {index, static_cast<double>(life - index * size) / static_cast<double>(size)};
}

// The colour of a layer. Packages can set the colours by a text of the game.
uint32_t colourOf(int layer) {
    constexpr uint32_t usualColours[layers] = {0xC9493B, 0xC99C3B, 0x63AF30, 0x2588A4, 0xC13290};
    constexpr int32_t coloursOfPackage = 215323;
    std::string colour = languageList(coloursOfPackage, static_cast<size_t>(layer));
    return colour.starts_with("0x") ? static_cast<uint32_t>(toNumber(colour)) : usualColours[layer];
}

// A row of icons for the states that affect a boss, such as a shield.
class BossBuffScript : public UIBase3D {
public:
    // Shows the states of another boss; 0 for none.
    void reashBuffTime(int64_t boss) {
        if (boss_ == boss) return;
        boss_ = boss;
        icons_.clear();
        removeAllChild();
        clearTimer(&BossBuffScript::upDate);
        if (boss) {
            doLoop(pause, &BossBuffScript::upDate);
            upDate();
        }
    }

private:
    static constexpr int32_t firstShown = 45, lastShown = 49;  // ids of states
    static constexpr int pause = 3000, iconDistance = 50;
    static constexpr double iconScale = .7;

    // Removes the icons of states that have ended, and adds or updates those of the others.
    void upDate() {
        std::vector<StateVO> states = session<StateMap>().getStates(boss_);
        drop(states, [](const StateVO& state) { return state.id < firstShown || state.id > lastShown; });
        std::erase_if(icons_, [&](const auto& entry) {
            const auto& [id, icon] = entry;
            bool isOver = std::ranges::find(states, id, &StateVO::id) == states.end();
            if (isOver) icon->removeSelf();
            return isOver;
        });
        for (size_t i = 0; i < states.size(); ++i) {
            auto& icon = icons_[states[i].id];
            if (icon) icon->upStates(states[i]);
            else {
                icon = make<ComState>(states[i], ComState::Large);
                addChild(icon);
                icon->scale(iconScale);
            }
            icon->x(static_cast<double>(i) * iconDistance);
        }
    }

    int64_t boss_ = 0;
    std::map<int32_t, std::shared_ptr<ComState>> icons_;  // by the ids of their states
};

// The frame for a boss as the target. It shows his life, and the player who gets the items that he drops.
class MbossShow3DView : public TargetFrame<boss_xuetiaoUI, AnData> {
public:
    MbossShow3DView() {
        // The layout has no places for the number of the boss's life, his picture, and the icons of his states.
        life_.size(18);
        life_.align("center");
        life_.setPosition(lifeBar.x(), lifeBar.y() + 2);
        head_.setSize(headSize, headSize);
        head_.setPosition(0, (height() - headSize) / 2);
        buffs_.setPosition(76, height() + 4);
        keepClearOf(buffs_, Rank::Target);
        showIf(false, starImage, starsClip, helpButton);
        pointsClip.removeSelf();  // the label of `pointsButton` shows the points

        addEvent(Events::Click_Boss, &MbossShow3DView::setdata);
        // Fills the frame again when another player gets the right to the items of the boss.
        addEvent(Events::changeGuiShuName, [this](const std::string&) { shownLife_ = -1; });
    }
    void setdata(const AnData* boss) {
        if (isChosen(boss)) return;
        shownLife_ = -1;
        buffs_.reashBuffTime(boss ? boss->id : 0);
        choose(boss);
        showHead();
    }

private:
    // Shows the picture of the boss. If there is none, a skull takes its place.
    void showHead() {
        const AnData* data = target();
        if (!data) return;
        std::string picture = AnCategory::getjid(table("robot")[data->cid], data->look());
        head_.load(UrlManager::getBossHead(picture),
                   then([this](bool hasPicture) { showIf(!hasPicture, skullImage); }));
    }
    void refresh(AnData& data) override {
        if (shownLife_ == data.hp) return;
        shownLife_ = data.hp;
        levelLabel.text(std::to_string(data.lvl) + "级");
        showNames(data);
        showButtons(table("robot")[data.cid]);
        int stars = std::atoi(data.monstername.c_str());
        showIf(stars > 0, starImage, starsClip);
        starsClip.index(stars - 1);
        showLife(std::min(data.hp, data.maxhp), data.maxhp);
    }
    // Shows the name of the boss, and the player who gets his items. Until there is such a player, `customDesc` is the
    // title of the boss.
    void showNames(const AnData& data) {
        constexpr int32_t forAllPlayers = 200713;
        constexpr int32_t sharedKinds[] = {1, 6, 8};  // kinds of bosses whose items belong to nobody
        bool isShared = has(sharedKinds, data.boss), hasOwner = data.killer;
        bool hasTitle = !hasOwner && !data.customDesc.empty() && data.boss != 1 && data.boss != 6;
        nameLabel.text(Html(data.nickname + (hasTitle ? "(" + data.customDesc + ")" : "")));
        if (isShared) ownerLabel.text(language(forAllPlayers));
        else ownerLabel.text(hasOwner ? data.customDesc : "暂无");
        showIf(!MapUtil::isAi1V1(MapUtil::here()), ownerCaption, ownerLabel);
    }
    // Shows at the right how many points the boss brings, and the button for his book, if he has them. The bar of his
    // life ends before them.
    void showButtons(const Value& row) {
        int32_t points = row.i("boss_point");
        std::string book = row.s("killbook");
        showIf(points > 0, pointsButton);
        pointsButton.label("x" + std::to_string(points));
        showIf(!book.empty(), bookButton);
        bookButton.toolTip(book);
        double end = width();
        if (!book.empty()) end = bookButton.x();
        if (points > 0) end = pointsButton.x();
        stretchLife(end);
    }
    void stretchLife(double end) {
        constexpr double gap = 6;
        double length = end - gap - lifeBar.x();
        for (ProgressBar* bar : {&nextLayerBar, &lostLifeBar, &lifeBar}) bar->width(length);
        life_.setSize(length, 24);
    }
    void showLife(int64_t life, int64_t maxLife) {
        life_.text(std::to_string(life) + "/" + std::to_string(maxLife));
        Layer layer = layerOf(life, maxLife);
        lifeBar.value(layer.fill);
        lifeBar.bar.color(colourOf(layer.index));
        lostLifeBar.bar.color(colourOf(layer.index));
        nextLayerBar.bar.visible(layer.index > 0);
        if (layer.index) nextLayerBar.bar.color(colourOf(layer.index - 1));
        if (isShrinkDue_) return;  // a later blow doesn't put it off
        isShrinkDue_ = true;
        doOnce(lostLifeStays, &MbossShow3DView::shrinkLostLife);
    }
    void shrinkLostLife() {
        isShrinkDue_ = false;
        Tween::to(lostLifeBar, lostLifeShrinks, {.value = lifeBar.value() * .98});
    }

    static constexpr double headSize = 75;

    UILoader& head_ = add<UILoader>();
    Label& life_ = add<Label>();
    BossBuffScript& buffs_ = add<BossBuffScript>();
    int64_t shownLife_ = -1;    // -1: the frame has to be filled again
    bool isShrinkDue_ = false;  // the bar with the lost life is going to shrink
};

const Registered<MbossShow3DView, BossBuffScript> frame;
const OfferMember forScripts[] = {
    {"setdata", &MbossShow3DView::setdata},
    {"reashBuffTime", [](BossBuffScript& buffs, const AnData* boss) { buffs.reashBuffTime(boss ? boss->id : 0); }},
    {"clearAll", [](BossBuffScript& buffs) { buffs.reashBuffTime(0); }},
};
const OfferAs isSeen("MainSprite.bossViewVisible", [] {
    const auto& view = session<MbossShow3DView>();
    return view.parent() && view.visible();
});

}  // namespace

#include "features/tooltips/Glance.h"
#include "features/tooltips/suits.h"
#include "features/tooltips/TipRows.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/panels/cheakOpenDay.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "shenzhuang_taozhuangUI.h"
#include "taozhuang_xiajiUI.h"
#include "taozhuangUI.h"
#include "velm/Label.h"
#include "velm/Panel.h"

namespace {

std::string titleOf(LevelSuits::Kind kind) {
    switch (kind) {
        case LevelSuits::Worn: return language(215368);
        case LevelSuits::Divine: return "神装套装";
        case LevelSuits::Honour: return language(215437);
        case LevelSuits::Stones: return language(21459);
        case LevelSuits::Enhanced: return language(10060);
        case LevelSuits::Stars: return language(102800);
        case LevelSuits::Awakened: return "启灵套装";
    }
    return {};
}

// The parts of the body that count for a set, each with the level that it has reached. The window lists them only for
// enhanced parts and for stars, so the result is empty for all other kinds of sets.
std::vector<std::pair<int32_t, int32_t>> placesOf(LevelSuits::Kind kind, const UsData& player) {
    constexpr int32_t enhancedParts[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 11}, starParts[] = {15, 17, 18, 16, 12};
    std::vector<std::pair<int32_t, int32_t>> places;
    if (kind == LevelSuits::Enhanced) {
        auto levels = levelsOf(kind, player);  // one for each of `enhancedParts`
        for (size_t i = 0; i < levels.size(); ++i) places.push_back({enhancedParts[i], levels[i]});
    }
    if (kind == LevelSuits::Stars) {
        auto worn = wornBy(player, 0);
        for (int32_t part : starParts) {
            auto index = static_cast<size_t>(part - 1);  // parts count from 1
            bool isWorn = index < worn.size() && worn[index];
            places.push_back({part, isWorn ? worn[index]->jielvl : 0});
        }
    }
    return places;
}

// The class for which the attributes of a set are shown. The set of the usual equipment is worn with the player's first
// class. Of another player this class isn't known, so it is taken from a piece that he wears.
int32_t jobOf(LevelSuits::Kind kind, const UsData& player) {
    if (kind != LevelSuits::Worn) return player.faction;
    if (&player == &myself()) return session<UserData>().getBaseFun();
    for (const auto& piece : wornBy(player, 0))
        if (piece && piece->job) return piece->job;
    return player.faction;
}

// Changes the height of a panel to that of its text, within limits. The height of the other `parts` changes by the same
// amount, which is returned.
double fitHeight(Panel& panel, double textHeight, double highest, std::initializer_list<UIBase3D*> parts) {
    constexpr double lowest = 150;
    double change = std::clamp(textHeight, lowest, highest) - panel.height();
    panel.height(panel.height() + change);
    for (UIBase3D* part : parts) part->height(part->height() + change);
    return change;
}

// The bonus of a set grows in steps. Adds the text for one step: how far the player is, and the bonus. `color` is the
// colour of the title; without it the title is green for a reached step, and otherwise grey.
void addStep(TipRows& rows, const LevelSuits::Step& step, const UsData& player, LevelSuits::Kind kind,
             std::optional<uint32_t> color = {}) {
    constexpr int32_t nameOfStep = 21490, namesOfParts = 10116;
    int32_t reachedCount = LevelSuits::counted(kind, step, levelsOf(kind, player));
    bool isReached = reachedCount >= step.needed;
    std::string progress = "(" + std::to_string(reachedCount) + "/" + std::to_string(step.needed) + ")";
    Label& title = rows.addTitle("");
    title.isHtml(true);
    if (color) title.color(*color);  // before the text, because it would replace the colours in the text
    title.text(Html::of(language(nameOfStep, step.name)) + colored(isReached ? "#00ff00" : "#b1b1b2", progress));
    if (!isReached && kind == LevelSuits::Awakened) rows.addText(Html::of(missingLevels(step.needed, reachedCount)));
    Html places = "";
    for (auto [part, level] : placesOf(kind, player)) {
        const char* partColor = level >= step.level ? "#29d61c" : "#888787";
        places = places + colored(partColor, languageList(namesOfParts, part)) + Html::of("&nbsp;&nbsp;");
    }
    if (!places.markup.empty()) rows.addText(places);
    rows.addProperty(step.property, jobOf(kind, player), isReached);
    for (const Suit::Skill& skill : skillsOf(*step.row, "skill_level")) rows.addSkill(skill.id, skill.level);
}

// The window about the bonuses that a player gets for the levels of his equipment, see LevelSuits. For the levels of
// worn equipment it lists all steps. For gems, enhanced parts, stars and awakened parts it shows the step that he has
// reached, and beside it the next one.
struct TaoZhuangView : Glance<taozhuangUI> {
    using Step = LevelSuits::Step;
    TipRows& rows = textPanel.addChild<TipRows>();
    taozhuang_xiajiUI& next = add<taozhuang_xiajiUI>();
    TipRows& nextRows = next.textPanel.addChild<TipRows>();

    TaoZhuangView() { next.x(width() + gap); }
    void showText(const UsData& player, LevelSuits::Kind kind) {
        titleLabel.text(titleOf(kind));
        rows.removeAllChild();
        nextRows.removeAllChild();
        bool isForWornEquipment = kind <= LevelSuits::Honour;
        bool hasNext = false;
        if (isForWornEquipment) showAllSteps(player, kind);
        else hasNext = showProgress(player, kind);
        appear(hasNext);
    }
    // Shows texts of a script.
    void tell(const std::string& title, const std::vector<std::string>& texts) {
        titleLabel.text(title);
        rows.removeAllChild();
        for (const std::string& text : texts) rows.addText(Html::of(text));
        appear(false);
    }

private:
    static constexpr double gap = 10;
    const double highest_ = textPanel.height();

    // Opens the window with the height of its text. With `hasNext` the next step is shown beside the reached one.
    void appear(bool hasNext) {
        showIf(hasNext, next);
        fitHeight(
            textPanel, std::max(rows.height(), nextRows.height()), highest_,
            {this, &backgroundImage, &frameImage, &next, &next.backgroundImage, &next.frameImage, &next.textPanel});
        show();
        if (hasNext) x(x() - (width() + gap) / 2);
        for (Panel* panel : {&textPanel, &next.textPanel}) {
            panel->scrollTo();
            panel->refresh();
        }
    }
    // Lists all steps of a set, and below them an explanation. Each title has the colour of a higher quality than the
    // one before.
    void showAllSteps(const UsData& player, LevelSuits::Kind kind) {
        constexpr int32_t explanations[] = {21491, 21506, 215430};  // for the kinds from LevelSuits::Worn on
        constexpr int32_t highestQuality = 5;
        int32_t quality = 0;
        for (const Step& step : LevelSuits::steps(kind)) {
            quality = std::min(quality + 1, highestQuality);
            addStep(rows, step, player, kind, ColorUtil::getStrByColor(quality));
        }
        rows.addText(language(explanations[kind - LevelSuits::Worn]));
    }
    // Shows the step that the player has reached, and the next one. If he hasn't reached any, only the first step is
    // shown. Returns whether two steps are shown.
    bool showProgress(const UsData& player, LevelSuits::Kind kind) {
        auto steps = LevelSuits::steps(kind);
        auto levels = levelsOf(kind, player);
        size_t reachedSteps = 0;
        for (size_t i = 0; i < steps.size(); ++i)
            if (LevelSuits::counted(kind, steps[i], levels) >= steps[i].needed) reachedSteps = i + 1;
        bool hasNext = reachedSteps && reachedSteps < steps.size();
        if (!steps.empty()) addStep(rows, steps[reachedSteps ? reachedSteps - 1 : 0], player, kind);
        if (hasNext) addStep(nextRows, steps[reachedSteps], player, kind);
        else if (reachedSteps) rows.addText(colored(Color::GREEN_S, language(Texts::highestLevel)));
        return hasNext;
    }
};

// Shows one of the three sets of the divine outfit: the highest tier that the player has completed, or else the first
// one.
struct ShenZhuangSuitTips : TipRows {
    void setIndex(int32_t column, const UsData& player) {
        removeAllChild();
        auto suit =
            suitOf(ItemSuits::divine(column, player.faction, player.gender, player.eqvoarr), player, player.gender);
        if (!suit) return;
        constexpr int32_t qualityOfCompleteSet = 5;
        addTitle(suit->name).color(suit->over ? ColorUtil::getStrByColor(qualityOfCompleteSet) : Color::GRAY);
        addSuit(*this, *suit, player.faction);
    }
};

// The window with the three sets of the divine outfit beside each other. Its button opens the list of bonuses for whole
// tiers.
struct ShenZhuangMaxTips : Glance<shenzhuang_taozhuangUI> {
    ShenZhuangSuitTips* sets[ItemSuits::columns];
    std::shared_ptr<const ViewedPlayer> other;  // the player whose sets are shown; null for the player himself
    const double highest = setPanel[0]->height();

    ShenZhuangMaxTips() {
        for (size_t i = 0; i < std::size(sets); ++i) sets[i] = &setPanel[i]->addChild<ShenZhuangSuitTips>();
        click(tiersButton, [this] {
            close();
            session<TaoZhuangView>().showText(other ? *other : static_cast<const UsData&>(myself()),
                                              LevelSuits::Divine);
        });
    }
    // Shows the three sets of the player himself or of another player.
    void showView(const UsData& player) {
        auto* viewed = dynamic_cast<const ViewedPlayer*>(&player);
        other = viewed ? viewed->shared_from_this() : nullptr;
        double textHeight = 0;
        for (int32_t column = 0; column < ItemSuits::columns; ++column) {
            sets[column]->setIndex(column, player);
            textHeight = std::max(textHeight, sets[column]->height());
        }
        // The window gets the height of the longest text.
        double change =
            fitHeight(*setPanel[0], textHeight, highest,
                      {this, &backgroundImage, frameImage[0], frameImage[1], frameImage[2], setPanel[1], setPanel[2]});
        tiersButton.y(tiersButton.y() + change);
        for (Panel* panel : setPanel) {
            panel->scrollTo();
            panel->refresh();
        }
        show();
    }
};

// For scripts, which can show their own sets. "0" stands for a step that the player hasn't reached.
const OfferAs setsOfScripts[] = {
    {"TaoZhuangView.showText1",
     [](std::string title, std::string text) { session<TaoZhuangView>().tell(title, {text}); }},
    {"TaoZhuangView.showText",
     [](std::string title, std::string reached, std::string next) {
         std::string notReached = colored(Color::GRAY_S, "尚未达成").markup;
         session<TaoZhuangView>().tell(title, {reached == "0" ? notReached : reached, next});
     }},
};

const Answer sets(User_eq::showSet, [](const UsData& player, LevelSuits::Kind kind) {
    if (kind == LevelSuits::Awakened && !cheakOpenDay(DayFeature::Awakening)) return;
    if (kind == LevelSuits::Divine) session<ShenZhuangMaxTips>().showView(player);
    else session<TaoZhuangView>().showText(player, kind);
});

// Scripts pass the worn equipment instead of the player who wears it. If it doesn't belong to the player himself, it
// belongs to the other player whom he has viewed last.
using GivenThings = std::optional<std::vector<ScriptValue>>;
const UsData& wearerOf(const GivenThings& worn) {
    const auto& other = session<LastViewed>().player;
    bool isOther = other && worn && any(*worn, [](const ScriptValue& piece) { return piece.get("other").truthy(); });
    return isOther ? *other : static_cast<const UsData&>(myself());
}
template <LevelSuits::Kind kind> void showView(GivenThings worn) { User_eq::showSet(wearerOf(worn), kind); }
const OfferAs setsOf[] = {
    {"ShenZhuangMaxTips.showView", showView<LevelSuits::Divine>},
    {"QiLingTaoZhuangMaxTips.showView", showView<LevelSuits::Awakened>},
};

// The step of the awakened set that begins with the level `needed`. Only scripts show it.
struct QiLingTaoZhuangListTips : TipRows {
    void setIndex(int32_t needed, const UsData& player) {
        removeAllChild();
        for (const LevelSuits::Step& step : LevelSuits::steps(LevelSuits::Awakened))
            if (step.needed == needed) addStep(*this, step, player, LevelSuits::Awakened);
    }
};
// The step that a player has reached with the sum of his awakened levels, and the next one. Only scripts show it.
struct QiLingTaoProShow : TipRows {
    void setIndex(int32_t levels) {
        removeAllChild();
        auto steps = LevelSuits::steps(LevelSuits::Awakened);
        auto next = std::ranges::upper_bound(steps, levels, {}, &LevelSuits::Step::needed);
        if (next != steps.begin()) addStep(*this, next[-1], myself(), LevelSuits::Awakened);
        if (next != steps.end()) addStep(*this, *next, myself(), LevelSuits::Awakened);
    }
};
const Registered<ShenZhuangSuitTips, QiLingTaoZhuangListTips, QiLingTaoProShow> singleSets;
const Offer<&QiLingTaoProShow::setIndex> progress;
const OfferMember showsSet[] = {
    {"setIndex",
     [](ShenZhuangSuitTips& set, int32_t column, GivenThings worn) { set.setIndex(column, wearerOf(worn)); }},
    {"setIndex",
     [](QiLingTaoZhuangListTips& set, int32_t needed, GivenThings worn) { set.setIndex(needed, wearerOf(worn)); }},
};

}  // namespace

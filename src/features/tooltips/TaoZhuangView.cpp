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

// The places that count for a set, by their parts, with what each has reached.
std::vector<std::pair<int32_t, int32_t>> placesOf(LevelSuits::Kind kind, const UsData& player) {
    constexpr int32_t enhanced[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 11}, stars[] = {15, 17, 18, 16, 12};
    std::vector<std::pair<int32_t, int32_t>> places;
    if (kind == LevelSuits::Enhanced)
        for (int32_t level : levelsOf(kind, player)) places.push_back({enhanced[places.size()], level});
    if (kind == LevelSuits::Stars) {
        auto worn = wornBy(player, 0);
        for (auto part : stars) {
            auto place = static_cast<size_t>(part - 1);
            places.push_back({part, place < worn.size() && worn[place] ? worn[place]->jielvl : 0});
        }
    }
    return places;
}

// What counts for the level set is worn with the class that he began with.
int32_t jobOf(LevelSuits::Kind kind, const UsData& player) {
    if (kind != LevelSuits::Worn) return player.faction;
    if (&player == &myself()) return session<UserData>().getBaseFun();
    for (const auto& piece : wornBy(player, 0))
        if (piece && piece->job) return piece->job;
    return player.faction;
}

// Windows are no higher than what they tell. Answers by how much this panel, with all that is as high, has grown.
double fit(Panel& panel, double told, double most, std::initializer_list<UIBase3D*> asHigh) {
    constexpr double least = 150;
    double more = std::clamp(told, least, most) - panel.height();
    panel.height(panel.height() + more);
    for (UIBase3D* part : asHigh) part->height(part->height() + more);
    return more;
}

void addStep(TipRows& rows, const LevelSuits::Step& step, const UsData& player, LevelSuits::Kind kind,
             std::optional<uint32_t> color = {}) {
    int32_t have = LevelSuits::counted(kind, step, levelsOf(kind, player));
    bool isReached = have >= step.needed;
    Label& title = rows.addTitle("");
    title.isHtml(true);
    if (color) title.color(*color);  // a colour that comes later is that of the whole line
    title.text(Html::of(language(21490, step.name)) +
               colored(isReached ? "#00ff00" : "#b1b1b2",
                       "(" + std::to_string(have) + "/" + std::to_string(step.needed) + ")"));
    if (!isReached && kind == LevelSuits::Awakened) rows.addText(Html::of(missingLevels(step.needed, have)));
    Html places = "";
    for (auto [part, level] : placesOf(kind, player))
        places = places + colored(level >= step.level ? "#29d61c" : "#888787", languageList(10116, part)) +
                 Html::of("&nbsp;&nbsp;");
    if (!places.markup.empty()) rows.addText(places);
    rows.addProperty(step.property, jobOf(kind, player), isReached);
    for (const Suit::Skill& skill : skillsOf(*step.row, "skill_level")) rows.addSkill(skill.id, skill.level);
}

// What somebody has of a set. Some are a ladder, with all its steps; of the others he sees where he stands, and beside
// it what comes next; before the first step only that.
struct TaoZhuangView : Glance<taozhuangUI> {
    using Step = LevelSuits::Step;
    TipRows& rows = pan_sx.addChild<TipRows>();
    taozhuang_xiajiUI& next = add<taozhuang_xiajiUI>();
    TipRows& nextRows = next.pan_sx.addChild<TipRows>();

    TaoZhuangView() { next.x(width() + gap); }
    void showText(const UsData& player, LevelSuits::Kind kind) {
        lab_title.text(titleOf(kind));
        rows.removeAllChild();
        nextRows.removeAllChild();
        appear(kind > LevelSuits::Honour ? showProgress(player, kind) : showLadder(player, kind));
    }
    void tell(const std::string& title, const std::vector<std::string>& texts) {
        lab_title.text(title);
        rows.removeAllChild();
        for (const std::string& text : texts) rows.addText(Html::of(text));
        appear(false);
    }

private:
    static constexpr double gap = 10;
    const double highest_ = pan_sx.height();

    void appear(bool hasNext) {
        showIf(hasNext, next);
        fit(pan_sx, std::max(rows.height(), nextRows.height()), highest_,
            {this, &di, &kuang, &next, &next.di, &next.kuang, &next.pan_sx});
        show();
        if (hasNext) x(x() - (width() + gap) / 2);
        for (Panel* panel : {&pan_sx, &next.pan_sx}) {
            panel->scrollTo();
            panel->refresh();
        }
    }
    bool showLadder(const UsData& player, LevelSuits::Kind kind) {
        constexpr int32_t closing[] = {21491, 21506, 215430};
        int32_t place = 0;
        for (const Step& step : LevelSuits::steps(kind))
            addStep(rows, step, player, kind, ColorUtil::getStrByColor(std::min(++place, 5)));
        rows.addText(language(closing[kind - LevelSuits::Worn]));
        return false;
    }
    bool showProgress(const UsData& player, LevelSuits::Kind kind) {
        auto steps = LevelSuits::steps(kind);
        auto have = levelsOf(kind, player);
        size_t reached = 0;  // steps
        for (size_t i = 0; i < steps.size(); ++i)
            if (LevelSuits::counted(kind, steps[i], have) >= steps[i].needed) reached = i + 1;
        bool isBetween = reached && reached < steps.size();
        if (!steps.empty()) addStep(rows, steps[reached ? reached - 1 : 0], player, kind);
        if (isBetween) addStep(nextRows, steps[reached], player, kind);
        else if (reached) rows.addText(colored(Color::GREEN_S, language(Texts::highestLevel)));
        return isBetween;
    }
};

// One of the three sets of the divine outfit: the best tier that somebody has of it, or the first one.
struct ShenZhuangSuitTips : TipRows {
    void setIndex(int32_t column, const UsData& player) {
        removeAllChild();
        auto suit =
            suitOf(ItemSuits::divine(column, player.faction, player.gender, player.eqvoarr), player, player.gender);
        if (!suit) return;
        addTitle(suit->name).color(suit->over ? ColorUtil::getStrByColor(5) : Color::GRAY);
        addSuit(*this, *suit, player.faction);
    }
};

// The three sets of the divine outfit beside each other. What whole tiers bring besides has a list of its own.
struct ShenZhuangMaxTips : Glance<shenzhuang_taozhuangUI> {
    ShenZhuangSuitTips* sets[ItemSuits::columns];
    std::shared_ptr<const ViewedPlayer> other;  // whose they are, if not the player's own
    const double highest = pan_[0]->height();

    ShenZhuangMaxTips() {
        for (size_t i = 0; i < std::size(sets); ++i) sets[i] = &pan_[i]->addChild<ShenZhuangSuitTips>();
        click(btn_jieti, [this] {
            close();
            session<TaoZhuangView>().showText(other ? *other : static_cast<const UsData&>(myself()),
                                              LevelSuits::Divine);
        });
    }
    void showView(const UsData& player) {
        auto* viewed = dynamic_cast<const ViewedPlayer*>(&player);
        other = viewed ? viewed->shared_from_this() : nullptr;
        double told = 0;
        for (int32_t column = 0; column < ItemSuits::columns; ++column) {
            sets[column]->setIndex(column, player);
            told = std::max(told, sets[column]->height());
        }
        btn_jieti.y(btn_jieti.y() +
                    fit(*pan_[0], told, highest, {this, &di, kuang_[0], kuang_[1], kuang_[2], pan_[1], pan_[2]}));
        for (Panel* panel : pan_) {
            panel->scrollTo();
            panel->refresh();
        }
        show();
    }
};

// Scripts tell there of sets of their own; "0" stands for one that isn't reached.
const OfferAs setsOfScripts[] = {
    {"TaoZhuangView.showText1",
     [](std::string title, std::string text) { session<TaoZhuangView>().tell(title, {text}); }},
    {"TaoZhuangView.showText",
     [](std::string title, std::string now, std::string next) {
         session<TaoZhuangView>().tell(title, {now == "0" ? colored(Color::GRAY_S, "尚未达成").markup : now, next});
     }},
};

const Answer sets(User_eq::showSet, [](const UsData& player, LevelSuits::Kind kind) {
    if (kind == LevelSuits::Awakened && !cheakOpenDay(DayFeature::Awakening)) return;
    if (kind == LevelSuits::Divine) session<ShenZhuangMaxTips>().showView(player);
    else session<TaoZhuangView>().showText(player, kind);
});

// For scripts: the player, or the one whose things these are.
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

// A step of the awakened set, by the level that it begins with. Only scripts show it alone.
struct QiLingTaoZhuangListTips : TipRows {
    void setIndex(int32_t needed, const UsData& player) {
        removeAllChild();
        for (const LevelSuits::Step& step : LevelSuits::steps(LevelSuits::Awakened))
            if (step.needed == needed) addStep(*this, step, player, LevelSuits::Awakened);
    }
};
// Where somebody stands with all his awakened levels together, and what comes next.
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

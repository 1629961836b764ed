#include "features/tooltips/suits.h"
#include "features/tooltips/TipRows.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/panels/cheakOpenDay.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/User_eq.h"
#include "shenzhuang_taozhuangUI.h"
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

// All steps of a set: those that he has reached are lit.
struct TaoZhuangView : taozhuangUI {
    TipRows& rows = pan_sx.addChild<TipRows>();

    TaoZhuangView() { closeOther = false; }
    void showText(const UsData& player, LevelSuits::Kind kind) {
        lab_title.text(titleOf(kind));
        rows.removeAllChild();
        auto levels = levelsOf(kind, player);
        int32_t place = 0;
        for (const LevelSuits::Step& step : LevelSuits::steps(kind)) {
            int32_t have = LevelSuits::counted(kind, step, levels);
            bool isReached = have >= step.needed;
            rows.addTitle(step.name + " (" + std::to_string(have) + "/" + std::to_string(step.needed) + ")")
                .color(isReached ? ColorUtil::getStrByColor(std::min(++place, 5)) : Color::GRAY);
            rows.addProperty(step.property, player.faction, isReached);
            for (const Suit::Skill& skill : skillsOf(*step.row, "skill_level")) rows.addSkill(skill.id, skill.level);
        }
        pan_sx.scrollTo();
        pan_sx.refresh();
        show();
    }
};

// The three sets of the divine outfit beside each other. What whole tiers bring besides has a list of its own.
struct ShenZhuangMaxTips : shenzhuang_taozhuangUI {
    TipRows* rows[ItemSuits::columns];
    bool isOther = false;

    ShenZhuangMaxTips() {
        closeOther = false;
        for (size_t i = 0; i < std::size(rows); ++i) rows[i] = &pan_[i]->addChild<TipRows>();
        click(btn_jieti, [this] {
            close();
            auto viewed = isOther ? session<ViewedPlayer>().data : nullptr;
            session<TaoZhuangView>().showText(viewed ? *viewed : myself(), LevelSuits::Divine);
        });
    }
    void showView(const UsData& player) {
        isOther = &player != &myself();
        for (int32_t column = 0; column < ItemSuits::columns; ++column) {
            TipRows& texts = *rows[column];
            texts.removeAllChild();
            int32_t id = ItemSuits::divine(column, player.faction, player.gender, player.eqvoarr);
            if (auto suit = suitOf(id, player, player.gender)) {
                texts.addTitle(suit->name).color(suit->over ? ColorUtil::getStrByColor(5) : Color::GRAY);
                addSuit(texts, *suit, player.faction);
            }
            pan_[column]->scrollTo(), pan_[column]->refresh();
        }
        show();
    }
};

const Answer sets(User_eq::showSet, [](const UsData& player, LevelSuits::Kind kind) {
    if (kind == LevelSuits::Awakened && !cheakOpenDay(DayFeature::Awakening)) return;
    if (kind == LevelSuits::Divine) session<ShenZhuangMaxTips>().showView(player);
    else session<TaoZhuangView>().showText(player, kind);
});

}  // namespace

#include "features/tooltips/suits.h"
#include "features/tooltips/TipRows.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/User_eq.h"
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

const Registered<TaoZhuangView> entered;
const bool hooked = (
    User_eq::showSet = [](const UsData& player,
                          LevelSuits::Kind kind) { session<TaoZhuangView>().showText(player, kind); },
    true);

}  // namespace

#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/ProTextShow.h"
#include "script/Offer.h"
#include "yuanshen_shuxing1UI.h"

namespace {

// The name of a quality, in its colour.
std::string qualityName(int32_t quality) {
    constexpr int32_t qualityNames = 21455, qualities = 5;  // the text begins with the highest quality
    quality = std::max(quality, 1);
    int32_t row = std::max(qualities + 1 - quality, 0);
    return colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(quality)), languageList(qualityNames, row));
}

// The window about the resonance (共鸣) of a group of spirits: the bonus for the levels or for the qualities of the
// worn spirits. The bonus grows in tiers. The window shows the tier that the player has reached, and the next one.
struct NewYuanShengGongMing : yuanshen_shuxing1UI {
    ProTextShow present, next;

    NewYuanShengGongMing() {
        closeOther = false;
        present.setArr(presentNameLabel, presentValueLabel);
        next.setArr(nextNameLabel, nextValueLabel);
        present.setImglabArr(presentRowImage);
        next.setImglabArr(nextRowImage);
        uirect = Rectangle{-1000, -1000, 3000, 3000};  // a tap anywhere closes it
        click(*this, [this] { close(); });
    }
    // Shows the reached tier of the resonance and the next one, each with its attributes. `index` is the group of
    // spirits, and `tag` the kind of resonance.
    void opened() override {
        constexpr int32_t levelsTitle = 21465, qualitiesTitle = 21466;
        auto* tagged = std::any_cast<Spirits::Resonance>(&tag);
        Spirits::Resonance kind = tagged ? *tagged : Spirits::OfLevels;
        auto group = static_cast<size_t>(std::max(index, 0));
        titleLabel.text(language(kind == Spirits::OfLevels ? levelsTitle : qualitiesTitle));

        const auto& rules = session<NewYuanShenGan>();
        const Value& tiers = Spirits::tiers(kind, group);
        Spirits::Worn members;
        if (group < rules.groups().size()) members = Spirits::membersOf(rules.groups()[group], rules.wornSpirits());
        int reached = Spirits::reached(kind, tiers, members);  // -1 for none; `presentTier` is null then
        const Value &presentTier = tiers[reached], &nextTier = tiers[reached + 1];

        present.setRegText(presentTier["property"], myself().faction);
        next.setRegText(nextTier["property"], myself().faction);
        bool hasTier = !presentTier.isNull();
        presentTierLabel.text(hasTier ? textOf(kind, group, presentTier, presentTier.i("level")) : "");
        showIf(!hasTier, notReachedLabel);
        if (!nextTier.isNull())
            nextTierLabel.text(textOf(kind, group, nextTier, Spirits::counted(kind, tiers, nextTier, members)));
        else nextTierLabel.text(tiers.size() ? language(Texts::highestLevel) : "");
    }
    // The name of a tier and how far the player is: "青龙 等级共鸣 20/25".
    static std::string textOf(Spirits::Resonance kind, size_t group, const Value& tier, int32_t count) {
        constexpr int32_t tierOfLevels = 21463, tierOfQualities = 21464;
        std::string name = NewYuanShenGan::groupName(group);
        int32_t needed = tier.i("level");
        if (kind == Spirits::OfLevels) return language(tierOfLevels, name, count, needed);
        return language(tierOfQualities, name, qualityName(tier.i("color")), count, needed);
    }
};

const Registered<NewYuanShengGongMing> newYuanShengGongMing;
const OfferMember resonanceForScripts[] = {
    {"showView", [](NewYuanShengGongMing& view) { view.show(); }},
    {"setLevelOrPinzhi", [](NewYuanShengGongMing& view, Spirits::Resonance kind) { view.tag = kind; }},
    {"setTypePro",
     [](NewYuanShengGongMing& view, int32_t group) {
         view.index = group;
         view.opened();
     }},
};

}  // namespace

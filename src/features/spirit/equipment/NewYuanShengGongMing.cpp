#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/ProTextShow.h"
#include "script/Offer.h"
#include "yuanshen_shuxing1UI.h"

namespace {

std::string qualityName(int32_t quality) {
    quality = std::max(quality, 1);
    return colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(quality)),
                   languageList(21455, std::max(6 - quality, 0)));
}

// What a group gives by its levels or its qualities: the tier that is reached, and the one behind it. `index` is the
// group, and the tag says which of the two.
struct NewYuanShengGongMing : yuanshen_shuxing1UI {
    ProTextShow now, next;

    NewYuanShengGongMing() {
        closeOther = false;
        now.setArr(std::array{&lab_2, &lab_4, &lab_6, &lab_8}, std::array{&lab_3, &lab_5, &lab_7, &lab_9});
        next.setArr(std::array{&lab_11, &lab_13, &lab_15, &lab_17}, std::array{&lab_12, &lab_14, &lab_16, &lab_18});
        now.setImglabArr(std::array{&tiao1, &tiao2, &tiao3, &tiao4});
        next.setImglabArr(std::array{&tiao5, &tiao6, &tiao7, &tiao8});
        uirect = Rectangle{-1000, -1000, 3000, 3000};  // a tap anywhere closes it
        click(*this, [this] { close(); });
    }
    void opened() override {
        auto* wanted = std::any_cast<Spirits::Resonance>(&tag);
        Spirits::Resonance kind = wanted ? *wanted : Spirits::OfLevels;
        auto group = static_cast<size_t>(std::max(index, 0));
        lab_biaoti.text(language(kind == Spirits::OfLevels ? 21465 : 21466));

        const auto& rules = session<NewYuanShenGan>();
        const Value& tiers = Spirits::tiers(kind, group);
        Spirits::Worn members;
        if (group < rules.getPartArr().size())
            members = Spirits::membersOf(rules.getPartArr()[group], rules.wornSpirits());
        int reached = Spirits::reached(kind, tiers, members);
        const Value &own = tiers[reached], &following = tiers[reached + 1];
        auto line = [&](const Value& tier, int32_t count) {
            std::string name = NewYuanShenGan::groupName(group);
            return kind == Spirits::OfLevels
                       ? language(21463, name, count, tier.i("level"))
                       : language(21464, name, qualityName(tier.i("color")), count, tier.i("level"));
        };
        now.setRegText(own["property"], myself().faction);
        next.setRegText(following["property"], myself().faction);
        lab_1.text(own.isNull() ? "" : line(own, own.i("level")));
        showIf(own.isNull(), swjh);
        if (!following.isNull()) lab_10.text(line(following, Spirits::counted(kind, tiers, following, members)));
        else lab_10.text(tiers.size() ? language(Texts::highestLevel) : "");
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

// Pictures for the window with goals for killing bosses: the heads of the bosses, the kinds of bosses, and the levels.
#include "figures/thumbnail.h"
#include "skins/Skins.h"

namespace {

Picture name(const char* text) {
    Picture picture(80, 26);
    return drawCentred(picture, lettering(text, {.size = 18, .rim = 2}), 40, 13);
}

// Adds the heads of the bosses to the skins, before main() begins.
const bool areHeadsAdded = [] {
    for (const char* model : {"minotaur", "fire_ant", "ice_ant", "wyvern_adult", "skeleton_mage_boss"})
        Skins::all().push_back(
            {std::string("xiyou.") + model, [model] { return framedByRing(portraitOf(model, 62), 66, 5); }});
    return true;
}();

const Skins trials{
    {"xiyou.zi_shijie", [] { return name("神殿首领"); }},
    {"xiyou.zi_yewai", [] { return name("野外首领"); }},
    {"xiyou.zi_geren", [] { return name("个人首领"); }},
    {"xiyou.clip_dj", [] { return characterSheet("123456", 1, 28, 28, {.size = 22, .rim = 2.5f, .bold = .06f}); }},
};

}  // namespace

// Goals with bosses: what kind they are, and how far up they stand.
#include "skins/Skins.h"

namespace {

Picture name(const char* text) {
    Picture picture(80, 26);
    return layCentred(picture, lettering(text, {.size = 18, .rim = 2}), 40, 13);
}

const Skins trials{
    {"xiyou.shijie", [] { return inRing(sign(27, 60, rgb(0x8A2A1C)), 66, 5); }},
    {"xiyou.yewai", [] { return inRing(sign(12, 60, rgb(0x3F7A2C)), 66, 5); }},
    {"xiyou.geren", [] { return inRing(sign(31, 60, rgb(0x2C5A9E)), 66, 5); }},
    {"xiyou.zi_shijie", [] { return name("神殿首领"); }},
    {"xiyou.zi_yewai", [] { return name("野外首领"); }},
    {"xiyou.zi_geren", [] { return name("个人首领"); }},
    {"xiyou.clip_dj", [] { return sheet("123456", 1, 28, 28, {.size = 22, .rim = 2.5f, .bold = .06f}); }},
};

}  // namespace

#include "screens/widgets/Needle.h"

#include "script/registry.h"
#include "velm/Image.h"

// A picture with rotationAble(true) is drawn upside down, above its position. So this one is placed half its height
// lower, and point() adds half a turn.
Needle::Needle() {
    constexpr int width = 40, height = 264;
    auto& picture = add<Image>();
    picture.skin("png.comp.zhizhen");
    picture.rotationAble(true);
    picture.setPosition(-width / 2, height / 2);
    mouseEnabled = mouseChildren = false;
    point(0);
}

static const Registered<Needle> needle;

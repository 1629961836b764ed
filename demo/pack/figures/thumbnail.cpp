#include "figures/thumbnail.h"

#include "art/text.h"
#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"

void writeThumbnail(const std::string& out, const std::string& name, const Picture& picture) {
    constexpr int side = 64, largestContent = 60;
    Box visible = picture.visibleBox();
    double scale = double(largestContent) / std::max(visible.width, visible.height);
    Picture icon(side, side);
    writeIcon(out, name, drawCentred(icon, scaled(picture.cropped(visible), scale), side / 2, side / 2));
}

void writeIcon(const std::string& out, const std::string& name, const Picture& icon) {
    auto write = [&](const char* kind, const Picture& picture) {
        writeFile(out + "/assets/icon/" + kind + "/android/" + name + ".atf",
                  OnCompFuns::unDoAtf(writeATF(picture.toPixels())));
    };
    write("icon", icon);
    // The client writes the item's name over the picture of an item on the ground. So the picture is small, and lies
    // low.
    constexpr int side = 64, size = 40, lower = 8;
    Picture onGround(side, side);
    drawCentred(onGround, scaled(icon, size, size), side / 2, side / 2 + lower);
    write("tool", onGround);
}

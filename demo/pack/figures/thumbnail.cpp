#include "figures/thumbnail.h"

#include "art/text.h"
#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"

void writeThumbnail(const std::string& out, const std::string& name, const Picture& shown) {
    constexpr int side = 64, room = 60;
    Box part = shown.content();
    double scale = double(room) / std::max(part.width, part.height);
    Picture icon(side, side);
    writeIcon(out, name, layCentred(icon, scaled(shown.cut(part), scale), side / 2, side / 2));
}

// On the ground its name stands over it, and across what is higher than a coin.
void writeIcon(const std::string& out, const std::string& name, const Picture& icon) {
    constexpr int side = 64, size = 40, lower = 8;
    Picture onGround(side, side);
    layCentred(onGround, scaled(icon, size, size), side / 2, side / 2 + lower);
    for (auto [kind, picture] : {std::pair("icon", &icon), std::pair("tool", &std::as_const(onGround))})
        writeFile(out + "/assets/icon/" + kind + "/android/" + name + ".atf",
                  OnCompFuns::unDoAtf(writeATF(picture->stored())));
}

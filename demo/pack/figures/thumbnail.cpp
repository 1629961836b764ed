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

void writeIcon(const std::string& out, const std::string& name, const Picture& icon) {
    constexpr int onGround = 40;
    for (auto [kind, size] : {std::pair("icon", icon.width), std::pair("tool", onGround)})
        writeFile(out + "/assets/icon/" + kind + "/android/" + name + ".atf",
                  OnCompFuns::unDoAtf(writeATF(scaled(icon, size, size).stored())));
}

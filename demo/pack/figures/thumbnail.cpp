#include "figures/thumbnail.h"

#include "base/files.h"
#include "engine/io/ATF.h"
#include "engine/io/OnCompFuns.h"

void writeThumbnail(const std::string& out, const std::string& name, const Picture& shown) {
    constexpr int side = 64, room = 60;
    Box part = shown.content();
    double scale = double(room) / std::max(part.width, part.height);
    Picture small = scaled(shown.cut(part), scale), icon(side, side);
    icon.lay(small, (side - small.width) / 2, (side - small.height) / 2);
    for (const char* kind : {"icon", "tool"})
        writeFile(out + "/assets/icon/" + kind + "/android/" + name + ".atf",
                  OnCompFuns::unDoAtf(writeATF(icon.stored())));
}

#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/EffectPack.h"
#include "engine/io/Mesh.h"
#include "engine/io/OnCompFuns.h"
#include "engine/io/ReadObj.h"
#include "engine/io/UiPack.h"
#include "gamedata/GZIPBytesEncoder.h"
#include "gamedata/RouteTarget.h"
#include "Target.h"
#include "world/map/Grid.h"

namespace {

// Gives the input to the readers of all file formats, because a download may contain anything under any name. Formats
// that can be written, too, must stay the same when they are written and read again.
const Target formats("formats", [](std::string_view input) -> std::string {
    std::string problem, bytes(input);
    bool isPicture = decodePicture(input, problem).has_value();
    if (!isPicture && problem.empty()) return "a picture was refused without a reason";

    auto texture = readATF(OnCompFuns::doAtf(bytes));
    if (texture && readATF(writeATF(*texture))->bytes != texture->bytes)
        return "a texture that was read is written differently";
    auto grid = Grid::read(input);
    if (grid && Grid::read(grid->write())->flags != grid->flags)
        return "a path grid that was read is written differently";

    // The results of these readers aren't checked. It is enough that the readers don't crash.
    JSONModelDecoder(readOBJ(input));
    GZIPBytesEncoder::uncompressToByteArray(input);
    RouteTarget::in(input);
    readUiPack(input);
    readUnpackList(input);
    readLayoutPack(input);
    readEffectPack(input);
    return "";
});

}  // namespace

// The effect pack: programs, textures, and the particles of each effect.
#include "base/files.h"
#include "clone.h"
#include "effects/Kind.h"
#include "engine/io/EffectPack.h"
#include "Step.h"

namespace {

std::string source(const std::string& name) { return readFile(inSources("demo/pack/effects/") + name).value_or(""); }

void make(const std::string& out) {
    EffectPack pack;
    for (const char* program : {"billboard", "flat", "ribbon"}) {
        std::string vertex = source("common.vert") + source(program + std::string(".vert"));
        pack.shader[program] = {vertex, source("picture.frag"), {}, {}};
    }
    pack.texture = effectTextures();
    for (const auto& [name, kinds] : effects())
        for (const Kind& kind : kinds) {
            std::string particle = name + "_" + std::to_string(pack.eff[name].size());
            pack.part[particle] = kind.definition();
            pack.eff[name].push_back(particle);
        }
    writeFile(out + "/assets/effect_simple/effect_win.dat", writeEffectPack(pack));
}

const Step step("effects", {"demo/pack/effects", "demo/pack/art"}, make);

}  // namespace

// Writes the file with all effects: their shaders, textures and particles.
#include "base/files.h"
#include "clone.h"
#include "effects/Kind.h"
#include "engine/io/EffectPack.h"
#include "Step.h"

namespace {

std::string shaderSource(const std::string& name) {
    return readFile(inSources("demo/pack/effects/") + name).value_or("");
}

// Each layer of an effect becomes an entry of its own, named after the effect and its number.
void make(const std::string& out) {
    EffectPack pack;
    for (const char* program : {"billboard", "flat", "ribbon"}) {
        std::string vertexShader = shaderSource("common.vert") + shaderSource(program + std::string(".vert"));
        pack.shader[program] = {vertexShader, shaderSource("picture.frag"), {}, {}};
    }
    pack.texture = effectTextures();
    for (const auto& [name, layers] : effects())
        for (const Kind& layer : layers) {
            std::string particles = name + "_" + std::to_string(pack.eff[name].size());
            pack.part[particles] = layer.definition();
            pack.eff[name].push_back(particles);
        }
    writeFile(out + "/assets/effect_simple/effect_win.dat", writeEffectPack(pack));
}

const Step step("effects", {"demo/pack/effects", "demo/pack/art"}, make);

}  // namespace

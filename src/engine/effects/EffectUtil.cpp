#include "engine/effects/EffectUtil.h"

#include "base/Log.h"
#include "base/maps.h"
#include "engine/core/Layer.h"
#include "engine/core/OS.h"
#include "engine/core/ProgramSet.h"
#include "engine/effects/Particle.h"
#include "engine/io/ATF.h"
#include "engine/io/Mesh.h"

namespace {

// The effect pack as it was read, and the objects that were made of it so far.
struct Registry {
    EffectPack pack;
    std::string url, version;
    std::map<std::string, std::shared_ptr<Particle>> parpool;
    std::map<std::string, std::shared_ptr<TextureSet>> textures;
    std::map<std::string, std::shared_ptr<ProgramSet>> programs;

    // The address of a file in the pack's folder. `otherVersion` replaces the version of the pack, if it isn't empty.
    std::string address(const std::string& path, const std::string& otherVersion = {}) const {
        const std::string& used = otherVersion.empty() ? version : otherVersion;
        return url + path + (used.empty() ? "" : "?v=" + used);
    }
};
Registry registry;

// Unpacks a texture of the effect pack when it is drawn. In main memory the pack keeps its textures compressed.
struct BinTexReLoader : TexReLoader {
    explicit BinTexReLoader(std::string name) : name(std::move(name)) {}
    void reload(TextureSet& texture) override {
        auto pixels = readATF(registry.pack.texture[name]);
        if (pixels) texture.restore(*std::move(pixels));
        else texture.failed();
    }
    std::string name;
};

std::shared_ptr<TextureSet> packedTexture(const std::string& name) {
    if (!registry.pack.texture.contains(name)) return nullptr;
    std::shared_ptr<TextureSet>& texture = registry.textures[name];
    if (!texture) {
        texture = std::make_shared<TextureSet>(Pixels(), name, TextureSet::Background);
        texture->reloader = std::make_shared<BinTexReLoader>(name);
    }
    return texture;
}

// A model of the pack. If the pack has no model of this name, the result is an empty mesh, which shows nothing.
std::shared_ptr<Drawable3D> packedModel(const std::string& name) {
    const auto* model = findIn(registry.pack.mesh, name);
    return model ? JSONModelDecoder(*model) : std::make_shared<Drawable3D>();
}

// Tells the player once that his effect files are too old. Particles from such files are made anyway, but can't be
// seen, because no GPU program belongs to them.
void alertOldVersion(const std::string& particle) {
    static bool hasAlerted = false;
    if (hasAlerted) return;
    hasAlerted = true;
    Log::alert("使用了老版本的特效文件，需要更新资源 particle:" + particle);
}

// Gives the particles their texture and their model. There are two kinds of packs: one contains all textures, the other
// has none, and they are single files in its folder. The same holds for models. For a single file only its address is
// set here; the effect loads it.
void findTextureAndModel(Particle& particle, const std::string& version) {
    std::string texture = particle.definition["basedata"].s("diffuseTex");
    std::string model = particle.definition["movedata"].s("meshKey");
    auto withoutExtension = [](const std::string& path) { return path.substr(0, path.rfind('.')); };
    bool hasTextureFiles = registry.pack.texture.empty(), hasModelFiles = registry.pack.mesh.empty();
    if (hasTextureFiles && !texture.empty()) {
        std::string folder = EffectUtil::customAtfPack;
        if (folder.empty()) folder = OS::isIphone ? "atfios" : "atfandroid";
        particle.textureKey = registry.address(folder + "/" + withoutExtension(texture) + ".atf");
    } else {
        particle.diffuseTex = packedTexture(texture);
    }
    if (model.empty()) return;
    if (hasModelFiles) particle.meshKey = registry.address("model/" + withoutExtension(model) + ".dat", version);
    else particle.shapeBase = packedModel(model);
}

}  // namespace

void EffectUtil::setObj(EffectPack pack, const std::string& url, const std::string& version) {
    registry = {std::move(pack), url, version, {}, {}, {}};
    // Registers all programs, so that they are compiled in advance and not only when an effect needs them.
    for (const auto& [name, shader] : registry.pack.shader) getProgram(name);
}

std::shared_ptr<Effect> EffectUtil::getEffect(const std::string& name, const EffectOptions& options) {
    const std::vector<std::string>* particles = findIn(registry.pack.eff, name);
    if (!particles) return nullptr;
    std::vector<std::string> chosen;
    for (int index : options.parts) {
        bool exists = index >= 0 && index < static_cast<int>(particles->size());
        if (exists) chosen.push_back((*particles)[index]);
    }
    bool showsAll = options.parts.empty();
    auto effect = make<Effect>(showsAll ? *particles : chosen, options);
    effect->name = name;
    return effect;
}

std::shared_ptr<Effect> EffectUtil::addEffect(Layer& layer, const std::string& name, double x, double y, double z) {
    std::shared_ptr<Effect> effect = getEffect(name);
    if (!effect) return nullptr;
    effect->setPosition(x, y, z);
    layer.add(effect);
    return effect;
}

const std::map<std::string, std::vector<std::string>>& EffectUtil::effdata() { return registry.pack.eff; }

void EffectUtil::addEff(const std::string& name, std::vector<std::string> particles) {
    registry.pack.eff[name] = std::move(particles);
}

void EffectUtil::disposePool() {
    for (auto& [name, particle] : registry.parpool) particle->dispose();
}

std::shared_ptr<Particle> EffectUtil::getParticle(const std::string& name, const EffectOptions& options) {
    const Value* definition = findIn(registry.pack.part, name);
    if (!definition) return nullptr;
    std::shared_ptr<Particle>& particle = registry.parpool[name];
    if (particle && options.fromPool) return particle;
    bool isOldVersion = (*definition)["shader"].isNull();
    if (isOldVersion) alertOldVersion(name);
    particle = std::make_shared<Particle>(name, *definition);
    findTextureAndModel(*particle, options.version);
    return particle;
}

void EffectUtil::addlizi(const std::string& name, const Value& definition) {
    registry.pack.part.emplace(name, definition);
}

std::string EffectUtil::getURL(const std::string& particle) { return registry.url + "lizidata/" + particle + ".liz"; }

std::shared_ptr<ProgramSet> EffectUtil::getProgram(const std::string& name) {
    const EffectPack::Program* shader = findIn(registry.pack.shader, name);
    if (!shader) return nullptr;
    std::shared_ptr<ProgramSet>& program = registry.programs[name];
    if (!program) program = std::make_shared<ProgramSet>(shader->vertex, shader->fragment, ProgramSet::Background);
    return program;
}

bool EffectUtil::takesTime(const std::string& program) {
    constexpr int timeIndex = 2, unused = -1;  // the entry of the map that tells where the program reads the time
    const EffectPack::Program* shader = findIn(registry.pack.shader, program);
    return !shader || shader->vertexMap[timeIndex].i() != unused;
}

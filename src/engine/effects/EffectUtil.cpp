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

// The pack as it was read, and what was made of it so far.
struct Registry {
    EffectPack pack;
    std::string url, version;
    std::map<std::string, std::shared_ptr<Particle>> parpool;
    std::map<std::string, std::shared_ptr<TextureSet>> textures;
    std::map<std::string, std::shared_ptr<ProgramSet>> programs;

    std::string address(const std::string& path, const std::string& other = {}) const {
        const std::string& used = other.empty() ? version : other;
        return url + path + (used.empty() ? "" : "?v=" + used);
    }
};
Registry all;

// The pack keeps its textures packed: they are small there, and on the GPU only while they are seen.
struct BinTexReLoader : TexReLoader {
    explicit BinTexReLoader(std::string name) : name(std::move(name)) {}
    void reload(TextureSet& texture) override {
        auto pixels = readATF(all.pack.texture[name]);
        if (pixels) texture.restore(*std::move(pixels));
        else texture.failed();
    }
    std::string name;
};

std::shared_ptr<TextureSet> packedTexture(const std::string& name) {
    if (!all.pack.texture.contains(name)) return nullptr;
    std::shared_ptr<TextureSet>& texture = all.textures[name];
    if (!texture) {
        texture = std::make_shared<TextureSet>(Pixels(), name, TextureSet::Background);
        texture->reloader = std::make_shared<BinTexReLoader>(name);
    }
    return texture;
}

// An empty one, which shows nothing, when the pack lacks it.
std::shared_ptr<Drawable3D> packedModel(const std::string& name) {
    const auto* known = findIn(all.pack.mesh, name);
    return known ? JSONModelDecoder(*known) : std::make_shared<Drawable3D>();
}

// From the pack; a pack that has no textures or no models at all has them in files beside it.
void findParts(Particle& particle, const std::string& version) {
    std::string texture = particle.definition["basedata"].s("diffuseTex");
    std::string model = particle.definition["movedata"].s("meshKey");
    auto withoutEnd = [](const std::string& path) { return path.substr(0, path.rfind('.')); };
    if (all.pack.texture.empty() && !texture.empty()) {
        std::string folder = EffectUtil::customAtfPack;
        if (folder.empty()) folder = OS::isIphone ? "atfios" : "atfandroid";
        particle.textureKey = all.address(folder + "/" + withoutEnd(texture) + ".atf");
    } else {
        particle.diffuseTex = packedTexture(texture);
    }
    if (all.pack.mesh.empty() && !model.empty())
        particle.meshKey = all.address("model/" + withoutEnd(model) + ".dat", version);
    else if (!model.empty()) particle.shapeBase = packedModel(model);
}

}  // namespace

void EffectUtil::setObj(EffectPack pack, const std::string& url, const std::string& version) {
    all = {std::move(pack), url, version, {}, {}, {}};
    for (const auto& [name, shader] : all.pack.shader) getProgram(name);  // the first effect needn't wait for its own
}

std::shared_ptr<Effect> EffectUtil::getEffect(const std::string& name, const EffectOptions& options) {
    auto known = all.pack.eff.find(name);
    if (known == all.pack.eff.end()) return nullptr;
    std::vector<std::string> particles;
    for (int part : options.parts)
        if (part >= 0 && part < static_cast<int>(known->second.size())) particles.push_back(known->second[part]);
    auto effect = make<Effect>(options.parts.empty() ? known->second : particles, options);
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

const std::map<std::string, std::vector<std::string>>& EffectUtil::effdata() { return all.pack.eff; }

void EffectUtil::addEff(const std::string& name, std::vector<std::string> particles) {
    all.pack.eff[name] = std::move(particles);
}

void EffectUtil::disposePool() {
    for (auto& [name, particle] : all.parpool) particle->dispose();
}

std::shared_ptr<Particle> EffectUtil::getParticle(const std::string& name, const EffectOptions& options) {
    auto definition = all.pack.part.find(name);
    if (definition == all.pack.part.end()) return nullptr;
    std::shared_ptr<Particle>& particle = all.parpool[name];
    if (!particle || !options.fromPool) {
        static bool said = false;
        if (definition->second["shader"].isNull() && !std::exchange(said, true))
            Log::alert("使用了老版本的特效文件，需要更新资源 particle:" + name);
        particle = std::make_shared<Particle>(name, definition->second);
        findParts(*particle, options.version);
    }
    return particle;
}

void EffectUtil::addlizi(const std::string& name, const Value& definition) { all.pack.part.emplace(name, definition); }

std::string EffectUtil::getURL(const std::string& particle) { return all.url + "lizidata/" + particle + ".liz"; }

std::shared_ptr<ProgramSet> EffectUtil::getProgram(const std::string& name) {
    auto known = all.pack.shader.find(name);
    if (known == all.pack.shader.end()) return nullptr;
    std::shared_ptr<ProgramSet>& program = all.programs[name];
    if (!program)
        program = std::make_shared<ProgramSet>(known->second.vertex, known->second.fragment, ProgramSet::Background);
    return program;
}

bool EffectUtil::takesTime(const std::string& program) {
    constexpr int place = 2, unused = -1;
    auto known = all.pack.shader.find(program);
    return known == all.pack.shader.end() || known->second.vertexMap[place].i() != unused;
}

#pragma once
#include "engine/effects/Effect.h"
#include "engine/io/EffectPack.h"

class Layer;
class Particle;
class ProgramSet;
class TextureSet;

// All particle effects by their names, from the effect pack. What the pack lacks comes from files beside it.
struct EffectUtil {
    // `url` is the folder of the pack, with "/" at its end; `version` is added to the addresses of its files.
    static void setObj(EffectPack pack, const std::string& url, const std::string& version = {});

    // A new effect, which loads and plays as soon as it hangs on the stage. Null when there is none of this name.
    static std::shared_ptr<Effect> getEffect(const std::string& name, const EffectOptions& options = {});
    static std::shared_ptr<Effect> addEffect(Layer& layer, const std::string& name, double x, double y, double z = 0);
    static const std::map<std::string, std::vector<std::string>>& effdata();
    static void addEff(const std::string& name, std::vector<std::string> particles);  // one more, or another one

    // Frees what the effects that were seen have on the GPU. It comes back when they are drawn again.
    static void disposePool();

    static inline std::string customAtfPack;  // the folder with the textures, instead of that of the device

    // For the effects themselves: a kind of particles, null as long as its definition is missing, and its parts.
    static std::shared_ptr<Particle> getParticle(const std::string& name, const EffectOptions& options = {});
    static void addlizi(const std::string& name, const Value& definition);
    static std::string getURL(const std::string& particle);
    static std::shared_ptr<ProgramSet> getProgram(const std::string& name);
    // Whether the first of its constants is the time, and not one of the definition's.
    static bool takesTime(const std::string& program);
};

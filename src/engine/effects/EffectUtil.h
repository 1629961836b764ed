#pragma once
#include "engine/effects/Effect.h"
#include "engine/io/EffectPack.h"

class Layer;
class Particle;
class ProgramSet;
class TextureSet;

// Makes particle effects by their names. The effect pack defines them. Definitions, textures and models that the pack
// doesn't contain are loaded from single files in the folder of the pack.
struct EffectUtil {
    // `url` is the address of the pack's folder and ends with "/". `version` is added to the addresses of the files.
    static void setObj(EffectPack pack, const std::string& url, const std::string& version = {});

    // Makes a new effect, which begins to play when it is added to the stage. Null if there is no effect of this name.
    static std::shared_ptr<Effect> getEffect(const std::string& name, const EffectOptions& options = {});
    static std::shared_ptr<Effect> addEffect(Layer& layer, const std::string& name, double x, double y, double z = 0);
    static const std::map<std::string, std::vector<std::string>>& effdata();
    static void addEff(const std::string& name, std::vector<std::string> particles);  // adds or replaces an effect

    // Frees the meshes of all particles on the GPU. They are made again when the particles are drawn.
    static void disposePool();

    // The folder with the textures. If empty, it depends on the phone system: "atfandroid" or "atfios".
    static inline std::string customAtfPack;

    // The following functions are used by the effects themselves.
    // The particles of this name, or null if their definition isn't loaded yet.
    static std::shared_ptr<Particle> getParticle(const std::string& name, const EffectOptions& options = {});
    // Adds the definition of particles that the pack doesn't contain.
    static void addlizi(const std::string& name, const Value& definition);
    // The address of the file with this definition.
    static std::string getURL(const std::string& particle);
    static std::shared_ptr<ProgramSet> getProgram(const std::string& name);
    // Whether the program reads the time as its first constant. If not, the definition sets the first constant as well.
    static bool takesTime(const std::string& program);
};

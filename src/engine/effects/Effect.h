#pragma once
#include "engine/core/GameObject3D.h"

class TextureSet;
class Value;

// Options for an effect that isn't shown as usual. The game itself uses none of them.
struct EffectOptions {
    bool fromPool = true;    // false: read the particles' definitions again, and retry files that couldn't be loaded
    std::string version;     // if set, models are loaded in this version instead of that of the effect pack
    std::vector<int> parts;  // if not empty, only the particles with these indices are shown, in this order
    bool remove = false;     // whether particles that would never end are removed again at once
};

// A particle effect. When it comes on the stage, it loads missing files and then plays. It removes itself from its
// layer when the last of its particles has ended. An effect with particles that never end has to be removed by the code
// that added it.
class Effect : public GameObject3D {
public:
    explicit Effect(std::vector<std::string> parnames, EffectOptions options = {})
        : parnames_(std::move(parnames)), options_(std::move(options)) {}

    void update(double milliseconds) override;
    void addedToStage() override;

private:
    void definitionLoaded(const std::string& key, const Value& definition);
    void textureLoaded(const std::string& key, const std::shared_ptr<TextureSet>& texture);
    void modelLoaded(const std::string& key, const Value& model);
    void definitionArrived();
    void build();

    const std::vector<std::string> parnames_;  // names of its particles, in drawing order
    const EffectOptions options_;
    int missingDefinitions_ = 0;  // how many definitions of particles are still being loaded
    enum : uint8_t { New, Loading, Playing } state_ = New;
};

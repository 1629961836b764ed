#pragma once
#include "engine/core/GameObject3D.h"

class TextureSet;
class Value;

// How an effect may differ from the usual one. Nothing of ours asks for it.
struct EffectOptions {
    bool fromPool = true;    // else its particles are read anew, and files that were missing are asked for again
    std::string version;     // of its models, in place of the pack's
    std::vector<int> parts;  // only these of its particles, in this order
    bool remove = false;     // what would never end is over at once
};

// A particle effect: it loads what it lacks when it comes on the stage, plays, and leaves its layer when the last of
// its particles has ended. Those that never end are taken away by whoever added them.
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
    void arrived();
    void build();

    const std::vector<std::string> parnames_;  // drawn in this order
    const EffectOptions options_;
    int waiting_ = 0;  // for so many definitions
    enum : uint8_t { New, Loading, Playing } state_ = New;
};

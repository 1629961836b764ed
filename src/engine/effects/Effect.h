#pragma once
#include "engine/core/GameObject3D.h"

class TextureSet;
class Value;

// A particle effect: it loads what it lacks when it comes on the stage, plays, and leaves its layer when the last of
// its particles has ended. Those that never end are taken away by whoever added them.
class Effect : public GameObject3D {
public:
    explicit Effect(std::vector<std::string> parnames) : parnames_(std::move(parnames)) {}

    void update(double milliseconds) override;
    void addedToStage() override;

private:
    void definitionLoaded(const std::string& key, const Value& definition);
    void textureLoaded(const std::string& key, const std::shared_ptr<TextureSet>& texture);
    void modelLoaded(const std::string& key, const Value& model);
    void arrived();
    void build();

    const std::vector<std::string> parnames_;  // drawn in this order
    int waiting_ = 0;                          // for so many definitions
    enum : uint8_t { New, Loading, Playing } state_ = New;
};

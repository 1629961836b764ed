#pragma once
#include "engine/core/MaterialBase.h"

// Draws sprites. There is one material for each blend mode.
class NewImage3DMaterial4 : public MaterialBase {
public:
    static NewImage3DMaterial4& getInstance(std::string_view blendModel = "layer2");

    void draw(Nodes nodes) override;

private:
    explicit NewImage3DMaterial4(std::string_view blendModel);
};

#pragma once
#include "engine/core/GpuState.h"

#include <span>
#include <string_view>

class Node3D;
class ProgramSet;

// How nodes are drawn. Many nodes share one material, which lives longer than they do.
//
//     struct GlyphMaterial : MaterialBase {
//         ProgramSet program{vertex, fragment};
//         GlyphMaterial() : MaterialBase(Together) { setBlendModel("layer"), drawFlat(); }
//         void draw(Nodes nodes) override {
//             if (!begin(program)) return;
//             ...
//         }
//     };
class MaterialBase {
public:
    using Nodes = std::span<Node3D* const>;
    enum Batching : uint8_t {
        OneByOne,  // draw() gets each node by itself
        Together,  // or all that follow each other
        Pictures   // as well; what it adds to the SpriteBatch of the engine is drawn at once with that of others
    };
    explicit MaterialBase(Batching batching = OneByOne) : batching(batching) {}
    virtual ~MaterialBase() = default;

    virtual void draw(Nodes /*nodes*/) {}
    // Draws them into the stencil, as a part of a mask.
    virtual void drawMask(Nodes nodes) {
        if (batching == OneByOne) draw(nodes);
    }

    // "normal", "layer", "layer2", "multiply", "add" or "alpha"; other names change nothing.
    void setBlendModel(std::string_view name);
    // Over all that was drawn before, from both sides.
    void drawFlat() {
        passCompareMode = Compare::Always;
        depthMask = false;
        culling = Culling::None;
    }

    const Batching batching;
    Blending blending;
    Compare passCompareMode = Compare::Less;
    bool depthMask = true;
    Culling culling = Culling::Front;

protected:
    // Sets the program and how to draw. False when there is nothing to draw with yet.
    bool begin(ProgramSet& program) const;
    void setStates() const;
};

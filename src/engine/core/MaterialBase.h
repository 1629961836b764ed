#pragma once
#include "engine/core/GpuState.h"

#include <span>
#include <string_view>

class Node3D;
class ProgramSet;

// Draws nodes. Many nodes share one material, so it has to live longer than all of them. An example:
//
//     struct GlyphMaterial : MaterialBase {
//         ProgramSet program{vertex, fragment};
//         GlyphMaterial() : MaterialBase(Together) {
//             setBlendModel("layer");
//             drawFlat();
//         }
//         void draw(Nodes nodes) override {
//             if (!begin(program)) return;
//             ...
//         }
//     };
class MaterialBase {
public:
    using Nodes = std::span<Node3D* const>;
    enum Batching : uint8_t {
        OneByOne,  // draw() is called for each single node
        Together,  // draw() is called with all nodes of this material that follow each other
        Pictures   // like Together; draw() only adds to the engine's SpriteBatch, which other materials use as well
    };
    explicit MaterialBase(Batching batching = OneByOne) : batching(batching) {}
    virtual ~MaterialBase() = default;

    virtual void draw(Nodes /*nodes*/) {}
    // Called in place of draw() when the nodes belong to a mask and are drawn into the stencil.
    virtual void drawMask(Nodes nodes) {
        if (batching == OneByOne) draw(nodes);
    }

    // Sets `blending` by its name: "normal", "layer", "layer2", "multiply", "add" or "alpha". Other names change
    // nothing.
    void setBlendModel(std::string_view name);
    // For flat pictures: they are drawn over everything before them, whatever its depth, and seen from both sides.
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
    // Selects the program and the states of this material. False as long as the program isn't compiled: draw nothing.
    bool begin(ProgramSet& program) const;
    void setStates() const;
};

#pragma once
#include "engine/core/GpuState.h"

#include <string_view>

class BasicPass3D;
class Node3D;
class ProgramSet;

// How nodes are drawn. Many nodes share one material, which lives as long as any of them.
//
//     struct GlyphMaterial : MaterialBase {
//         ProgramSet program{vertex, fragment};
//         GlyphMaterial() : MaterialBase(Batched) { setBlendModel("layer"), drawFlat(); }
//         void draw(Node3D*, BasicPass3D& pass) override {
//             if (!begin(program)) return;
//             for (Node3D* node : pass.bats) ...
//         }
//     };
class MaterialBase {
public:
    enum Batching : uint8_t { Single, Batched };
    explicit MaterialBase(Batching batching = Single) : batID(batching == Batched ? ++BATID : 0) {}
    virtual ~MaterialBase() = default;

    // Draws the node; or, when the material is batched, all of `pass.bats`, which came one after the other. This one
    // draws nothing.
    virtual void draw(Node3D* node, BasicPass3D& pass);
    // Draws the node into the stencil, as a part of a mask.
    virtual void drawMask(Node3D* node, BasicPass3D& pass) { draw(node, pass); }

    // "normal", "layer", "layer2", "multiply", "add" or "alpha"; other names change nothing.
    void setBlendModel(std::string_view name);
    // Over all that was drawn before, from both sides.
    void drawFlat() { passCompareMode = Compare::Always, depthMask = false, culling = Culling::None; }

    // Nodes of one id that follow each other are drawn at once; with 0 each is drawn by itself.
    static inline int BATID = 0;
    const int batID;

    Blending blending;
    Compare passCompareMode = Compare::Less;
    bool depthMask = true;
    Culling culling = Culling::Front;

protected:
    // Sets the program and how to draw. False when there is nothing to draw with yet.
    bool begin(ProgramSet& program) const;
    void setStates() const;
};

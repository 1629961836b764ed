/*
 * Marker nodes change GPU state for what is drawn after them: one sets the scissor rectangle, the
 * other fills the stencil from a mask's node tree. Their shared materials read the marker's fields
 * in draw().
 */
#include "engine/core/markers.h"

#include "engine/core/Instance3D.h"
#include "engine/core/MaterialBase.h"

namespace {

struct ScrollRectMaterial : MaterialBase {
    void draw(Node3D* node, BasicPass3D&) override {
        // The cast is unchecked, so only a ScrollRectNode may have this material.
        auto& marker = static_cast<ScrollRectNode&>(*node);
        Instance3D::current->setScissorRectangle(marker.clips ? &marker.rect : nullptr);
    }
} scrollRectMaterial;

struct MaskMaterial : MaterialBase {
    void draw(Node3D* marker, BasicPass3D& pass) override {
        Instance3D& engine = *Instance3D::current;
        Node3D* mask = static_cast<MaskNode&>(*marker).node.get();
        if (!mask) return engine.setStencil(GpuState::Stencil::Off);
        engine.setStencil(GpuState::Stencil::Mark);
        drawAll(*mask, pass);
        // Stays set after the return, until a marker without a node switches it off.
        engine.setStencil(GpuState::Stencil::Show);
    }
    static void drawAll(Node3D& node, BasicPass3D& pass) {
        // A node without a material marks nothing itself, but its children still do.
        if (node.material) node.material->drawMask(&node, pass);
        for (auto& child : node.children()) drawAll(*child, pass);
    }
} maskMaterial;

}  // namespace

ScrollRectNode::ScrollRectNode() { material = &scrollRectMaterial; }

MaskNode::MaskNode(std::shared_ptr<Node3D> node) : node(std::move(node)) { material = &maskMaterial; }

/*
 * Carries out the entries of a pass list that set the clipping or the mask for the nodes after
 * them.
 */
#include "engine/core/Clipping.h"

#include "engine/core/Instance3D.h"

namespace {

// The whole subtree forms the mask; a node without a material adds only its children.
void drawAll(Node3D& node) {
    Node3D* nodes[] = {&node};
    if (node.material) node.material->drawMask(nodes);
    for (auto& child : node.children()) drawAll(*child);
}

}  // namespace

void ScrollRectMaterial::draw(Nodes) { Instance3D::current->setScissorRectangle(clips ? &rect : nullptr); }

void MaskMaterial::draw(Nodes) {
    Instance3D& engine = *Instance3D::current;
    if (!node) return engine.setStencil(GpuState::Stencil::Off);
    engine.setStencil(GpuState::Stencil::Mark);
    drawAll(*node);
    engine.setStencil(GpuState::Stencil::Show);
}

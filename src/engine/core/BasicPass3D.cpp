/*
 * Collects neighbouring nodes with the same batch id and draws them together once the id changes.
 */
#include "engine/core/BasicPass3D.h"

#include "engine/core/MaterialBase.h"
#include "engine/core/Node3D.h"

void BasicPass3D::drawScene(const std::vector<Node3D*>& nodes) {
    for (Node3D* node : nodes)
        if (node->material) doPass(node);
    // The last batch has no successor that would flush it.
    flush();
}

void BasicPass3D::doPass(Node3D* node) {
    MaterialBase* material = node->material;
    if (material->batID != batID_) flush();
    // Nodes with id 0 are never collected.
    if (material->batID == 0) return material->draw(node, *this);
    batID_ = material->batID;
    material_ = material;
    bats.push_back(node);
}

void BasicPass3D::flush() {
    if (!bats.empty()) material_->draw(nullptr, *this);
    bats.clear();
    batID_ = 0;
}

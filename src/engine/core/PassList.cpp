/*
 * Groups nodes into runs while they are added, and draws the runs in that order. The pictures are
 * flushed before each material of another kind, and at the end.
 */
#include "engine/core/PassList.h"

#include "engine/core/Instance3D.h"
#include "engine/core/SpriteBatch.h"

void PassList::beginRun(MaterialBase& material) {
    runs_.push_back({&material, nodes_.size()});
    open_ = material.batching == MaterialBase::OneByOne ? nullptr : &material;
}

void PassList::draw() const {
    if (customDraw) return customDraw(*this);
    SpriteBatch& pictures = *Instance3D::current->pictures;
    for (size_t i = 0; i < runs_.size(); ++i) {
        size_t begin = runs_[i].begin;
        MaterialBase& used = material ? *material : *runs_[i].material;
        if (used.batching != MaterialBase::Pictures) pictures.flush();
        used.draw({&nodes_[begin], end(i) - begin});
    }
    pictures.flush();
}

void PassList::clear() {
    nodes_.clear();
    runs_.clear();
    // Otherwise the next node with the same material would be added without any run.
    open_ = nullptr;
}

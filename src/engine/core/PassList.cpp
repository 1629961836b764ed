#include "engine/core/PassList.h"

void PassList::begin(MaterialBase& material) {
    runs_.push_back({&material, nodes_.size()});
    open_ = material.batching == MaterialBase::Together ? &material : nullptr;
}

void PassList::draw() const {
    for (size_t i = 0; i < runs_.size(); ++i) {
        size_t begin = runs_[i].begin, end = i + 1 < runs_.size() ? runs_[i + 1].begin : nodes_.size();
        runs_[i].material->draw({&nodes_[begin], end - begin});
    }
}

void PassList::clear() {
    nodes_.clear();
    runs_.clear();
    open_ = nullptr;
}

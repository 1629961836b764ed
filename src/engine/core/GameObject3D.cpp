#include "engine/core/GameObject3D.h"

#include "engine/core/Layer.h"

GameObject3D::~GameObject3D() {
    if (layer_) layer_->forget(*this);
}

void GameObject3D::update(double milliseconds) {
    // The loop uses an index because update() may add or remove children. A removed child exists until the frame ends.
    for (size_t i = 0; i < children().size(); ++i) children()[i]->update(milliseconds);
}

Layer* GameObject3D::maplayer() const {
    if (layer_) return layer_;
    auto* parentObject = dynamic_cast<const GameObject3D*>(parent());
    return parentObject ? parentObject->maplayer() : nullptr;
}

void GameObject3D::removeFromLayer() {
    std::shared_ptr<Node3D> keepsAlive = self();
    if (Layer* layer = maplayer()) layer->remove(*this);
    removeSelf();
}

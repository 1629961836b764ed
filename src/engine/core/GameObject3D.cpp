#include "engine/core/GameObject3D.h"

#include "engine/core/Layer.h"

GameObject3D::~GameObject3D() {
    if (layer_) layer_->forget(*this);
}

void GameObject3D::update(double milliseconds) {
    // By index: a child may go away or bring others while it runs. Whoever goes lives until the frame ends.
    for (size_t i = 0; i < children().size(); ++i) children()[i]->update(milliseconds);
}

Layer* GameObject3D::maplayer() const {
    if (layer_) return layer_;
    auto* outer = dynamic_cast<const GameObject3D*>(parent());
    return outer ? outer->maplayer() : nullptr;
}

void GameObject3D::removeFromLayer() {
    std::shared_ptr<Node3D> kept = self();
    if (Layer* layer = maplayer()) layer->remove(*this);
    removeSelf();
}

/*
 * Keeps a list of objects beside the tree of nodes: add() enters an object in both, and remove()
 * takes it out of both.
 */
#include "engine/core/Layer.h"

#include "base/lists.h"

void Layer::add(std::shared_ptr<GameObject3D> object) {
    if (!object || object->maplayer()) return;
    object->layer_ = this;
    // The list holds plain pointers; the destructor of GameObject3D calls forget(), so none
    // outlives its object.
    objs_.push_back(object.get());
    node->add(std::move(object));
}

std::shared_ptr<Node3D> Layer::remove(GameObject3D& object) {
    forget(object);
    return object.removeSelf();
}

void Layer::forget(GameObject3D& object) {
    object.layer_ = nullptr;
    drop(objs_, [&](const GameObject3D* other) { return other == &object; });
}

void Layer::dispose() {
    while (!objs_.empty()) remove(*objs_.back());
}

void Layer::update(double milliseconds) {
    for (size_t i = 0; i < objs_.size(); ++i) objs_[i]->update(milliseconds);
}

#pragma once
#include "engine/core/Node3D.h"

class Layer;

// A node that can be put on a layer. In each frame the layer calls update() for its objects, which call it for their
// children.
class GameObject3D : public Node3D {
public:
    ~GameObject3D() override;

    void update(double milliseconds) override;

    virtual double alpha() const { return a(); }
    virtual void alpha(double value) { a(value); }

    // The layer that the object was added to, or else the layer of its parent. Null if neither has one.
    Layer* maplayer() const;
    void removeFromLayer();

private:
    friend class Layer;
    Layer* layer_ = nullptr;
};

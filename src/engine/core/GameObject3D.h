#pragma once
#include "engine/core/Node3D.h"

class Layer;

// A node that moves by itself: update() reaches it and all below it in each frame.
class GameObject3D : public Node3D {
public:
    ~GameObject3D() override;

    void update(double milliseconds) override;

    virtual double alpha() const { return a(); }
    virtual void alpha(double value) { a(value); }

    // Its own layer, or the one of the objects that it hangs in.
    Layer* maplayer() const;
    void removeFromLayer();

private:
    friend class Layer;
    Layer* layer_ = nullptr;
};

#pragma once
#include "engine/core/GameObject3D.h"

// A layer of the picture on the screen. It consists of a node and of the objects on this node, which are updated in
// each frame.
class Layer {
public:
    explicit Layer(std::shared_ptr<Node3D> node = make<Node3D>()) : node(std::move(node)) {}
    ~Layer() { dispose(); }

    // Does nothing if the object is already on a layer, this one or another.
    void add(std::shared_ptr<GameObject3D> object);
    template <class T, class... A> T& add(A&&... a) {
        auto object = make<T>(std::forward<A>(a)...);
        add(std::shared_ptr<GameObject3D>(object));
        return *object;
    }
    std::shared_ptr<Node3D> remove(GameObject3D& object);
    void dispose();
    void update(double milliseconds);

    // The place of the layer on the screen. y grows downwards, unlike the y of its node.
    double x() const { return node->x(); }
    double y() const { return -node->y(); }
    void x(double value) { node->x(value); }
    void y(double value) { node->y(-value); }

    const std::shared_ptr<Node3D> node;
    const std::vector<GameObject3D*>& objs() const { return objs_; }

private:
    friend class GameObject3D;
    void forget(GameObject3D& object);

    std::vector<GameObject3D*> objs_;
};

#pragma once
#include "engine/core/MaterialBase.h"

#include <vector>

// What one pass draws, in its order.
class PassList {
public:
    void add(Node3D& node, MaterialBase& material) {
        if (&material != open_) begin(material);
        nodes_.push_back(&node);
    }
    void draw() const;
    void clear();
    const std::vector<Node3D*>& nodes() const { return nodes_; }

private:
    void begin(MaterialBase& material);

    struct Run {
        MaterialBase* material;
        size_t begin;
    };
    std::vector<Node3D*> nodes_;
    std::vector<Run> runs_;
    const MaterialBase* open_ = nullptr;  // the last run goes on with nodes of this one
};

#pragma once
#include "engine/core/MaterialBase.h"

#include <functional>
#include <vector>

// What one pass draws, in its order.
class PassList {
public:
    void add(Node3D& node, MaterialBase& material) {
        if (&material != open_) begin(material);
        nodes_.push_back(&node);
    }
    void draw() const;
    // For developers: one material in the place of all others, and something else in the place of draw().
    MaterialBase* material = nullptr;
    std::function<void(const PassList&)> customDraw;
    void clear();
    const std::vector<Node3D*>& nodes() const { return nodes_; }
    // Calls f with each node that this material draws.
    template <class F> void each(const MaterialBase& material, F f) const {
        for (size_t i = 0; i < runs_.size(); ++i)
            if (runs_[i].material == &material)
                for (size_t node = runs_[i].begin; node < end(i); ++node) f(*nodes_[node]);
    }

private:
    void begin(MaterialBase& material);
    size_t end(size_t run) const { return run + 1 < runs_.size() ? runs_[run + 1].begin : nodes_.size(); }

    struct Run {
        MaterialBase* material;
        size_t begin;
    };
    std::vector<Node3D*> nodes_;
    std::vector<Run> runs_;
    const MaterialBase* open_ = nullptr;  // the last run goes on with nodes of this one
};

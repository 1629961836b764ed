#pragma once
#include "engine/core/MaterialBase.h"

#include <functional>
#include <vector>

// The nodes that are drawn in one pass, the world's or the interface's, in drawing order. Nodes that follow each other
// and have the same material form a run, which may be drawn at once.
class PassList {
public:
    void add(Node3D& node, MaterialBase& material) {
        if (&material != open_) beginRun(material);
        nodes_.push_back(&node);
    }
    void draw() const;
    // For developers: if set, `material` draws all nodes instead of their own materials, and `customDraw` is called
    // instead of draw().
    MaterialBase* material = nullptr;
    std::function<void(const PassList&)> customDraw;
    void clear();
    const std::vector<Node3D*>& nodes() const { return nodes_; }
    // Calls f for each node that has this material.
    template <class F> void each(const MaterialBase& material, F f) const {
        for (size_t i = 0; i < runs_.size(); ++i)
            if (runs_[i].material == &material)
                for (size_t node = runs_[i].begin; node < end(i); ++node) f(*nodes_[node]);
    }

private:
    void beginRun(MaterialBase& material);
    size_t end(size_t run) const { return run + 1 < runs_.size() ? runs_[run + 1].begin : nodes_.size(); }

    struct Run {
        MaterialBase* material;
        size_t begin;  // index of its first node; it ends where the next run begins
    };
    std::vector<Node3D*> nodes_;
    std::vector<Run> runs_;
    const MaterialBase* open_ = nullptr;  // nodes with this material are added to the last run; null: start a new run
};

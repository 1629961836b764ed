#pragma once
#include "engine/core/GameObject3D.h"

class Image3D;

// What is left of somebody's life, over his head. A player has a second one for the force that shields him.
class Bar2d : public GameObject3D {
public:
    Bar2d();

    void value(double life) { fill(*hpImg_, life); }
    void ngValue(double force);
    using GameObject3D::alpha;
    void alpha(double value) override;

private:
    Image3D& addRow(const char* skin, int height);
    static void fill(Image3D& row, double share);

    Image3D* hpImg_;
    Image3D* mpImg_ = nullptr;
};

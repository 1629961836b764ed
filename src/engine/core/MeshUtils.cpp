#include "engine/core/MeshUtils.h"

std::shared_ptr<Drawable3D> MeshUtils::createPlane(float width, float height) {
    auto plane = std::make_shared<Drawable3D>();
    float w = width, h = height;
    plane->xyz = std::make_shared<VertexBufferSet>(3, std::vector{-w, -h, 0.f, w, -h, 0.f, -w, h, 0.f, w, h, 0.f});
    plane->uv = std::make_shared<VertexBufferSet>(2, std::vector{0.f, 1.f, 1.f, 1.f, 0.f, 0.f, 1.f, 0.f});
    plane->indexBufferSet = std::make_shared<IndexBufferSet>(std::vector<uint16_t>{0, 1, 2, 1, 3, 2});
    plane->radius = std::hypot(w, h);
    return plane;
}

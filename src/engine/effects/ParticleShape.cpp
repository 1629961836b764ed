/*
 * Turns the shape definitions of particles into meshes, or into one direction for each vertex.
 * createDirections() fills its list at random, as a fan or from the corners of a mesh that
 * create() builds, and then runs transform() over it. create() itself returns its mesh without the
 * offset, rotation and scale of the definition. No state is kept between calls.
 */
#include "engine/effects/ParticleShape.h"

#include "engine/core/MeshUtils.h"

#include <numbers>

namespace {

// The values of `id` in the definition of a shape.
enum Kind { Plane, Cube, Sphere, Grid, Line, SphereDirections = 12, ConeDirections, CircleDirections };

// Directions that form a fan around the upward direction, with the same angle between neighbours.
std::shared_ptr<VertexBufferSet> createFan(const Value& shape, int vertices, int step) {
    auto fan = std::make_shared<VertexBufferSet>(3);
    double middle = (std::max(1, shape.i("numCols")) - 1) / 2.0;  // index of the particle that flies straight upwards
    for (int vertex = 0; vertex < vertices; ++vertex) {
        // The integer division gives all vertices of a particle the same index, so `step` must not
        // be 0.
        int particle = vertex / step;
        // With five columns and an angle of 10, `middle` is 2: particle 0 gets -20 degrees and
        // particle 4 gets +20. With four columns it is 1.5, so no particle flies exactly upwards.
        double angle = (particle - middle) * shape.d("angle") * std::numbers::pi / 180;
        for (double x : {std::sin(angle), std::cos(angle), 0.0}) fan->data.push_back(static_cast<float>(x));
    }
    return fan;
}

// Directions from the middle of a shape to its corners: the first particle flies to the first corner, and so on.
std::shared_ptr<VertexBufferSet> createSpokes(const Value& shape, int vertices, int step) {
    std::shared_ptr<Drawable3D> base = ParticleShape::create(shape);
    // A kind without a mesh has no corners. createDirections() passes the null on to its caller.
    if (!base) return nullptr;
    auto spokes = std::make_shared<VertexBufferSet>(3);
    for (int vertex = 0; vertex < vertices; ++vertex) {
        // The corners are used in turn: if there are four, particle 5 gets corner 1, whose numbers
        // begin at index 3.
        int particle = vertex / step, corner = particle % base->xyz->num();
        auto place = base->xyz->data.begin() + 3 * corner;
        spokes->data.insert(spokes->data.end(), place, place + 3);
    }
    return spokes;
}

}  // namespace

std::shared_ptr<Drawable3D> ParticleShape::create(const Value& shape) {
    auto size = [&](const char* name) { return static_cast<float>(shape.d(name, 1)); };
    int columns = std::max(1, shape.i("numCols")), rows = std::max(1, shape.i("numRows"));
    switch (shape.i("id")) {
        case Plane: return MeshUtils::createPlane(size("w"), size("h"));
        case Cube: return MeshUtils::createCube(size("w"), size("h"), size("d"));
        case Sphere: return MeshUtils::createSphere(columns, rows, size("w"), size("h"), size("d"));
        case Grid: return MeshUtils::createGrid(columns, rows, 0, 0);
        case Line: return MeshUtils::createLine(columns, size("w"));
        // The kinds that only describe directions end here too.
        default: return nullptr;
    }
}

std::shared_ptr<VertexBufferSet> ParticleShape::createDirections(const Value& shape, int vertices, int step) {
    std::shared_ptr<VertexBufferSet> directions;
    int kind = shape.i("id");
    auto height = static_cast<float>(shape.d("h", 1));
    if (kind == SphereDirections) directions = MeshUtils::computeSphereRandom(vertices, step);
    else if (kind == ConeDirections) directions = MeshUtils::computeConeRandom(vertices, height, true, step);
    else if (kind == CircleDirections) directions = createFan(shape, vertices, step);
    else directions = createSpokes(shape, vertices, step);
    if (directions) transform(directions->data, shape);
    return directions;
}

void ParticleShape::transform(std::vector<float>& places, const Value& shape, double scale) {
    Components parts;
    Vector3D offset = toVector(shape["o"]), rotation = toVector(shape["r"]), scales = toVector(shape["s"]);
    for (int axis = 0; axis < 3; ++axis) {
        parts.position[axis] = offset[axis];
        parts.rotation[axis] = rotation[axis];
        // A scale of 0 counts as 1, so a definition can't flatten a shape this way. With an own
        // scale of 2 and a `scale` of 0.5 the axis keeps its size.
        double ownScale = scales[axis] != 0 ? scales[axis] : 1;  // the definition may leave it out
        parts.scale[axis] = ownScale * scale;
    }
    Matrix3D matrix = parts.recompose();
    // Written as a sum because size() - 2 would wrap around for an empty list.
    for (size_t i = 0; i + 2 < places.size(); i += 3) {
        Vector3D place = matrix * Vector3D{places[i], places[i + 1], places[i + 2], 1};
        for (int k = 0; k < 3; ++k) places[i + k] = place[k];
    }
}

Vector3D ParticleShape::toVector(const Value& numbers) {
    auto number = [&](int i) { return static_cast<float>(numbers[i].d()); };
    return Vector3D{number(0), number(1), number(2), 0};
}

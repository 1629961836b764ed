/*
 * Draws a node's Drawable3D with its texture coordinates as colours: u becomes red, v green. One
 * material serves every Mesh, so it takes the drawable and the world matrix from the node at each
 * draw.
 */
#include "engine/sprites/Mesh.h"

#include "engine/core/Camera3D.h"
#include "engine/core/Drawable3D.h"
#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"

namespace {

constexpr const char* meshVertex = R"(
in vec3 xyz;
in vec2 uv;
uniform mat4 toScreenFromNode;
out vec4 tint;
void main() {
    tint = vec4(uv, 0.0, 1.0);
    gl_Position = toScreen(toScreenFromNode * vec4(xyz, 1.0));
})";

constexpr const char* meshFragment = "in vec4 tint; out vec4 color; void main() { color = tint; }";

struct MeshMaterial : MaterialBase {
    MeshMaterial() {
        // Depth never rejects a pixel, and triangles are drawn whichever way they face.
        passCompareMode = Compare::Always;
        culling = Culling::None;
    }
    void draw(Nodes nodes) override {
        auto& mesh = static_cast<Mesh&>(*nodes[0]);
        // A Mesh without a drawable is allowed and draws nothing.
        if (!mesh.drawable || !begin(program)) return;
        program.set("toScreenFromNode", Instance3D::current->camera->perspectiveProjectionMatirx * mesh.worldMatrix());
        mesh.drawable->draw();
    }
    ProgramSet program{meshVertex, meshFragment};
};

}  // namespace

Mesh::Mesh(std::shared_ptr<Drawable3D> drawable) : drawable(std::move(drawable)) {
    // Built when the first Mesh is constructed.
    static MeshMaterial shared;
    material = &shared;
}

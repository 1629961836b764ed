#include "engine/sprites/ImageFilter.h"

#include "base/lists.h"
#include "base/text.h"
#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/SpriteBatch.h"
#include "engine/sprites/Image3D.h"

namespace {

using Filters = std::vector<std::shared_ptr<ImageFilter>>;

// All filters of a sprite share one shader. There the vector ImageFilter::consts of the first filter is the uniform
// `consts0`, that of the second one `consts1`, and so on. The GLSL code of a filter calls its own one just `consts`.
std::string uniformOf(size_t filter) { return "consts" + std::to_string(filter); }

// Whether one of the filters reads the variable `limits`.
bool needsLimits(const Filters& filters) {
    return any(filters, [](const auto& filter) { return filter->useUVLimit; });
}

std::string vertexOf(const Filters& filters) {
    if (!needsLimits(filters)) return SpriteBatch::vertex;
    return replaceAll(SpriteBatch::vertex, "void main() {",
                      "flat out vec4 limits;\nvoid main() {\n    limits = vec4(part.zw, part.zw + part.xy);");
}

// Writes the fragment shader: the declarations, and then the code of each filter in a block of its own.
std::string fragmentOf(const Filters& filters) {
    std::string declarations = "in vec2 place;\nin vec4 tinted;\nuniform sampler2D tex0;\nout vec4 color;\n";
    if (needsLimits(filters)) declarations += "flat in vec4 limits;\n";
    std::string body = "void main() {\n    vec4 c = texture(tex0, place) * tinted;\n";
    for (size_t i = 0; i < filters.size(); ++i) {
        size_t count = filters[i]->consts.size();
        if (count > 0) declarations += "uniform vec4 " + uniformOf(i) + "[" + std::to_string(count) + "];\n";
        body += "#define consts " + uniformOf(i) + "\n    {\n" + filters[i]->getShader() + "\n    }\n#undef consts\n";
    }
    return declarations + body + "    color = vec4(c.rgb * c.a, c.a);\n}";
}

// Lets the usual material of the sprite draw it, but with a GPU program that applies the filters.
struct FilterMaterial : MaterialBase {
    FilterMaterial(MaterialBase& usual, const Filters& filters)
        : usual(usual), filters(filters), program(vertexOf(filters), fragmentOf(filters)) {}
    void draw(Nodes nodes) override {
        for (const auto& filter : filters) filter->update();
        if (!program.use()) return;
        for (size_t i = 0; i < filters.size(); ++i) {
            const std::vector<Vector3D>& consts = filters[i]->consts;
            if (consts.empty()) continue;
            program.set(uniformOf(i).c_str(), reinterpret_cast<const float*>(consts.data()), int(consts.size()));
        }
        SpriteBatch& pictures = *Instance3D::current->pictures;
        pictures.own = &program;  // used instead of the batch's own programs, up to the next flush()
        usual.draw(nodes);
        pictures.flush();
        pictures.own = nullptr;
    }
    MaterialBase& usual;
    const Filters filters;
    ProgramSet program;
};

// A hidden child of the sprite that owns the material with the filters, so that the material ends with the sprite.
struct FilterNode : Node3D {
    FilterNode(MaterialBase& usual, const Filters& filters) : drawing(usual, filters) {
        name = "filters";
        visible(false);
    }
    FilterMaterial drawing;
};

}  // namespace

void setFilters(Image3D& sprite, std::vector<std::shared_ptr<ImageFilter>> filters) {
    auto* previous = dynamic_cast<FilterNode*>(sprite.getChildByName("filters"));
    if (previous) {
        sprite.material = &previous->drawing.usual;
        sprite.remove(*previous);
    }
    if (!filters.empty()) sprite.material = &sprite.add<FilterNode>(*sprite.material, filters).drawing;
}

#include "engine/sprites/ImageFilter.h"

#include "base/lists.h"
#include "base/text.h"
#include "engine/core/Instance3D.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/SpriteBatch.h"
#include "engine/sprites/Image3D.h"

namespace {

using Filters = std::vector<std::shared_ptr<ImageFilter>>;

// In the shader the numbers of each filter have a name of their own. A #define lets each filter call them `consts`.
std::string constsOf(size_t filter) { return "consts" + std::to_string(filter); }

std::string vertexOf(const Filters& filters) {
    bool isLimited = any(filters, [](const auto& filter) { return filter->useUVLimit; });
    if (!isLimited) return SpriteBatch::vertex;
    return replaceAll(SpriteBatch::vertex, "void main() {",
                      "flat out vec4 limits;\nvoid main() {\n    limits = vec4(part.zw, part.zw + part.xy);");
}

std::string fragmentOf(const Filters& filters) {
    std::string head =
        "in vec2 place;\nin vec4 tinted;\nflat in vec4 limits;\nuniform sampler2D tex0;\nout vec4 color;\n";
    std::string body = "void main() {\n    vec4 c = texture(tex0, place) * tinted;\n";
    if (vertexOf(filters) == SpriteBatch::vertex) head = replaceAll(head, "flat in vec4 limits;\n", "");
    for (size_t i = 0; i < filters.size(); ++i) {
        if (!filters[i]->consts.empty())
            head += "uniform vec4 " + constsOf(i) + "[" + std::to_string(filters[i]->consts.size()) + "];\n";
        body += "#define consts " + constsOf(i) + "\n    {\n" + filters[i]->getShader() + "\n    }\n#undef consts\n";
    }
    return head + body + "    color = vec4(c.rgb * c.a, c.a);\n}";
}

// Lets the usual material of the sprite draw it, but with a GPU program that applies the filters.
struct FilterMaterial : MaterialBase {
    FilterMaterial(MaterialBase& usual, const Filters& filters)
        : usual(usual), filters(filters), program(vertexOf(filters), fragmentOf(filters)) {}
    void draw(Nodes nodes) override {
        for (const auto& filter : filters) filter->update();
        if (!program.use()) return;
        for (size_t i = 0; i < filters.size(); ++i)
            if (const auto& consts = filters[i]->consts; !consts.empty())
                program.set(constsOf(i).c_str(), reinterpret_cast<const float*>(consts.data()), int(consts.size()));
        SpriteBatch& pictures = *Instance3D::current->pictures;
        pictures.own = &program;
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
    if (auto* previous = dynamic_cast<FilterNode*>(sprite.getChildByName("filters"))) {
        sprite.material = &previous->drawing.usual;
        sprite.remove(*previous);
    }
    if (!filters.empty()) sprite.material = &sprite.add<FilterNode>(*sprite.material, filters).drawing;
}

#pragma once
#include "base/value.h"

#include <map>

// The file that defines all particle effects.
struct EffectPack {
    // A GPU program: its shaders in GLSL, the names of the vertex streams that it reads ("pos", "uv"...), and a list
    // that says where it reads its constants, see EffectUtil::takesTime.
    struct Program {
        std::string vertex, fragment;
        std::vector<std::string> attributes;
        Value vertexMap;
    };
    int ver = 2;
    std::map<std::string, std::vector<std::string>> eff;  // the names of each effect's particles, in drawing order
    std::map<std::string, Value> part;                    // the definitions of the particles
    // Texture files and meshes by the names that the definitions use. If one of these maps is empty, the pack has its
    // textures or meshes in files of their own.
    std::map<std::string, std::string> texture;
    std::map<std::string, Value> mesh;
    std::map<std::string, Program> shader;
};
// The result is empty if the bytes aren't an effect pack.
std::optional<EffectPack> readEffectPack(std::string_view bytes);
std::string writeEffectPack(const EffectPack& pack);

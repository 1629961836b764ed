#pragma once
#include "base/value.h"

#include <map>

// What the particle effects are made of. The files of the pack's own tables are never looked for elsewhere.
struct EffectPack {
    // GLSL texts, the vertex streams that they read ("pos", "uv"...) and, beside them, what the program knows of its
    // constants.
    struct Program {
        std::string vertex, fragment;
        std::vector<std::string> attributes;
        Value vertexMap;
    };
    int ver = 2;
    std::map<std::string, std::vector<std::string>> eff;  // effect: its particles, in the order of drawing
    std::map<std::string, Value> part;                    // particle: its definition
    std::map<std::string, std::string> texture;           // name as the definitions write it: a whole texture file
    std::map<std::string, Value> mesh;                    // key as the definitions write it: a mesh
    std::map<std::string, Program> shader;
};
std::optional<EffectPack> readEffectPack(std::string_view bytes);
std::string writeEffectPack(const EffectPack& pack);

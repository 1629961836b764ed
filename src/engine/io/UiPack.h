#pragma once
#include "base/value.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The pictures of the interface. Many pictures lie together in one texture, an atlas.
struct UiPack {
    struct Atlas {
        Value texture;              // the bytes of the texture file; null if the atlas is a file beside the pack
        int width = 0, height = 0;  // the size of an atlas that is a file beside the pack
    };
    struct Image {
        std::string u;                   // the name of the atlas
        int x = 0, y = 0, w = 0, h = 0;  // the place of the picture in the atlas
        int vw = 0, vh = 0;  // the size in which the picture is drawn, if it is stored in a smaller one; else 0
    };
    std::map<std::string, Atlas> atlases;
    std::map<std::string, Image> images;  // by keys like "comp/ok.png"
};
// The result is empty if the bytes aren't such a pack.
std::optional<UiPack> readUiPack(std::string_view bytes);
std::string writeUiPack(const UiPack& pack);

// The size of a picture that is a texture file of its own, and the size of that texture, which may be larger.
struct UnpackedImage {
    int w = 0, h = 0, textureWidth = 0, textureHeight = 0;
};
using UnpackList = std::map<std::string, UnpackedImage>;  // by the keys of the pictures
std::optional<UnpackList> readUnpackList(std::string_view text);
std::string writeUnpackList(const UnpackList& images);

// All layouts of the interface as XML texts, by their paths such as "test/youjian.xml".
using LayoutPack = std::map<std::string, std::string>;
std::optional<LayoutPack> readLayoutPack(std::string_view bytes);
std::string writeLayoutPack(const LayoutPack& layouts);

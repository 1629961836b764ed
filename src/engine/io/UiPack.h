#pragma once
#include "base/value.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The pictures of the interface: atlases and where each picture lies in them.
struct UiPack {
    struct Atlas {
        Value texture;              // the bytes of a texture file; when null, the atlas is a file of its own
        int width = 0, height = 0;  // then its size
    };
    struct Image {
        std::string u;  // name of the atlas
        int x = 0, y = 0, w = 0, h = 0;
        int vw = 0, vh = 0;  // size it is drawn at, where it was stored smaller
    };
    std::map<std::string, Atlas> atlases;
    std::map<std::string, Image> images;  // by keys like "comp/ok.png"
};
// Nothing when the bytes hold no pack.
std::optional<UiPack> readUiPack(std::string_view bytes);
std::string writeUiPack(const UiPack& pack);

// Pictures that are texture files of their own: size of each picture, and of the texture that it lies in.
struct UnpackedImage {
    int w = 0, h = 0, textureWidth = 0, textureHeight = 0;
};
using UnpackList = std::map<std::string, UnpackedImage>;
std::optional<UnpackList> readUnpackList(std::string_view text);
std::string writeUnpackList(const UnpackList& images);

// All layout documents of the interface by their path, like "test/youjian.xml".
using LayoutPack = std::map<std::string, std::string>;
std::optional<LayoutPack> readLayoutPack(std::string_view bytes);
std::string writeLayoutPack(const LayoutPack& layouts);

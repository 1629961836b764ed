#pragma once
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

class TextureSet;
struct Pixels;
struct UiPack;
struct UnpackedImage;

// Which picture lies where: the skins of all components by name.
struct PackMgr {
    struct Entry {
        std::string k;                      // key of the texture
        double x = 0, y = 0, w = 0, h = 0;  // pixels of the texture
        double vw = 0, vh = 0;              // drawn in this size; 0: as it is stored
        bool b = false;                     // the texture is a file of its own below the resource root

        double width() const { return vw > 0 ? vw : w; }
        double height() const { return vh > 0 ? vh : h; }
    };
    struct Size {
        int width = 0, height = 0;
    };
    static inline std::unordered_map<std::string, Entry> packs;  // by picture
    static inline std::unordered_map<std::string, Size> wh;      // of whole textures, by key

    // Makes the noise that stands in for what is missing, and a white picture to draw plain areas with.
    static void init();
    static void addBMD(const std::string& key, Pixels picture);
    // A texture that came as a file of its own, as the picture of this key.
    static void addTexture(const std::string& key, const TextureSet& texture);
    static void addPack(UiPack pack, const std::string& packName = "_ui");
    // Pictures that are files of their own, for the folder of this kind of device.
    static void addUnPack(const std::map<std::string, UnpackedImage>& images, const std::string& folder);

    static Size textureSize(const Entry& entry);
    // Where the texture is loaded from.
    static std::string address(const Entry& entry);

    static const Entry* getAsset(const std::string& key);
    // "png.comp.btn_ok" is the picture "comp/btn_ok.png"; any other name is a picture's key as it stands.
    static const Entry* findSkin(std::string_view skin);
};

#pragma once
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

class TextureSet;
struct Pixels;
struct UiPack;
struct UnpackedImage;

// The directory of all interface pictures. Most of them are stored in atlases: textures that contain many pictures.
struct PackMgr {
    struct Entry {
        std::string k;                      // the key of the texture that contains the picture
        double x = 0, y = 0, w = 0, h = 0;  // the picture's rectangle in the texture, in pixels
        double vw = 0, vh = 0;              // the size in which it is drawn; 0: w and h
        bool b = false;                     // the texture is a file below the resource root, and `k` is its path

        double width() const { return vw > 0 ? vw : w; }
        double height() const { return vh > 0 ? vh : h; }
    };
    struct Size {
        int width = 0, height = 0;
    };
    static inline std::unordered_map<std::string, Entry> packs;  // by the pictures' keys, such as "comp/btn_ok.png"
    static inline std::unordered_map<std::string, Size> wh;      // the sizes of the textures, by their keys

    // Adds two generated pictures: "testui" is noise, which is drawn for missing pictures, and "1" is white, for plain
    // areas of any colour.
    static void init();
    // Adds a picture from its pixels.
    static void addBMD(const std::string& key, Pixels picture);
    // Adds a texture that is loaded already, and contains a single picture.
    static void addTexture(const std::string& key, const TextureSet& texture);
    // Adds atlases with all their pictures.
    static void addPack(UiPack pack, const std::string& packName = "_ui");
    // Adds pictures of which each is a file of its own. `folder` is the one for this kind of device.
    static void addUnPack(const std::map<std::string, UnpackedImage>& images, const std::string& folder);

    static Size textureSize(const Entry& entry);
    // The address from which the texture is loaded.
    static std::string address(const Entry& entry);

    static const Entry* getAsset(const std::string& key);  // null when there is no picture with this key
    // Finds the picture for a component's `skin`: "png.comp.btn_ok" stands for the key "comp/btn_ok.png". Any other
    // skin is a key itself. Null when there is no such picture.
    static const Entry* findSkin(std::string_view skin);
};

#pragma once
#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "platform/Window.h"

#include <gtest/gtest.h>

// Whether a test looks at the screen. While it is false, nothing is drawn, which saves time.
inline bool isSeen = true;

// The last frame that was drawn, as RGBA.
Pixels drawnPixels();
void writePicture(const std::string& path, const Pixels& pixels);

// Compares the last frame with tests/pictures/NAME.png. If they differ, the test fails and the frame is written beside
// that file as NAME.now.png. With RENEW_PICTURES=1 in the environment the frame replaces NAME.png: look at it before
// you commit it.
void expectPicture(const std::string& name);

// Textures that the tests put into memory, by their key.
struct MemoryTextures : TextureIO {
    void loadTexture(const Request& request, Callback done) override;
    std::shared_ptr<TextureSet> texture(const std::string& key) const override;
    void pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) override { textures[key] = texture; }
    void answer();  // delivers the textures that had to wait

    std::map<std::string, std::shared_ptr<TextureSet>> textures;
    std::vector<std::string> asked;
    bool slow = false;  // whether textures are delivered only by answer()

private:
    std::vector<std::pair<std::string, Callback>> waiting_;
};

// The engine on a small screen without a monitor. Its frames are compared with stored pictures.
struct Pictures : testing::Test {
    explicit Pictures(int width = 320, int height = 180);
    ~Pictures() override;

    // Draws a frame, so many milliseconds after the previous one.
    void draw(double milliseconds = 20);

    MemoryTextures textures;
    Window window;
    BasicEngine3D engine;
};

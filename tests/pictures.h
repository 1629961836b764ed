#pragma once
#include "engine/core/Engine3D.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "platform/Window.h"

#include <gtest/gtest.h>

// Nothing is drawn while nobody looks.
inline bool isSeen = true;

// What was drawn last, as RGBA.
Pixels drawnPixels();
void writePicture(const std::string& path, const Pixels& pixels);

// Compares what was drawn last with tests/pictures/NAME.png. Another picture fails the test and is written beside it as
// NAME.now.png; with RENEW_PICTURES=1 in the environment it takes its place instead. Look at it before you keep it.
void expectPicture(const std::string& name);

// Textures from memory, by their key.
struct MemoryTextures : TextureIO {
    void loadTexture(const Request& request, Callback done) override;
    std::shared_ptr<TextureSet> texture(const std::string& key) const override;
    void pushTexture(const std::string& key, std::shared_ptr<TextureSet> texture) override { textures[key] = texture; }
    void answer();  // those who had to wait

    std::map<std::string, std::shared_ptr<TextureSet>> textures;
    std::vector<std::string> asked;
    bool slow = false;  // nobody gets anything before answer()

private:
    std::vector<std::pair<std::string, Callback>> waiting_;
};

// An engine on a small screen of its own, with the software renderer as good as any.
struct Pictures : testing::Test {
    explicit Pictures(int width = 320, int height = 180);
    ~Pictures() override;

    // Draws a frame, so many milliseconds after the last one.
    void draw(double milliseconds = 20);

    MemoryTextures textures;
    Window window;
    BasicEngine3D engine;
};

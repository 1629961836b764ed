// Measures the processor time of 8,000 moving sprites, compared with the renderer of SDL.
#include "base/clock.h"
#include "engine/core/Engine3D.h"
#include "engine/core/TextureSet.h"
#include "engine/io/IO.h"
#include "engine/sprites/Image3D.h"
#include "platform/Window.h"

#include <benchmark/benchmark.h>
#include <SDL.h>

namespace {

constexpr int width = 1280, height = 720, size = 64;
constexpr int groupCount = 100, spritesInGroup = 80, sprites = groupCount * spritesInGroup;

// The coordinate of a sprite in a frame. All sprites move by a pixel in each frame.
double position(int sprite, int frame, int distance, int range) { return (sprite * distance + frame) % range; }

struct Scene {
    Window window{"bench", width, height};
    IO textures;
    BasicEngine3D engine{width, height};

    Scene() {
        for (int group = 0; group < groupCount; ++group) {
            Pixels white{size, size, std::string(size * size * 4, '\xff')};
            textures.pushTexture("texture" + std::to_string(group), std::make_shared<TextureSet>(std::move(white)));
        }
    }
    ~Scene() { buryDead(); }
    void draw() {
        CacheTimer::stamp(CacheTimer::time + 17);
        engine.update();
    }
};

// 100 groups with 80 sprites each. Both the groups and the sprites move. Each group has its own texture.
void MovingSprites(benchmark::State& state) {
    Scene scene;
    std::vector<Image3D*> images;
    std::vector<GameObject3D*> groups;
    for (int group = 0; group < groupCount; ++group) {
        groups.push_back(&scene.engine.rootmap.add<GameObject3D>());
        for (int i = 0; i < spritesInGroup; ++i) {
            images.push_back(&groups.back()->add<Image3D>(size, size, 1, 1));
            images.back()->loadImage("texture" + std::to_string(group));
        }
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (GameObject3D* group : groups) group->x(frame % 2);
        for (int i = 0; i < sprites; ++i) {
            images[i]->x(position(i, frame, 37, width));
            images[i]->y(-position(i, frame, 91, height));
        }
        scene.draw();
    }
    state.SetItemsProcessed(state.iterations() * sprites);
}
BENCHMARK(MovingSprites)->Unit(benchmark::kMicrosecond);

// Each sprite is the only child of a node, and only the nodes move. The characters in a scene are built like this.
void MovingEntities(benchmark::State& state) {
    Scene scene;
    std::vector<GameObject3D*> nodes;
    for (int i = 0; i < sprites; ++i) {
        nodes.push_back(&scene.engine.rootmap.add<GameObject3D>());
        nodes.back()->add<Image3D>(size, size, 1, 1).loadImage("texture" + std::to_string(i / spritesInGroup));
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < sprites; ++i)
            nodes[i]->setPosition(position(i, frame, 37, width), -position(i, frame, 91, height));
        scene.draw();
    }
    state.SetItemsProcessed(state.iterations() * sprites);
}
BENCHMARK(MovingEntities)->Unit(benchmark::kMicrosecond);

// Draws as many moving sprites as the benchmark MovingSprites, but with the renderer of SDL, to compare the processor
// time.
void SdlRenderer(benchmark::State& state) {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_Window* window = SDL_CreateWindow("bench", 0, 0, width, height, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, 0);
    std::vector<SDL_Texture*> textures;
    for (int i = 0; i < groupCount; ++i)
        textures.push_back(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, size, size));
    for (SDL_Texture* texture : textures) SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        SDL_RenderClear(renderer);
        for (int i = 0; i < sprites; ++i) {
            SDL_FRect target{float(position(i, frame, 37, width)), float(position(i, frame, 91, height)), size, size};
            SDL_RenderCopyF(renderer, textures[i / spritesInGroup], nullptr, &target);
        }
        SDL_RenderFlush(renderer);
    }
    state.SetItemsProcessed(state.iterations() * sprites);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
BENCHMARK(SdlRenderer)->Unit(benchmark::kMicrosecond);

// 40 windows with 49 parts each, none of which changes.
void StillScreen(benchmark::State& state) {
    Scene scene;
    for (int window = 0; window < 40; ++window) {
        auto& panel = scene.engine.newui2.add<GameObject3D>();
        for (int i = 0; i < 49; ++i) panel.add<GameObject3D>().x(i);
    }
    for (auto _ : state) scene.draw();
}
BENCHMARK(StillScreen)->Unit(benchmark::kMicrosecond);

}  // namespace

// What a sprite costs the processor, beside the renderer of SDL.
#include "base/clock.h"
#include "engine/core/Engine3D.h"
#include "engine/core/TextureSet.h"
#include "engine/io/IO.h"
#include "engine/sprites/Image3D.h"
#include "platform/Window.h"

#include <benchmark/benchmark.h>
#include <SDL.h>

namespace {

constexpr int width = 1280, height = 720, runs = 100, perRun = 80, sprites = runs * perRun, size = 64;

double place(int sprite, int frame, int step, int range) { return (sprite * step + frame) % range; }

struct Scene {
    Window window{"bench", width, height};
    IO textures;
    BasicEngine3D engine{width, height};

    Scene() {
        for (int run = 0; run < runs; ++run) {
            Pixels white{size, size, std::string(size * size * 4, '\xff')};
            textures.pushTexture("texture" + std::to_string(run), std::make_shared<TextureSet>(std::move(white)));
        }
    }
    ~Scene() { buryDead(); }
    void draw() {
        CacheTimer::stamp(CacheTimer::time + 17);
        engine.update();
    }
};

// 100 nodes that move, and 80 sprites in each that move as well. Each run has a texture of its own.
void MovingSprites(benchmark::State& state) {
    Scene scene;
    std::vector<Image3D*> images;
    std::vector<GameObject3D*> groups;
    for (int run = 0; run < runs; ++run) {
        groups.push_back(&scene.engine.rootmap.add<GameObject3D>());
        for (int i = 0; i < perRun; ++i) {
            images.push_back(&groups.back()->add<Image3D>(size, size, 1, 1));
            images.back()->loadImage("texture" + std::to_string(run));
        }
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (GameObject3D* group : groups) group->x(frame % 2);
        for (int i = 0; i < sprites; ++i) {
            images[i]->x(place(i, frame, 37, width));
            images[i]->y(-place(i, frame, 91, height));
        }
        scene.draw();
    }
    state.SetItemsProcessed(state.iterations() * sprites);
}
BENCHMARK(MovingSprites)->Unit(benchmark::kMicrosecond);

// Each sprite hangs in a node of its own, as the bodies of entities do, and only the node moves.
void MovingEntities(benchmark::State& state) {
    Scene scene;
    std::vector<GameObject3D*> nodes;
    for (int i = 0; i < sprites; ++i) {
        nodes.push_back(&scene.engine.rootmap.add<GameObject3D>());
        nodes.back()->add<Image3D>(size, size, 1, 1).loadImage("texture" + std::to_string(i / perRun));
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < sprites; ++i)
            nodes[i]->setPosition(place(i, frame, 37, width), -place(i, frame, 91, height));
        scene.draw();
    }
    state.SetItemsProcessed(state.iterations() * sprites);
}
BENCHMARK(MovingEntities)->Unit(benchmark::kMicrosecond);

void SdlRenderer(benchmark::State& state) {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_Window* window = SDL_CreateWindow("bench", 0, 0, width, height, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, 0);
    std::vector<SDL_Texture*> textures;
    for (int i = 0; i < runs; ++i)
        textures.push_back(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, size, size));
    for (SDL_Texture* texture : textures) SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        SDL_RenderClear(renderer);
        for (int i = 0; i < sprites; ++i) {
            SDL_FRect target{float(place(i, frame, 37, width)), float(place(i, frame, 91, height)), size, size};
            SDL_RenderCopyF(renderer, textures[i / perRun], nullptr, &target);
        }
        SDL_RenderFlush(renderer);
    }
    state.SetItemsProcessed(state.iterations() * sprites);
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
BENCHMARK(SdlRenderer)->Unit(benchmark::kMicrosecond);

// A screen full of windows on which nothing happens.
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

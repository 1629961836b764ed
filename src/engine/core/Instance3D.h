#pragma once
#include "base/callback.h"
#include "engine/core/BasicDoTransform3D.h"
#include "engine/core/GpuState.h"
#include "engine/core/Node3D.h"

class Camera3D;
class PassTarget;
class Quat;
class SpriteBatch;
class TextureSet;
struct Pixels;

// The scene together with everything that draws it. There is only one at a time, and it uses the drawing context of the
// window.
class Instance3D : public GpuState {
public:
    static inline Instance3D* current = nullptr;

    Instance3D(int width, int height);
    ~Instance3D();

    // Draws one frame. The player sees it after the next Window::present().
    void render();
    void resize(int width, int height);
    // Has to be called when the drawing context was lost and a new one was made. Textures, buffers and programs are
    // made again when they are drawn next.
    void restart();
    // Frees the GPU memory of textures that weren't drawn for `idle` milliseconds. They are loaded again when needed.
    void clearTexture(double idle);
    // Runs the callback at once, or after the frame if one is being drawn: a callback may change the tree of nodes.
    void afterDrawing(Callback callback);
    // Copies the last frame into `bitmap`. Works only until the window presents the frame.
    void drawToBitmapData(Pixels& bitmap) const;
    Pixels* drawBmd = nullptr;  // if set, each frame is copied into it

    const std::shared_ptr<Scene3D> root = make<Scene3D>();
    std::shared_ptr<Camera3D> camera;
    BasicDoTransform3D doTransform;
    const std::unique_ptr<SpriteBatch> pictures;

    // How many units of the camera one pixel of the window is wide and high.
    double cameraResizeScaleX = 1, cameraResizeScaleY = 1;
    // The resolution of the world, in pixels for each unit of the camera. If that is clearly less than the window has,
    // the world is drawn into a smaller render target first, which is then enlarged. That saves work for the GPU.
    double mapRttScale = 1;
    int newMapRttW = 0, newMapRttH = 0;  // the size that such a render target has
    bool isMapRtt = false;               // whether the world was drawn into a render target in the last frame

    std::vector<TextureSet*> textures;  // all textures that are on the GPU

private:
    void drawWorld();
    void drawInterface();
    void sweep();

    std::unique_ptr<Quat> rttNode_;               // draws a render target on the screen
    std::unique_ptr<PassTarget> mapRTT_, uiRTT_;  // the render targets of the world and of the interface
    std::vector<Callback> afterDrawing_;          // run when the frame is finished
    bool drawing_ = false;
    double sweepTime_ = 0;  // when unused textures were freed last
};

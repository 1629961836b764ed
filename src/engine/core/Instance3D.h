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

// The scene with all that draws it. There is one at a time, on the context of the window.
class Instance3D : public GpuState {
public:
    static inline Instance3D* current = nullptr;

    Instance3D(int width, int height);
    ~Instance3D();

    // Draws one frame. It isn't seen before the window presents it.
    void render();
    void resize(int width, int height);
    // The device has lost the context and has given another one: whatever is drawn makes itself again.
    void restart();
    // Releases what wasn't drawn for so many milliseconds. It comes back when it is drawn again.
    void clearTexture(double idle);
    // Calls at once, or when the frame that is being drawn is finished: listeners may change all that it draws.
    void afterDrawing(Callback callback);
    // What was drawn last, before the window presents it.
    void drawToBitmapData(Pixels& bitmap) const;
    Pixels* drawBmd = nullptr;  // gets it with each frame

    const std::shared_ptr<Scene3D> root = make<Scene3D>();
    std::shared_ptr<Camera3D> camera;
    BasicDoTransform3D doTransform;
    const std::unique_ptr<SpriteBatch> pictures;

    // Units of the camera for a pixel of the window.
    double cameraResizeScaleX = 1, cameraResizeScaleY = 1;
    // The world is drawn with so many pixels for a unit of the camera, where the window has clearly more.
    double mapRttScale = 1;
    int newMapRttW = 0, newMapRttH = 0;
    bool isMapRtt = false;  // whether it was so in the last frame

    std::vector<TextureSet*> textures;  // all on the GPU

private:
    void drawWorld();
    void drawInterface();
    void sweep();

    std::unique_ptr<Quat> rttNode_;
    std::unique_ptr<PassTarget> mapRTT_, uiRTT_;
    std::vector<Callback> later_;
    bool drawing_ = false;
    double sweepTime_ = 0;
};

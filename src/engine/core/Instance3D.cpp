#include "engine/core/Instance3D.h"

#include "base/clock.h"
#include "engine/core/Camera3D.h"
#include "engine/core/Engine3D.h"
#include "engine/core/PassTarget.h"
#include "engine/core/ProgramSet.h"
#include "engine/core/Quat.h"
#include "engine/core/SpriteBatch.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"

#include <GLES3/gl3.h>

namespace {

constexpr double idleTime = 30000;  // milliseconds after which an unused texture is freed
// The world is drawn into a smaller render target only if that has less than this share of the window's width and
// height.
constexpr double largestTargetShare = 0.95;

// Returns the render target, which is made anew if it has another size.
PassTarget& withSize(std::unique_ptr<PassTarget>& target, int width, int height) {
    if (!target || target->width != width || target->height != height) {
        target.reset();
        target = std::make_unique<PassTarget>(width, height);
    }
    return *target;
}

// Finds out whether there is a GPU. Runs for each new drawing context, because it may belong to another device.
void detectDevice() {
    const GLubyte* name = glGetString(GL_RENDERER);
    std::string device = name ? reinterpret_cast<const char*>(name) : "";
    Engine3D::isSoftware = false;
    for (std::string_view renderer : {"llvmpipe", "softpipe", "swrast", "SwiftShader"})
        if (device.find(renderer) != device.npos) Engine3D::isSoftware = true;
    SpriteBatch::maxTex = Engine3D::isSoftware ? 1 : 4;  // without a GPU, choosing among textures doubles the time
}

}  // namespace

Instance3D::Instance3D(int width, int height)
    : camera(make<EngineCamera3D>()), pictures(std::make_unique<SpriteBatch>()), rttNode_(std::make_unique<Quat>()) {
    current = this;
    detectDevice();
    camera->z(-100000);
    resize(width, height);
}

Instance3D::~Instance3D() = default;

void Instance3D::resize(int newWidth, int newHeight) {
    width = std::max(32, newWidth);
    height = std::max(32, newHeight);
    camera->resize(static_cast<int>(width * cameraResizeScaleX), static_cast<int>(height * cameraResizeScaleY));
}

void Instance3D::restart() {
    begin();
    detectDevice();
    textures.clear();
    mapRTT_.reset();
    uiRTT_.reset();
}

void Instance3D::render() {
    drawing_ = true;
    ProgramSet::frameUploadCounter = 0;
    TextureSet::frameBmdByteUploadCounter = 0;
    drawCounter = 0;
    drawTriangleCounter = 0;
    doTransform.doTransformCamera(*camera);
    doTransform.doTransform(*root);
    drawWorld();
    drawInterface();
    if (drawBmd) drawToBitmapData(*drawBmd);
    pictures->prepareProgram();
    bool hasUploadedTextures = TextureSet::frameBmdByteUploadCounter > 0;
    if (!hasUploadedTextures) ProgramSet::makeNext();  // uploads and a new program together would hold up the frame
    sweep();
    drawing_ = false;
    std::vector<Callback> callbacks = std::exchange(afterDrawing_, {});
    for (const Callback& callback : callbacks) callback();
}

// Draws the world into the window. If its colours have to change, or if it is drawn in a clearly lower resolution, it
// is drawn into a render target first.
void Instance3D::drawWorld() {
    newMapRttW = static_cast<int>(width * cameraResizeScaleX * mapRttScale);
    newMapRttH = static_cast<int>(height * cameraResizeScaleY * mapRttScale);
    const Matrix3D* colors = nullptr;  // null: the colours stay as they are
    if (Engine3D::COLOR_MAP) colors = &Engine3D::COLOR_MAP_MATRIX;
    if (Engine3D::GRAY) colors = &Engine3D::GRAY_MATRIX;
    bool isClearlySmaller = newMapRttW < largestTargetShare * width && newMapRttH < largestTargetShare * height;
    isMapRtt = colors || isClearlySmaller;
    const PassList& world = doTransform.passNodess[0];
    if (isMapRtt) {
        withSize(mapRTT_, newMapRttW, newMapRttH).select();
        clear(0, 0, 0, 0);
        world.draw();
    }
    setRenderToBackBuffer();
    clear(0, 0, 0, 0);
    if (isMapRtt) rttNode_->draw(*mapRTT_, colors);
    else world.draw();
}

void Instance3D::drawInterface() {
    const PassList& interface = doTransform.passNodess[1];
    if (!Engine3D::COLOR_UI) return interface.draw();
    withSize(uiRTT_, width, height).select();
    clear(0, 0, 0, 0);
    interface.draw();
    setRenderToBackBuffer();
    rttNode_->draw(*uiRTT_, &Engine3D::COLOR_UI_MATRIX);
}

void Instance3D::sweep() {
    if (sweepTime_ + idleTime < CacheTimer::time) clearTexture(idleTime);
}

void Instance3D::clearTexture(double idle) {
    sweepTime_ = CacheTimer::time;
    TextureSet::clearTexture(idle);
    if (Engine3D::io) Engine3D::io->sweep(idle);
    for (auto* target : {&mapRTT_, &uiRTT_})
        if (*target && CacheTimer::time - (*target)->usedTime > idle) target->reset();
}

void Instance3D::drawToBitmapData(Pixels& bitmap) const {
    size_t rowSize = Pixels::size(Pixels::RGBA, width, 1);
    std::string rowsFromBelow(rowSize * size_t(height), '\0');
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rowsFromBelow.data());
    bitmap = {width, height, {}};
    for (int y = height; y-- > 0;) bitmap.bytes.append(rowsFromBelow, size_t(y) * rowSize, rowSize);
    for (size_t i = 3; i < bitmap.bytes.size(); i += 4) bitmap.bytes[i] = '\xff';  // the screen has no alpha
}

void Instance3D::afterDrawing(Callback callback) {
    if (drawing_) afterDrawing_.push_back(std::move(callback));
    else callback();
}

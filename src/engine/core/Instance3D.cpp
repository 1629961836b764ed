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

constexpr double idleTime = 30000;

PassTarget& sized(std::unique_ptr<PassTarget>& target, int width, int height) {
    if (!target || target->width != width || target->height != height) {
        target.reset();
        target = std::make_unique<PassTarget>(width, height);
    }
    return *target;
}

// A device that was lost may come back as another one.
void askDevice() {
    const GLubyte* name = glGetString(GL_RENDERER);
    std::string device = name ? reinterpret_cast<const char*>(name) : "";
    Engine3D::isSoftware = false;
    for (std::string_view renderer : {"llvmpipe", "softpipe", "swrast", "SwiftShader"})
        if (device.find(renderer) != device.npos) Engine3D::isSoftware = true;
    SpriteBatch::maxTex = Engine3D::isSoftware ? 1 : 4;  // to choose among several takes it twice as long
}

}  // namespace

Instance3D::Instance3D(int width, int height)
    : camera(make<EngineCamera3D>()), pictures(std::make_unique<SpriteBatch>()), rttNode_(std::make_unique<Quat>()) {
    current = this;
    askDevice();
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
    askDevice();
    textures.clear();
    mapRTT_.reset();
    uiRTT_.reset();
}

void Instance3D::render() {
    drawing_ = true;
    ProgramSet::frameUploadCounter = TextureSet::frameBmdByteUploadCounter = 0;
    drawCounter = drawTriangleCounter = 0;
    doTransform.doTransformCamera(*camera);
    doTransform.doTransform(*root);
    drawWorld();
    drawInterface();
    if (drawBmd) drawToBitmapData(*drawBmd);
    pictures->prepareProgram();
    if (!TextureSet::frameBmdByteUploadCounter) ProgramSet::makeNext();  // else this frame has enough to do
    sweep();
    drawing_ = false;
    for (const Callback& callback : std::exchange(later_, {})) callback();
}

void Instance3D::drawWorld() {
    newMapRttW = static_cast<int>(width * cameraResizeScaleX * mapRttScale);
    newMapRttH = static_cast<int>(height * cameraResizeScaleY * mapRttScale);
    const Matrix3D* colors = Engine3D::GRAY        ? &Engine3D::GRAY_MATRIX
                             : Engine3D::COLOR_MAP ? &Engine3D::COLOR_MAP_MATRIX
                                                   : nullptr;
    isMapRtt = colors || (newMapRttW < 0.95 * width && newMapRttH < 0.95 * height);
    const PassList& world = doTransform.passNodess[0];
    if (isMapRtt) {
        sized(mapRTT_, newMapRttW, newMapRttH).select();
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
    sized(uiRTT_, width, height).select();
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
    size_t row = Pixels::size(Pixels::RGBA, width, 1);
    std::string fromBelow(row * size_t(height), '\0');
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, fromBelow.data());
    bitmap = {width, height, {}};
    for (int y = height; y-- > 0;) bitmap.bytes.append(fromBelow, size_t(y) * row, row);
    for (size_t i = 3; i < bitmap.bytes.size(); i += 4) bitmap.bytes[i] = '\xff';  // the screen has no alpha
}

void Instance3D::afterDrawing(Callback callback) {
    if (drawing_) later_.push_back(std::move(callback));
    else callback();
}

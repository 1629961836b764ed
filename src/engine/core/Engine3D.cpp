#include "engine/core/Engine3D.h"

#include "base/clock.h"
#include "base/Log.h"
#include "engine/core/FirstPersonCtrl.h"
#include "engine/core/MaterialBase.h"
#include "engine/core/Quat.h"
#include "engine/sprites/Lights2D.h"
#include "engine/sprites/LowHPEffect.h"

#include <GLES3/gl3.h>

Matrix3D Engine3D::GRAY_MATRIX = Quat::getColorMatrixFilter(0, 127, 0, 0);
Matrix3D Engine3D::COLOR_MAP_MATRIX = Quat::getColorMatrixFilter(0, 127.5, 0, 0);
Matrix3D Engine3D::COLOR_UI_MATRIX = Quat::getColorMatrixFilter(0, 127, 100, 1);

namespace {

// The ground is tilted by this angle in degrees, so that lengths along y look half as long.
constexpr double tilt = 60;
// Shadows are switched on or off only after this many frames in a row in which the number of nodes called for it.
constexpr int shadowFrames = 300;

// Stands between two layers and draws nothing. It separates their nodes, so that they aren't drawn in one batch.
struct SplitNode : Node3D {
    SplitNode() {
        static MaterialBase nothing;
        material = &nothing;
    }
};

}  // namespace

BasicEngine3D::BasicEngine3D(int width, int height)
    : instance(width, height), light2d(make<Lights2D>()), lowHpEffect(make<LowHPEffect>()) {
    current = this;
    for (Layer* layer : layers) {
        bool isFlipped = layer == &newui || layer == &newui2;  // in these layers y grows downwards
        if (isFlipped) {
            instance.root->add<SplitNode>();
            layer->node->scaleY(-1);
        }
        instance.root->add(layer->node);
    }
    tiltGround(tilt);
    addOverlays();
}

void BasicEngine3D::tiltGround(double degrees) {
    for (Layer* layer : {&eff3d0, &root3d, &eff3d, &screen}) layer->node->rotationX(degrees);
}

void BasicEngine3D::cameraType(int type) {
    bool isGameCamera = type == 0;
    if (isGameCamera) {
        instance.camera = make<EngineCamera3D>();
        instance.camera->z(-100000);
        fp = nullptr;
        tiltGround(tilt);
    } else {
        instance.camera = make<PerspectiveCamera3D>();
        instance.camera->z(-1000);
        fp = make<FirstPersonCtrl>(*instance.camera);
        tiltGround(90);
    }
    instance.resize(instance.width, instance.height);  // sets the projection of the new camera
}

void BasicEngine3D::addLayer(Layer& layer) {
    layers.push_back(&layer);
    instance.root->add(layer.node);
}

void BasicEngine3D::removeLayer(Layer& layer) {
    std::erase(layers, &layer);
    layer.dispose();
}

bool Engine3D::checkDriver() {
    if (!isSoftware) return true;
    if (onUnavailable.alive()) {
        onUnavailable();
        return false;
    }
    std::string driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    Log::alert("您的显卡驱动太旧，请更新显卡驱动\n" + driver);
    return false;
}

void BasicEngine3D::addOverlays() {
    screen.add(light2d);
    screen.add(lowHpEffect);
}

void BasicEngine3D::update() {
    for (Layer* layer : layers) layer->update(CacheTimer::time);
    switchShadows();
    instance.render();
}

// Switches shadows off while the world has too many nodes, and on again afterwards.
void BasicEngine3D::switchShadows() {
    if (isSoftware) {
        SHADOWABLE = false;
        return;
    }
    const PassList& world = instance.doTransform.passNodess[0];
    bool wanted = world.nodes().size() < maxNumShadow();
    if (wanted == SHADOWABLE) {
        SHADOWABLECounter = 0;
        return;
    }
    ++SHADOWABLECounter;
    if (SHADOWABLECounter <= shadowFrames) return;
    SHADOWABLECounter = 0;
    SHADOWABLE = wanted;
}

void BasicEngine3D::dispose() {
    for (Layer* layer : layers) layer->dispose();
    lowHpEffect->visible(false);  // the player has left the session in which his life was low
    std::vector<std::shared_ptr<Light2D>> lights = light2d->lights();  // a copy, because removeLight() changes the list
    for (const auto& light : lights) light2d->removeLight(*light);
    addOverlays();  // they were removed with the other objects of their layer
    constexpr double evenIfJustDrawn = -1;
    instance.clearTexture(evenIfJustDrawn);
}

#include "engine/core/Engine3D.h"

#include "base/clock.h"
#include "engine/core/MaterialBase.h"
#include "engine/core/Quat.h"
#include "engine/sprites/Lights2D.h"
#include "engine/sprites/LowHPEffect.h"

Matrix3D Engine3D::GRAY_MATRIX = Quat::getColorMatrixFilter(0, 127, 0, 0);
Matrix3D Engine3D::COLOR_MAP_MATRIX = Quat::getColorMatrixFilter(0, 127.5, 0, 0);
Matrix3D Engine3D::COLOR_UI_MATRIX = Quat::getColorMatrixFilter(0, 127, 100, 1);

namespace {

// The ground lies under the camera at this angle, so that two units of it look like one.
constexpr double tilt = 60;
// So many frames have to agree before shadows go or come back.
constexpr int shadowFrames = 300;

// Between layers, so that no batch spans both.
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
        if (layer == &newui || layer == &newui2) {
            instance.root->add<SplitNode>();
            layer->node->scaleY(-1);
        }
        instance.root->add(layer->node);
    }
    for (Layer* layer : {&eff3d0, &root3d, &eff3d, &screen}) layer->node->rotationX(tilt);
    addOverlays();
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

void BasicEngine3D::switchShadows() {
    bool wanted = instance.doTransform.passNodess[0].nodes().size() < maxNumShadow();
    if (isSoftware) SHADOWABLE = false;
    else if (wanted == SHADOWABLE) SHADOWABLECounter = 0;
    else if (++SHADOWABLECounter > shadowFrames) SHADOWABLECounter = 0, SHADOWABLE = wanted;
}

void BasicEngine3D::dispose() {
    for (Layer* layer : layers) layer->dispose();
    lowHpEffect->visible(false);  // whoever was about to die has left
    addOverlays();
    instance.clearTexture(-1);
}

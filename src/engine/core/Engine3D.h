#pragma once
#include "engine/core/Instance3D.h"
#include "engine/core/Layer.h"
#include "engine/core/OS.h"

class FirstPersonCtrl;
class Lights2D;
class LowHPEffect;
class TextureIO;

// What the whole engine shares.
struct Engine3D {
    static constexpr const char* version = "2020/10/23_21:16:02";
    static inline TextureIO* io = nullptr;  // loads the textures of sprites

    // The world in grey, while the player is dead; the world or the interface in other colours.
    static inline bool GRAY = false, COLOR_MAP = false, COLOR_UI = false;
    static Matrix3D GRAY_MATRIX, COLOR_MAP_MATRIX, COLOR_UI_MATRIX;

    static inline bool isSoftware = false;  // without a GPU, shadows and lights would cost too much
    static inline bool SHADOWABLE = true;   // sprites throw shadows in this frame
    // As long as the world has fewer things to draw.
    static size_t maxNumShadow() { return OS::isAndroid ? 200 : 500; }

    // Nothing of ours asks: false, and a text for the player or a call in its place, when all is drawn without a GPU.
    static bool checkDriver();
    static inline Callback onUnavailable;
};

// The picture of the game: a fixed stack of layers, from the ground of the map up to the interface.
class BasicEngine3D : public Engine3D {
public:
    static inline BasicEngine3D* current = nullptr;

    // On the drawing context of a window of this size.
    BasicEngine3D(int width, int height);

    // One frame: moves all objects and draws them.
    void update();
    // Nothing of ours calls the next three. A layer over all others.
    void addLayer(Layer& layer);
    // With all that is on it.
    void removeLayer(Layer& layer);
    // 0 is the game's; any other one a developer flies himself, once the keys and the mouse are led to `fp`:
    //   App::addStageEvent(Input::KeyDown, engine.fp->then(&FirstPersonCtrl::handle))
    void cameraType(int type);
    std::shared_ptr<FirstPersonCtrl> fp;

    // Empties all layers and frees what was drawn. The layers stay, for the next session.
    void dispose();

    Instance3D instance;
    Layer rootbg, rootmap;        // behind the ground; the ground, scrolled by moving the layer
    Layer eff3d0, root3d, eff3d;  // entities with the effects below and above them, on the tilted ground
    Layer screen;                 // over the whole world, not scrolled
    Layer ui, top3d;              // effects that stick to the screen; name plates
    Layer newui, newui2;          // y grows downwards: bars of the entities, and the whole interface

    const std::shared_ptr<Lights2D> light2d;
    const std::shared_ptr<LowHPEffect> lowHpEffect;

    std::vector<Layer*> layers{&rootbg, &rootmap, &eff3d0, &root3d, &eff3d, &screen, &ui, &top3d, &newui, &newui2};

private:
    void addOverlays();
    void tiltGround(double degrees);
    void switchShadows();

    int SHADOWABLECounter = 0;
};

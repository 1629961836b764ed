#pragma once
#include "engine/core/Instance3D.h"
#include "engine/core/Layer.h"
#include "engine/core/OS.h"

class FirstPersonCtrl;
class Lights2D;
class LowHPEffect;
class TextureIO;

// Settings that hold for the whole engine.
struct Engine3D {
    static constexpr const char* version = "2020/10/23_21:16:02";
    static inline TextureIO* io = nullptr;  // loads the textures of sprites

    // Each of these switches a colour filter on. GRAY shows the world in grey while the player is dead, COLOR_MAP gives
    // the world other colours, and COLOR_UI the interface. The matrices below say how the colours change.
    static inline bool GRAY = false, COLOR_MAP = false, COLOR_UI = false;
    static Matrix3D GRAY_MATRIX, COLOR_MAP_MATRIX, COLOR_UI_MATRIX;

    // Whether the processor draws everything because there is no GPU. Shadows and lights are then left out.
    static inline bool isSoftware = false;
    static inline bool SHADOWABLE = true;  // whether sprites throw shadows in this frame
    // Shadows are switched off while the world has more nodes to draw than this.
    static size_t maxNumShadow() { return OS::isAndroid ? 200 : 500; }

    // Returns whether the device has a GPU. If it has none, `onUnavailable` is called, or a message tells the player to
    // update his driver when `onUnavailable` isn't set. The game itself doesn't call this function.
    static bool checkDriver();
    static inline Callback onUnavailable;
};

// Everything that the game shows: a fixed stack of layers, from the ground of the map up to the interface.
class BasicEngine3D : public Engine3D {
public:
    static inline BasicEngine3D* current = nullptr;

    // Has to be called when the window's drawing context exists. The size is that of the window in pixels.
    BasicEngine3D(int width, int height);

    // Updates all objects and draws one frame.
    void update();
    // Adds a layer over all others. The game itself doesn't call addLayer, removeLayer and cameraType.
    void addLayer(Layer& layer);
    // Removes a layer together with the objects on it.
    void removeLayer(Layer& layer);
    // Type 0 is the camera that the game is played with. Any other type is a camera that developers fly through the
    // scene. It moves once the events of keys and mouse are sent to `fp`:
    //   App::addStageEvent(Input::KeyDown, engine.fp->then(&FirstPersonCtrl::handle))
    void cameraType(int type);
    std::shared_ptr<FirstPersonCtrl> fp;

    // Removes all objects from the layers and frees their textures. The layers stay for the next session.
    void dispose();

    Instance3D instance;
    // The layers from the lowest to the topmost.
    Layer rootbg;         // what is seen behind the ground
    Layer rootmap;        // the ground; the map is scrolled by moving this layer
    Layer eff3d0;         // effects below the entities
    Layer root3d;         // the entities
    Layer eff3d;          // effects above the entities
    Layer screen;         // what covers the whole world and isn't scrolled, such as the darkness
    Layer ui;             // effects that stay at their place on the screen
    Layer top3d;          // name plates
    Layer newui, newui2;  // bars of the entities; the whole interface. In both, y grows downwards

    const std::shared_ptr<Lights2D> light2d;
    const std::shared_ptr<LowHPEffect> lowHpEffect;

    std::vector<Layer*> layers{&rootbg, &rootmap, &eff3d0, &root3d, &eff3d, &screen, &ui, &top3d, &newui, &newui2};

private:
    void addOverlays();
    void tiltGround(double degrees);
    void switchShadows();

    int SHADOWABLECounter = 0;  // for how many frames in a row SHADOWABLE should have had the other value
};

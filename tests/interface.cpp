/*
 * Builds the interface on a drawing window and moves it forward one frame at a time. Input goes
 * into the queue of the window, and the next frame hands it to UI3D before timers, drawing and
 * engine run. The larger gestures are made of press, move and release, so each takes several
 * frames.
 */
#include "interface.h"

#include "base/clock.h"
#include "base/files.h"
#include "base/timers.h"
#include "clone.h"
#include "skins.h"
#include "velm/UIMouseMgr.h"
#include "velm/ViewBuilder.h"

namespace {

// Adds the layouts in tests/gallery, which only the tests use. The game reads its own layouts from a pack.
void readLayouts() {
    std::string folder = inSources("tests/gallery/");
    for (const std::string& file : listFolder(folder))
        if (file.ends_with(".xml")) Layouts::add("test/" + file, *readFile(folder + file));
}

}  // namespace

// `screen` is declared before `dialogs`, so setUp() has created the root by the time UI3D::main()
// is used here.
Interface::Interface(int width, int height)
    : Pictures(width, height), screen(setUp()), dialogs(UI3D::main().add<DialogManager>()) {
    UI3D::main().add<TipManager>();
}

UIBase3D& Interface::setUp() {
    addSkins();
    readLayouts();
    resize(engine.instance.width, engine.instance.height);
    UI3D::initRoot(engine.newui2, window);
    return UI3D::wrapperMainui();
}

void Interface::resize(int width, int height) {
    StageObj::changeStage(width, height);
    // Read after changeStage(), which gets the new size. For example, 640 units across 1280 pixels
    // give 0.5.
    double unitsPerPixel = StageObj::mobileWidth / StageObj::screenResolutionX;
    engine.instance.cameraResizeScaleX = engine.instance.cameraResizeScaleY = unitsPerPixel;
    engine.instance.resize(width, height);
    UI3D::resize();
}

Interface::~Interface() {
    UI3D::dispose();
    TimerManager::dispose();
    RenderManager::dispose();
}

void Interface::frame(int count) {
    for (; count > 0; --count) {
        // Time advances by a sixtieth of a second per frame, however long the frame really takes.
        CacheTimer::stamp(CacheTimer::time + 1000.0 / 60);
        for (const Input& input : window.poll()) UI3D::handle(input);
        TimerManager::pass();
        RenderManager::renderAll();
        engine.update();
        buryDead();
    }
}

void Interface::press(double x, double y, int finger) { happen({Input::Press, finger, float(x), float(y)}); }
void Interface::move(double x, double y, int finger) { happen({Input::Move, finger, float(x), float(y)}); }
void Interface::release(double x, double y, int finger) { happen({Input::Release, finger, float(x), float(y)}); }

void Interface::happen(const Input& input) {
    window.happen(input);
    frame();
}

void Interface::tap(double x, double y) {
    constexpr int finger = 1, halfASecond = 30;
    press(x, y);
    // Asked between the two calls, when the frame in press() has already handled the press.
    bool isAccepted = UIMouseMgr::isTap(finger);  // false if a component has just appeared there
    release(x, y);
    if (!isAccepted) {
        frame(halfASecond);
        press(x, y);
        release(x, y);
    }
}

void Interface::tap(const UIBase3D& part) {
    DevicePoint middle = part.devicePlace(part.width() / 2, part.height() / 2);
    tap(middle.x, middle.y);
}

void Interface::type(const std::string& text) { happen({.kind = Input::Text, .text = text}); }

void Interface::key(Key key, bool shift, bool control) {
    happen({.kind = Input::KeyDown, .key = key, .shift = shift, .control = control});
}

void Interface::drag(DevicePoint from, DevicePoint to, int steps) {
    press(from.x, from.y);
    // From 0 to 100 in 10 steps this visits 10, 20 and so on, and ends exactly on 100.
    for (int i = 1; i <= steps; ++i) move(from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps);
    release(to.x, to.y);
}

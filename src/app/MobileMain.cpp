/*
 * Starts the application, runs its frames and shuts it down. The configuration is loaded while the
 * window's title is computed, and the engine then takes its size from the finished window. A frame
 * handles the input first, then tasks, timers and windows, and draws at the end. While a session
 * is starting, the middle part is left out, but input and drawing go on.
 */
#include "app/MobileMain.h"

#include "app/WebMain.h"
#include "base/clock.h"
#include "base/report.h"
#include "base/tasks.h"
#include "base/timers.h"
#include "config/AIRUtils.h"
#include "config/Config.h"
#include "config/MobileConfig.h"
#include "engine/core/OS.h"
#include "platform/Application.h"
#include "platform/ChannelSdk.h"
#include "platform/Device.h"
#include "platform/Folders.h"
#include "platform/KeyValueStore.h"
#include "velm/App.h"
#include "velm/RenderManager.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"

namespace {

// Loads the configuration, which must be there before the window is created. Returns the window's title.
const std::string& prepare(const Value& launchParameters) {
    Folders::find(launchParameters.s("package"), launchParameters.s("storage"));
    if (std::string account = launchParameters.s("channel"); !account.empty()) {
        Application::modules = {"channel"};
        ChannelSdk::setAccount(account);
    }
    AIRUtils::initOpath();
    MobileConfig::load(launchParameters);
    AIRUtils::domain = KeyValueStore::get("__domain").s("value");
    Config::isJingJianBan = false;
    Config::isVostra = true;
    OS::isIphone = launchParameters.b("iphone");
    Application::inBackground = false;
    return Application::name;
}

}  // namespace

Value readLaunchParameters(int count, char** arguments) {
    Value parameters = Value::object();
    // With a count of 0 the range is empty. Without min() it would begin behind its end.
    Config::invokeArguments.assign(arguments + std::min(count, 1), arguments + count);
    for (int i = 1; i < count; ++i) {
        std::string_view argument = arguments[i];
        size_t equals = argument.find('=');
        bool hasValue = equals != argument.npos;
        // Splits at the first equals sign: "width=800" sets width to "800", "a=b=c" sets a to
        // "b=c", and a bare "iphone" becomes "true".
        parameters.set(argument.substr(0, equals), hasValue ? argument.substr(equals + 1) : std::string_view("true"));
    }
    return parameters;
}

// The engine reads the window's size, so the window must be declared before it in the class.
MobileMain::MobileMain(const Value& parameters)
    : window(prepare(parameters), parameters.i("width", 1280), parameters.i("height", 720)),
      engine(window.width(), window.height()) {
    engine.instance.mapRttScale = 1.25;
    // The configured sizes begin with the largest. The first one that fits on the display is used.
    for (const Value& size : MobileConfig::config["wh"].items())
        if (window.center(size[0].i(), size[1].i())) break;
    measure();
    UI3D::initRoot(engine.newui2, window);
    web = make<WebMain>(*this, parameters);
}

MobileMain::~MobileMain() {
    // The session goes first, while the window and the engine still exist. As members they are
    // destroyed only after this body.
    web.reset();
    buryDead();
    Task::stop();
}

bool MobileMain::frame(double milliseconds) {
    CacheTimer::stamp(milliseconds);
    bool isWindowOpen = true;
    guarded("frame", [&] {
        // The &= doesn't cut the evaluation short, so inputs after a Quit are still handled, and
        // the result stays false.
        for (const Input& input : window.poll()) isWindowOpen &= handle(input);
        bool isSessionStarting = web->continueSessionStart();
        if (!isSessionStarting) {
            Device::poll();
            Task::poll();
            io.update();
            TimerManager::pass();
            RenderManager::renderAll();
        }
        draw();
        buryDead();
        // Comes last, so that a reset requested by an input or a timer happens when their handlers
        // have returned.
        web->resetIfRequested();
    });
    return isWindowOpen && !Application::exiting;
}

// If the device has taken away the graphics context and doesn't give a new one yet, nothing is drawn.
void MobileMain::draw() {
    if (window.isContextLost()) {
        if (!window.renewContext()) return;
        // What was created in the lost context doesn't exist in the new one, so the engine has to
        // restart before it draws.
        engine.instance.restart();
    }
    engine.update();
    window.present();
}

// Returns false if the player has closed the window.
bool MobileMain::handle(const Input& input) {
    if (input.kind == Input::Resize) measure();
    // The condition is needed because any other input, such as a resize, would otherwise clear the
    // flag.
    if (input.kind == Input::Background || input.kind == Input::Foreground)
        Application::inBackground = input.kind == Input::Background;
    if (input.kind == Input::Foreground || input.kind == Input::Activate) TimerManager::activate();
    // The windows get the input first, and the stage is told only if they return false.
    if (!UI3D::handle(input)) App::tellStage(input);
    return input.kind != Input::Quit;
}

void MobileMain::measure() {
    // Must come before the divisions below, which use the sizes in StageObj.
    StageObj::changeStage(window.width(), window.height());
    engine.instance.cameraResizeScaleX = StageObj::mobileWidth / StageObj::screenResolutionX;
    engine.instance.cameraResizeScaleY = StageObj::mobileHeight / StageObj::screenResolutionY;
    engine.instance.resize(window.width(), window.height());
    UI3D::resize();
}

/*
 * Builds the three layers of the interface, passes input on to listeners by its kind, and turns
 * the names of pictures into addresses. The layers exist from init() to dispose(); the listeners
 * are kept apart from them, in a static array.
 */
#include "velm/App.h"

#include "base/text.h"
#include "base/value.h"
#include "config/Config.h"
#include "engine/io/UiPack.h"
#include "engine/io/Version.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/LoaderManager.h"
#include "velm/RenderManager.h"
#include "velm/StageObj.h"
#include "velm/TipManager.h"
#include "velm/UI3D.h"
#include "velm/ViewBuilder.h"

namespace {

std::shared_ptr<UIBase3D> bottom;
// Quit has to remain the last kind, since the array's size is derived from it and the kind is the
// index.
Listeners stage[Input::Quit + 1];  // for addStageEvent(), by the kind of input

}  // namespace

void App::init(const Value& launchParameters) {
    // Comes first, because the path of the layouts is read from Config below.
    Config::apply(launchParameters);
    bottom = make<UIBase3D>();
    dialog = make<DialogManager>();
    tip = make<TipManager>();
    addChild(bottom);
    addChild(dialog);
    addChild(tip);
    if (Config::uiPath.empty()) return;
    auto loaded = bottom->then([](const std::string& pack) {
        if (auto layouts = readLayoutPack(pack)) Layouts::xmlMap(*std::move(layouts));
    });
    LoaderManager::load(Config::uiPath, LoaderManager::TXT, loaded);
}

void App::dispose() {
    UI3D::main().removeAllChild();
    RenderManager::dispose();
    dialog.reset();
    tip.reset();
    bottom.reset();
    // The array outlives the layers. Without this call the old listeners would still be called
    // after the next init().
    removeAllStageListener();
}

UIBase3D& App::getBottom() { return *bottom; }

void App::addChild(std::shared_ptr<Node3D> node, bool atBottom) {
    if (atBottom) UI3D::main().addChildAt(std::move(node), 0);
    else UI3D::main().addChild(std::move(node));
}

void App::centerView(UIBase3D& view) {
    view.x((StageObj::startWidth - view.width()) / 2);
    view.y((StageObj::startHeight - view.height()) / 2);
}

void App::upDateBgsize(Image& picture) {
    // The larger ratio covers both directions. A picture of 1000 x 500 on a display of 1200 x 800
    // has the ratios 1.2 and 1.6; it becomes 1600 x 800 and overhangs by 200 on the left and on
    // the right.
    double scale = std::max(StageObj::startWidth / picture.imageWidth(), StageObj::startHeight / picture.imageHeight());
    double width = picture.imageWidth() * scale, height = picture.imageHeight() * scale;
    picture.setSize(width, height);
    // The view has the canvas's design size, and is centered itself.
    picture.setPosition((StageObj::initWidth - width) / 2, (StageObj::initHeight - height) / 2);
}

void App::addStageEvent(Input::Kind kind, Callback listener) { stage[kind].add(std::move(listener)); }

void App::removeAllStageListener() {
    for (Listeners& listeners : stage) listeners.clear();
}

void App::tellStage(const Input& input) { stage[input.kind].send("listener of the stage", input); }

// The rate is at least one frame per second, or the game would stand still.
void App::changeframeRate(int rate) { Config::GAME_FPS = std::max(rate, 1); }

// "png.denglu.clip_dengdai" becomes "png/denglu/clip_dengdai.jpg" below the resource root.
static std::string addressOf(const std::string& pictureName) {
    std::vector<std::string_view> parts = split(pictureName, '.');
    if (parts[0] == "jpg") parts[0] = "png";
    // Comes after the line above, so that names with jpg also get the configured folder.
    if (parts[0] == "png" && !Config::pngPathName.empty()) parts[0] = Config::pngPathName;
    // resPath has to bring its own slash at the end, since none is added here.
    std::string address = Config::resPath;
    for (std::string_view part : parts) address.append(part).append("/");
    address.pop_back();
    return address + ".jpg";
}

std::string App::getResPath(const std::string& name, bool filter) {
    bool isAddress = name.find('/') != name.npos;
    std::string address = isAddress ? name : addressOf(name);
    return filter ? Version::add(address) : address;
}

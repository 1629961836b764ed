#include "kit.h"

#include "base/amf.h"
#include "base/compress.h"
#include "base/tasks.h"
#include "clone.h"
#include "config/AIRUtils.h"
#include "config/ServerConfig.h"
#include "engine/io/ATF.h"
#include "engine/io/ReadObj.h"
#include "engine/io/UiPack.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UrlManager.h"
#include "login/GateNet.h"
#include "velm/PackMgr.h"
#include "velm/ViewBuilder.h"

namespace {

std::string onlyThese(const std::string& file, std::initializer_list<std::string_view> tables) {
    Value all = readAmf(*inflate(file, Deflate::Raw)).value(), some = Value::object();
    for (std::string_view name : tables) some.set(std::string(name), all[name]);
    return writeAmf(some);
}

}  // namespace

Kit::Kit(int width, int height, std::initializer_list<std::string_view> tables) : Interface(width, height) {
    Folders::find(inBuild("package"), root + "/storage");
    ServerConfig::res = ServerConfig::icon = ServerConfig::player = "http://127.0.0.1/";
    UrlManager::init();
    PackMgr::init();
    PackMgr::addPack(readUiPack(readFile(inBuild("package/assets/ui_android.dat")).value()).value());
    PackMgr::addUnPack(readUnpackList(readFile(inBuild("package/assets/unpack/unpack.json")).value()).value(),
                       UrlManager::deviceFolder());
    LayoutPack layouts = readLayoutPack(readFile(inBuild("package/assets/ui_xml.dat")).value()).value();
    for (const auto& [path, document] : layouts) Layouts::add(path, document);
    std::string data = readFile(inBuild("package/assets/config/res.dat")).value();
    Definitions::onResCompleteHandlerOBJ(tables.size() ? onlyThese(data, tables) : data);
    ErrorUtil::langs = {};
    ErrorUtil::init(readFile(inBuild("package/assets/config/error.dat")).value());
    ConnectionManager::setManager(make<GateNet>());  // as after a login; what is sent goes nowhere
    game = std::make_unique<Session>();
}

Kit::~Kit() {
    UI3D::dispose();
    game.reset();
    ConnectionManager::dispose();
    buryDead();
}

void Kit::frame(int count) {
    for (; count > 0; --count) {
        Task::settle();
        Task::poll();
        io.update();
        Interface::frame();
    }
}

void Kit::keepPicture(const std::string& name) { writePicture(inBuild("pictures/") + name + ".png", drawnPixels()); }

void Kit::addRows(const char* table, const char* rows) {
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{table, parseJson(rows).value()}})));
}

void Kit::addAnimation(const std::string& category, const std::string& name, int frames, int action, int directions) {
    constexpr int size = 32;
    Pixels texture{size * frames, size, {}};
    for (int i = 0; i < size * size * frames; ++i)
        texture.bytes += i / size % 2 ? "\xff\xff\xff\xff" : "\x20\xff\x20\xff";
    Value all = Value::list();
    for (int i = 0; i < frames; ++i)
        all.push(Value::object(
            {{"n", std::to_string(i * directions / frames) + "_"}, {"x", i * size}, {"w", size}, {"h", size}}));
    Value info = Value::object({{"w", size}, {"h", size}, {"tw", texture.width}, {"th", size}});
    info.set("tex", Value::bytes(writeATF(texture)));
    std::string url = UrlManager::getURL(category, name, action);
    writeFile(AIRUtils::appStoResolvePath(url.substr(url.find("assets/"))),
              writeOBJ(Value::object({{"info", info}, {"ts", all}})));
}

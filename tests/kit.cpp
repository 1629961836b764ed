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

// Returns a copy of the file with the game's tables that contains only some of them.
std::string withOnly(const std::string& file, std::initializer_list<std::string_view> tables) {
    Value all = readAmf(*inflate(file, Deflate::Raw)).value(), selected = Value::object();
    for (std::string_view name : tables) selected.set(std::string(name), all[name]);
    return writeAmf(selected);
}

}  // namespace

Kit::Kit(int width, int height, std::initializer_list<std::string_view> tables) : Interface(width, height) {
    Folders::find(inBuild("package"), root + "/storage");
    ServerConfig::res = ServerConfig::icon = ServerConfig::player = "http://127.0.0.1/";
    UrlManager::init();

    // Pictures and layouts of the interface.
    PackMgr::init();
    PackMgr::addPack(readUiPack(readFile(inBuild("package/assets/ui_android.dat")).value()).value());
    PackMgr::addUnPack(readUnpackList(readFile(inBuild("package/assets/unpack/unpack.json")).value()).value(),
                       UrlManager::deviceFolder());
    LayoutPack layouts = readLayoutPack(readFile(inBuild("package/assets/ui_xml.dat")).value()).value();
    for (const auto& [path, document] : layouts) Layouts::add(path, document);

    // Tables and texts.
    std::string data = readFile(inBuild("package/assets/config/res.dat")).value();
    Definitions::onResCompleteHandlerOBJ(tables.size() ? withOnly(data, tables) : data);
    ErrorUtil::langs = {};
    ErrorUtil::init(readFile(inBuild("package/assets/config/error.dat")).value());

    ConnectionManager::setManager(make<GateNet>());  // not connected, so commands of the game are lost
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
    const std::string white = "\xff\xff\xff\xff", green = "\x20\xff\x20\xff";
    // The frames lie side by side. In each of them every row of pixels is either green or white.
    Pixels texture{size * frames, size, {}};
    for (int i = 0; i < size * size * frames; ++i) {
        bool isWhiteRow = i / size % 2;
        texture.bytes += isWhiteRow ? white : green;
    }
    // The name of a frame begins with the number of its direction.
    Value frameList = Value::list();
    for (int i = 0; i < frames; ++i) {
        std::string frameName = std::to_string(i * directions / frames) + "_";
        frameList.push(Value::object({{"n", frameName}, {"x", i * size}, {"w", size}, {"h", size}}));
    }
    // The size of a frame (w, h) and that of the whole texture (tw, th).
    Value info = Value::object({{"w", size}, {"h", size}, {"tw", texture.width}, {"th", size}});
    info.set("tex", Value::bytes(writeATF(texture)));
    std::string url = UrlManager::getURL(category, name, action);
    writeFile(AIRUtils::appStoResolvePath(url.substr(url.find("assets/"))),
              writeOBJ(Value::object({{"info", info}, {"ts", frameList}})));
}

// What developers ask about the client, and how they test what its picture costs.
#include "app/developers/Stats.h"
#include "base/Log.h"
#include "base/random.h"
#include "config/GlobalConfig.h"
#include "config/MobileConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/core/Quat.h"
#include "engine/core/SpriteBatch.h"
#include "engine/core/TextureIO.h"
#include "engine/core/TextureSet.h"
#include "engine/io/jpeg.h"
#include "engine/sprites/Image3D.h"
#include "engine/text/CharSet.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "login/events.h"
#include "login/TamselUtil.h"
#include "platform/DeviceUtils.h"
#include "screens/alerts/alerts.h"
#include "screens/GMControl.h"
#include "velm/App.h"
#include "world/notices/events.h"

#include <malloc.h>

namespace {

std::string truth(bool on) { return on ? "true" : "false"; }

const GMWord chat("chat", [](const Value&) {
    Alert(TamselUtil::talkUrl);
    Alert("可以聊天:" + truth(TamselUtil::canTalk) + "模拟器:" + truth(DeviceUtils::isSimulator()) + "绑定手机" +
          truth(MobileConfig::ischeck) + "最后更新类型：" + TamselUtil::lastUpdate);
});

const GMWord delchat("delchat", [](const Value& rest) { SendEvent(Events::deleteChatByName, rest[0].s()); });

// 2027/1/15 16:00
std::string shortDate(const Calendar& at) {
    std::string date = std::to_string(at.year) + "/" + std::to_string(at.month) + "/" + std::to_string(at.day);
    return date + " " + std::to_string(at.hours) + ":" + DateUtil::formatShow(at.minutes);
}

const GMWord show("show", [](const Value&) {
    Alert("客户端:2020/12/8 服务器:" + shortDate(Calendar(GlobalConfig::serverTime())));
    Alert("客户端Res:" + Definitions::v);
    Alert("引擎:" + std::string(Engine3D::version));
    const OpenData& days = DateUtil::openData();
    if (days.opendate) Alert("开服时间:" + std::to_string(days.opendate) + "合服时间:" + std::to_string(days.hedate));
});

const GMWord showfight("showfight", [](const Value& rest) {
    const Value& entry = table("fight_sundry")[rest[0].s()];
    Alert(entry.isNull() ? "表不对" : entry.items().empty() && entry.fields().empty() ? entry.s() : toJson(entry));
});

const GMWord login("login", [](const Value&) { SendEvent(Events::restGame); });

const GMWord setfps("setfps", [](const Value& rest) { App::changeframeRate(rest[0].i(60)); });
const GMWord rtt("rtt",
                 [](const Value& rest) { Instance3D::current->mapRttScale = std::clamp(rest[0].d(1), 0.1, 4.0); });
const GMWord maxtex("maxtex", [](const Value& rest) { SpriteBatch::maxTex = std::clamp(rest[0].i(), 1, 4); });
const GMWord color("color", [](const Value& rest) {
    Engine3D::COLOR_MAP = true;
    Engine3D::COLOR_MAP_MATRIX = Quat::getColorMatrixFilter(rest[0].d(), rest[1].d(127), rest[2].d(), rest[3].d(1));
});

const GMWord showzhanli("showzhanli", [](const Value&) {});  // nothing shows them any more

// It goes on counting while it is hidden.
const GMWord fps("fps", [](const Value&) {
    static const std::shared_ptr<Stats> stats = make<Stats>();
    if (stats->parent()) stats->removeSelf();
    else App::addChild(stats);
});

const GMWord text("text", [](const Value&) {
    const Pixels& glyphs = CharSet::getInstance().tset->data;  // how bright, and alpha
    Pixels picture{glyphs.width, glyphs.height, {}};
    for (size_t i = 0; i < glyphs.bytes.size(); i += 2) picture.bytes.append(3, glyphs.bytes[i + 1]) += '\xff';
    Alert(DeviceUtils::saveFile("text.jpg", encodeJpeg(picture, 80)));
});

const GMWord test("test", [](const Value&) {
    Instance3D::current->clearTexture(10);
    for (const TextureSet* texture : Instance3D::current->textures)
        if (texture->ready() && texture->data.format >= Pixels::DXT1) Log::warn(texture->name);
});

// How much memory something takes: "starts" before it, "stops" behind it.
size_t memoryThen;
const GMWord starts("starts", [](const Value&) { memoryThen = mallinfo2().uordblks; });
const GMWord stops("stops", [](const Value&) {
    buryDead();
    Log::warn("sample", static_cast<int64_t>(mallinfo2().uordblks) - static_cast<int64_t>(memoryThen));
});

// Memory that is gone until the game ends.
const GMWord addmem("addmem", [](const Value& rest) {
    static std::vector<std::string> blocks;
    blocks.emplace_back(size_t(std::max(0, rest[0].i())) << 20, '\1');
});

constexpr int noiseSize = 2048;

// Soft spots of two sizes, which meet at the edges.
std::string makeNoise() {
    constexpr int cells = 16;
    float spots[2][cells * 2][cells * 2];
    for (auto& layer : spots)
        for (auto& row : layer)
            for (float& spot : row) spot = chance();
    std::string pixels;
    pixels.reserve(noiseSize * noiseSize * 4);
    for (int y = 0; y < noiseSize; ++y)
        for (int x = 0; x < noiseSize; ++x) {
            float sum = 0;
            for (int octave = 0; octave < 2; ++octave) {
                int count = cells << octave, size = noiseSize / count;
                int left = x / size, top = y / size, right = (left + 1) % count, bottom = (top + 1) % count;
                float across = float(x % size) / float(size), down = float(y % size) / float(size);
                const auto& of = spots[octave];
                sum += std::lerp(std::lerp(of[top][left], of[top][right], across),
                                 std::lerp(of[bottom][left], of[bottom][right], across), down) /
                       float(octave + 1);
            }
            pixels.append(4, static_cast<char>(static_cast<int>(sum / 1.5f * 255)));
        }
    return pixels;
}

const GMWord addtex("addtex", [](const Value&) {
    static const std::string noise = makeNoise();
    static int number;
    std::string key = "addtex" + std::to_string(++number);
    Engine3D::io->pushTexture(key, std::make_shared<TextureSet>(Pixels{noiseSize, noiseSize, noise}, key));
    auto& image = BasicEngine3D::current->newui2.add<Image3D>(100, 100, 1, -1);
    image.offsetX = image.offsetY = 0;
    image.x(number % 12 * 105);
    image.y(number / 12 % 7 * 105);
    image.loadImage(key);
});

}  // namespace

// Chat commands with which developers see the state of the client and test how fast it draws.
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

// Formats a date as in "2027/1/15 16:00".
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

// Shows an entry of the table "fight_sundry", which can be a plain value, a list or a table.
const GMWord showfight("showfight", [](const Value& rest) {
    const Value& entry = table("fight_sundry")[rest[0].s()];
    bool isPlain = entry.items().empty() && entry.fields().empty();
    if (entry.isNull()) Alert("表不对");
    else Alert(isPlain ? entry.s() : toJson(entry));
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

const GMWord showzhanli("showzhanli", [](const Value&) {});  // the numbers that it showed no longer exist

// Shows or hides the statistics.
const GMWord fps("fps", [](const Value&) {
    static const std::shared_ptr<Stats> stats = make<Stats>();
    if (stats->parent()) stats->removeSelf();
    else App::addChild(stats);
});

// Saves the texture with all drawn characters as a picture.
const GMWord text("text", [](const Value&) {
    const Pixels& glyphs = CharSet::getInstance().tset->data;
    Pixels picture{glyphs.width, glyphs.height, {}};
    // A pixel of the glyphs has two bytes, brightness and alpha. The picture shows alpha as a grey value.
    for (size_t i = 0; i < glyphs.bytes.size(); i += 2) {
        char alpha = glyphs.bytes[i + 1];
        picture.bytes.append(3, alpha);
        picture.bytes += '\xff';
    }
    Alert(DeviceUtils::saveFile("text.jpg", encodeJpeg(picture, 80)));
});

// Frees unused textures, and logs the names of the compressed ones that are left.
const GMWord test("test", [](const Value&) {
    Instance3D::current->clearTexture(10);
    for (const TextureSet* texture : Instance3D::current->textures)
        if (texture->ready() && texture->data.format >= Pixels::DXT1) Log::warn(texture->name);
});

// "stops" logs how much memory has been allocated since "starts".
size_t memoryAtStart;
const GMWord starts("starts", [](const Value&) { memoryAtStart = mallinfo2().uordblks; });
const GMWord stops("stops", [](const Value&) {
    buryDead();
    Log::warn("sample", static_cast<int64_t>(mallinfo2().uordblks) - static_cast<int64_t>(memoryAtStart));
});

// Allocates so many megabytes until the program ends, to test the game with little memory.
const GMWord addmem("addmem", [](const Value& rest) {
    static std::vector<std::string> blocks;
    blocks.emplace_back(size_t(std::max(0, rest[0].i())) << 20, '\1');
});

constexpr int noiseSize = 2048;

// A square grid of random values. Between the grid points the values are interpolated, and the last column and row
// continue with the first ones, so that the noise can be tiled.
struct Noise {
    explicit Noise(int count) : count(count), values(size_t(count * count)) {
        for (float& value : values) value = chance();
    }
    float at(int x, int y) const {
        int size = noiseSize / count;
        int left = x / size, top = y / size;
        int right = (left + 1) % count, bottom = (top + 1) % count;
        float across = float(x % size) / float(size), down = float(y % size) / float(size);
        return std::lerp(std::lerp(point(left, top), point(right, top), across),
                         std::lerp(point(left, bottom), point(right, bottom), across), down);
    }
    float point(int column, int row) const { return values[size_t(row * count + column)]; }

    const int count;  // points in each direction
    std::vector<float> values;
};

// The pixels of a texture with grey spots. The fine spots are half as strong as the coarse ones.
std::string makeNoise() {
    const Noise coarse(16), fine(32);
    constexpr float fineStrength = .5f, maxSum = 1 + fineStrength;
    std::string pixels;
    pixels.reserve(noiseSize * noiseSize * 4);
    for (int y = 0; y < noiseSize; ++y)
        for (int x = 0; x < noiseSize; ++x) {
            float sum = coarse.at(x, y) + fine.at(x, y) * fineStrength;
            pixels.append(4, static_cast<char>(static_cast<int>(sum / maxSum * 255)));
        }
    return pixels;
}

// Adds one more large texture to the picture, to test how many the device can draw.
const GMWord addtex("addtex", [](const Value&) {
    static const std::string noise = makeNoise();
    static int number;
    ++number;
    std::string key = "addtex" + std::to_string(number);
    Engine3D::io->pushTexture(key, std::make_shared<TextureSet>(Pixels{noiseSize, noiseSize, noise}, key));
    auto& image = BasicEngine3D::current->newui2.add<Image3D>(100, 100, 1, -1);
    image.offsetX = image.offsetY = 0;
    image.x(number % 12 * 105);
    image.y(number / 12 % 7 * 105);
    image.loadImage(key);
});

}  // namespace

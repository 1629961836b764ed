#include "animations/ActionData.h"

#include "animations/AnConst.h"
#include "base/bytes.h"
#include "base/clock.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/tasks.h"
#include "engine/core/TextureSet.h"
#include "engine/io/AlphaJpg.h"
#include "engine/io/ATF.h"
#include "engine/io/IO.h"
#include "gamedata/ItemConst.h"
#include "gamedata/UrlManager.h"
#include "velm/PackMgr.h"

namespace {

constexpr const char* blends[] = {"layer2", "normal", "multiply", "add"};  // by their numbers in the files
constexpr int retryDelay = 10000;                                          // milliseconds

// Returns the picture in a texture file that contains an ordinary picture. Other files are returned as they are.
std::string_view unwrap(std::string_view bytes) {
    if (!bytes.starts_with("ATF") || bytes.size() < 20) return bytes;
    std::string_view block = bytes.substr(bytes[6] == '\xFF' ? 16 : 10);
    return block.substr(4, fromBigEndian(block.substr(0, 4)));
}

std::shared_ptr<TextureSet> decodeTexture(const std::string& bytes, const std::string& key) {
    auto pixels = readATF(bytes);
    std::string problem;
    if (!pixels) pixels = decodePicture(unwrap(bytes), problem);
    return pixels ? std::make_shared<TextureSet>(*std::move(pixels), key, TextureSet::Background) : nullptr;
}

// Restores a texture that was removed from the GPU. It is stored in the same file as the list of frames, and this file
// is loaded again.
struct AnimTexReLoader : TexReLoader, Owner {
    explicit AnimTexReLoader(std::string file) : file(std::move(file)) {}
    void reload(TextureSet& texture) override {
        waiting = texture.weak_from_this();
        IO::current->loadObj(file, then(&AnimTexReLoader::loaded));
    }
    void loaded(const std::string& key, const Value& object) {
        auto work = [bytes = std::string(object["info"]["tex"].view()), key] { return decodeTexture(bytes, key); };
        runBeside(work, then(&AnimTexReLoader::decoded));
    }
    void decoded(const std::shared_ptr<TextureSet>& fresh) {
        auto texture = waiting.lock();
        if (!texture) return;
        if (fresh) texture->restore(std::move(fresh->data));
        else texture->failed();
    }

    std::string file;
    std::weak_ptr<TextureSet> waiting;
};

struct Frame {
    Rectangle region;          // in the texture
    ActionData::Point corner;  // the position in the uncropped picture
    int direction;             // the first character of the frame's name, which is a digit
};

int directionOf(const Value& name) {
    std::string_view text = name.view();
    return !text.empty() && text[0] >= '0' && text[0] <= '9' ? text[0] - '0' : 0;
}

// Animation files have two formats. In the older one the file is a list, and the texture is another file. In the newer
// one it is an object, which also contains the texture.
std::vector<Frame> readFrames(const Value& file) {
    constexpr size_t numbersPerFrame = 6;
    std::vector<Frame> frames;
    std::span<const Value> names = file[1].items();
    for (size_t i = 0; i < names.size(); ++i) {
        auto number = [&](size_t k) { return file[2][static_cast<int64_t>(i * numbersPerFrame + k)].d(); };
        frames.push_back({{number(0), number(1), number(2), number(3)}, {number(4), number(5)}, directionOf(names[i])});
    }
    for (const Value& frame : file["ts"].items()) {
        Rectangle region{frame.d("x"), frame.d("y"), frame.d("w"), frame.d("h")};
        frames.push_back({region, {frame.d("fx"), frame.d("fy")}, directionOf(frame["n"])});
    }
    return frames;
}

// What a file of either format says about all frames together.
struct FileInfo {
    double width, height;  // the size of the uncropped picture
    ActionData::Point textureSize;
    double scale;       // 0: not given
    uint32_t blending;  // the index in `blends`
};

FileInfo readInfo(const Value& file) {
    if (file.kind() == Value::List) {
        const Value& info = file[0];
        auto blending = static_cast<uint32_t>(file[4].i());
        return {info[1].d(), info[2].d(), {info[3].d(), info[4].d()}, file[3].d(), blending};
    }
    const Value& info = file["info"];
    auto blending = static_cast<uint32_t>(info["blend"].i());
    return {info["w"].d(), info["h"].d(), {info.d("tw"), info.d("th")}, info["scale"].d(), blending};
}

}  // namespace

ActionData::ActionData(const std::string& category, const std::string& name, int action)
    : category(category),
      name(name),
      action(action),
      keyName(category + "_" + name + "_" + std::to_string(action)),
      usedTime(CacheTimer::time) {}

void ActionData::whenReady(const Callback& callback) {
    if (ready_) callback();
    else waiting_.add(callback);
}

void ActionData::load(int index) {
    if (std::exchange(loaded_, true)) return;
    index_ = index;
    auto loaded = [this](const std::string&, const Value& file) { open(file); };
    IO::current->loadObj(UrlManager::getURL(category, name, action), then(loaded), index);
}

void ActionData::loadAgain() {
    loaded_ = false;
    load(index_);
}

// Reads the loaded file, and goes on with the texture. `file` is null when it couldn't be loaded: the loader has logged
// that, and a later attempt may succeed when the network is back.
void ActionData::open(const Value& file) {
    if (file.isNull()) return doOnce(retryDelay, &ActionData::loadAgain);
    rectVo.clear();
    pointVo.clear();
    std::vector<Frame> frames = readFrames(file);
    if (frames.empty())
        return Log::warn("AnimationManager-onLoadItemComplete-error:" + name + "_" + std::to_string(action));
    FileInfo info = readInfo(file);
    double middleX = std::trunc(info.width / 2), middleY = std::trunc(info.height / 2);
    int directions = 1;
    for (const Frame& frame : frames) {
        rectVo.push_back(frame.region);
        pointVo.push_back({frame.corner.x - middleX, frame.corner.y - middleY});
        directions = std::max(directions, frame.direction + 1);
    }
    bool isList = file.kind() == Value::List, isPicture = action < 0;
    sizePoint = info.textureSize;
    setDirections(isPicture ? 1 : directions, isList);
    if (info.scale != 0) defScale = info.scale;
    if (info.blending < std::size(blends)) blend = blends[info.blending];
    if (isList) loadTexture(file[0][0].i() > 1);
    else decode(file["info"]["tex"]);
}

// Computes how many frames each direction has, and how long a frame is shown.
void ActionData::setDirections(int directions, bool isList) {
    int frames = static_cast<int>(rectVo.size());
    bool isWorld = category != "effect" && category != "neiguan";
    itmelen = isWorld ? frames / directions : getitemLen(frames);
    needS = isWorld && directions == 5;
    oneDir = isWorld && directions == 1;
    if (action < 0) {
        oneDir = true;
        if (isList) itmelen = 1;
        return;
    }
    delayTime = category == "npc" ? AnConst::MountsActionTimer(action) : AnConst::ActionTimer(action);
    if (isList && category != "npc" && AnConst::isRun(action)) delayTime /= std::max(frames / directions, 1);
}

ActionData::Slice ActionData::slice(int direction) const {
    bool flipped = needS && direction > AnConst::DOWN;
    int stored = direction;
    if (flipped) stored = 10 - direction;  // LEFT_UP (8) has the frames of RIGHT_UP (2)
    if (oneDir) stored = 1;
    int all = static_cast<int>(rectVo.size()), first = itmelen * (stored - 1);
    return {first, std::clamp(all - first, 0, itmelen), flipped};
}

// The number of frames for each direction, for effects and for the models in windows. The models have frames for five
// directions, but for some that look the same from all sides.
int ActionData::getitemLen(int frames) const {
    constexpr int storedDirections = 5;
    int32_t cid = toInt(toNumber(name));
    bool hasOneDirection = category == "effect" || ItemConst::isType(cid, ItemConst::NPC) || AnConst::Nodir(cid);
    return hasOneDirection ? frames : frames / storedDirections;
}

void ActionData::loadTexture(bool isAtf) {
    std::string url = UrlManager::getURL(category, name, action, isAtf ? "atf" : "wdp");
    auto loaded = [this](const std::string&, const std::shared_ptr<TextureSet>& texture) { setReady(texture); };
    IO::current->loadTexture({url, index_, false}, then(loaded));
}

// Decodes the texture from the animation file in another thread.
void ActionData::decode(const Value& texture) {
    auto work = [bytes = std::string(texture.view()), key = keyName] { return decodeTexture(bytes, key); };
    auto decoded = [this](const std::shared_ptr<TextureSet>& made) {
        if (!made) return Log::warn("ActionData: no texture in", keyName);
        made->reloader = make<AnimTexReLoader>(UrlManager::getURL(category, name, action));
        setReady(made);
    };
    runBeside(work, then(decoded));
}

// Without a texture the animation isn't ready. The clips then show what they have shown before, until a later attempt
// succeeds.
void ActionData::setReady(const std::shared_ptr<TextureSet>& texture) {
    if (!texture) return open(Value());  // tries again later
    IO::current->pushTexture(keyName, texture);
    PackMgr::addTexture(keyName, *texture);
    ready_ = true;
    waiting_.send("animation that has come");
    waiting_.clear();
}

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
// Most files have frames only for the directions from AnConst::UP to DOWN. The directions to the left have the same
// frames, which are mirrored.
constexpr int halfOfDirections = 5;

// Returns the picture in a texture file that contains an ordinary picture. Other files are returned as they are.
std::string_view unwrap(std::string_view bytes) {
    constexpr size_t shortHeader = 10, longHeader = 16, lengthSize = 4;
    bool isTextureFile = bytes.starts_with("ATF") && bytes.size() >= longHeader + lengthSize;
    if (!isTextureFile) return bytes;
    bool hasLongHeader = bytes[6] == '\xFF';
    std::string_view block = bytes.substr(hasLongHeader ? longHeader : shortHeader);
    size_t pictureLength = fromBigEndian(block.substr(0, lengthSize));
    return block.substr(lengthSize, pictureLength);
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
bool hasOldFormat(const Value& file) { return file.kind() == Value::List; }

// Reads the frames of a file in the older format. It has a list of the frames' names, and a list of numbers, of which
// six belong to each frame.
std::vector<Frame> readOldFrames(const Value& file) {
    constexpr int64_t numbersPerFrame = 6;
    const Value &names = file[1], &numbers = file[2];
    std::vector<Frame> frames;
    for (const Value& name : names.items()) {
        int64_t first = std::ssize(frames) * numbersPerFrame;
        auto number = [&](int64_t index) { return numbers[first + index].d(); };
        frames.push_back({
            .region = {.x = number(0), .y = number(1), .width = number(2), .height = number(3)},
            .corner = {.x = number(4), .y = number(5)},
            .direction = directionOf(name),
        });
    }
    return frames;
}

std::vector<Frame> readFrames(const Value& file) {
    if (hasOldFormat(file)) return readOldFrames(file);
    std::vector<Frame> frames;
    for (const Value& frame : file["ts"].items()) {
        frames.push_back({
            .region = {.x = frame.d("x"), .y = frame.d("y"), .width = frame.d("w"), .height = frame.d("h")},
            .corner = {.x = frame.d("fx"), .y = frame.d("fy")},
            .direction = directionOf(frame["n"]),
        });
    }
    return frames;
}

// The values in an animation file that apply to all of its frames. Files of both formats contain them.
struct FileInfo {
    double width, height;  // the size of the uncropped picture
    ActionData::Point textureSize;
    double scale;       // 0: not given
    uint32_t blending;  // the index in `blends`
};

FileInfo readInfo(const Value& file) {
    if (hasOldFormat(file)) {
        const Value& info = file[0];
        return {
            .width = info[1].d(),
            .height = info[2].d(),
            .textureSize = {.x = info[3].d(), .y = info[4].d()},
            .scale = file[3].d(),
            .blending = static_cast<uint32_t>(file[4].i()),
        };
    }
    const Value& info = file["info"];
    return {
        .width = info.d("w"),
        .height = info.d("h"),
        .textureSize = {.x = info.d("tw"), .y = info.d("th")},
        .scale = info.d("scale"),
        .blending = static_cast<uint32_t>(info.i("blend")),
    };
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
    sizePoint = info.textureSize;
    if (info.scale != 0) defScale = info.scale;
    if (info.blending < std::size(blends)) blend = blends[info.blending];

    double middleX = std::trunc(info.width / 2), middleY = std::trunc(info.height / 2);
    int directions = 1;
    for (const Frame& frame : frames) {
        rectVo.push_back(frame.region);
        pointVo.push_back({frame.corner.x - middleX, frame.corner.y - middleY});
        directions = std::max(directions, frame.direction + 1);
    }
    if (isPicture()) directions = 1;
    setDirections(directions, hasOldFormat(file));
    if (!isPicture()) setFrameTime(directions, hasOldFormat(file));

    if (hasOldFormat(file)) {
        bool isAtf = file[0][0].i() > 1;
        loadTexture(isAtf);
    } else {
        decode(file["info"]["tex"]);
    }
}

// Computes from the number of stored directions how many frames each of them has, and how slice() finds the frames for
// the others.
void ActionData::setDirections(int directions, bool isOldFormat) {
    int frames = static_cast<int>(rectVo.size());
    bool isWorldModel = category != "effect" && category != "neiguan";  // not an effect, nor a model for windows
    itmelen = isWorldModel ? frames / directions : getitemLen(frames);
    if (isPicture() && isOldFormat) itmelen = 1;
    needS = isWorldModel && directions == halfOfDirections;
    oneDir = isPicture() || (isWorldModel && directions == 1);
}

void ActionData::setFrameTime(int directions, bool isOldFormat) {
    bool isMonster = category == "npc";
    delayTime = isMonster ? AnConst::MountsActionTimer(action) : AnConst::ActionTimer(action);
    // In the older file format the time for running is that of all frames together, not of a single frame.
    bool isTimeOfAll = isOldFormat && !isMonster && AnConst::isRun(action);
    int framesPerDirection = static_cast<int>(rectVo.size()) / directions;
    if (isTimeOfAll) delayTime /= std::max(framesPerDirection, 1);
}

// The frames are stored one direction after the other. Directions count from 1.
ActionData::Slice ActionData::slice(int direction) const {
    bool isFlipped = needS && AnConst::isToLeft(direction);
    int stored = isFlipped ? AnConst::mirrored(direction) : direction;
    if (oneDir) stored = 1;
    int first = itmelen * (stored - 1), available = static_cast<int>(rectVo.size()) - first;
    return {.first = first, .count = std::clamp(available, 0, itmelen), .flipped = isFlipped};
}

// The number of frames for each direction, for effects and for the models in windows. The models have frames for five
// directions, but for some that look the same from all sides.
int ActionData::getitemLen(int frames) const {
    int32_t cid = toInt(toNumber(name));
    bool hasOneDirection = category == "effect" || ItemConst::isType(cid, ItemConst::NPC) || AnConst::Nodir(cid);
    return hasOneDirection ? frames : frames / halfOfDirections;
}

void ActionData::loadTexture(bool isAtf) {
    std::string url = UrlManager::getURL(category, name, action, isAtf ? "atf" : "wdp");
    auto loaded = [this](const std::string&, const std::shared_ptr<TextureSet>& texture) { setReady(texture); };
    IO::current->loadTexture({url, index_, false}, then(loaded));
}

// Decodes the texture from the animation file in another thread.
void ActionData::decode(const Value& texture) {
    auto work = [bytes = std::string(texture.view()), key = keyName] { return decodeTexture(bytes, key); };
    auto decoded = [this](const std::shared_ptr<TextureSet>& newTexture) {
        if (!newTexture) return Log::warn("ActionData: no texture in", keyName);
        newTexture->reloader = make<AnimTexReLoader>(UrlManager::getURL(category, name, action));
        setReady(newTexture);
    };
    runBeside(work, then(decoded));
}

// Makes the animation ready for use with its texture. If `texture` is null, the animation is loaded again after a
// while. Until then the clips continue to show their previous animation.
void ActionData::setReady(const std::shared_ptr<TextureSet>& texture) {
    if (!texture) return open(Value());  // tries again later
    IO::current->pushTexture(keyName, texture);
    PackMgr::addTexture(keyName, *texture);
    ready_ = true;
    waiting_.send("animation that has come");
    waiting_.clear();
}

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

constexpr const char* blends[] = {"layer2", "normal", "multiply", "add"};
constexpr int retryDelay = 10000;

// Pictures may come in the wrapper of a texture file.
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

// The texture stands in the same file as the frames, which is fetched again when the GPU has dropped it.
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
    Rectangle region;
    ActionData::Point corner;  // in the whole picture
    int direction;             // the first character of its name
};

int directionOf(const Value& name) {
    std::string_view text = name.view();
    return !text.empty() && text[0] >= '0' && text[0] <= '9' ? text[0] - '0' : 0;
}

// Files come in two forms: a list, whose texture is a file of its own, or an object, which holds it.
std::vector<Frame> readFrames(const Value& file) {
    std::vector<Frame> frames;
    std::span<const Value> names = file[1].items();
    for (size_t i = 0; i < names.size(); ++i) {
        auto number = [&](size_t k) { return file[2][static_cast<int64_t>(i * 6 + k)].d(); };
        frames.push_back({{number(0), number(1), number(2), number(3)}, {number(4), number(5)}, directionOf(names[i])});
    }
    for (const Value& f : file["ts"].items())
        frames.push_back({{f.d("x"), f.d("y"), f.d("w"), f.d("h")}, {f.d("fx"), f.d("fy")}, directionOf(f["n"])});
    return frames;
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

void ActionData::open(const Value& file) {
    if (file.isNull())  // it couldn't be loaded, which was said by then; the network may come back
        return doOnce(retryDelay, [this] {
            loaded_ = false;
            load(index_);
        });
    rectVo.clear();
    pointVo.clear();
    std::vector<Frame> frames = readFrames(file);
    if (frames.empty())
        return Log::warn("AnimationManager-onLoadItemComplete-error:" + name + "_" + std::to_string(action));
    bool isList = file.kind() == Value::List;
    const Value& info = isList ? file[0] : file["info"];
    double middleX = std::trunc((isList ? info[1] : info["w"]).d() / 2);
    double middleY = std::trunc((isList ? info[2] : info["h"]).d() / 2);
    int directions = 1;
    for (const Frame& frame : frames) {
        rectVo.push_back(frame.region);
        pointVo.push_back({frame.corner.x - middleX, frame.corner.y - middleY});
        directions = std::max(directions, frame.direction + 1);
    }
    sizePoint = isList ? Point{info[3].d(), info[4].d()} : Point{info.d("tw"), info.d("th")};
    setDirections(action < 0 ? 1 : directions, isList);
    if (double scale = (isList ? file[3] : info["scale"]).d(); scale != 0) defScale = scale;
    auto blending = static_cast<uint32_t>((isList ? file[4] : info["blend"]).i());
    if (blending < std::size(blends)) blend = blends[blending];
    if (isList) loadTexture(info[0].i() > 1);
    else decode(info["tex"]);
}

// How the frames are shared out among the directions, and how long each one stays.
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
    int stored = oneDir ? 1 : flipped ? 10 - direction : direction;
    int all = static_cast<int>(rectVo.size()), first = itmelen * (stored - 1);
    return {first, std::clamp(all - first, 0, itmelen), flipped};
}

// Effects and the models of screens have their directions in a row of five, if they have any.
int ActionData::getitemLen(int frames) const {
    int32_t cid = toInt(toNumber(name));
    bool isWhole = category == "effect" || ItemConst::isType(cid, ItemConst::NPC) || AnConst::Nodir(cid);
    return isWhole ? frames : frames / 5;
}

void ActionData::loadTexture(bool isAtf) {
    std::string url = UrlManager::getURL(category, name, action, isAtf ? "atf" : "wdp");
    auto loaded = [this](const std::string&, const std::shared_ptr<TextureSet>& texture) { setReady(texture); };
    IO::current->loadTexture({url, index_, false}, then(loaded));
}

void ActionData::decode(const Value& texture) {
    auto work = [bytes = std::string(texture.view()), key = keyName] { return decodeTexture(bytes, key); };
    auto decoded = [this](const std::shared_ptr<TextureSet>& made) {
        if (!made) return Log::warn("ActionData: no texture in", keyName);
        made->reloader = make<AnimTexReLoader>(UrlManager::getURL(category, name, action));
        setReady(made);
    };
    runBeside(work, then(decoded));
}

// Without a texture it isn't ready, and who waits goes on showing what it has.
void ActionData::setReady(const std::shared_ptr<TextureSet>& texture) {
    if (!texture) return open(Value());
    IO::current->pushTexture(keyName, texture);
    PackMgr::addTexture(keyName, *texture);
    ready_ = true;
    waiting_.send("animation that has come");
    waiting_.clear();
}

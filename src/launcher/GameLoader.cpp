#include "launcher/GameLoader.h"

#include "base/clock.h"
#include "base/files.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/text.h"
#include "config/AIRUtils.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/OS.h"
#include "engine/core/TextureSet.h"
#include "engine/io/IO.h"
#include "engine/sprites/Image3D.h"
#include "launcher/MainPatchLoader.h"
#include "launcher/Malert.h"
#include "launcher/Mloading.h"
#include "platform/Application.h"
#include "platform/DeviceUtils.h"
#include "platform/Film.h"
#include "platform/Http.h"
#include "platform/KeyValueStore.h"
#include "platform/Sound.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "velm/UILoader.h"

#include <ctime>
#include <random>

namespace {

constexpr std::array splashFiles = {"icons/1280_720.png", "icons/1280_720_0.png"};
constexpr int splashTime = 1500;

// "1.0.5" is the fifth small change of 1.0, as "1.5" is of 1.
struct AppVersion {
    int major = 0, minor = 0;
    explicit AppVersion(std::string_view text) {
        auto parts = split(text, '.');
        auto part = [&](size_t i) { return i < parts.size() ? toInt(toNumber(parts[i])) : 0; };
        bool isLong = parts.size() == 3;
        major = part(0) * 1000 + (isLong ? part(1) : 0);
        minor = part(isLong ? 2 : 1);
    }
};

HttpRequest versionQuery() {
    const Value& config = MobileConfig::config;
    Value query = Value::object({{"agentName", config.s("pid")},
                                 {"appid", config.s("appid")},
                                 {"ver", Application::version},
                                 {"aid", Application::id}});
    if (!AIRUtils::domain.empty()) query.set("d", AIRUtils::domain);
    query.set("r", static_cast<int>(std::random_device()() % 16777215));  // past caches on the way
    return {.url = config.s("server") + "servertool/Version_upd2.aspx", .query = query};
}

// Covers the screen with a film, once. A tap ends it as well.
class SplashFilm : public UIBase3D {
public:
    // The bytes of its file.
    SplashFilm(const std::string& file, Callback ended)
        : film_(file), picture_(add<Image3D>(0.0, 0.0, 1.0, -1.0)), ended_(std::move(ended)) {
        Pixels first{film_.width, film_.height, {}};
        if (!film_.paint(0, first.bytes)) return;
        texture_ = std::make_shared<TextureSet>(std::move(first), key, TextureSet::Kept);
        IO::current->pushTexture(key, texture_);
        picture_.loadImage(key);
        began_ = CacheTimer::time;
        sound_ = Sound(file).play();
        clickHandler(then(&SplashFilm::end));
        doFrameLoop(1, &SplashFilm::play);
    }
    ~SplashFilm() override {
        Sound::stop(sound_);
        IO::current->disposeAsset(key);
    }

    bool canPlay() const { return texture_ != nullptr; }
    void setSize(double w, double h) override {
        double scale = std::max(w / film_.width, h / film_.height);
        picture_.setSize(static_cast<int>(std::ceil(film_.width * scale)),
                         static_cast<int>(std::ceil(film_.height * scale)));
        picture_.x(w / 2);
        picture_.y(h / 2);
        uirect = Rectangle{0, 0, w, h};
    }

private:
    static constexpr const char* key = "splash film";

    void play() {
        if (!film_.paint((CacheTimer::time - began_) / 1000, texture_->data.bytes)) return end();
        texture_->needUpload(0, film_.height);
    }
    void end() {
        clearTimer(&SplashFilm::play);
        mouseEnabled = false;
        Callback ended = ended_;
        ended();
    }

    Film film_;
    std::shared_ptr<TextureSet> texture_;
    Image3D& picture_;
    Callback ended_;
    double began_ = 0;
    int sound_ = 0;
};

}  // namespace

// Asks for one address until it answers.
class URLMonitor : public Owner {
public:
    // `status` is called once, when the address can be reached.
    URLMonitor(std::string url, Callback status) : url_(std::move(url)), status_(std::move(status)) {}
    void start() override {
        constexpr int patience = 3000;
        request_ = Http::send({.url = url_, .idle = patience}, then(&URLMonitor::came));
    }
    void stop() {
        clearTimer(&URLMonitor::start);
        Http::cancel(request_);
    }

    bool available = false;
    int pollInterval = 40;  // milliseconds from a failure to the next question

private:
    // Also a page that doesn't exist tells that there is a way.
    void came(const HttpAnswer& answer) {
        if (!answer.status) return doOnce(pollInterval, &URLMonitor::start);
        available = true;
        status_();
    }

    std::string url_;
    Callback status_;
    int request_ = 0;
};

GameLoader::GameLoader(Callback complete) : complete_(std::move(complete)) {
    if (!MobileConfig::config["res"].isNull()) ServerConfig::res = MobileConfig::config.s("res");
    reload();
}

void GameLoader::reload() {
    removeAllChild();
    lod_.reset();
    AIRUtils::initOpath();
    if (KeyValueStore::get("__test").b("isTest")) AIRUtils::isTest = true;
    AIRUtils::domain = KeyValueStore::get("__domain").s("value");
    if (!AIRUtils::domain.empty()) Log::warn("current domain", AIRUtils::domain);
    splashes_ = 0;
    waitForNetwork();
}

// A new phone asks whether the game may use the network, and until then nothing is reached.
void GameLoader::waitForNetwork() {
    if (!OS::isIphone || fileExists(AIRUtils::appStoResolvePath("firstflag.txt"))) return showFilm();
    network_ = make<URLMonitor>(MobileConfig::config.s("server"), then(&GameLoader::networkReached));
    network_->start();
}

void GameLoader::networkReached() {
    network_.reset();
    std::string now = std::to_string(std::time(nullptr) * int64_t(1000));
    writeFile(AIRUtils::appStoResolvePath("firstflag.txt"), now);
    showFilm();
}

// A file beside it names the film, so that a patch can bring another one.
void GameLoader::showFilm() {
    auto read = [](const std::string& path) { return AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)); };
    std::string name = read("assets/splash_screen_video.txt"), file = name.empty() ? "" : read(name);
    auto film = file.empty() ? nullptr : make<SplashFilm>(file, then(&GameLoader::loadVersion));
    if (!film || !film->canPlay()) return showSplash();
    addChild(film);
    updateLayout();
}

// One after the other, each until the next one is there.
void GameLoader::showSplash() {
    bool isNext = splashes_ < splashFiles.size() && !OS::isIphone;
    std::string file = isNext ? AIRUtils::appDirResolvePath(splashFiles[splashes_]) : "";
    if (!fileExists(file)) return loadVersion();
    auto next = make<UILoader>();
    add(next);
    next->load(file, then(&GameLoader::splashCame));
}

void GameLoader::splashCame(bool came) {
    if (!came) return loadVersion();
    ++splashes_;
    if (numChildren() > 1) removeChildAt(0);
    updateLayout();
    doOnce(splashTime, &GameLoader::showSplash);
}

void GameLoader::updateLayout() {
    if (!lod_) eachComponent([](UIBase3D& splash) { splash.setSize(StageObj::startWidth, StageObj::startHeight); });
}

void GameLoader::loadVersion() {
    removeAllChild();
    lod_ = Mloading::shared();
    add(lod_);
    pat_ = make<MainPatchLoader>();
    if (AIRUtils::isTest) return finishSoon();
    lod_->setLables("正在检测版本");
    version_ = &add<UILabel>();
    version_->size(20);
    version_->color(0xFFFFFF);
    showVersion();
    pat_->loadVersion(versionQuery(), then(&GameLoader::compareVersion));
}

void GameLoader::showVersion() {
    verStr = "\tV" + Application::version + " - A" + std::to_string(pat_->locv);
    if (!pat_->applocVer.empty()) verStr += " - P" + pat_->applocVer;
    version_->text(verStr);
}

void GameLoader::compareVersion() {
    const Value& newest = pat_->verobj;
    bool isTold = !newest.s("v").empty() && !newest.s("link").empty() && pat_->appwebv["test"].isNull();
    AppVersion server(newest.s("v")), own(Application::version);
    if (!isTold || server.major < own.major || (server.major == own.major && server.minor <= own.minor)) return init();
    mayGoOn_ = server.major == own.major;
    askForUpdate(newest.s("info"));
}

void GameLoader::askForUpdate(const std::string& text) {
    add<Malert>(text, then(&GameLoader::openLink), mayGoOn_ ? then(&GameLoader::init) : Callback());
}

// Where there is no browser the player has to find it himself.
void GameLoader::openLink() {
    std::string link = pat_->verobj.s("link");
    if (DeviceUtils::openURL(link)) Application::exiting = true;
    else askForUpdate(pat_->verobj.s("info") + "\n" + link);
}

void GameLoader::init() {
    ServerConfig::test = pat_->appwebv["test"];
    if (!ServerConfig::test.isNull()) AIRUtils::isTest = true;
    if (AIRUtils::isTest || (!pat_->isPatchNeedLoad() && !pat_->isAppNeedLoad())) return finishSoon();
    lod_->setLables("正在加载补丁");
    pat_->load(then(&GameLoader::updated), then([this](size_t came, size_t total) {
                   if (total) lod_->setpercent(static_cast<int>(came * 100 / total));
               }));
}

void GameLoader::updated() {
    showVersion();
    if (pat_->info.empty()) finish();
    else add<Malert>(pat_->info, then(&GameLoader::finish));
}

// Whoever made this has to hold it first.
void GameLoader::finishSoon() { doFrameOnce(1, &GameLoader::finish); }

void GameLoader::finish() {
    removeAllChild();
    pat_.reset();
    Callback complete = complete_;
    complete();
}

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
constexpr int splashTime = 1500;                  // milliseconds for each picture
const std::string networkMark = "firstflag.txt";  // this file exists if the game has reached the network before

// The version of the application, as two numbers. In "1.5" they are 1 and 5. In "1.0.5" the first two parts are one
// number, so they are 1000 and 5.
struct AppVersion {
    int major = 0, minor = 0;
    explicit AppVersion(std::string_view text) {
        auto parts = split(text, '.');
        auto part = [&](size_t i) { return i < parts.size() ? toInt(toNumber(parts[i])) : 0; };
        bool hasThreeParts = parts.size() == 3;
        major = part(0) * 1000 + (hasThreeParts ? part(1) : 0);
        minor = part(hasThreeParts ? 2 : 1);
    }
};

HttpRequest versionQuery() {
    const Value& config = MobileConfig::config;
    Value query = Value::object({{"agentName", config.s("pid")},
                                 {"appid", config.s("appid")},
                                 {"ver", Application::version},
                                 {"aid", Application::id}});
    if (!AIRUtils::domain.empty()) query.set("d", AIRUtils::domain);
    query.set("r", static_cast<int>(std::random_device()() % 16777215));  // so that no cache answers
    return {.url = config.s("server") + "servertool/Version_upd2.aspx", .query = query};
}

// Plays a film once, over the whole screen. The player can end it by a tap.
class SplashFilm : public UIBase3D {
public:
    // `file` has the bytes of the film. `ended` is called when it is over.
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

    // False if the film can't be decoded.
    bool canPlay() const { return texture_ != nullptr; }
    void setSize(double w, double h) override {
        // The film fills the whole screen. If it has another shape, it is cut off at two sides.
        double scale = std::max(w / film_.width, h / film_.height);
        picture_.setSize(static_cast<int>(std::ceil(film_.width * scale)),
                         static_cast<int>(std::ceil(film_.height * scale)));
        picture_.x(w / 2);
        picture_.y(h / 2);
        uirect = Rectangle{0, 0, w, h};
    }

private:
    static constexpr const char* key = "splash film";  // names the texture

    // Shows the film's present picture. Called in each frame.
    void play() {
        double seconds = (CacheTimer::time - began_) / 1000;
        bool isPlaying = film_.paint(seconds, texture_->data.bytes);
        if (!isPlaying) return end();
        texture_->needUpload(0, film_.height);
    }
    void end() {
        clearTimer(&SplashFilm::play);
        mouseEnabled = false;
        Callback ended = ended_;  // a copy, because the callback may delete this object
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

// Waits until a web server can be reached. It sends requests to the server again and again until one is answered.
class URLMonitor : public Owner {
public:
    // `status` is called once, when the server has answered.
    URLMonitor(std::string url, Callback status) : url_(std::move(url)), status_(std::move(status)) {}
    void start() override {
        constexpr int timeout = 3000;  // milliseconds
        request_ = Http::send({.url = url_, .idle = timeout}, then(&URLMonitor::answered));
    }
    void stop() {
        clearTimer(&URLMonitor::start);
        Http::cancel(request_);
    }

    bool available = false;
    int pollInterval = 40;  // milliseconds between a failed request and the next one

private:
    // Any HTTP status means that the server was reached, even 404.
    void answered(const HttpAnswer& answer) {
        bool isReached = answer.status != 0;
        if (!isReached) return doOnce(pollInterval, &URLMonitor::start);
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

// When the game is started for the first time on an iPhone, the system asks the player whether it may use the network.
// Waits until he has agreed.
void GameLoader::waitForNetwork() {
    bool isFirstStart = !fileExists(AIRUtils::appStoResolvePath(networkMark));
    if (!OS::isIphone || !isFirstStart) return showFilm();
    network_ = make<URLMonitor>(MobileConfig::config.s("server"), then(&GameLoader::networkReached));
    network_->start();
}

void GameLoader::networkReached() {
    network_.reset();
    std::string milliseconds = std::to_string(std::time(nullptr) * int64_t(1000));
    writeFile(AIRUtils::appStoResolvePath(networkMark), milliseconds);
    showFilm();
}

// Shows the film, or the pictures if there is no film. A text file contains the film's path, so that a patch can
// replace the film by another one.
void GameLoader::showFilm() {
    auto read = [](const std::string& path) { return AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)); };
    std::string path = read("assets/splash_screen_video.txt");
    std::string bytes = path.empty() ? "" : read(path);
    if (bytes.empty()) return showSplash();
    auto film = make<SplashFilm>(bytes, then(&GameLoader::loadVersion));
    if (!film->canPlay()) return showSplash();
    addChild(film);
    updateLayout();
}

// Loads the next picture. After the last one the game goes on. An iPhone shows its own picture at the start, so the
// game shows none there.
void GameLoader::showSplash() {
    bool hasNext = splashes_ < splashFiles.size() && !OS::isIphone;
    std::string file = hasNext ? AIRUtils::appDirResolvePath(splashFiles[splashes_]) : "";
    if (!fileExists(file)) return loadVersion();
    auto picture = make<UILoader>();
    add(picture);
    picture->load(file, then(&GameLoader::splashCame));
}

void GameLoader::splashCame(bool isLoaded) {
    if (!isLoaded) return loadVersion();
    ++splashes_;
    bool isPreviousShown = numChildren() > 1;
    if (isPreviousShown) removeChildAt(0);
    updateLayout();
    doOnce(splashTime, &GameLoader::showSplash);
}

void GameLoader::updateLayout() {
    bool showsFilmOrPicture = !lod_;
    if (!showsFilmOrPicture) return;
    eachComponent([](UIBase3D& splash) { splash.setSize(StageObj::startWidth, StageObj::startHeight); });
}

// Shows the loading screen, and asks the web service for the newest versions.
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

// If there is a newer version of the application, the player is asked to install it. He can only refuse this if the
// first number of the version is the same.
void GameLoader::compareVersion() {
    const Value& newest = pat_->verobj;
    bool isComplete = !newest.s("v").empty() && !newest.s("link").empty();
    bool isTestServer = !pat_->appwebv["test"].isNull();
    if (!isComplete || isTestServer) return init();
    AppVersion available(newest.s("v")), installed(Application::version);
    isUpdateOptional_ = available.major == installed.major;
    bool isNewer = isUpdateOptional_ ? available.minor > installed.minor : available.major > installed.major;
    if (isNewer) askForUpdate(newest.s("info"));
    else init();
}

void GameLoader::askForUpdate(const std::string& text) {
    Callback refuse = isUpdateOptional_ ? then(&GameLoader::init) : Callback();
    add<Malert>(text, then(&GameLoader::openLink), refuse);
}

// Opens the page with the new version in the browser, and ends the game. If there is no browser, the player is shown
// the address of the page.
void GameLoader::openLink() {
    std::string link = pat_->verobj.s("link");
    if (DeviceUtils::openURL(link)) Application::exiting = true;
    else askForUpdate(pat_->verobj.s("info") + "\n" + link);
}

// Updates the game's files if necessary. Test servers have their own files, which aren't stored on the device.
void GameLoader::init() {
    ServerConfig::test = pat_->appwebv["test"];
    if (!ServerConfig::test.isNull()) AIRUtils::isTest = true;
    bool isUpToDate = !pat_->isPatchNeedLoad() && !pat_->isAppNeedLoad();
    if (AIRUtils::isTest || isUpToDate) return finishSoon();
    lod_->setLables("正在加载补丁");
    Callback progress = then([this](size_t bytes, size_t total) {
        if (total) lod_->setpercent(static_cast<int>(bytes * 100 / total));
    });
    pat_->load(then(&GameLoader::updated), progress);
}

// The files are up to date. If the patch contains a text for the player, he has to confirm it.
void GameLoader::updated() {
    showVersion();
    if (pat_->info.empty()) finish();
    else add<Malert>(pat_->info, then(&GameLoader::finish));
}

// Waits for the next frame, because the constructor can get here, and its caller must have stored the pointer to this
// object before `complete` is called.
void GameLoader::finishSoon() { doFrameOnce(1, &GameLoader::finish); }

void GameLoader::finish() {
    removeAllChild();
    pat_.reset();
    Callback complete = complete_;  // a copy, because the callback may delete this object
    complete();
}

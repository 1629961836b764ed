/*
 * Stacks a background picture, a bar's frame, the bar and a centred text, and places them from the
 * stage size. The layout runs once in the constructor and again when the background has loaded.
 * Scripts reach the shared screen and three of its methods through the offers at the end.
 */
#include "launcher/Mloading.h"

#include "config/ServerConfig.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/StageObj.h"

namespace {

constexpr double barWidth = 1280, labelWidth = 800;  // pixels

}  // namespace

Mloading::Mloading() {
    background_.offsetX(0.5);
    background_.offsetY(0.5);
    background_.load(ServerConfig::res + "assets/loadbg3.jpg", then(&Mloading::updateLayout));
    frame_.load(ServerConfig::res + "assets/loading/jd.wdp");
    bar_.load(ServerConfig::res + "assets/loading/lan.wdp");
    label_.setSize(labelWidth, 28);
    label_.size(20);
    label_.color(0xFFFFFF);
    label_.align("center");
    setLables("正在进入...");
    Mloading::updateLayout();
}

std::shared_ptr<Mloading> Mloading::shared() {
    // A weak pointer doesn't keep the screen alive. Once its last holder lets go, lock() gives
    // null and the next call makes a new screen.
    static std::weak_ptr<Mloading> existing;
    auto screen = existing.lock();
    if (!screen) {
        screen = make<Mloading>();
        existing = screen;
    }
    return screen;
}

void Mloading::setLables(std::string_view text) { label_.text(text); }

const std::string& Mloading::getText() const { return label_.text(); }

// The fraction goes to the bar as a UV extent: 42 becomes 0.42, while -5 becomes 0 and 130 becomes
// 1.
void Mloading::setpercent(int percent) { bar_.setUVRect(0, 0, std::clamp(percent, 0, 100) / 100.0, 1); }

void Mloading::updateLayout() {
    double middle = StageObj::startWidth / 2, top = StageObj::startHeight - 20;
    App::upDateBgsize(background_);
    background_.x(middle);
    background_.y(StageObj::startHeight / 2);
    for (UILoader* part : {&frame_, &bar_}) {
        part->x(middle - barWidth / 2);
        part->y(top);
    }
    label_.x(middle - labelWidth / 2);
    label_.y(top - 30);
}

static const OfferAs loadingScreen("WebMain.gameLoaderIns", Told{&Mloading::shared});
static const OfferMember loadingScreenMembers[] = {
    {"setLables", &Mloading::setLables}, {"getText", &Mloading::getText}, {"setpercent", &Mloading::setpercent}};

#include "world/map/ScenceLoading.h"

#include "animations/GameClip2D.h"
#include "base/random.h"
#include "gamedata/Definitions.h"
#include "launcher/Mloading.h"
#include "script/Offer.h"
#include "velm/Image.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "velm/UILabel.h"

namespace {

constexpr double veilSize = 3000, tipWidth = 800;
constexpr int clipSpeed = 200, clipTime = 1000;  // milliseconds

bool isFirstOfRun = true;

}  // namespace

ScenceLoading::ScenceLoading() : loadprops_(Mloading::shared()), textlab_(add<UILabel>()) {
    name = "ScenceLoading";
    auto veil = make<Image>("1");
    veil->setSize(veilSize, veilSize);
    veil->setPosition(-veilSize / 4, -veilSize / 4);
    veil->color(0);
    addAt(veil);
    uirect = Rectangle{-veilSize / 4, -veilSize / 4, veilSize, veilSize};
    mouseEnabled = true;
    textlab_.setSize(tipWidth, 30);
    textlab_.size(20);
    textlab_.color(0xFFFFFF);
    textlab_.align("center");
    textlab_.isHtml(true);
    if (!std::exchange(isFirstOfRun, false)) return;
    clip_ = make<GameClip2D>();
    clip_->frameSpeed = clipSpeed;
    clip_->setSourcedata("neiguan", "loading", true);
    clip_->gotoAndStop(0);
    addChild(clip_);
}

void ScenceLoading::Show() {
    clearTimer(&ScenceLoading::closed);
    addChildAt(loadprops_, 1);
    const auto& tips = table("xiaotishi").fields();
    if (size_t count = tips.size())
        textlab_.text(tips[static_cast<size_t>(chance() * static_cast<float>(count))].value.s());
    if (parent()) return;
    UI3D::main().addChild(self());
    updateLayout();
    showProgress2(0, "正在加载...");
}

void ScenceLoading::showProgress2(int percent, const std::string& text) {
    loadprops_->setLables(text);
    loadprops_->setpercent(percent);
    if (percent == 100 && clip_) clip_->gotoAndPlay(0);
}

const std::string& ScenceLoading::getlables() const { return loadprops_->getText(); }

// The first time one sees the animation for a moment.
void ScenceLoading::close() {
    if (clip_) doOnce(clipTime, &ScenceLoading::closed);
    else closed();
}

void ScenceLoading::closed() {
    if (clip_) {
        clip_->removeSelf();
        clip_.reset();
    }
    removeSelf();
}

void ScenceLoading::updateLayout() {
    loadprops_->updateLayout();
    textlab_.setPosition((StageObj::startWidth - tipWidth) / 2, StageObj::startHeight - 80);
    if (clip_) clip_->setPosition(StageObj::startWidth / 2, StageObj::startHeight / 2);
}
static const Offer<&ScenceLoading::Show, &ScenceLoading::showProgress2, &ScenceLoading::getlables> loadingScreen;
static const OfferAs loadingOfTheirOwn[] = {
    {"ScenceLoading.showProgress",
     [](int percent, std::string text) {
         session<ScenceLoading>().showProgress2(percent, "正在加载..." + text + " " + std::to_string(percent) + "% ");
     },
     ""},
    {"ScenceLoading.close", [](std::string type) {
         if (type == "autoClose") session<ScenceLoading>().close();
     }}};

#include "animations/GameClip3D.h"

#include "animations/AnConst.h"
#include "animations/AnmationdataManger.h"
#include "base/clock.h"
#include "script/Offer.h"
#include "script/ScriptListener.h"

namespace {

constexpr int longestAction = 2000;  // milliseconds, after which an action counts as finished
constexpr int miningTime = 160;      // how long each frame of the mining action is shown
constexpr int castingFrame = 3;      // in this frame the spell leaves the hand, so it is shown longer
constexpr int castingTime = 200;

GameClip3D* lock(const std::weak_ptr<Node3D>& clip) { return static_cast<GameClip3D*>(clip.lock().get()); }

}  // namespace

void GameClip3D::setSourcedata(const std::string& category, const std::string& id, bool load) {
    if (category != category_ || id != id_) {
        data_ = nullptr;
        show(nullptr);
    }
    category_ = category;
    id_ = id;
    isBig_ = AnmationdataManger::isBigAssets(id);
    if (load && !data_) this->load();
}

void GameClip3D::SetAction(int action, bool once, Callback over, int frameTime) {
    action_ = action;
    if (frameTime) speed_ = frameTime;
    frameloop = once;
    loopfun = then(&GameClip3D::end);  // only called when the action is played once
    over_ = std::move(over);
    bool isAwaited = once && over_.alive();
    if (isAwaited) doOnce(longestAction, &GameClip3D::finish);
    else clearTimer(&GameClip3D::finish);
    Currframe = 0;
    load();
}

// Called after the last frame of an action that is played once. The clip has gone back to its first frame by then, but
// still shows the last one.
void GameClip3D::end() {
    Currframe = frameLen - 1;
    finish();
}

void GameClip3D::finish() {
    clearTimer(&GameClip3D::finish);
    std::exchange(over_, {})(this);
}

void GameClip3D::setDir(int direction) {
    if (isEffect_) direction = 1;
    if (dir_ == direction) return;
    dir_ = direction;
    if (isBig_) load();
    else if (shown_) show(shown_);
}

// Shows the animation for the current model and action. While it is loaded, the previous animation stays visible, or
// the plain body if there is none.
void GameClip3D::load() {
    bool isPicture = action_ < 0;
    isPlaying = !isPicture && !gray;
    int shownAction = action_ == AnConst::waKuang ? AnConst::ATTACK : action_;  // mining looks like fighting
    data_ = AnmationdataManger::Instance().getAnmationData(category_, modelName(), shownAction);
    if (!data_) return;
    if (data_->ready()) return show(data_);
    auto plainBody = AnmationdataManger::Instance().getActionData(loadBaseType, shownAction);
    bool showsPlainBody = !shown_ && plainBody && plainBody->ready();
    if (showsPlainBody) show(plainBody);
    else draw();  // the current frame may be another one than before
    data_->whenReady(then(&GameClip3D::checkComplete));
    data_->load();
}

// The name of the model's files. A big model has one for each direction, except for those to the left, which are
// mirrored.
std::string GameClip3D::modelName() const {
    if (!isBig_) return id_;
    int storedDirection = AnConst::isToLeft(dir_) ? AnConst::mirrored(dir_) : dir_;
    return id_ + "_" + std::to_string(storedDirection);
}

// Shows the requested animation if it is loaded. It may not be: this is also called when an animation is ready that the
// clip has requested earlier, and no longer shows.
void GameClip3D::checkComplete() {
    if (data_ && data_->ready()) show(data_);
}

// Replaces the drawn animation, and goes on with the same frame if the new one has that many. Null removes it.
void GameClip3D::show(std::shared_ptr<ActionData> data) {
    shown_ = std::move(data);
    slice_ = shown_ ? shown_->slice(dir_) : ActionData::Slice{};
    if (isBig_) slice_.flipped = AnConst::isToLeft(dir_);
    if (shown_) setBlendMode(shown_->blend);

    GameClip3D* leader = lock(target_);
    int frame = leader ? leader->Currframe : Currframe;
    bool wasPlaying = isPlaying;
    bool standsAtEnd = frameloop && !isPlaying;  // the action was played once, and its last frame stays visible
    setAnimation(slice_.count, shown_ ? shown_->keyName : "");  // also stops the clip, at its first frame
    isPlaying = wasPlaying;
    Currframe = frame < frameLen ? frame : 0;
    if (standsAtEnd) Currframe = frameLen - 1;
    draw();
}

void GameClip3D::play() {
    isPlaying = true;
    draw();
}

// Draws the current frame, and lets the clips that follow this one show the same frame.
void GameClip3D::draw() {
    frameSpeed = frameTime();
    lastTimer = CacheTimer::time;
    if (slice_.count) showFrame();
    else loadImage("");
    for (const auto& follower : followers_)
        if (GameClip3D* clip = lock(follower)) clip->gotoAndPlay(Currframe);
}

// Draws the current frame. The frames were cropped to what is visible in them. So each has a size of its own, and is
// drawn where it was in the uncropped picture.
void GameClip3D::showFrame() {
    int frame = slice_.first + Currframe;
    const Rectangle& region = shown_->rectVo[frame];
    const ActionData::Point& textureSize = shown_->sizePoint;
    bool isEmpty = region.width <= 0;
    loadImage(isEmpty ? "" : keyName);
    defuv = Uv{
        .scaleU = float(region.width / textureSize.x),
        .scaleV = float(region.height / textureSize.y),
        .offsetU = float(region.x / textureSize.x),
        .offsetV = float(region.y / textureSize.y),
    };
    width(region.width);
    height(region.height);
    imageScaleX = shown_->defScale * (slice_.flipped ? -scaleX_ : scaleX_);
    imageScaleY = shown_->defScale * scaleY_;

    // The corner is measured from the middle of the uncropped picture with y pointing down, while the world's y points
    // up.
    const ActionData::Point& corner = shown_->pointVo[frame];
    double middleX = corner.x + region.width / 2, middleY = corner.y + region.height / 2;
    x(middleX * imageScaleX + centerPoint.x);
    y(-middleY * imageScaleY + centerPoint.y);
}

int GameClip3D::frameTime() const {
    if (speed_) return speed_;
    if (action_ == AnConst::waKuang) return miningTime;
    if (action_ == AnConst::Magic && Currframe == castingFrame) return castingTime;
    bool isReady = data_ && data_->ready();
    return static_cast<int>(isReady ? data_->delayTime : AnConst::MountsActionTimer(action_));
}

// A clip that follows another one is moved on by that one.
void GameClip3D::update(double milliseconds) {
    if (target_.expired()) MovieClip3D::update(milliseconds);
}

void GameClip3D::pushNode(GameClip3D& follower) {
    followers_.push_back(follower.self());
    follower.target_ = self();
}

void GameClip3D::setStopGary(bool on) {
    gray = on;
    if (on) stop();
    else play();
}

static const OfferAs clipForScripts(
    "GameClip3D.new",
    [](bool shadow, bool isEffect, double scaleY) -> std::shared_ptr<Owner> {
        auto clip = make<GameClip3D>(shadow, isEffect);
        clip->scaleY(scaleY);
        return clip;
    },
    false, false, 1);
// Lets scripts take the clip as a parameter of the callback `over` in SetAction().
static const bool endedIsShown = [] {
    ScriptListener::shapes[&Arg::of<GameClip3D*>] = [](const void* clip) {
        return toScript(*static_cast<GameClip3D* const*>(clip));
    };
    return true;
}();
static const OfferProperty clips[] = {
    {"centerPoint", &GameClip3D::centerPoint},
    {"loadBaseType", &GameClip3D::loadBaseType},
    {"cid", &GameClip3D::cid},
    {"nextdir", &GameClip3D::dir},
    {"dir", &GameClip3D::dir, &GameClip3D::setDir},
    {"action", &GameClip3D::action, [](GameClip3D& clip, int action) { clip.SetAction(action); }},
    {"isEndframe", [](GameClip3D& clip) { return clip.isEndframe(); }},
    {"isPlaying", [](GameClip3D& clip) { return clip.isPlaying; }},
    {"Currframe", [](GameClip3D& clip) { return clip.Currframe; }},
};
static const OfferMember ofClips[] = {
    {"setSourcedata", &GameClip3D::setSourcedata, false},
    {"load", &GameClip3D::load},
    {"SetAction", &GameClip3D::SetAction, false, nullptr, 0},
    {"setDir", &GameClip3D::setDir},
    {"setFarmeSpeed", &GameClip3D::setFarmeSpeed},
    {"setStopGary", &GameClip3D::setStopGary},
    {"gotoAndPlay", &GameClip3D::gotoAndPlay},
    {"play", &GameClip3D::play},
    {"stop", &GameClip3D::stop},
    {"pushNode",
     [](GameClip3D& clip, GameClip3D* follower) {
         if (follower) clip.pushNode(*follower);
     }},
};

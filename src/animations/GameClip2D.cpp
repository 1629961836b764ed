/*
 * Fetches the animation for a model and an action, and plays it in a window once its frames are
 * there. load() asks the shared store for the data and registers checkComplete(), which picks the
 * frames of the current direction and hands them to the base class. Clips that move together hold
 * each other weakly, and the leader passes on its frame whenever it draws. The model has to be set
 * before the action, because setAction() does nothing while the category is empty.
 */
#include "animations/GameClip2D.h"

#include "animations/AnmationdataManger.h"
#include "script/Offer.h"
#include "script/registry.h"

void GameClip2D::setSourcedata(const std::string& category, const std::string& id, bool load) {
    // Only another model clears the picture. With the same one, the old frames stay visible.
    if (category != category_ || id != id_) {
        dispose();
        data_ = nullptr;
    }
    category_ = category;
    id_ = id;
    if (load) this->load();
}

void GameClip2D::setAction(int action, bool load) {
    if (category_.empty()) return;
    action_ = action;
    if (load) this->load();
}

void GameClip2D::load() {
    isPlaying = true;
    Currframe = 0;
    // The base class holds its own pointer to the drawn animation, so that one goes on until
    // checkComplete() replaces it.
    data_ = AnmationdataManger::Instance().getAnmationData(category_, id_, action_);
    if (!data_) return;
    data_->whenReady(then(&GameClip2D::checkComplete));
    data_->load();
}

// Starts to play if the animation is loaded. It may not be: this is also called when an animation is ready that the
// clip has requested earlier, and no longer shows.
void GameClip2D::checkComplete() {
    if (!isReady()) return;
    ActionData::Slice shown{.first = 0, .count = static_cast<int>(data_->rectVo.size())};
    bool hasDirection = dir_ != 0;
    if (hasDirection) shown = data_->slice(dir_);
    flipped_ = shown.flipped;
    defScale_ = data_->defScale;
    setBlendMode(data_->blend);
    setAnimation(data_, shown.first, shown.count);
    play();
}

void GameClip2D::AddClip(GameClip2D& follower) {
    followers_.push_back(follower.self());
    follower.target_ = self();
}

void GameClip2D::play() {
    MovieClip2D::play();
    // A follower with fewer frames starts over: if this clip is at frame 7 and the follower has 6
    // frames, goTo() sets it to 0. Deleted followers are skipped.
    for (const auto& follower : followers_)
        if (auto clip = std::static_pointer_cast<GameClip2D>(follower.lock())) clip->gotoAndPlay(Currframe);
}

// A clip that follows another one is moved on by that one.
void GameClip2D::update2() {
    auto leader = std::static_pointer_cast<GameClip2D>(target_.lock());
    // While the leader is gone or not loaded yet, the clip runs by its own timer.
    if (!leader || !leader->isReady()) MovieClip2D::update2();
}

void GameClip2D::addedToStage() {
    MovieClip2D::addedToStage();
    // A loaded animation starts again at frame 0 here, because setAnimation() resets Currframe.
    checkComplete();
}

static const Registered<GameClip2D> name;  // layout documents name it
static const OfferMember modelForScripts[] = {
    {"setAction", &GameClip2D::setAction, true},
    {"setDir", &GameClip2D::setDir},
    {"load", &GameClip2D::load},
    {"AddClip",
     [](GameClip2D& clip, GameClip2D* follower) {
         if (follower) clip.AddClip(*follower);
     }},
    {"isEndframe", &GameClip2D::isEndframe},
    {"framenum", &GameClip2D::framenum},
};
static const OfferProperty played[] = {
    {"frameloop", &MovieClip2D::frameloop},
    {"isPlaying", &MovieClip2D::isPlaying},
    {"Currframe", [](MovieClip2D& clip) { return clip.Currframe; }},
    {"overhandler", nullptr, [](MovieClip2D& clip, Callback handler) { clip.overhandler(handler); }},
};

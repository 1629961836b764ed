#include "world/entities/MulitBody.h"

#include "animations/AnConst.h"
#include "animations/GameClip2D.h"
#include "base/lists.h"
#include "base/number.h"

namespace {

using Body = MulitBody;

// The order in which the parts are drawn, for each direction from up to down. Later parts cover earlier ones. YING
// stands for all effects among the parts.
constexpr std::array<Body::Slot, 8> orders[] = {
    {Body::DUNPAI, Body::WUQI, Body::YING, Body::ZUOJI, Body::BODY, Body::TOU, Body::CHIB, Body::DOULI},
    {Body::DUNPAI, Body::YING, Body::ZUOJI, Body::BODY, Body::TOU, Body::CHIB, Body::DOULI, Body::WUQI},
    {Body::DUNPAI, Body::CHIB, Body::YING, Body::ZUOJI, Body::BODY, Body::TOU, Body::DOULI, Body::WUQI},
    {Body::CHIB, Body::YING, Body::ZUOJI, Body::BODY, Body::TOU, Body::DUNPAI, Body::DOULI, Body::WUQI},
    {Body::CHIB, Body::YING, Body::ZUOJI, Body::BODY, Body::TOU, Body::DUNPAI, Body::DOULI, Body::WUQI},
};

constexpr double titleHeight = 80;

}  // namespace

// The camera looks down on the scene at an angle of 60 degrees. The parts of the body are rotated back by it, so that
// they face the player.
MulitBody::MulitBody()
    : effectsBelow_(Node3D::add<GameObject3D>()),
      facingPlayer_(Node3D::add<GameObject3D>()),
      parts_(facingPlayer_.add<GameObject3D>()),
      flatEffects_(facingPlayer_.add<GameObject3D>()),
      effects_(Node3D::add<GameObject3D>()),
      overHead_(Node3D::add<GameObject3D>()),
      signs_(overHead_.add<GameObject3D>()),
      marks_(overHead_.add<GameObject3D>()) {
    facingPlayer_.rotationX(-60);
}

// Returns a part of the picture, such as the weapon. If it doesn't exist yet, it is created with the action and the
// colours of the body.
GameClip3D& MulitBody::addClip3D(Slot slot) {
    GameClip3D*& part = bodyDic_[slot];
    if (part) return *part;
    bool hasShadow = slot == BODY || slot == ZUOJI;
    bool hasOneDirection = slot == TOU;  // the mount's head is only shown when the mount looks down, see sortParts
    part = &parts_.add<GameClip3D>(hasShadow, hasOneDirection);
    part->setDir(dir_);
    part->a(alpha_);
    if (slot != BODY) {
        GameClip3D& body = addClip3D(BODY);
        part->SetAction(body.action());
        part->r(body.r());
        part->g(body.g());
        part->b(body.b());
        if (body.gray) part->setStopGary(true);
        body.pushNode(*part);  // from now on it shows the same frame as the body
    }
    sortParts();
    return *part;
}

// Sorts the parts by the order in which they cover each other when the body looks into its current direction. Only when
// the mount looks down, its head covers the rider and is shown as a part of its own.
void MulitBody::sortParts() {
    int direction = AnConst::isToLeft(dir_) ? AnConst::mirrored(dir_) : dir_;
    const auto& order = orders[direction - 1];
    auto placeInOrder = [&](const Node3D& child) {
        size_t slot = std::ranges::find(bodyDic_, &child) - bodyDic_.begin();
        bool isEffect = slot == bodyDic_.size();  // it is none of the parts
        return std::ranges::find(order, isEffect ? YING : Slot(slot));
    };
    parts_.sortChildren([&](const Node3D& a, const Node3D& b) { return placeInOrder(a) < placeInOrder(b); });
    if (bodyDic_[TOU]) bodyDic_[TOU]->visible(dir_ == AnConst::DOWN);
}

// Plays the action with all parts. `over` is called only once, when the body has finished it.
void MulitBody::setAction(int action, bool once, Callback over) {
    for (GameClip3D* part : bodyDic_)
        if (part) part->SetAction(action, once, part == bodyDic_[BODY] ? over : Callback());
}

void MulitBody::setDir(int direction) {
    dir_ = direction;
    sortParts();
    for (GameClip3D* part : bodyDic_)
        if (part) part->setDir(direction);
}

void MulitBody::setFarmeSpeed(int milliseconds) {
    for (GameClip3D* part : bodyDic_)
        if (part) part->setFarmeSpeed(milliseconds);
}

void MulitBody::setStop(bool on) {
    for (GameClip3D* part : bodyDic_)
        if (part) part->setStopGary(on);
}

void MulitBody::setRGB(double r, double g, double b) {
    for (GameClip3D* part : bodyDic_)
        if (part) {
            part->r(r);
            part->g(g);
            part->b(b);
        }
}

void MulitBody::changeClipYing(bool on) { addClip3D(BODY).shadow = on; }

void MulitBody::alpha(double value) {
    if (alpha_ == value) return;
    alpha_ = value;
    for (GameObject3D* group :
         {static_cast<GameObject3D*>(this), &parts_, &flatEffects_, &effectsBelow_, &effects_, &overHead_, &signs_})
        for (const auto& child : group->children())
            if (auto* part = dynamic_cast<GameObject3D*>(child.get())) part->alpha(value);
}

void MulitBody::addeffect(std::shared_ptr<Node3D> effect, bool under) {
    if (!effect) return;
    if (under) effectsBelow_.addAt(std::move(effect));
    else effects_.add(std::move(effect));
}

void MulitBody::addclipeff(std::shared_ptr<Node3D> effect, bool behind) {
    flatEffects_.addAt(std::move(effect), behind ? 0 : flatEffects_.numChildren());
}

GameClip3D& MulitBody::addEffdat(const std::string& name, bool once, bool behind, int direction, int frameTime) {
    auto clip = make<GameClip3D>();
    if (direction != -1) clip->setDir(direction);
    clip->setSourcedata("player", name);
    addclipeff(clip, behind);
    Callback remove = clip->then([clip = clip.get()] { clip->removeSelf(); });
    clip->SetAction(0, once, once ? remove : Callback(), frameTime);
    return *clip;
}

void MulitBody::addeffBuyName(const std::string& key, const std::string& id, bool below, double x, double y) {
    constexpr int frameTime = 100;  // milliseconds
    if (auto older = effectsByKey_.extract(key)) older.mapped()->removeSelf();
    if (id.empty()) return;
    auto clip = make<GameClip3D>(false, true);
    clip->centerPoint = {x, y};
    clip->setSourcedata("effect", id);
    clip->SetAction(0, false, {}, frameTime);
    if (below) parts_.addAt(clip);
    else addclipeff(clip);
    effectsByKey_[key] = clip;
}

void MulitBody::visEff(bool on) {
    for (GameObject3D* group : {&effectsBelow_, &flatEffects_, &effects_}) group->visible(on);
    for (const auto& [key, effect] : effectsByKey_) effect->visible(on);
}

bool MulitBody::isNumber(const std::string& title) { return std::to_string(toInt(toNumber(title))) == title; }

// Shows these titles above each other over the head. Each one is the name of a picture.
void MulitBody::chengeTitle(const std::vector<std::string>& titles) {
    for (const auto& title : titles_) title->removeSelf();
    titles_.clear();
    // Pictures whose names aren't numbers have an empty margin at the bottom. If there is such a picture, all titles
    // move down by so many pixels.
    bool hasMargins = any(titles, [](const std::string& name) { return !isNumber(name); });
    for (const std::string& name : titles) {
        double margin = 10;
        if (hasMargins) margin = titles_.empty() ? 30 : 45;  // of the lowest title, and of those above it
        auto title = make<GameClip2D>();
        double scale = isNumber(name) ? .8 : .7;
        title->setScale(scale, -2 * scale);  // the scene is tilted, so upright pictures need twice their height
        title->y(static_cast<double>(titles_.size()) * titleHeight - margin);
        title->setSourcedata("effect", name, true);
        overHead_.addAt(title);
        titles_.push_back(std::move(title));
    }
    showTitles();
}

void MulitBody::setTitleVis(bool on) {
    if (showsTitles_ != on) {
        showsTitles_ = on;
        showTitles();
    }
}

void MulitBody::showTitles() {
    for (const auto& title : titles_) title->visible(showsTitles_);
    signs_.y(showsTitles_ ? static_cast<double>(titles_.size()) * titleHeight : 0);
}

void MulitBody::updateTitlePos(double height) { overHead_.y(2 * height); }

void MulitBody::addSign(std::shared_ptr<Node3D> view) { signs_.add(std::move(view)); }

double MulitBody::signHeight() const {
    double height = 0;
    for (const auto& sign : signs_.children())
        height = std::max(height, (overHead_.y() + signs_.y() + dynamic_cast<GameObject3D&>(*sign).y()) / 2);
    return height;
}

void MulitBody::addMark(const std::shared_ptr<UIBase3D>& mark, double scale) {
    mark->scaleX(scale);
    mark->scaleY(-2 * scale);
    marks_.add(mark);
}

void MulitBody::addUi(std::shared_ptr<Node3D> view, double scaleY) {
    if (contains(*view)) return;
    view->scaleY(scaleY);
    addAt(std::move(view), numChildren() - 1);
}

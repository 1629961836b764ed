#include "screens/widgets/NewbieControl.h"

#include "base/Log.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/GameStatic.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"

namespace {

constexpr int farthest = 10;  // how far the arrow moves to each side, in pixels
constexpr std::string_view taskList = "renwuyindao";

// The row of the table for a component during the present main task, or null.
const Value& guideOf(std::string_view type) {
    static const Value none;
    for (const Value& guide : table("newbie")[std::to_string(session<TaskDataManager>().getTaskid())].items())
        if (guide["type"].view() == type) return guide;
    return none;
}

}  // namespace

NewbieView::NewbieView() { mouseEnabled = mouseChildren = false; }

NewbieView::~NewbieView() { std::erase(arrows_, this); }

// Shows an arrow that stands on this side of the target and points at it, with a text and with the picture `frame` as a
// further hint.
void NewbieView::showDis(UIBase3D& target, Side side, const std::string& words, int frame) {
    showIf(side == Below, upArrow);
    showIf(side == Left, rightArrow);
    showIf(side == Above, downArrow);
    showIf(side == Right, leftArrow);
    textLabel.text(words);
    showIf(!words.empty(), groundImage);
    showIf(frame > 0, hintClip);
    hintClip.index(frame);
    hintClip.y(words.empty() ? groundImage.y() : groundImage.y() + groundImage.height());  // below the text

    target_ = target.self();
    place_ = placeBeside(target, side);
    if (Node3D* parent = target.parent()) parent->addChild(self());
    setPosition(place_.x, place_.y);
    std::erase(arrows_, this);
    arrows_.push_back(this);  // the last of all arrows is the visible one

    isUpright_ = side == Below || side == Above;
    offset_ = 0;
    bob();
    doFrameLoop(1, &NewbieView::bob);  // moves the arrow to and fro
}

UIPoint NewbieView::placeBeside(const UIBase3D& target, Side side) const {
    double centredX = target.x() + (target.width() - width()) / 2;
    double centredY = target.y() + (target.height() - height()) / 2;
    switch (side) {
        case Below: return {centredX, target.y() + target.height()};
        case Left: return {target.x() - width(), centredY};
        case Above: return {centredX, target.y() - height()};
        case Right: return {target.x() + target.width(), centredY};
    }
    return {centredX, centredY};
}

void NewbieView::removeFromParent() {
    clearTimer(&NewbieView::bob);
    std::erase(arrows_, this);
    removeSelf();
}

// Whether the arrow has to be hidden: its target isn't visible, or it points at the list of tasks while the buttons of
// the activities would cover it, or while the player is busy with a task already.
bool NewbieView::isHidden() const {
    const UIBase3D* target = disTarget();
    bool isTargetVisible = target && target->scene() && target->visible();
    if (!isTargetVisible) return true;
    return isAtLists && (session<GameStatic>().isUnfolded || isInFight() || isOnHisWay());
}

// Moves the arrow to and fro, and shows it only if no later arrow is visible.
void NewbieView::bob() {
    auto last = std::find_if(arrows_.rbegin(), arrows_.rend(),
                             [](const NewbieView* arrow) { return arrow->scene() && !arrow->isHidden(); });
    visible(last != arrows_.rend() && *last == this);
    if (std::abs(offset_ + step_) > farthest) step_ = -step_;
    offset_ += step_;
    setPosition(place_.x + (isUpright_ ? 0 : offset_), place_.y + (isUpright_ ? offset_ : 0));
}

bool NewbieControl::show(std::string_view type, UIBase3D& part, int step, std::optional<NewbieView::Side> side) {
    const Value& guide = guideOf(type);
    if (guide.isNull()) return false;
    if (!arrow_) arrow_ = make<NewbieView>();
    lastTarget = type;
    arrow_->isAtLists = type == taskList;
    arrow_->showDis(part, side.value_or(static_cast<NewbieView::Side>(guide["dir"][step].i() & 3)),
                    guide["desc"][step].s());
    return true;
}

bool NewbieControl::showIn(const View& screen, std::string_view type, int step, std::optional<NewbieView::Side> side) {
    std::string name = guideOf(type)["but"][step].s();
    UIBase3D* part = name.empty() ? nullptr : screen.getComp(name);
    if (!part && !name.empty()) Log::log(type, "找不到对象");
    return part && show(type, *part, step, side);
}

bool NewbieControl::isWanted(const DragVO& item) {
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    if (!task || task->tState != TaskTrackItemVO::ACCEPTED) return false;
    if (int32_t used = task->row()["execute"]["use"][0].i()) return item.cid == used;
    return task->other().starts_with("equip") && Hooks::isBetter(item) == Better::Now;
}

void NewbieControl::removeFormlast(std::string_view type) {
    bool isTaskOver = type == taskList;  // then the arrow is removed, whatever it points at
    if (isTaskOver || lastTarget == type) removeSelf();
}

void NewbieControl::removeSelf() {
    if (arrow_) arrow_->removeFromParent();
}

// The functions with which scripts guide the player. Scripts can use the game's own arrow (NewbieControl), or an arrow
// that they create (NewbieView).
static const Offer<&NewbieControl::removeFormlast, &NewbieControl::removeSelf, &NewbieControl::lastTarget> guideEnds;
static void removeTotarget(NewbieView& arrow, UIBase3D* part) {
    if (part && arrow.disTarget() == part) arrow.removeFromParent();
}
static const OfferAs arrows[] = {
    {"NewbieControl.lastTarget=", [](std::string name) { session<NewbieControl>().lastTarget = name; }},
    {"NewbieControl.haveParent", Told{&NewbieControl::haveParent}},
    {"NewbieControl.show",
     [](View* screen, std::string type, UIBase3D* part, int step, int side) {
         auto wanted = side < 0 ? std::optional<NewbieView::Side>() : static_cast<NewbieView::Side>(side & 3);
         auto& control = session<NewbieControl>();
         return part ? control.show(type, *part, step, wanted) : screen && control.showIn(*screen, type, step, wanted);
     },
     nullptr, 0, -1},
    {"NewbieView.new", []() -> std::shared_ptr<Owner> { return make<NewbieView>(); }},
    {"NewbieOpenView.tasknewbie", Told{[] { return &session<NewbieView>(); }}},
    {"NewbieOpenView.getNewbieView", [] { return &session<NewbieView>(); }},
    {"NewbieNeverView.showDis",
     [](UIBase3D* part, int side, std::string words, int frame) {
         if (part) session<NewbieView>().showDis(*part, static_cast<NewbieView::Side>(side & 3), words, frame);
     },
     "请点击这里", 0},
    {"NewbieNeverView.removeSelf", [] { session<NewbieView>().removeFromParent(); }},
    {"NewbieNeverView.removeFromParent", [] { session<NewbieView>().removeFromParent(); }},
    {"NewbieNeverView.removeTotarget", [](UIBase3D* part) { removeTotarget(session<NewbieView>(), part); }},
    {"NewbieNeverView.disTarget", Told{&NewbieView::disTarget}},
};
static const OfferProperty pointsAt("disTarget", &NewbieView::disTarget);
static const OfferMember arrowMembers[] = {
    {"showDis",
     [](NewbieView& arrow, UIBase3D* part, int side, std::string words, int frame) {
         if (part) arrow.showDis(*part, static_cast<NewbieView::Side>(side & 3), words, frame);
     },
     "请点击这里", 0},
    {"removeFromParent", &NewbieView::removeFromParent},
    {"removeTotarget", removeTotarget},
};

#include "world/entities/Thing2d.h"

#include "animations/AnConst.h"
#include "base/lists.h"
#include "config/Config.h"
#include "engine/core/Engine3D.h"
#include "engine/sprites/Image3D.h"
#include "gamedata/Scenes.h"
#include "gamedata/UrlManager.h"
#include "script/session.h"
#include "velm/UIBase3D.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int belowHead = 5, belowHeadOfPlayers = 8;  // pixels from the top of the head down to the health bar

double share(int64_t part, int64_t whole) { return whole > 0 ? static_cast<double>(part) / whole : 0; }
bool isPlayer(const ThingData& data) { return data.kind == AnKind::USER || data.kind == AnKind::PLAYER; }

Rectangle raised(const Rectangle& area, double rise) { return {area.x, area.y - rise, area.width, area.height}; }

// Whether two areas overlap by more than a few pixels at their edges.
bool overlap(const Rectangle& a, const Rectangle& b) {
    constexpr double edge = 3;  // pixels
    Rectangle both = a.intersection(b);
    return both.width > edge && both.height > edge;
}

// How many pixels a name has to move up so that it overlaps no other name. 0 if it would end up too far above its head,
// as in a crowd.
double riseAbove(const std::vector<Rectangle>& others, const Rectangle& name) {
    constexpr double highest = 150;
    double rise = 0;
    while (rise <= highest) {
        auto isInWay = [&](const Rectangle& other) { return overlap(other, raised(name, rise)); };
        auto other = std::ranges::find_if(others, isInWay);
        if (other == others.end()) return rise;
        rise = name.bottom() - other->y;  // then the name stands on top of the other one
    }
    return 0;
}

}  // namespace

// The health bar over the head of a player or a monster. Players have a second, yellow bar below it for the inner force
// (内功) that absorbs damage.
class Bar2d : public GameObject3D {
public:
    Bar2d() { mouseEnabled = false; }

    void value(double life) { fill(hpImg_, life); }
    void ngValue(double force) {
        if (!mpImg_) mpImg_ = &addRow("xiaohuang", rowHeight - 2);
        fill(*mpImg_, force);
    }
    using GameObject3D::alpha;
    void alpha(double value) override {
        for (const auto& row : children()) row->a(value);
    }

private:
    static constexpr double barWidth = 50;
    static constexpr int rowHeight = 4;

    // Adds a frame and the coloured bar inside it at the height `y`, and returns the coloured bar.
    Image3D& addRow(const char* skin, int y) {
        addImage("xiaokuang", barWidth + 2, rowHeight, y);
        return addImage(skin, barWidth, rowHeight - 2, y);
    }
    Image3D& addImage(const char* skin, double width, double height, int y) {
        auto& image = add<Image3D>(width, height, 1, 1);
        image.loadImage(UrlManager::getCompPng(skin, true));
        image.y(y);
        return image;
    }
    // Shortens the bar at its right end to `share` of its full width. The width is never 0, because an image of the
    // width 0 is drawn as wide as its picture file.
    static void fill(Image3D& row, double share) {
        row.visible(share > 0);
        row.width(barWidth * std::clamp(share, .001, 1.0));
        row.x((row.width() - barWidth) / 2);
    }

    Image3D& hpImg_ = addRow("xiaohong", -2);
    Image3D* mpImg_ = nullptr;
};

void Thing2d::added() {
    updataBar();
    if (isPngName()) return showPicture();
    const ThingData& data = thing_.data();
    bool isNpcOfWar = data.kind == AnKind::NPC && MapUtil::here() == MAP_PELMAR_WAR;  // these have no names
    bool isShown = session<ThingSprite>().thingSpvis && !isNpcOfWar;
    if (isShown && ThingUtil::OnlyshowName(data)) nameText_.showName(true);
}

void Thing2d::removeFromLayer() {
    nameText_.dispose();
    if (bar_) bar_->removeFromLayer();
    bar_ = nullptr;
}

// Whether the thing has a health bar: all players, pets and carts have one, and monsters while they are injured.
bool Thing2d::hasBar() const {
    const ThingData& data = thing_.data();
    if (isPlayer(data) || data.kind == AnKind::PET || data.kind == AnKind::DART) return true;
    if (data.kind != AnKind::MONSTER || AnKind::isBoss(data.cid)) return false;
    const auto& monster = static_cast<const AnData&>(data);
    return monster.hp > 0 && monster.hp < monster.maxhp;
}

// Creates or removes the health bar, and shows the current health in it.
void Thing2d::updataBar() {
    bool isShown = thing_.inView && hasBar();
    if (isShown && !bar_) {
        bar_ = make<Bar2d>();
        BasicEngine3D::current->top3d.add(bar_);
    }
    if (!isShown && bar_) {
        bar_->removeFromLayer();
        bar_ = nullptr;
    }
    if (!bar_) return;
    const auto& data = static_cast<const AnData&>(thing_.data());
    bar_->value(share(data.hp, data.maxhp));
    bool hasInnerForce = isPlayer(data) && data.maxNeiGongMP && !Config::isJingJianBan;
    if (hasInnerForce) bar_->ngValue(share(data.NeiGong, data.maxNeiGongMP));
    bar_->visible(isVisible_);
    bar_->alpha(alpha_);
    upDatePos();
}

void Thing2d::upDatePos() {
    nameText_.upDateNamePos();
    if (!bar_) return;
    const ThingData& data = thing_.data();
    int below = isPlayer(data) || data.kind == AnKind::PET ? belowHeadOfPlayers : belowHead;
    bar_->setPosition(thing_.x(), -thing_.getheady() - below);
}

void Thing2d::setVisible(bool on) {
    isVisible_ = on;
    nameText_.setVisible(on && !isCovered_);
    if (picture_) picture_->visible(!isCovered_);
    if (bar_) bar_->visible(on);
}

void Thing2d::alpha(double value) {
    alpha_ = value;
    nameText_.setAlpha(value);
    if (bar_) bar_->alpha(value);
}

// NPCs of level 1, whom players meet first, have painted names.
bool Thing2d::isPngName() const {
    return thing_.data().kind == AnKind::NPC && static_cast<const AnData&>(thing_.data()).lvl == 1;
}

void Thing2d::showPicture() {
    if (picture_ || AnKind::notName(static_cast<const AnData&>(thing_.data()).npcType)) return;
    picture_ = make<GameClip3D>(false, true);
    picture_->scaleX(.8);
    picture_->scaleY(.8);
    picture_->centerPoint.y = thing_.outline.height + 10;
    picture_->setSourcedata(UrlManager::getNPCnameImg(), thing_.data().look());
    picture_->SetAction(AnConst::PICTURE);
    thing_.body->addclipeff(picture_);
}

void Thing2d::ShowName(bool on) {
    if (!isPngName()) nameText_.showName(on);
}

void Thing2d::upDateName() {
    nameText_.upDateName();
    if (auto* animal = dynamic_cast<Animal*>(&thing_)) animal->body->updateTitlePos(animal->getTitleY());
    if (thing_.inView) thing_.showMarks();
}

Rectangle Thing2d::nameArea() const {
    double width = getNamewidth(), height = nameText_.getHeight(), bottom = nameText_.bottom();
    if (picture_) {
        constexpr double letterWidth = 17, letterHeight = 23, above = 10;  // of a painted name, in pixels
        constexpr int bytesPerLetter = 3;                                  // Chinese in UTF-8
        width = static_cast<double>(thing_.data().nickname.size()) / bytesPerLetter * letterWidth;
        height = letterHeight;
        bottom -= above;
    }
    return {thing_.x() - width / 2, bottom - height, width, height};
}

// Returns the area of the name together with the icons beside it and the titles above it. Other names keep clear of
// this whole area.
Rectangle Thing2d::withMarks(const Rectangle& name) const {
    double left = name.x, top = name.y - thing_.body->titlesHeight(), right = name.right(), bottom = name.bottom();
    const GameObject3D& marks = thing_.body->marks();
    for (const auto& child : marks.children()) {
        auto& mark = static_cast<const UIBase3D&>(*child);
        // The upper left corner of the icon on the map. Nodes of the body have two units for each pixel of the height.
        double x = thing_.x() + mark.x(), scale = mark.scaleX();
        double y = thing_.y() + nameText_.lift() - (marks.parent()->y() + mark.y()) / 2;
        left = std::min(left, x);
        right = std::max(right, x + mark.width() * scale);
        top = std::min(top, y);
        bottom = std::max(bottom, y + mark.height() * scale);
    }
    return {left, top, right - left, bottom - top};
}

// Finds a place for the name at which it covers no other name and isn't covered by the main screen. If there is none,
// the name is hidden.
void Thing2d::placeName(std::vector<Rectangle>& names, const std::vector<Rectangle>& covered) {
    auto* animal = dynamic_cast<Animal*>(&thing_);
    Rectangle name = nameArea();
    double rise = 0;  // pixels by which the name moves up; negative if it moves down
    bool isStanding = !animal || animal->animalMove.isIdle();
    if (isVisible_ && isStanding) {
        Rectangle nameWithMarks = withMarks(name);
        if (!picture_) rise = riseAbove(names, nameWithMarks);
        names.push_back(raised(nameWithMarks, rise));
    }

    // When the main screen covers only the head of a player, his name moves down onto his body.
    constexpr double bodyHeight = 70;
    auto coversName = [&](const Rectangle& part) { return overlap(part, raised(name, rise)); };
    auto part = std::ranges::find_if(covered, coversName);
    bool isOnlyOverHead = part != covered.end() && part->bottom() - name.y <= bodyHeight;
    if (isOnlyOverHead && isPlayer(thing_.data())) rise = name.y - part->bottom();
    bool hasMoved = nameText_.rise(rise);
    if (hasMoved && animal) animal->body->updateTitlePos(animal->getTitleY());

    showCovered(any(covered, coversName));
}

// Hides the name, the title and the icons beside the name while the main screen lies over them.
void Thing2d::showCovered(bool isCovered) {
    if (isCovered == isCovered_) return;
    isCovered_ = isCovered;
    setVisible(isVisible_);
    thing_.showMarks();
}

double Thing2d::getNamewidth() const { return nameText_.getWidth(); }

int Thing2d::getNameheight() const {
    constexpr int paintedNameHeight = 90;
    return isPngName() ? paintedNameHeight : nameText_.getHeight() + static_cast<int>(nameText_.lift());
}

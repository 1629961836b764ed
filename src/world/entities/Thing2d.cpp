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

constexpr int belowHead = 5, belowHeadOfPlayers = 8;

double share(int64_t part, int64_t whole) { return whole > 0 ? static_cast<double>(part) / whole : 0; }
bool isPlayer(const ThingData& data) { return data.kind == AnKind::USER || data.kind == AnKind::PLAYER; }

}  // namespace

// What is left of somebody's life, over his head. A player has a second one for the force that shields him.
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
    static constexpr int rowHeight = 4;  // the rows touch

    Image3D& addRow(const char* skin, int height) {
        auto picture = [&](double width, double rowHeight, const char* name) -> Image3D& {
            auto& image = add<Image3D>(width, rowHeight, 1, 1);
            image.loadImage(UrlManager::getCompPng(name, true));
            image.y(height);
            return image;
        };
        picture(barWidth + 2, rowHeight, "xiaokuang");
        return picture(barWidth, rowHeight - 2, skin);
    }
    // Its left end stays where it is. An image without a width would take that of its picture.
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
    bool isShown = session<ThingSprite>().thingSpvis && (data.kind != AnKind::NPC || MapUtil::here() != MAP_PELMAR_WAR);
    if (isShown && ThingUtil::OnlyshowName(data)) nameText_.showName(true);
}

void Thing2d::removeFromLayer() {
    nameText_.dispose();
    if (bar_) bar_->removeFromLayer();
    bar_ = nullptr;
}

bool Thing2d::hasBar() const {
    const ThingData& data = thing_.data();
    if (isPlayer(data) || data.kind == AnKind::PET || data.kind == AnKind::DART) return true;
    if (data.kind != AnKind::MONSTER || AnKind::isBoss(data.cid)) return false;
    const auto& monster = static_cast<const AnData&>(data);
    return monster.hp > 0 && monster.hp < monster.maxhp;
}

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
    if (isPlayer(data) && data.maxNeiGongMP && !Config::isJingJianBan)
        bar_->ngValue(share(data.NeiGong, data.maxNeiGongMP));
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

// The names of the first NPCs are painted.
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
    constexpr double letter = 17, line = 23, above = 10;  // of the painted ones
    double width = getNamewidth(), height = nameText_.getHeight(), bottom = nameText_.bottom();
    if (picture_) {
        width = static_cast<double>(thing_.data().nickname.size()) / 3 * letter;
        height = line;
        bottom -= above;
    }
    return {thing_.x() - width / 2, bottom - height, width, height};
}

// Others leave room for what stands beside it as well, and for titles above it.
Rectangle Thing2d::withMarks(const Rectangle& name) const {
    double left = name.x, top = name.y - thing_.body->titlesHeight(), right = name.right(), bottom = name.bottom();
    const GameObject3D& marks = thing_.body->marks();
    for (const auto& child : marks.children()) {
        auto& mark = static_cast<const UIBase3D&>(*child);
        double x = thing_.x() + mark.x(), scale = mark.scaleX();
        double y = thing_.y() + nameText_.lift() - (marks.parent()->y() + mark.y()) / 2;
        left = std::min(left, x);
        right = std::max(right, x + mark.width() * scale);
        top = std::min(top, y);
        bottom = std::max(bottom, y + mark.height() * scale);
    }
    return {left, top, right - left, bottom - top};
}

// Where the main screen lies over a player's head only, one reads his name on him.
void Thing2d::placeName(std::vector<Rectangle>& names, const std::vector<Rectangle>& covered) {
    constexpr double touches = 3, highest = 150, figure = 70;
    auto* animal = dynamic_cast<Animal*>(&thing_);
    Rectangle name = nameArea(), own = withMarks(name);
    double rise = 0;
    auto isOn = [&](const Rectangle& other) {
        Rectangle both = other.intersection({own.x, own.y - rise, own.width, own.height});
        return both.width > touches && both.height > touches;
    };
    if (isVisible_ && (!animal || animal->animalMove.isIdle())) {
        while (!picture_ && rise <= highest) {
            auto at = std::ranges::find_if(names, isOn);
            if (at == names.end()) break;
            rise = own.bottom() - at->y;
        }
        if (rise > highest) rise = 0;  // a crowd
        names.push_back({own.x, own.y - rise, own.width, own.height});
    }
    own = name;
    auto part = std::ranges::find_if(covered, isOn);
    bool isOverHead = part != covered.end() && part->bottom() - name.y <= figure;
    if (isOverHead && isPlayer(thing_.data())) rise = name.y - part->bottom();
    if (nameText_.rise(rise) && animal) animal->body->updateTitlePos(animal->getTitleY());
    bool wasCovered = std::exchange(isCovered_, any(covered, isOn));
    if (isCovered_ != wasCovered) {
        setVisible(isVisible_);
        thing_.showMarks();
    }
}

double Thing2d::getNamewidth() const { return nameText_.getWidth(); }

int Thing2d::getNameheight() const {
    return isPngName() ? 90 : nameText_.getHeight() + static_cast<int>(nameText_.lift());
}

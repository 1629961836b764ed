#include "combat/Hurteff.h"

#include "base/clock.h"
#include "base/lists.h"
#include "engine/core/Engine3D.h"
#include "script/session.h"
#include "velm/Box.h"
#include "velm/Image.h"
#include "velm/Tween.h"
#include "velm/UIClipText.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapSprite.h"

namespace {

enum Colour : uint32_t {
    red = 0xFF0000,
    green = 0x00FF00,
    grey = 0x808080,
    yellow = 0xFFFF00,
    orange = 0xFF8010,
    gold = 0xFFAF30,
    white = 0xFFFFFF,
};

// The text of a flying number, and its colour.
struct Words {
    std::string text;
    uint32_t colour;
};

// A value with its sign: healing in green, damage in `colour`. A player who loses at most 1 has parried the blow.
Words signedValue(int64_t value, const std::string& before, uint32_t colour, bool isPlayer) {
    if (value < 0) return {before + "+" + std::to_string(-value), green};
    if (value <= 1 && isPlayer) return {"抵挡", white};
    return {before + "-" + std::to_string(value), colour};
}

// The text for a blow of this kind. `isPlayer` is about the target, `isHoly` and `byMonster` are about the attacker.
Words wordsOf(int64_t value, int32_t kind, bool isPlayer, bool isHoly, bool byMonster) {
    std::string number = std::to_string(value), holy = isHoly ? "神圣" : "";
    switch (kind) {
        case Hurteff::Plain: return signedValue(value, holy, isHoly ? gold : red, isPlayer);
        case Hurteff::Heavy: return {(byMonster ? "怪物暴击-" : "-") + number, yellow};
        case Hurteff::Prestige: return signedValue(value, "声望压制" + holy, orange, isPlayer);
        case Hurteff::Lucky: return {"-" + number, yellow};
        case Hurteff::Dodged: return {"闪避", grey};
        case Hurteff::Magic: return signedValue(value, holy, red, isPlayer);
        case Hurteff::Killed: return signedValue(value, "斩杀" + holy, red, isPlayer);
        case Hurteff::Weaker: return {"职业压制", orange};
        case Hurteff::Stronger: return {"职业抵抗", orange};
        case Hurteff::Exp: return {"经验+" + number, green};
        case Hurteff::Shield: return {"内功+" + number, yellow};
        default: return {};
    }
}

// The place where a number begins to fly, in pixels from the middle of the role.
struct Offset {
    double x = 0, y = 0;
};
// Different kinds of numbers begin at different places, so that they don't cover each other.
Offset offsetOfKind(int32_t kind) {
    switch (kind) {
        case Hurteff::Plain: return {20, 0};
        case Hurteff::Heavy:
        case Hurteff::Killed: return {0, -30};
        case Hurteff::Prestige: return {-30, 20};
        case Hurteff::Dodged: return {-60, 0};
        case Hurteff::Weaker: return {-73, 40};
        case Hurteff::Stronger: return {-70, 0};
        case Hurteff::Exp: return {60, 50};
        case Hurteff::Shield: return {60, 75};
        default: return {};
    }
}
// `isHoly`: the blow comes from a god of war (战神), whose numbers stand higher and to the right.
Offset offsetOf(int32_t kind, bool isHoly) {
    Offset offset = offsetOfKind(kind);
    return isHoly ? Offset{offset.x + 60, offset.y - 20} : offset;
}

// A number that flies up from a role, such as the damage of a blow, and fades. The object is then used again for
// another number.
class Number : public Box {
public:
    bool isFree = true;
    double shownAt = 0;  // frame clock
    Offset place;

    void play(const Words& words, Offset at, int32_t kind, bool isBig, bool isOwnDamage, bool isHoly);

private:
    void dress(const Words& words, int32_t kind, bool isBig, bool isHoly);
    void drift(double dx);
    void swell(int32_t kind, bool isBig);
    void fade(double seconds, double rise);

    Image& background_ = add<Image>();
    UIClipText& text_ = add<UIClipText>();
    double shift_ = 0;  // pixels by which a swelling number moves to the left, so that its middle stays in place
    double fadeTime_ = 1;
};

// The layer with all flying numbers. It lies on the map and moves with it.
class Numbers : public Box {
public:
    void start() override {
        BasicEngine3D::current->newui.add(std::static_pointer_cast<GameObject3D>(self()));
        session<MapSprite>().mapMove.lay(self());
    }
    Number& getHurt() {
        for (Number* number : all_)
            if (number->isFree) return *number;
        return *all_.emplace_back(&add<Number>());
    }
    // Numbers that appear at the same time and place stand above each other. Returns the place in the first free line.
    Offset above(Offset place) const {
        constexpr double lineHeight = 24, nearX = 80, sameTime = 500;  // pixels, pixels, milliseconds
        constexpr int mostLines = 3;
        auto isCovered = [&](const Number* other) {
            bool isRecent = !other->isFree && CacheTimer::time - other->shownAt < sameTime;
            return isRecent && std::abs(other->place.x - place.x) < nearX &&
                   std::abs(other->place.y - place.y) < lineHeight;
        };
        for (int line = 0; line < mostLines && any(all_, isCovered); ++line) place.y -= lineHeight;
        return place;
    }

private:
    std::vector<Number*> all_;
};

// Sets the text and its font. Big numbers have a background and digits of their own.
void Number::dress(const Words& words, int32_t kind, bool isBig, bool isHoly) {
    // The characters in the picture of the font, in their order.
    static const char* const characters =
        "闪避暴击斩杀抵挡威慑力率道术攻经验值魔法防御内功生命物理幸运命中诅咒格挡神圣佑韧性声望压制怪职业抗+-"
        "         0123456789%.";
    constexpr int firstNarrow = 46;  // the index of the first narrow character
    background_.visible(isBig);
    if (isBig) {
        bool isKill = kind == Hurteff::Killed;
        const char* critical = isHoly ? "png.comp.baojiditu_yx" : "png.comp.baojiditu";
        background_.skin(isKill ? "png.comp.zhanshaditu" : critical);
        background_.setPosition(-95, -20);
        text_.setSkin(isKill ? "png.comp.zhanshashuzi" : "png.comp.baojishuzi", "0123456789", 10, 1);
        text_.numIndex = 0;
        text_.gap(0);
    } else {
        bool isWord = kind == Hurteff::Weaker || kind == Hurteff::Stronger;
        text_.setSkin("png.comp.baoji", characters, 12, 6);
        text_.numIndex = isWord ? 0 : firstNarrow;
        text_.gap(kind == Hurteff::Stronger ? 2 : 0);
        text_.color(words.colour);
    }
    text_.text(words.text);
}

// Shows the number. Common damage of the own role flies to the left, rewards fly to the right, and all others grow for
// a moment.
void Number::play(const Words& words, Offset at, int32_t kind, bool isBig, bool isOwnDamage, bool isHoly) {
    isFree = false;
    shownAt = CacheTimer::time;
    place = at;
    visible(true);
    alpha(1);
    scale(1);
    dress(words, kind, isBig, isHoly);
    fadeTime_ = isBig ? .4 : 1;
    setPosition(place.x - (isBig ? 0 : text_.textWidth() / 2.), place.y);
    bool isReward = kind >= Hurteff::Exp;
    if (kind == Hurteff::Plain && isOwnDamage) {
        addPosition(-50);
        drift(-100);
    } else if (isReward) drift(80);
    else swell(kind, isBig);
}

// Flies up and aside by `dx` pixels, and then fades.
void Number::drift(double dx) {
    Tween::to(*this, .5, {.x = x() + dx, .y = y() - 100}, then([this] { doOnce(100, [this] { fade(.5, 30); }); }));
}

// Grows quickly, so that the player notices it, shrinks again, and stands still for a moment before it fades.
void Number::swell(int32_t kind, bool isBig) {
    constexpr double swellTime = .08, largest = 1.6;
    shift_ = isBig ? 0 : text_.textWidth() * .3;
    double toSide = -shift_;
    if (isBig) toSide = kind == Hurteff::Killed ? 150 : -150;
    Tween::to(*this, swellTime, {.x = x() + toSide, .y = y() - (isBig ? 20 : 10), .scale = largest}, then([this] {
        Tween::to(*this, swellTime, {.x = x() + shift_, .scale = 1},
                  then([this] { doOnce(300, [this] { fade(fadeTime_, 20); }); }));
    }));
}

void Number::fade(double seconds, double rise) {
    Tween::to(*this, seconds, {.y = y() - rise, .alpha = .1}, then([this] {
        isFree = true;
        visible(false);
    }));
}

}  // namespace

// Shows the number for a blow or a reward over the role. `value` is what the role loses, or the reward. `other` is the
// id of the attacker.
void Hurteff::play(const Animal& animal, int64_t value, int32_t kind, int64_t other) {
    AnKind::Kind target = animal.data().kind;
    bool isOwn = target == AnKind::PLAYER, isPlayer = isOwn || target == AnKind::USER;
    bool isReward = kind >= Exp;  // only the own role's rewards are shown
    if (isReward && (!isOwn || !value)) return;
    Thing* attacker = ThingUtil::getThingById(other);
    auto* pet = dynamic_cast<Pet*>(attacker);
    bool isHoly = pet && pet->petData().PetType == PetData::Type_zhanshen;
    bool byMonster = attacker && attacker->data().kind == AnKind::MONSTER;
    Words words = wordsOf(value, kind, isPlayer, isHoly, byMonster);
    bool isBig = (kind == Heavy && !byMonster) || kind == Killed;
    if (isBig) words.text = std::to_string(std::abs(value));  // the font for big numbers only has digits
    Offset offset = offsetOf(kind, isHoly);
    offset.x += animal.x();
    offset.y += animal.y() - animal.outline.height / 2;
    auto& numbers = session<Numbers>();
    bool isOwnDamage = isOwn && value > 1;
    numbers.getHurt().play(words, numbers.above(offset), kind, isBig, isOwnDamage, isHoly);
}

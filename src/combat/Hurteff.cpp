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

// What a number says, and how.
struct Words {
    std::string text;
    uint32_t colour;
};

Words signedValue(int64_t value, const std::string& before, uint32_t colour, bool isPlayer) {
    if (value < 0) return {before + "+" + std::to_string(-value), green};
    if (value <= 1 && isPlayer) return {"抵挡", white};
    return {before + "-" + std::to_string(value), colour};
}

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

struct Offset {
    double x = 0, y = 0;
};
Offset offsetOf(int32_t kind, bool isHoly) {
    auto of = [&]() -> Offset {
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
    };
    Offset offset = of();
    return isHoly ? Offset{offset.x + 60, offset.y - 20} : offset;
}

class Number : public Box {
public:
    bool isFree = true;
    double since = 0;  // when it came, and where
    Offset place;

    void play(const Words& words, Offset at, int32_t kind, bool isBig, bool isOwn, bool isHoly);

private:
    void dress(const Words& words, int32_t kind, bool isBig, bool isHoly);
    void drift(double dx);
    void swell(int32_t kind, bool isBig);
    void fade(double seconds, double rise);

    Image& ground_ = add<Image>();
    UIClipText& text_ = add<UIClipText>();
    double aside_ = 0, fadeTime_ = 1;
};

// They lie on the map, and go with it.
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
    // Where several strike at once each number stands above the last ones.
    Offset above(Offset place) const {
        constexpr double line = 24, near = 80, moment = 500;
        constexpr int most = 3;
        auto isHere = [&](const Number* other) {
            return !other->isFree && CacheTimer::time - other->since < moment &&
                   std::abs(other->place.x - place.x) < near && std::abs(other->place.y - place.y) < line;
        };
        for (int lines = 0; lines < most && any(all_, isHere); ++lines) place.y -= line;
        return place;
    }

private:
    std::vector<Number*> all_;
};

void Number::dress(const Words& words, int32_t kind, bool isBig, bool isHoly) {
    static const char* const signs =
        "闪避暴击斩杀抵挡威慑力率道术攻经验值魔法防御内功生命物理幸运命中诅咒格挡神圣佑韧性声望压制怪职业抗+-"
        "         0123456789%.";
    constexpr int digits = 46;  // from here on they are narrow
    ground_.visible(isBig);
    if (isBig) {
        bool isKill = kind == Hurteff::Killed;
        ground_.skin(isKill ? "png.comp.zhanshaditu" : isHoly ? "png.comp.baojiditu_yx" : "png.comp.baojiditu");
        ground_.setPosition(-95, -20);
        text_.setSkin(isKill ? "png.comp.zhanshashuzi" : "png.comp.baojishuzi", "0123456789", 10, 1);
        text_.numIndex = 0;
        text_.gap(0);
    } else {
        text_.setSkin("png.comp.baoji", signs, 12, 6);
        text_.numIndex = kind == Hurteff::Weaker || kind == Hurteff::Stronger ? 0 : digits;
        text_.gap(kind == Hurteff::Stronger ? 2 : 0);
        text_.color(words.colour);
    }
    text_.text(words.text);
}

void Number::play(const Words& words, Offset at, int32_t kind, bool isBig, bool isOwn, bool isHoly) {
    isFree = false;
    since = CacheTimer::time;
    place = at;
    visible(true);
    alpha(1);
    scale(1);
    dress(words, kind, isBig, isHoly);
    fadeTime_ = isBig ? .4 : 1;
    setPosition(place.x - (isBig ? 0 : text_.textWidth() / 2.), place.y);
    if (kind == Hurteff::Plain && isOwn) {
        addPosition(-50);
        drift(-100);
    } else if (kind >= Hurteff::Exp) drift(80);
    else swell(kind, isBig);
}

void Number::drift(double dx) {
    Tween::to(*this, .5, {.x = x() + dx, .y = y() - 100}, then([this] { doOnce(100, [this] { fade(.5, 30); }); }));
}

// It strikes the eye, and then stands still to be read.
void Number::swell(int32_t kind, bool isBig) {
    constexpr double quick = .08, large = 1.6;
    aside_ = isBig ? 0 : text_.textWidth() * .3;
    double side = !isBig ? -aside_ : kind == Hurteff::Killed ? 150 : -150;
    Tween::to(*this, quick, {.x = x() + side, .y = y() - (isBig ? 20 : 10), .scale = large}, then([this] {
        Tween::to(*this, quick, {.x = x() + aside_, .scale = 1},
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

void Hurteff::play(const Animal& animal, int64_t value, int32_t kind, int64_t other) {
    AnKind::Kind own = animal.data().kind;
    if (kind >= Exp && (own != AnKind::PLAYER || !value)) return;
    Thing* attacker = ThingUtil::getThingById(other);
    auto* pet = dynamic_cast<Pet*>(attacker);
    bool isHoly = pet && pet->petData().PetType == PetData::Type_zhanshen;
    bool byMonster = attacker && attacker->data().kind == AnKind::MONSTER;
    Words words = wordsOf(value, kind, own == AnKind::PLAYER || own == AnKind::USER, isHoly, byMonster);
    bool isBig = (kind == Heavy && !byMonster) || kind == Killed;
    if (isBig) words.text = std::to_string(std::abs(value));
    Offset offset = offsetOf(kind, isHoly);
    offset.x += animal.x();
    offset.y += animal.y() - animal.outline.height / 2;
    auto& numbers = session<Numbers>();
    numbers.getHurt().play(words, numbers.above(offset), kind, isBig, own == AnKind::PLAYER && value > 1, isHoly);
}

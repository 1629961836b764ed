#include "combat/StateEffect.h"

#include "animations/GameClip2D.h"
#include "combat/StateVO.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/ClipText.h"
#include "toushang_bxUI.h"
#include "world/entities/Animal.h"
#include "xuruoUI.h"

namespace {

constexpr double signScale = .7;  // of the signs over a head
constexpr int frameTime = 150;    // milliseconds for a picture of an animation

// The sign over a role that was turned into something else. It counts down the time that is left.
class ChangedSign : public toushang_bxUI {
public:
    explicit ChangedSign(const StateVO& state) : state_(state) {
        digits_.setSkin(digitClip.skin(), "0123456789:", 1, 11);
        digits_.setPosition(digitClip.x(), digitClip.y());
        digitClip.removeSelf();
        if (state_.leftTime <= 0) return;
        doLoop(1000, &ChangedSign::tick);
        tick();
    }

private:
    void tick() {
        auto left = std::max(0L, std::lround(state_.left()));
        digits_.text(DateUtil::getShowTime(left));
        if (!left) clearTimer(&ChangedSign::tick);
    }
    const StateVO state_;
    ClipText& digits_ = add<ClipText>();
};

// An animation around the role, which is repeated until the state ends.
std::shared_ptr<Node3D> animationOf(const StateVO& state, const std::string& source) {
    constexpr int32_t effectState = 10;  // its pictures are in another folder
    auto clip = make<GameClip2D>();
    clip->setSourcedata(state.id == effectState ? "effect" : "player", source, true);
    clip->frameSpeed = frameTime;
    clip->scaleX(.8);
    clip->scaleY(1.6);
    return clip;
}

bool isAnimation(int32_t state) { return state == 10 || (state >= 56 && state <= 59); }
bool isBelowRole(int32_t state) { return state == 23 || state == 5; }

// Puts the signs of all states side by side, with their middle over the role.
void layOut(const Node3D& row) {
    std::vector<xuruoUI*> signs;
    for (const auto& child : row.children())
        if (auto* sign = dynamic_cast<xuruoUI*>(child.get())) signs.push_back(sign);
    double position = -static_cast<double>(signs.size()) / 2;  // in widths of a sign
    for (xuruoUI* sign : signs) {
        sign->x(position * sign->width() * signScale);
        ++position;
    }
}

// Adds a sign over the head of a role.
std::shared_ptr<Node3D> signOf(Animal& animal, const StateVO& state) {
    constexpr double usualHeight = 20, countdownHeight = 90;  // pixels over the head
    bool hasCountdown = StateVO::isDaojishi(state.id);
    std::shared_ptr<View> sign;
    if (hasCountdown) {
        sign = make<ChangedSign>(state);
    } else {
        auto picture = make<xuruoUI>();
        picture->img_tu.skin("png.biaotou." + std::to_string(state.id));
        sign = picture;
    }
    sign->scaleX(signScale);
    sign->scaleY(-2 * signScale);
    sign->setPosition(-sign->width() * signScale / 2, hasCountdown ? countdownHeight : usualHeight);
    animal.body->addSign(sign);
    layOut(*sign->parent());
    return sign;
}

// Adds an effect to the body of a role. `source` is the name of its file.
std::shared_ptr<Node3D> effectOf(Animal& animal, const StateVO& state, const std::string& source) {
    bool isMageShield = source == "FS_mofadun3";  // the table names an old effect, which was replaced by an animation
    if (isMageShield) return animal.body->addEffdat("FS_mofadun", false, false, -1, frameTime).self();
    if (isAnimation(state.id)) {
        auto animation = animationOf(state, source);
        animal.body->addclipeff(animation);
        return animation;
    }
    std::shared_ptr<Node3D> effect = EffectUtil::getEffect(source);
    animal.body->addeffect(effect, isBelowRole(state.id));
    return effect;
}

}  // namespace

std::shared_ptr<Owner> StateEffect::create(Animal& animal, const StateVO& state) {
    std::string source = table("state")[state.id].s("src");
    if (source.empty()) return nullptr;
    bool isSign = StateVO::isDaojishi(state.id) || StateVO::isUiEff(state.id);
    auto node = isSign ? signOf(animal, state) : effectOf(animal, state, source);
    return node ? make<StateEffect>(std::move(node)) : nullptr;
}

StateEffect::~StateEffect() { node_->removeSelf(); }

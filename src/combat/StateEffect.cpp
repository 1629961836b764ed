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

constexpr double effectSize = .7;  // of signs over a head
constexpr int clipSpeed = 150;

// He was turned into something else, for so long.
class ChangedSign : public toushang_bxUI {
public:
    explicit ChangedSign(const StateVO& state) : state_(state) {
        digits_.setSkin(clip_bx.skin(), "0123456789:", 1, 11);
        digits_.setPosition(clip_bx.x(), clip_bx.y());
        clip_bx.removeSelf();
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

// A clip that turns around him, on and on.
std::shared_ptr<Node3D> clipOf(const StateVO& state, const std::string& source) {
    constexpr int32_t ofEffects = 10;
    auto clip = make<GameClip2D>();
    clip->setSourcedata(state.id == ofEffects ? "effect" : "player", source, true);
    clip->frameSpeed = clipSpeed;
    clip->scaleX(.8);
    clip->scaleY(1.6);
    return clip;
}

bool isClip(int32_t state) { return state == 10 || (state >= 56 && state <= 59); }
bool isBelow(int32_t state) { return state == 23 || state == 5; }

// Signs of states stand in a row, with their middle over him.
void layOut(const Node3D& row) {
    std::vector<xuruoUI*> signs;
    for (const auto& child : row.children())
        if (auto* sign = dynamic_cast<xuruoUI*>(child.get())) signs.push_back(sign);
    double place = -static_cast<double>(signs.size()) / 2;
    for (xuruoUI* sign : signs) sign->x(place++ * sign->width() * effectSize);
}

std::shared_ptr<Node3D> signOf(Animal& animal, const StateVO& state) {
    std::shared_ptr<View> sign;
    if (StateVO::isDaojishi(state.id)) {
        sign = make<ChangedSign>(state);
    } else {
        auto weak = make<xuruoUI>();
        weak->img_tu.skin("png.biaotou." + std::to_string(state.id));
        sign = weak;
    }
    constexpr double above = 20, higher = 90;
    sign->scaleX(effectSize);
    sign->scaleY(-2 * effectSize);
    sign->setPosition(-sign->width() * effectSize / 2, StateVO::isDaojishi(state.id) ? higher : above);
    animal.body->addSign(sign);
    layOut(*sign->parent());
    return sign;
}

std::shared_ptr<Node3D> effectOf(Animal& animal, const StateVO& state, const std::string& source) {
    if (source == "FS_mofadun3") {  // the shield of mages has been a clip for long
        GameClip3D& shield = animal.body->addEffdat("FS_mofadun", false, false, -1, clipSpeed);
        return shield.self();
    }
    std::shared_ptr<Node3D> shown = isClip(state.id) ? clipOf(state, source) : EffectUtil::getEffect(source);
    if (isClip(state.id)) animal.body->addclipeff(shown);
    else animal.body->addeffect(shown, isBelow(state.id));
    return shown;
}

}  // namespace

std::shared_ptr<Owner> StateEffect::create(Animal& animal, const StateVO& state) {
    std::string source = table("state")[state.id].s("src");
    if (source.empty()) return nullptr;
    bool isSign = StateVO::isDaojishi(state.id) || StateVO::isUiEff(state.id);
    auto shown = isSign ? signOf(animal, state) : effectOf(animal, state, source);
    return shown ? make<StateEffect>(std::move(shown)) : nullptr;
}

StateEffect::~StateEffect() { shown_->removeSelf(); }

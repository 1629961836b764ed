#include "animations/GameClip2D.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "screens/Column.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "session/hud/events.h"
#include "session/hud/MenuDots.h"
#include "session/hud/MenuRow.h"
#include "session/hud/MZhuTishi3DS.h"
#include "session/hud/PkMode.h"
#include "velm/App.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "world/events.h"
#include "world/map/MapSprite.h"
#include "world/player/KeyboardControl.h"
#include "world/replication/events.h"
#include "zhukongUI.h"

#include <deque>
#include <memory>

namespace {

constexpr double globeHeight = 100, radius = globeHeight / 2, surfaceWidth = 52;
constexpr double shortestSurface = 15;  // near the top and the bottom of the globe the surface is too short to be shown

// An animation in the middle of the globe, below the texts.
std::shared_ptr<GameClip2D> globeClip(zhukongUI& panel, const char* name) {
    auto clip = make<GameClip2D>();
    const Image& globe = panel.globeImage;
    clip->setSourcedata("effect", name, true);
    clip->setPosition(globe.x() + globe.width() / 2, globe.y() + globe.height() / 2);
    panel.addAt(clip, panel.getChildIndex(panel.lifeLabel));
    return clip;
}

double shareOf(double part, double whole) { return whole > 0 ? std::clamp(part / whole, 0., 1.) : 0; }

// The globe with the player's life and mana. Its left half is red and shows the life, the right one is blue and shows
// the mana.
class Orb : public Owner {
public:
    explicit Orb(zhukongUI& panel)
        : life_{panel.lifeLabel, globeClip(panel, "qiu_hong"), globeClip(panel, "qiu_tiao_hong")},
          mana_{panel.manaLabel, globeClip(panel, "qiu_lan"), globeClip(panel, "qiu_tiao_lan")} {
        addEvent(Events::playerhpmpchange, &Orb::update);
        update();
    }

private:
    struct Half {
        UILabel& label;
        std::shared_ptr<GameClip2D> liquid, surface;
        double share = -1;  // from 0 to 1; -1 before the first update
    };
    void update() {
        const PlayerData& me = myself();
        fill(life_, shareOf(static_cast<double>(me.hp), static_cast<double>(me.maxhp)));
        fill(mana_, shareOf(me.mp, me.maxmp));
    }
    // Clips the liquid at its level, and fits the surface to the width of the globe there.
    static void fill(Half& half, double share) {
        if (half.share == share) return;
        half.share = share;
        double level = radius - share * globeHeight;  // pixels below the middle of the globe
        if (share < 1) half.liquid->scrollRect({-globeHeight, level, globeHeight * 2, globeHeight});
        else half.liquid->removeScrollRect();
        double width = std::sqrt(radius * radius - level * level);
        half.surface->y(half.liquid->y() + level);
        half.surface->scaleX(width / surfaceWidth);
        half.surface->visible(width > shortestSurface);
        half.label.text(std::to_string(static_cast<int>(share * 100)) + "%");
    }

    Half life_, mana_;
};

constexpr double margin = 6, barBegin = 6, textWidth = 500, fillTime = 1;  // pixels, and seconds

// The bar with the player's experience, along the whole lower edge. It moves to each new value. When the player reaches
// a level the bar fills up first, and then begins again at 0.
class ExpBar : public Owner {
public:
    // Adds the text to the layout's bar, and the spark that runs along the bar while it moves.
    explicit ExpBar(zhukongUI& panel) : panel_(panel), text_(panel.add<Label>()), spark_(make<GameClip2D>()) {
        text_.size(16);
        text_.align("center");
        text_.setSize(textWidth, 18);
        text_.setPosition((panel.width() - textWidth) / 2, panel.expBar.y() - 4);
        constexpr double backgroundWidth = 260;
        auto background = make<Image>("png.comp.xiaoxibeijing");  // so that the text can be read on any colour
        background->setSize(backgroundWidth, text_.height());
        background->x((textWidth - backgroundWidth) / 2);
        text_.addChildAt(background, 0);
        spark_->setSourcedata("effect", "jinyanzengzhang", true);
        spark_->visible(false);
        panel.expBar.addChild(spark_);
        show();
        addEvent(Events::playerexpchange, &ExpBar::playerexpchange);
        // During a lost connection the player may have gained experience without an event.
        addEvent(Events::cameBack, [this] {
            if (!isMoving_) show();
        });
    }
    void layOut(double left) {
        panel_.expBar.width(StageObj::startWidth - margin * 2);
        panel_.expBar.x(left + margin);
    }

private:
    // The player's experience after a gain, and how much his level needs.
    struct Gain {
        bool isLevel = false;  // he has reached a new level
        int64_t exp = myself().exp, needed = myself().maxexp;

        double share() const { return shareOf(static_cast<double>(exp), static_cast<double>(needed)); }
    };
    // Shows the present experience at once.
    void show() {
        Gain present;
        panel_.expBar.value(present.share());
        showText(present);
    }
    // While the bar moves, new gains wait. Of several common gains only the last one waits, and none behind a
    // new level. Otherwise the bar would show old values for a long time after the player has killed many
    // monsters.
    void playerexpchange(bool isLevel) {
        if (!isMoving_) return move({isLevel});
        bool hasLevelWaiting = std::ranges::any_of(waiting_, &Gain::isLevel);
        if (!isLevel && hasLevelWaiting) {
            hasSkipped_ = true;
            return;
        }
        if (!isLevel) waiting_.clear();
        waiting_.push_back({isLevel});
    }
    void move(Gain gain) {
        isMoving_ = true;
        shown_ = gain;
        double share = gain.isLevel ? 1 : gain.share();
        auto& bar = panel_.expBar;
        spark_->visible(true);
        spark_->setPosition(bar.value() * bar.bg.width(), bar.bg.height() / 2);
        Tween::to(*spark_, fillTime, {.x = share * bar.bg.width()});
        Tween::to(bar, fillTime, {.value = share}, then(&ExpBar::arrived));
    }
    // The bar has reached its value: the next gain is shown.
    void arrived() {
        spark_->visible(false);
        if (shown_.isLevel) {
            panel_.expBar.value(0);
            spark_->x(barBegin);
        }
        showText(shown_);
        if (!waiting_.empty()) {
            Gain next = waiting_.front();
            waiting_.pop_front();
            return move(next);
        }
        isMoving_ = false;
        bool isBehind = hasSkipped_ || shown_.isLevel;  // the bar doesn't show the present experience yet
        hasSkipped_ = false;
        if (!isBehind) return;
        move({});
        isMoving_ = false;  // a gain that comes now needn't wait for this movement
    }
    // On the highest level there is no experience to reach.
    void showText(const Gain& gain) {
        text_.text(std::to_string(gain.exp) + (gain.needed > 0 ? "/" + std::to_string(gain.needed) : ""));
    }

    zhukongUI& panel_;
    UILabel& text_;
    std::shared_ptr<GameClip2D> spark_;  // runs along the bar while it moves
    std::deque<Gain> waiting_;
    Gain shown_{};
    bool isMoving_ = false;
    bool hasSkipped_ = false;  // a gain wasn't shown, because a new level was waiting
};

const Screen<UIBase3D> stateList("UserStateInfo");

constexpr double promptsAbove = 20;  // pixels above their place in the layout

// The panel at the lower edge: the globe of life and mana, the experience, the menu, the fight mode and the
// player's states.
class MZhuKong3D : public zhukongUI {
public:
    // Lays out the panel, and closes its menu when the player turns to the scene again.
    MZhuKong3D() {
        layOut();
        keepClearOf(*this);
        prompts_.y(promptsPlace.y() - promptsAbove);
        addChild(prompts_);
        addStates();
        addEvent(Events::mobile_zhukong_visible, &MZhuKong3D::shown);  // this panel is shown or hidden
        // Scripts are told when the player's number of rebirths (转生) has changed.
        addEvent(Events::renturnchangetranlvl, [] { SendEvent(Events::up_zhuansheng_lvls); });
        App::addStageEvent(Input::Press, then(&MZhuKong3D::backToWorld));
        follow(*this, [] {
            return WalkGuard::isHeld() || session<KeyboardControl>().direction();
        }).tell([this](bool walks) {
            if (walks) backToWorld();
        });
    }
    void updateLayout() override {
        zhukongUI::updateLayout();
        layOut();
        closePopups();
    }
    void sheButVis(bool open) { menu_.sheButVis(open); }
    bool menubutVis() const { return menu_.isOpen(); }
    void setTishiVis(bool on) { prompts_.setTishiVis(on); }
    // Closes the menu when the player walks or taps the scene, because the menu hides his skills.
    void backToWorld() {
        if (menu_.isOpen()) sheButVis(false);
    }

private:
    // The panel stands in the middle. Its shadow and the experience bar reach from one edge of the screen to
    // the other.
    void layOut() {
        double left = (width() - StageObj::startWidth) / 2;
        shadowImage.x(left);
        shadowImage.width(StageObj::startWidth);
        exp_.layOut(left);
    }
    // Adds the button that opens the list of the player's states. Without a state it is disabled.
    void addStates() {
        states_ = make<ButtonPopup>(statesButton, std::static_pointer_cast<UIBase3D>(stateList.shared().self()));
        click(statesButton, [this] { states_->toggle(); });
        addEvent(Events::playerBUFFValue, [this](int32_t count) { statesButton.disabled(count <= 0); });
        statesButton.disabled(session<StateMap>().own().empty());
    }
    void shown(bool on) {
        menu_.panelShown(on);
        closePopups();
    }
    void closePopups() {
        pk_.removeMoshi();
        states_->close();
    }

    Orb orb_{*this};
    ExpBar exp_{*this};
    PkMode pk_{*this};
    MZhuTishi3DS& prompts_ = session<MZhuTishi3DS>();
    MenuRow menu_{*this, prompts_};
    MenuDots dots_{*this};
    std::shared_ptr<ButtonPopup> states_;
};

const Registered<MZhuKong3D> panel;
const OfferMember panelMembers[] = {
    {"sheButVis", &MZhuKong3D::sheButVis},
    {"ishuanyuan", &MZhuKong3D::backToWorld},
    {"showBut", [](MZhuKong3D& panel, std::string name) { return panel.menuBar.getChildByName(name); }},
    {"setTishiVis", &MZhuKong3D::setTishiVis},
    {"tishi",
     [](MZhuKong3D&, int32_t type, std::optional<ChatObjVO> line) { SendEvent(Events::zhutishi, type, line); }},
    {"guantishi", [](MZhuKong3D&, int32_t type) { SendEvent(Events::guanzhutishi, type); }},
};
const OfferAs tappedWorld("MainSprite.showPaodian", [] { session<MZhuKong3D>().backToWorld(); });
const OfferProperty isMenuOpen("menubutVis", &MZhuKong3D::menubutVis);

}  // namespace

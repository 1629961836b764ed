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

constexpr double HPHeight = 100, radius = HPHeight / 2, lineWidth = 52;
constexpr double narrowest = 15;  // a shorter line on the liquid is left out

std::shared_ptr<GameClip2D> clip(zhukongUI& panel, const char* name) {
    auto made = make<GameClip2D>();
    made->setSourcedata("effect", name, true);
    made->setPosition(panel.qiudi.x() + panel.qiudi.width() / 2, panel.qiudi.y() + panel.qiudi.height() / 2);
    panel.addAt(made, panel.getChildIndex(panel.lab_xue));
    return made;
}

double share(double part, double whole) { return whole > 0 ? std::clamp(part / whole, 0., 1.) : 0; }

// Life and mana in one globe: red on the left, blue on the right.
class Orb : public Owner {
public:
    explicit Orb(zhukongUI& panel)
        : life_{panel.lab_xue, clip(panel, "qiu_hong"), clip(panel, "qiu_tiao_hong")},
          mana_{panel.lab_lan, clip(panel, "qiu_lan"), clip(panel, "qiu_tiao_lan")} {
        addEvent(Events::playerhpmpchange, &Orb::update);
        update();
    }

private:
    struct Half {
        UILabel& label;
        std::shared_ptr<GameClip2D> liquid, surface;
        double share = -1;
    };
    void update() {
        const PlayerData& me = myself();
        fill(life_, share(static_cast<double>(me.hp), static_cast<double>(me.maxhp)));
        fill(mana_, share(me.mp, me.maxmp));
    }
    static void fill(Half& half, double share) {
        if (half.share == share) return;
        half.share = share;
        double level = radius - share * HPHeight;  // below the middle
        if (share < 1) half.liquid->scrollRect({-HPHeight, level, HPHeight * 2, HPHeight});
        else half.liquid->removeScrollRect();
        double width = std::sqrt(radius * radius - level * level);
        half.surface->y(half.liquid->y() + level);
        half.surface->scaleX(width / lineWidth);
        half.surface->visible(width > narrowest);
        half.label.text(std::to_string(static_cast<int>(share * 100)) + "%");
    }

    Half life_, mana_;
};

constexpr double margin = 6, begin = 6, textWidth = 500, seconds = 1;

// Experience, along the whole lower edge. It runs to each new state, and over the end when a level is reached.
class ExpBar : public Owner {
public:
    explicit ExpBar(zhukongUI& panel) : panel_(panel), text_(panel.add<Label>()), growth_(make<GameClip2D>()) {
        text_.size(16);
        text_.align("center");
        text_.setSize(textWidth, 18);
        text_.setPosition((panel.width() - textWidth) / 2, panel.jingyan_bar.y() - 4);
        constexpr double groundWidth = 260;  // or one couldn't read it on gold and grass
        auto ground = make<Image>("png.comp.xiaoxibeijing");
        ground->setSize(groundWidth, text_.height());
        ground->x((textWidth - groundWidth) / 2);
        text_.addChildAt(ground, 0);
        growth_->setSourcedata("effect", "jinyanzengzhang", true);
        growth_->visible(false);
        panel.jingyan_bar.addChild(growth_);
        show();
        addEvent(Events::playerexpchange, &ExpBar::playerexpchange);
        // A lost link may have swallowed some.
        addEvent(Events::cameBack, [this] {
            if (!isTweenState_) show();
        });
    }
    void layOut(double left) {
        panel_.jingyan_bar.width(StageObj::startWidth - margin * 2);
        panel_.jingyan_bar.x(left + margin);
    }

private:
    // What he had then, and what his level needed.
    struct Gain {
        bool isLevel = false;
        int64_t exp = myself().exp, whole = myself().maxexp;

        double part() const { return share(static_cast<double>(exp), static_cast<double>(whole)); }
    };
    void show() {
        Gain now;
        panel_.jingyan_bar.value(now.part());
        tell(now);
    }
    // Of several gains only the last one waits: whoever strikes down many would read for minutes what he had then.
    void playerexpchange(bool isLevel) {
        if (!isTweenState_) return move({isLevel});
        if (!isLevel && std::ranges::any_of(tweenExpArr_, &Gain::isLevel)) {
            isShengyu_ = true;
            return;
        }
        if (!isLevel) tweenExpArr_.clear();
        tweenExpArr_.push_back({isLevel});
    }
    void move(Gain gain) {
        isTweenState_ = true;
        shown_ = gain;
        double to = gain.isLevel ? 1 : gain.part();
        growth_->visible(true);
        growth_->setPosition(panel_.jingyan_bar.value() * panel_.jingyan_bar.bg.width(),
                             panel_.jingyan_bar.bg.height() / 2);
        Tween::to(*growth_, seconds, {.x = to * panel_.jingyan_bar.bg.width()});
        Tween::to(panel_.jingyan_bar, seconds, {.value = to}, then(&ExpBar::arrived));
    }
    void arrived() {
        growth_->visible(false);
        if (shown_.isLevel) {
            panel_.jingyan_bar.value(0);
            growth_->x(begin);
        }
        tell(shown_);
        if (!tweenExpArr_.empty()) {
            Gain next = tweenExpArr_.front();
            tweenExpArr_.pop_front();
            return move(next);
        }
        isTweenState_ = false;
        if (!std::exchange(isShengyu_, false) && !shown_.isLevel) return;
        move({});
        isTweenState_ = false;  // whatever comes now goes on from here
    }
    // Beyond the last level there is none to gather for.
    void tell(const Gain& gain) {
        text_.text(std::to_string(gain.exp) + (gain.whole > 0 ? "/" + std::to_string(gain.whole) : ""));
    }

    zhukongUI& panel_;
    UILabel& text_;
    std::shared_ptr<GameClip2D> growth_;
    std::deque<Gain> tweenExpArr_;
    Gain shown_{};
    bool isTweenState_ = false;
    bool isShengyu_ = false;  // a gain was left out because a level waited
};

const Screen<UIBase3D> stateList("UserStateInfo");

constexpr double promptsAbove = 20;

// The foot of the main screen: life and mana, experience, the menu, and whom the player fights.
class MZhuKong3D : public zhukongUI {
public:
    MZhuKong3D() {
        layOut();
        keepClearOf(*this);
        prompts_.y(zhukong_tishi.y() - promptsAbove);
        addChild(prompts_);
        addStates();
        addEvent(Events::mobile_zhukong_visible, &MZhuKong3D::shown);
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
    // He may need his skills there.
    void backToWorld() {
        if (menu_.isOpen()) sheButVis(false);
    }

private:
    // It stands in the middle, and its lowest parts reach from edge to edge.
    void layOut() {
        double left = (width() - StageObj::startWidth) / 2;
        zhezhao.x(left);
        zhezhao.width(StageObj::startWidth);
        exp_.layOut(left);
    }
    // The states that the player is in, when there are any.
    void addStates() {
        states_ = make<ButtonPopup>(but_buff, std::static_pointer_cast<UIBase3D>(stateList.shared().self()));
        click(but_buff, [this] { states_->toggle(); });
        addEvent(Events::playerBUFFValue, [this](int32_t count) { but_buff.disabled(count <= 0); });
        but_buff.disabled(session<StateMap>().own().empty());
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
    {"showBut", [](MZhuKong3D& panel, std::string name) { return panel.mob_btn.getChildByName(name); }},
    {"setTishiVis", &MZhuKong3D::setTishiVis},
    {"tishi",
     [](MZhuKong3D&, int32_t type, std::optional<ChatObjVO> line) { SendEvent(Events::zhutishi, type, line); }},
    {"guantishi", [](MZhuKong3D&, int32_t type) { SendEvent(Events::guanzhutishi, type); }},
};
const OfferAs tappedWorld("MainSprite.showPaodian", [] { session<MZhuKong3D>().backToWorld(); });
const OfferProperty isMenuOpen("menubutVis", &MZhuKong3D::menubutVis);

}  // namespace

#pragma once
#include "jingyanhuodeUI.h"
#include "screens/widgets/ShuziGunDong.h"
#include "zlUI.h"

class GameClip2D;

// Large gains roll over the main screen, and fade by themselves.

// Experience, of the player or of his hero: ExpRollView::getView("heroExp").gundong(gain). What comes within a moment
// is one gain.
class ExpRollView : public jingyanhuodeUI {
public:
    explicit ExpRollView(bool isHero);
    static ExpRollView& getView(std::string_view type = "playerExp");
    void gundong(int64_t gain);
    static bool isLarge(int64_t gain);  // enough to roll: what monsters bring passes by

private:
    void roll();

    std::shared_ptr<ShuziGunDong> digits_;
    std::shared_ptr<GameClip2D> burst_;
    int64_t pending_ = 0;
};

// Combat power: session<ZhanLiRollView>().rollZhanli(gain).
class ZhanLiRollView : public zlUI {
public:
    ZhanLiRollView() : ZhanLiRollView("zhandouli_js") {}
    void rollZhanli(int32_t gain, bool up = true);

protected:
    explicit ZhanLiRollView(const char* burst);

private:
    std::shared_ptr<ShuziGunDong> digits_;
    std::shared_ptr<GameClip2D> burst_;
    int32_t gain_ = 0;
};

struct HeroZhanLiRollView : ZhanLiRollView {
    HeroZhanLiRollView() : ZhanLiRollView("zhandouli_yx") { lab_yx.visible(true); }
};

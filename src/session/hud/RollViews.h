#pragma once
#include "jingyanhuodeUI.h"
#include "screens/widgets/ShuziGunDong.h"
#include "zlUI.h"

class GameClip2D;

// Banners that show a large gain with running digits, and then fade.

// Experience of the player or of his hero: ExpRollView::getView("heroExp").gundong(gain). Gains that follow each other
// quickly are added up.
class ExpRollView : public jingyanhuodeUI {
public:
    explicit ExpRollView(bool isHero);
    // The banner for "playerExp" or "heroExp".
    static ExpRollView& getView(std::string_view type = "playerExp");
    void gundong(int64_t gain);
    // True if the gain is large enough for the banner. What common monsters bring isn't.
    static bool isLarge(int64_t gain);

private:
    void roll();

    std::shared_ptr<ShuziGunDong> digits_;
    std::shared_ptr<GameClip2D> burst_;
    int64_t pending_ = 0;  // gains that aren't shown yet
};

// Combat power (战斗力) of the player: session<ZhanLiRollView>().rollZhanli(gain).
class ZhanLiRollView : public zlUI {
public:
    ZhanLiRollView() : ZhanLiRollView("zhandouli_js") {}
    // With `up` the number has a plus, otherwise a minus.
    void rollZhanli(int32_t gain, bool up = true);

protected:
    explicit ZhanLiRollView(const char* burst);

private:
    std::shared_ptr<ShuziGunDong> digits_;
    std::shared_ptr<GameClip2D> burst_;
    int32_t gain_ = 0;
};

// The banner for the combat power of the player's heroes.
struct HeroZhanLiRollView : ZhanLiRollView {
    HeroZhanLiRollView() : ZhanLiRollView("zhandouli_yx") { heroLabel.visible(true); }
};

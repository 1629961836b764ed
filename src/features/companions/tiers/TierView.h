#pragma once
#include "base/order.h"
#include "features/companions/tiers/Tiers.h"
#include "peiyangUI.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Steps.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/ZhuFuZhiAlert.h"

// The window in which the player trains his mount or his wings. It shows the present and the next tier with their
// attributes. Each step of training costs material and adds to the blessing (祝福值). When the blessing is full, the
// next tier is reached.
class TierView : public peiyangUI {
public:
    void startOver() override { page_ = gearSet_ = 0; }
    void opened() override;
    void close(const std::string& type = {}) override;

protected:
    struct Words {
        const char* title;
        const char* resource;  // the key for Prompts::showKuaiJie, which shows where the player gets the material
        const char* noneYet;   // the text for a player who has no mount or no wings yet
        int32_t tooLittle;     // the text when he has too little material
        int32_t newTier;       // the text when he has reached a new tier
        bool tellsEach;        // the new tier is also announced when he has trained step by step
        const char* document;
        const char* effect = UIeffadd::SHENGJI;
    };
    TierView(const Tiers& tiers, const Words& words);

    virtual void ask() = 0;              // asks the server for the blessing
    virtual Order training() const = 0;  // the order that carries out one step of training
    virtual void guide() {}              // points at the button to tap, when the tutorial leads the player here
    virtual void showMore() {}           // shows the parts of the layout that only mounts or only wings have

    // The following functions are called with the server's answers to ask() and training().
    void luckyIs(int32_t newLucky);                        // the answer to ask()
    void trained(int32_t newLucky, bool isExtra = false);  // `isExtra`: the step has brought more blessing than usual
    void refused() { setAuto(false); }
    void lost();  // the connection was lost before the answer; the automatic training goes on
    void redraw();
    ByItself trains_{then(&TierView::step)};
    Steps goesOn_{automaticButton, then(&TierView::step), then(&TierView::refused)};

    const Tiers& tiers_;
    int page_ = 0;  // the tier that is shown, from 1; 0 stands for the next one of the player

private:
    void celebrate(int oldTier);
    void showPage(int tier);
    void showAttributes();
    void showTraining();
    void showCost();
    void step();
    void offerGear();
    void setAuto(bool on);
    int lastPage() const { return std::min(tiers_.tier() + 1, static_cast<int>(tiers_.ids().size())); }
    void showGear(int set);

    const Words words_;
    const std::string buysMissing_ = buyMissingCheckBox.label();
    ZhuFuZhiAlert& gains_ = add<ZhuFuZhiAlert>();
    ProTextShow attributes_;
    int tier_ = 0;    // the player's tier when the window was drawn last
    int lucky_ = -1;  // the blessing; -1 until the server has sent it
    int gearSet_ = 0;
    bool isAuto_ = false;  // the automatic training is running
};

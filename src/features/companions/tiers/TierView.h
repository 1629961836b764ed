#pragma once
#include "base/order.h"
#include "features/companions/tiers/Tiers.h"
#include "peiyangUI.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Steps.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/ZhuFuZhiAlert.h"

// The window of what goes through tiers: the one that the player has and the next one, what each gives, and its
// training. Each step adds to its blessing, and a full one brings the next tier.
class TierView : public peiyangUI {
public:
    void startOver() override { page_ = gearSet_ = 0; }
    void opened() override;
    void close(const std::string& type = {}) override;

protected:
    struct Words {
        const char* title;
        const char* more;    // where one gets what training takes
        const char* begins;  // while the player has none
        int32_t tooFew;      // the text when the bag holds too little of that
        int32_t risen;       // and when there is a new tier
        bool tellsEach;      // also when he has trained it step by step
        const char* document;
        const char* effect = UIeffadd::SHENGJI;
    };
    TierView(const Tiers& tiers, const Words& words);

    virtual void ask() = 0;              // how much blessing it has
    virtual Order training() const = 0;  // one step
    virtual void guide() {}              // where the story leads here
    virtual void showMore() {}           // what only this kind has

    // What the server says. A new tier begins without blessing.
    void luckyIs(int32_t now);
    void trained(int32_t now, bool isMore = false);
    void refused() { setAuto(false); }
    void lost();  // he goes on where he was
    void redraw();
    ByItself trains_{then(&TierView::step)};
    Steps goesOn_{btn_zidong, then(&TierView::step), then(&TierView::refused)};

    const Tiers& tiers_;
    int page_ = 0;  // the tier that one looks at, from 1

private:
    void celebrate(int before);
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
    const std::string buysMissing_ = check_gm.label();
    ZhuFuZhiAlert& gains_ = add<ZhuFuZhiAlert>();
    ProTextShow attributes_;
    int tier_ = 0, lucky_ = -1, gearSet_ = 0;
    bool isAuto_ = false;
};

/*
 * Declares the page that shows one set of bosses and lets the player set out for a place of the
 * chosen one. The set is fixed when the page is built. The tabs choose a page of it, the list
 * chooses a boss, and the buttons stand for the entries of places_.
 */
#pragma once
#include "animations/GameClip2D.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/TabPane.h"
#include "yongzhezhilu_xiyouUI.h"

// The bosses of one set, page by page, and where each can be met.
class XinBossLieBiaoView : public yongzhezhilu_xiyouUI {
public:
    using Bosses = BossTiaoZhanMangeS;
    explicit XinBossLieBiaoView(Bosses::Set set);
    void addedToStage() override;
    // Without this the timer would go on calling count() for a page that is no longer shown.
    void removedFromStage() override { clearTimer(&XinBossLieBiaoView::count); }

private:
    struct Place {
        int32_t mapid;
        int64_t index;     // in the boss's row
        int32_t mosterid;  // who stands for the boss there
    };
    void addPages();
    void selectPage(int page);
    std::vector<Bosses::Entry> bossesNow() const;
    void refreshBossInfo();
    void refreshBossEff();
    void count();
    void showTexts(const Bosses::Entry& boss);
    void askToHear();
    void showMonsterDate(const Bosses::Entry& boss);
    void showBttonDate();
    void showStars();
    void go(int64_t button);
    bool travel(const Bosses::Entry& boss, const Place& place) const;
    void fly(const Bosses::Entry& boss, const Place& place) const;
    bool isWild() const;
    // Null while no boss is selected in the list.
    const Bosses::Entry* chosen() const { return list_boss.selectedItem<Bosses::Entry>(); }

    const Bosses::Set set_;
    std::vector<int32_t> numbers_;  // of the pages
    std::vector<Bosses::Entry> bosses_;
    std::vector<Place> places_;  // behind the buttons
    TabPane& pages_ = add<TabPane>(then(&XinBossLieBiaoView::selectPage));
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 4, 2);
    std::array<Regxing*, 3> stars_{&add<Regxing>(), &add<Regxing>(), &add<Regxing>()};
    // Read while the page is built, so it keeps the label's first colour for later use.
    const uint32_t normal_ = lab_lvl.color();
};

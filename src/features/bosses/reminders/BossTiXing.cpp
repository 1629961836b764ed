// Small windows that tell the player of a single boss. Only scripts show them: MainSprite.bossXian(boss, scene), or
// new BossTiXingScript().setDate(boss).
#include "bosstishiUI.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "session/MainSprite.h"
#include "velm/UILayout.h"
#include "velm/UILoader.h"

namespace {

// Shows the head of a boss for some seconds. A tap opens the window with all bosses.
class BossTiXing : public bosstishiUI {
public:
    BossTiXing() {
        head_.setSize(img_boss.width(), img_boss.height());
        click(*this, [this] { go(); });
    }
    virtual void setDate(int32_t boss) { show(boss, 15000); }

protected:
    void show(int32_t boss, int milliseconds) {
        const Value& row = table("robot")[boss];
        if (row.isNull()) return;
        boss_ = boss;
        head_.load(UrlManager::getBossHead(AnCategory::getjid(row, std::to_string(boss))));
        lab_name.text(row.s("name"));
        session<MainSprite>().addChild(*this);
        UILayout::layout(*this, {Anchor::Far, Anchor::Near, right(), 260});
        doOnce(milliseconds, [this] { removeSelf(); });
    }
    virtual double right() const { return 90; }  // the distance from the right edge
    virtual int tab() const { return 0; }        // the tab that a tap opens

    int32_t boss_ = 0;

private:
    void go() {
        int tabToOpen = tab();
        removeSelf();
        UIopenManager::Open({.type = "yongzhezhilu", .index = tabToOpen, .action = MenuParams::OPEN});
    }

    UILoader& head_ = addOver<UILoader>(img_boss);
};

// A tap opens the tab on which the boss is listed. For a boss that isn't listed the window isn't shown.
class BossTiXingScript : public BossTiXing {
public:
    void setDate(int32_t boss) override {
        if (BossTiaoZhanMangeS::tabOf(boss)) show(boss, 20000);
        else removeSelf();
    }

private:
    double right() const override { return width() + 20; }
    int tab() const override { return session<BossTiaoZhanMangeS>().getIndexs(boss_); }
};

const Registered<BossTiXing, BossTiXingScript> notices;
const Offer<&BossTiXing::setDate> setDate;
const OfferAs onMainScreen[] = {
    {"MainSprite.bossXian", [](int32_t boss) { session<BossTiXing>().setDate(boss); }},
    {"MainSprite.bossClose", [] { session<BossTiXing>().removeSelf(); }},
};

}  // namespace

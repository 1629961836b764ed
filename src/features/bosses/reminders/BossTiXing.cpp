// Notices about a single boss. Only scripts show them: MainSprite.bossXian(boss, scene), or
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

class BossTiXing : public bosstishiUI {
public:
    BossTiXing() {
        head_.setSize(img_boss.width(), img_boss.height());
        click(*this, [this] { go(); });
    }
    virtual void setDate(int32_t boss) { show(boss, 15000); }

protected:
    void show(int32_t boss, int patience) {
        const Value& row = table("robot")[boss];
        if (row.isNull()) return;
        boss_ = boss;
        head_.load(UrlManager::getBossHead(AnCategory::getjid(row, std::to_string(boss))));
        lab_name.text(row.s("name"));
        session<MainSprite>().addChild(*this);
        UILayout::layout(*this, {Anchor::Far, Anchor::Near, right(), 260});
        doOnce(patience, [this] { removeSelf(); });
    }
    virtual double right() const { return 90; }
    virtual int tab() const { return 0; }

    int32_t boss_ = 0;

private:
    void go() {
        int shown = tab();
        removeSelf();
        UIopenManager::Open({.type = "yongzhezhilu", .index = shown, .action = MenuParams::OPEN});
    }

    UILoader& head_ = addOver<UILoader>(img_boss);
};

// Opens the page that lists the boss, and doesn't come when none does.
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

#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "longchengguizeUI.h"
#include "rongyaolongchengUI.h"
#include "screens/texts.h"
#include "screens/widgets/UIeffadd.h"

namespace {

constexpr int32_t cityStation = 450;  // its places are the cities of the eight sides

// Plays an effect where the layout has an empty label. The name of the label is the name of the effect.
std::shared_ptr<GameClip2D> playAt(UIBase3D& label, UIBase3D& target) {
    return UIeffadd::addEffect(label.x(), label.y(), label.name, &target);
}

// The page with the rules of the dragon city, and what its lords get: titles and an outfit.
struct CityRules : longchengguizeUI {
    CityRules() {
        for (UILabel* place : {&masterPlace, &lordPlace, &vicePlace}) playAt(*place, *this);
        outfitSlot.show(Value(outfitSlot.name).i());
    }
};

// The window of the dragon city (荣耀龙城). It shows the ruler of the city, and leads the player there.
class LongChengView : public rongyaolongchengUI {
public:
    LongChengView() {
        outfitPodium.show(AnCategory::getUserEQ_b(outfitPodium.name, 1, true));
        click(goButton, [] { Prompts::chuansong(cityStation, myself().getLongChengIndex() - 1); });
        click(rulesButton, [this] { showRules(true); });
        addEvent(Events::lcchengzhuinfo, &LongChengView::showMaster);
    }
    void opened() override {
        session<LongChengControl>().s_chengzhu();
        openingLabel.fillIn(LongChengControl::openingText());
        showMaster();
    }
    void close(const std::string& type = {}) override {
        showRules(false);
        rongyaolongchengUI::close(type);
    }

private:
    void showMaster() {
        const CityMaster& master = session<LongChengControl>().chengzhuobj;
        bool hasMaster = master.chenzhuid != 0;
        showIf(!hasMaster, vacantImage);
        showIf(hasMaster, *title_);
        masterLabel.text(hasMaster ? master.chengzhuname : language(Texts::vacant));
        UsData player = playerOf(master.chengzhusex, master.chengzhufun, master.worn);
        masterViewer.setData(hasMaster ? &player : nullptr);
        auto side = static_cast<size_t>(sideOf(master.chenzhuid) - 1);
        sideLabel.text(hasMaster ? languageList(sideNames, side) : language(Texts::vacant));
    }
    // The two figures are hidden meanwhile, because they are drawn in front of the rules.
    void showRules(bool on) {
        if (on && !rules_) {
            rules_ = make<CityRules>();
            rules_->setPosition(24, 64);
            click(rules_->backButton, [this] { showRules(false); });
        }
        if (on) addChild(rules_);
        else if (rules_) rules_->removeSelf();
        showIf(!on, masterViewer, outfitPodium);
    }

    static constexpr int32_t sideNames = 2154194;
    const std::shared_ptr<GameClip2D> title_ = playAt(titlePlace, *this);
    std::shared_ptr<CityRules> rules_;
};

const Registered<LongChengView> longChengView("longcheng");

}  // namespace

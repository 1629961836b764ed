#include "config/Setting.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/AnCategory.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/Itembox.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/notices/events.h"
#include "yingxiong_yingxiong1UI.h"
#include "zidongzhaohuanUI.h"

namespace {

constexpr int artifactCount = 4;
constexpr int32_t heroCounts = 215282;  // the texts 一位, 两位, 三位: one, two or three heroes

// Saves how many heroes must have fallen before they are called automatically. 0 switches this off.
void saveThreshold(int32_t fallenHeroes) {
    Setting::challenge = fallenHeroes;
    SendEvent(Events::s_xitong);
    session<XinheroMange>().isDiesZidongZhaoh();
}

// The window in which the player chooses how many heroes must have fallen before they are called automatically.
struct HeroZiDongAlert : zidongzhaohuanUI {
    HeroZiDongAlert() {
        closeOther = false;
        click(choiceButton, [this] { choiceMenu.turn(); });
        click(saveButton, &HeroZiDongAlert::save);
        choiceMenu.choose(then(&HeroZiDongAlert::choose));
    }
    void startOver() override {
        std::vector<std::string> choices;
        for (int slot = 0; slot < XinheroMange::slots; ++slot)
            if (XinheroMange::isUnlocked(slot)) choices.push_back(languageList(heroCounts, slot));
        choiceMenu.fill(choices);
        session<XinheroMange>().fallenNeeded = Setting::challenge;
        choose(std::max(Setting::challenge, 1) - 1);
    }
    void choose(int row) {
        if (row < 0) return;
        choiceMenu.visible(false);
        chosenRow = row;
        choiceButton.label(languageList(heroCounts, row));
    }
    void save() {
        constexpr int32_t settingsSaved = 10036;
        int32_t fallenHeroes = chosenRow + 1;
        session<XinheroMange>().fallenNeeded = fallenHeroes;
        saveThreshold(fallenHeroes);
        alertLanguage(settingsSaved);
        close();
    }

    int chosenRow = 0;
};

// The first page of the hero window. It shows the player's three heroes and their artifacts. Here he calls his heroes
// and chooses how they fight.
class XinHeroShowPanel : public yingxiong_yingxiong1UI {
public:
    XinHeroShowPanel() {
        for (int i = 0; i < artifactCount; ++i) addArtifact(i);
        click(callButton, [] { session<XinheroMange>().offer(); });
        click(recallButton, &XinHeroShowPanel::recall);
        click(attackCheckBox, [this] { setMode(HeroRecord::Attacks); });
        click(defendCheckBox, [this] { setMode(HeroRecord::Defends); });
        click(automaticCheckBox, &XinHeroShowPanel::toggleCalling);
        click(settingsButton, [] {
            constexpr int32_t titleNeeded = 215283;
            if (!XinheroMange::ChengHaoBoo()) return alertLanguage(titleNeeded);
            session<HeroZiDongAlert>().show();
        });
        follow(*this, [] { return myself().hrgjmoshi; }).tell([this](int32_t) { showMode(); });
        follow(*this, &XinheroMange::callsAutomatically).tell([this](bool on) { automaticCheckBox.selected(on); });
        // A hero has come, has fallen, or wears another outfit.
        addEvent({Events::return_hero_zhaohuan, Events::r_shizhuang}, &XinHeroShowPanel::upStatedata);
        addEvent(Events::updateproconts, [this](int32_t cid) {
            if (cid == XinheroMange::callingItem()) showItems();
        });
    }
    void dataSource(const Value&) override { upStatedata(); }
    void removedFromStage() override { session<HeroZiDongAlert>().close(); }

private:
    // Creates the slot for an artifact. A tap on an empty slot opens the window in which the player gets the artifact.
    void addArtifact(int i) {
        auto index = static_cast<size_t>(i);
        Itembox& slot = add<Itembox>();
        slots_[index] = &slot;
        slot.setPosition(artifactImage[index]->x() + 1, artifactImage[index]->y() + 1);
        slot.itemFrom = "hero";
        slot.visible(false);
        plusImage[index]->mouseEnabled = false;
        click(*artifactImage[index], [this, i = int64_t{i}] {
            int32_t artifact = artifactAt(static_cast<int>(i));
            UIopenManager::Open({"shengqijihuo", artifact, MenuParams::OPEN});
        });
    }
    // The kind of the artifact in this slot. The player gets the artifacts in an activity, whose rows list them. 0 if
    // the activity has fewer.
    static int32_t artifactAt(int i) {
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(XinHuoDongGanS::shenqiZuLing2Id);
        return static_cast<size_t>(i) < rows.size() ? rows[i].row["award_items"][0].i() : 0;
    }

    void upStatedata() {
        int32_t freeCallsLeft = XinheroMange::MaxZhNum();
        freeCallsLabel.fillIn(std::to_string(freeCallsLeft) + "/" + std::to_string(XinheroMange::haveMaxNum()));
        showItems();
        callButton.disabled(false);
        for (int i = 0; i < artifactCount; ++i) showArtifact(i);
        for (int slot = 0; slot < XinheroMange::slots; ++slot) showHero(slot);
        bool canCallHero = XinheroMange::isCanChuZhanBoo() || XinheroMange::isZhaoHuanBoo();
        ObjFilterUtil::showEffect(callButton, canCallHero && freeCallsLeft > 0);
    }
    void showItems() { itemsLabel.fillIn(heldOf(XinheroMange::callingItem())); }
    void showArtifact(int i) {
        auto index = static_cast<size_t>(i);
        int32_t artifact = artifactAt(i);
        bool isOwned = artifact && std::ranges::count(myself().hrshenId, artifact);
        showIf(artifact != 0, *artifactImage[index]);
        slots_[index]->visible(isOwned);
        plusImage[index]->visible(artifact && !isOwned);
        if (isOwned) slots_[index]->data(MoreUtil::getVobycid(artifact));
    }
    // Shows a hero in his outfit, or else in his clothes and with his weapon. A hero that the player can't call yet is
    // grey.
    void showHero(int slot) {
        auto hero = XinheroMange::heroAt(slot);
        UserViewer& viewer = *viewers_[slot];
        bool isLocked = !XinheroMange::isUnlocked(slot);
        if (slot) showIf(isLocked, slot == 1 ? mageLockedImage : taoistLockedImage);
        if (!hero) return viewer.setData(nullptr);
        int32_t outfit = session<YiChuControl>().bodyShiZhuang(static_cast<size_t>(hero->faction));
        if (outfit) {
            std::string picture = AnCategory::getUserShiZhuang(outfit);
            viewer.setShowMoble(AnCategory::getUserCloth_B(picture, hero->gender, true));
        } else {
            Pet::Look look = XinheroMange::dunpai(*hero);
            viewer.setShowMoble(std::to_string(look.yifu), AnCategory::getUserEQ(look.wuqi, hero->gender));
        }
        viewer.gray(isLocked);
    }

    void recall() {
        SendEvent(Events::s_hero_tran);
        if (XinheroMange::callsAutomatically()) saveThreshold(0);
    }
    // The check boxes keep showing the old mode until the server has accepted the new one.
    void setMode(int32_t mode) {
        SendEvent(Events::send_hero_moshi, mode);
        showMode();
    }
    void showMode() {
        bool attacks = myself().hrgjmoshi == HeroRecord::Attacks;
        attackCheckBox.selected(attacks);
        defendCheckBox.selected(!attacks);
    }
    // Switches on or off that fallen heroes are called automatically. The player needs a title for this, and without it
    // he is led to the activity in which he gets the title.
    void toggleCalling() {
        constexpr int32_t activityNotBegun = 215478;
        if (!XinheroMange::ChengHaoBoo()) {
            automaticCheckBox.selected(false);
            if (!XinheroMange::ChengHaoIsOpen()) return alertLanguage(activityNotBegun);
            return UIopenManager::Open({"fuli", 1, MenuParams::OPEN, ActivityTag{XinHuoDongGanS::ChengHaoId}});
        }
        int32_t& lastThreshold = session<XinheroMange>().fallenNeeded;
        lastThreshold = std::max(lastThreshold, 1);
        saveThreshold(automaticCheckBox.selected() ? lastThreshold : 0);
    }

    std::array<Itembox*, artifactCount> slots_{};
    const std::array<UserViewer*, XinheroMange::slots> viewers_{&warriorViewer, &mageViewer,
                                                                &taoistViewer};  // by the hero's class
};

const Registered<XinHeroShowPanel> xinHeroShowPanel;
const OfferMember opensWindow("setData", [](HeroZiDongAlert& window) { window.show(); });  // for scripts

}  // namespace

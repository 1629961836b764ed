#include "config/Setting.h"
#include "features/companions/hero/events.h"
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

constexpr int artifacts = 4;

void saveThreshold(int32_t fallen) {
    Setting::challenge = fallen;
    SendEvent(Events::s_xitong);
    session<XinheroMange>().isDiesZidongZhaoh();
}

// How many heroes must have fallen before they are called by themselves.
struct HeroZiDongAlert : zidongzhaohuanUI {
    HeroZiDongAlert() {
        closeOther = false;
        click(btn_liebiao, [this] { tips_gd.turn(); });
        click(but_queding, &HeroZiDongAlert::save);
        tips_gd.choose(then(&HeroZiDongAlert::choose));
    }
    void startOver() override {
        std::vector<std::string> choices;
        for (int slot = 0; slot < XinheroMange::slots; ++slot)
            if (XinheroMange::isUnlocked(slot)) choices.push_back(languageList(215282, slot));
        tips_gd.fill(choices);
        session<XinheroMange>().dieNum = Setting::challenge;
        choose(std::max(Setting::challenge, 1) - 1);
    }
    void choose(int row) {
        if (row < 0) return;
        tips_gd.visible(false);
        chosen = row;
        btn_liebiao.label(languageList(215282, row));
    }
    void save() {
        session<XinheroMange>().dieNum = chosen + 1;
        saveThreshold(chosen + 1);
        alertLanguage(10036);
        close();
    }

    int chosen = 0;
};

// The three of them, and what they do without being told.
class XinHeroShowPanel : public yingxiong_yingxiong1UI {
public:
    XinHeroShowPanel() {
        for (int i = 0; i < artifacts; ++i) addArtifact(i);
        click(btn_zhaohuan, [] { session<XinheroMange>().offer(); });
        click(btn_zhaohui, &XinHeroShowPanel::recall);
        click(gongjimoshi, [this] { setMode(1); });
        click(beidongmoshi, [this] { setMode(0); });
        click(zidongzhaohuan, &XinHeroShowPanel::toggleCalling);
        click(btn_szzh, [] {
            if (!XinheroMange::ChengHaoBoo()) return alertLanguage(215283);
            session<HeroZiDongAlert>().show();
        });
        follow(*this, [] { return myself().hrgjmoshi; }).tell([this](int32_t) { showMode(); });
        follow(*this, &XinheroMange::isZidong).tell([this](bool on) { zidongzhaohuan.selected(on); });
        addEvent({Events::return_hero_zhaohuan, Events::r_shizhuang}, &XinHeroShowPanel::upStatedata);
        addEvent(Events::updateproconts, [this](int32_t cid) {
            if (cid == XinheroMange::ZhanItemId()) showItems();
        });
    }
    void dataSource(const Value&) override { upStatedata(); }
    void removedFromStage() override { session<HeroZiDongAlert>().close(); }

private:
    void addArtifact(int i) {
        auto place = static_cast<size_t>(i);
        Itembox& slot = add<Itembox>();
        slots_[place] = &slot;
        slot.setPosition(img_sq[place]->x() + 1, img_sq[place]->y() + 1);
        slot.itemFrom = "hero";
        slot.visible(false);
        jiahao[place]->mouseEnabled = false;
        click(*img_sq[place], [this, i = int64_t{i}] {
            int32_t item = artifactAt(static_cast<int>(i));
            UIopenManager::Open({"shengqijihuo", item, MenuParams::OPEN});
        });
    }
    // The activity that lends them says which there are.
    static int32_t artifactAt(int i) {
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(XinHuoDongGanS::shenqiZuLing2Id);
        return static_cast<size_t>(i) < rows.size() ? rows[i].row["award_items"][0].i() : 0;
    }

    void upStatedata() {
        int32_t left = XinheroMange::MaxZhNum();
        lab_sj.fillIn(std::to_string(left) + "/" + std::to_string(XinheroMange::haveMaxNum()));
        showItems();
        btn_zhaohuan.disabled(false);
        for (int i = 0; i < artifacts; ++i) showArtifact(i);
        for (int slot = 0; slot < XinheroMange::slots; ++slot) showHero(slot);
        bool waits = XinheroMange::isCanChuZhanBoo() || XinheroMange::isZhaoHuanBoo();
        ObjFilterUtil::showEffect(btn_zhaohuan, waits && left > 0);
    }
    void showItems() { lab_sj2.fillIn(heldOf(XinheroMange::ZhanItemId())); }
    void showArtifact(int i) {
        auto place = static_cast<size_t>(i);
        int32_t item = artifactAt(i);
        bool isOwned = item && std::ranges::count(myself().hrshenId, item);
        showIf(item != 0, *img_sq[place]);
        slots_[place]->visible(isOwned);
        jiahao[place]->visible(item && !isOwned);
        if (isOwned) slots_[place]->data(MoreUtil::getVobycid(item));
    }
    void showHero(int slot) {
        auto hero = XinheroMange::heroAt(slot);
        UserViewer& viewer = *viewers_[slot];
        bool isLocked = !XinheroMange::isUnlocked(slot);
        if (slot) showIf(isLocked, slot == 1 ? img_fs : img_ds);
        if (!hero) return viewer.setData(nullptr);
        Pet::Look look = XinheroMange::dunpai(*hero);
        if (int32_t outfit = session<YiChuControl>().bodyShiZhuang(static_cast<size_t>(hero->faction)))
            viewer.setShowMoble(AnCategory::getUserCloth_B(AnCategory::getUserShiZhuang(outfit), hero->gender, true));
        else viewer.setShowMoble(std::to_string(look.yifu), AnCategory::getUserEQ(look.wuqi, hero->gender));
        viewer.gray(isLocked);
    }

    void recall() {
        SendEvent(Events::s_hero_tran);
        if (XinheroMange::isZidong()) saveThreshold(0);
    }
    void setMode(int32_t attacks) {
        SendEvent(Events::send_hero_moshi, attacks);
        showMode();  // as it is, until the server has said yes
    }
    void showMode() {
        gongjimoshi.selected(myself().hrgjmoshi == 1);
        beidongmoshi.selected(myself().hrgjmoshi != 1);
    }
    void toggleCalling() {
        if (!XinheroMange::ChengHaoBoo()) {
            zidongzhaohuan.selected(false);
            if (!XinheroMange::ChengHaoIsOpen()) return alertLanguage(215478);
            return UIopenManager::Open({"fuli", 1, MenuParams::OPEN, ActivityTag{XinHuoDongGanS::ChengHaoId}});
        }
        int32_t& last = session<XinheroMange>().dieNum;
        last = std::max(last, 1);
        saveThreshold(zidongzhaohuan.selected() ? last : 0);
    }

    std::array<Itembox*, artifacts> slots_{};
    const std::array<UserViewer*, XinheroMange::slots> viewers_{&view_zs, &view_fs, &view_ds};  // by class
};

const Registered<XinHeroShowPanel> xinHeroShowPanel;
const OfferMember asksWhen("setData", [](HeroZiDongAlert& dialog) { dialog.show(); });  // for scripts

}  // namespace

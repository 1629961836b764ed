#include "animations/AnmationdataManger.h"
#include "combat/assist/events.h"
#include "combat/Merchant.h"
#include "config/Setting.h"
#include "fuzhu_fuzhuUI.h"
#include "fuzhu_qitaUI.h"
#include "fuzhu_xiaoguoUI.h"
#include "fuzhu_youxiUI.h"
#include "fuzhuUI.h"
#include "gamedata/ItemConst.h"
#include "gamedata/UserData.h"
#include "login/TamselUtil.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/ChoiceMenu.h"
#include "screens/widgets/TabPane.h"
#include "world/DisplaySettings.h"
#include "world/entities/FightPlay.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

using Fuzhu = FuzhuDatacontrol;

constexpr int savePause = 5;  // frames; while the player drags a slider the settings are saved only once

// A check box and the number of its setting.
struct Switch {
    CheckBox& box;
    size_t setting;
};

// A page of the window whose check boxes change settings.
template <class Layout> struct Page : Layout {
    std::vector<Switch> switches;

    void addSwitches(std::vector<Switch> added) {
        switches = std::move(added);
        for (size_t i = 0; i < switches.size(); ++i) this->click(switches[i].box, [this, i] { write(switches[i]); });
    }
    static void write(const Switch& tapped) {
        Fuzhu::arr[tapped.setting] = tapped.box.selected();
        SendEvent(Events::s_savefuzhudata);
    }
    void read() {
        for (const Switch& row : switches) row.box.selected(Fuzhu::arr[row.setting]);
    }
};

// A slider for a setting in per cent, and the label beside it.
struct Percentage {
    CrosswiseBraceView& slider;
    Label& label;
    size_t setting;
    const std::string text = label.text();

    void show() const {
        slider.setProValue(Fuzhu::arr[setting], 100, false);
        showText();
    }
    void showText() const { label.fillIn(Fuzhu::arr[setting]); }
    // Keeps what the player has chosen with the slider.
    void write() const {
        Fuzhu::arr[setting] = static_cast<int32_t>(std::lround(slider.value() * 100));
        showText();
    }
};

// The first page: when potions and scrolls are used automatically, and the quality of the graphics.
struct FuZhuChiYaoView : Page<fuzhu_fuzhuUI> {
    Percentage limits[3] = {{potionLimitSlider, potionLimitLabel, Fuzhu::HpValue},
                            {homeScrollLimitSlider, homeScrollLimitLabel, Fuzhu::autoBackHp},
                            {randomScrollLimitSlider, randomScrollLimitLabel, Fuzhu::autoChuanHp}};
    CheckBox* qualities[3] = {&lowQualityCheckBox, &standardQualityCheckBox, &highQualityCheckBox};

    // Connects the check boxes and sliders with the settings, and shows the items and their prices.
    FuZhuChiYaoView() {
        addSwitches({{potionCheckBox, Fuzhu::autoYao},
                     {homeScrollCheckBox, Fuzhu::autoBuyBack},
                     {randomScrollCheckBox, Fuzhu::autoBuyChuan}});
        for (const Percentage& limit : limits) limit.slider.callBackHan(then(&FuZhuChiYaoView::dragged));
        click(sceneEffectsCheckBox, [this] { DisplaySettings::setShowSceneEff(sceneEffectsCheckBox.selected()); });
        click(frameRateCheckBox, [this] { DisplaySettings::setFps(frameRateCheckBox.selected()); });
        click(smoothCheckBox, [this] { DisplaySettings::changeRun_num(smoothCheckBox.selected()); });
        for (int64_t i = 0; i < 3; ++i)
            click(*qualities[i], [this, i] {
                DisplaySettings::setPidIndex(static_cast<int>(i) + 1);
                showQuality();
            });
        click(backToLoginButton, [] { TamselUtil::backToLogin(); });
        homeScrollSlot.show(ItemConst::CHUANSONG_CID);
        randomScrollSlot.show(ItemConst::RandomCS_CID);
        homeScrollPriceLabel.text("每次" + priceOf(ItemConst::CHUANSONG_CID, Merchant::pile, "张"));
        randomScrollPriceLabel.text("每次" + priceOf(ItemConst::RandomCS_CID, Merchant::pile, "张"));
    }
    // For example "买99张，500金币". `unit` is the Chinese counting word of the item.
    static std::string priceOf(int32_t cid, int32_t count, const char* unit) {
        return "买" + std::to_string(count) + unit + "，" + Merchant::priceOf(cid, count).text();
    }
    void dragged() {
        for (const Percentage& limit : limits) limit.write();
        doFrameOnce(savePause, [] { SendEvent(Events::s_savefuzhudata); });
    }
    void showQuality() {
        for (int i = 0; i < 3; ++i) qualities[i]->selected(DisplaySettings::getPidIndex() == i + 1);
    }
    void dataSource(const Value&) override {
        read();
        if (int32_t pack = Merchant::getYaoID()) {
            potionSlot.show(pack);
            potionPriceLabel.text("用完时" + priceOf(pack, 1, "包"));
        }
        for (const Percentage& limit : limits) limit.show();
        sceneEffectsCheckBox.selected(DisplaySettings::getShowSceneEff());
        frameRateCheckBox.selected(DisplaySettings::getFps());
        smoothCheckBox.selected(AnmationdataManger::run_16);
        showQuality();
    }
};

// The second page: which items are picked up automatically, and how the automatic fight behaves.
struct GuaJiHeView : Page<fuzhu_youxiUI> {
    // A check box for a special kind of equipment.
    struct EquipmentKind {
        CheckBox& box;
        Fuzhu::PickBit bit;
    };
    ChoiceMenu& levelMenu = add<ChoiceMenu>();
    std::vector<EquipmentKind> kinds{{divineCheckBox, Fuzhu::pickShenZhuang},
                                     {soulCheckBox, Fuzhu::picjHunZhuang},
                                     {wingPartsCheckBox, Fuzhu::pickYuMao},
                                     {awakenedCheckBox, Fuzhu::pickJueXing},
                                     {mountCheckBox, Fuzhu::pickZuoqi}};

    // Connects the check boxes with the settings, and prepares the menu for the level of equipment.
    GuaJiHeView() {
        addSwitches({{moneyCheckBox, Fuzhu::pickMoney},
                     {equipmentCheckBox, Fuzhu::pickEquip},
                     {potionsCheckBox, Fuzhu::pickPotions},
                     {materialsCheckBox, Fuzhu::pickMaterials},
                     {othersCheckBox, Fuzhu::pickOthers},
                     {combinedSkillCheckBox, Fuzhu::autoZhenBaoSkill},
                     {seekMonstersCheckBox, Fuzhu::autoFindBoss}});
        for (const EquipmentKind& kind : kinds) click(kind.box, [bit = kind.bit] { Fuzhu::setPickValue(bit); });
        levelMenu.setPosition(levelButton.x(), levelButton.y() + levelButton.height());
        levelMenu.visible(false);
        levelMenu.fillFrom(levelNames);
        levelMenu.choose(then(&GuaJiHeView::chooseLevel));
        click(levelButton, [this] { levelMenu.turn(); });
    }
    // Two texts with lists of the same length: the least level of equipment that is picked up, and its name in the
    // menu.
    static constexpr int32_t levelNames = 215388, levels = 215389;
    static int32_t levelAt(size_t row) { return std::atoi(languageList(levels, row).c_str()); }

    void chooseLevel(int32_t index) {
        if (index < 0) return;
        auto row = static_cast<size_t>(index);
        Fuzhu::arr[Fuzhu::pickLevel] = levelAt(row);
        SendEvent(Events::s_savefuzhudata);
        levelButton.label(languageList(levelNames, row));
        levelMenu.visible(false);
    }
    // The row of the menu with the present level, or the first one if the level isn't in the menu.
    static size_t chosenRow() {
        for (size_t row = 0; !languageList(levels, row).empty(); ++row)
            if (levelAt(row) == Fuzhu::arr[Fuzhu::pickLevel]) return row;
        return 0;
    }
    void dataSource(const Value&) override {
        read();
        for (const EquipmentKind& kind : kinds) kind.box.selected(Fuzhu::getPickbyType(kind.bit));
        levelButton.label(languageList(levelNames, chosenRow()));
    }
    void startOver() override { levelMenu.visible(false); }
};

// The third page: the volume of music and sounds, and which voice messages play automatically.
struct XiaoGuoView : Page<fuzhu_xiaoguoUI> {
    static constexpr int usualVolume = 30;  // per cent, when the player switches the music or the sounds on
    Percentage music{musicSlider, musicLabel, Fuzhu::musicOpen}, sound{soundSlider, soundLabel, Fuzhu::soundOpen};

    XiaoGuoView() {
        addSwitches({{worldVoiceCheckBox, Fuzhu::RecordWorld},
                     {guildVoiceCheckBox, Fuzhu::RecordFAMILY},
                     {teamVoiceCheckBox, Fuzhu::RecordTeam},
                     {nearbyVoiceCheckBox, Fuzhu::RecordNearby}});
        for (const Percentage* volume : {&music, &sound}) volume->slider.callBackHan(then(&XiaoGuoView::dragged));
        click(musicCheckBox, [this] { musicSlider.setProValue(musicCheckBox.selected() ? usualVolume : 0, 100); });
        click(soundCheckBox, [this] { soundSlider.setProValue(soundCheckBox.selected() ? usualVolume : 0, 100); });
    }
    void dragged() {
        music.write();
        sound.write();
        showWhetherOn();
        Fuzhu::setSound();
        doFrameOnce(savePause, [] { SendEvent(Events::s_savefuzhudata); });
    }
    void showWhetherOn() {
        musicCheckBox.selected(Fuzhu::arr[Fuzhu::musicOpen] > 0);
        soundCheckBox.selected(Fuzhu::arr[Fuzhu::soundOpen] > 0);
    }
    void dataSource(const Value&) override {
        read();
        music.show();
        sound.show();
        showWhetherOn();
    }
};

// This window and downloaded scripts send "show_jiaoyi_tankuang" when the player has changed whether he accepts trades.
// Then the setting is saved.
const ScriptEvent<> show_jiaoyi_tankuang("show_jiaoyi_tankuang"), showdouli("showdouli");
const OnScript<> savesTrades("show_jiaoyi_tankuang", [] { SendEvent(Events::s_xitong); });

// The fourth page: what is hidden in the scene. A ticked box hides.
struct FuZhuOtherView : fuzhu_qitaUI {
    struct HidingBox {
        CheckBox& box;
        Fuzhu::Sight hides;
    };
    std::vector<HidingBox> boxes{{playersCheckBox, Fuzhu::others},      {guildMatesCheckBox, Fuzhu::guildMates},
                                 {monstersCheckBox, Fuzhu::monsters},   {wingsCheckBox, Fuzhu::wings},
                                 {ringEffectsCheckBox, Fuzhu::effects}, {shakingCheckBox, Fuzhu::shaking},
                                 {titlesCheckBox, Fuzhu::titles},       {companionsCheckBox, Fuzhu::companions}};

    FuZhuOtherView() {
        for (size_t i = 0; i < boxes.size(); ++i) click(boxes[i].box, [this, i] { boxTapped(boxes[i]); });
        click(tradeCheckBox, &FuZhuOtherView::takeTrade);
        click(passwordButton, [] { SendEvent(Events::S_PassWordManage); });
        click(allCheckBox, &FuZhuOtherView::takeAll);
    }
    // The player has tapped a box. The effects of skills have no box of their own: the box "all" hides them, and
    // removing any tick shows them again.
    void boxTapped(const HidingBox& tapped) {
        take(tapped);
        if (!tapped.box.selected()) session<FightPlay>().isShowSkill = true;
        showWhetherAll();
        SendEvent(Events::s_savefuzhudata);
    }
    static void take(const HidingBox& row) {
        constexpr int32_t noGuild = 11306;
        if (row.hides == Fuzhu::guildMates && !myself().familyId) alertLanguage(noGuild);
        Fuzhu::show(row.hides, !row.box.selected());
    }
    void takeTrade() {
        Setting::deal = !tradeCheckBox.selected();
        SendEvent(show_jiaoyi_tankuang);
    }
    // The player has ticked "all", or has removed the tick: all boxes get the same state.
    void takeAll() {
        bool isHidden = allCheckBox.selected();
        for (const HidingBox& row : boxes) {
            row.box.selected(isHidden);
            take(row);
        }
        tradeCheckBox.selected(isHidden);
        takeTrade();
        DisplaySettings::setShowSceneEff(!isHidden);
        session<FightPlay>().isShowSkill = !isHidden;
        SendEvent(showdouli);
        SendEvent(Events::s_savefuzhudata);
    }
    void dataSource(const Value&) override {
        for (const HidingBox& row : boxes) row.box.selected(!Fuzhu::isShown(row.hides));
        tradeCheckBox.selected(Setting::deal != 1);
        showWhetherAll();
    }
    void showWhetherAll() {
        bool areAllTicked = std::ranges::all_of(boxes, [](const HidingBox& row) { return row.box.selected(); });
        allCheckBox.selected(areAllTicked && !session<FightPlay>().isShowSkill);
    }
};

// The window with the player's settings (辅助设置).
struct MobileFuZhuView : fuzhuUI {
    TabPane& tabs = add<TabPane>();

    MobileFuZhuView() {
        tabs.setPosition(20, 104);
        tabs.additem<FuZhuChiYaoView>(assistTabButton);
        tabs.additem<GuaJiHeView>(fightTabButton);
        tabs.additem<XiaoGuoView>(soundTabButton);
        tabs.additem<FuZhuOtherView>(displayTabButton);
        redrawOn(Events::setfuzhudata, &MobileFuZhuView::refresh);
    }
    void opened() override { tabs.setindex(0, true); }
    void refresh() { tabs.setindex(tabs.index(), true); }
};

const Registered<MobileFuZhuView> shiqu("shiqu");

}  // namespace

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

constexpr int savePause = 5;  // frames: whoever drags a slider saves once

// A box that is a number of the settings.
struct Switch {
    CheckBox& box;
    size_t setting;
};

// A page whose boxes and sliders stand for numbers.
template <class Layout> struct Page : Layout {
    std::vector<Switch> switches;

    void addSwitches(std::vector<Switch> added) {
        switches = std::move(added);
        for (size_t i = 0; i < switches.size(); ++i) this->click(switches[i].box, [this, i] { write(switches[i]); });
    }
    static void write(const Switch& one) {
        Fuzhu::arr[one.setting] = one.box.selected();
        SendEvent(Events::s_savefuzhudata);
    }
    void read() {
        for (const Switch& one : switches) one.box.selected(Fuzhu::arr[one.setting]);
    }
};

// A share that a slider sets, with the text beside it.
struct Share {
    CrosswiseBraceView& slider;
    Label& label;
    size_t setting;
    const std::string text = label.text();

    void show() const {
        slider.setProValue(Fuzhu::arr[setting], 100, false);
        tell();
    }
    void tell() const { label.fillIn(Fuzhu::arr[setting]); }
    void take() const {
        Fuzhu::arr[setting] = static_cast<int32_t>(std::lround(slider.value() * 100));
        tell();
    }
};

struct FuZhuChiYaoView : Page<fuzhu_fuzhuUI> {
    Share shares[3] = {{hslider_hp, lab_hp, Fuzhu::HpValue},
                       {hslider_hui, lab_hui, Fuzhu::autoBackHp},
                       {hslider_sui, lab_sui, Fuzhu::autoChuanHp}};
    CheckBox* qualities[3] = {&check_lc, &check_bz, &check_gq};

    FuZhuChiYaoView() {
        addSwitches({{check_yaoshui, Fuzhu::autoYao},
                     {check_huicheng, Fuzhu::autoBuyBack},
                     {check_suiji, Fuzhu::autoBuyChuan}});
        for (const Share& share : shares) share.slider.callBackHan(then(&FuZhuChiYaoView::dragged));
        click(btn_changjing, [this] { DisplaySettings::setShowSceneEff(btn_changjing.selected()); });
        click(btn_zhenpin, [this] { DisplaySettings::setFps(btn_zhenpin.selected()); });
        click(btn_zhenlv, [this] { DisplaySettings::changeRun_num(btn_zhenlv.selected()); });
        for (int64_t i = 0; i < 3; ++i)
            click(*qualities[i], [this, i] {
                DisplaySettings::setPidIndex(static_cast<int>(i) + 1);
                showQuality();
            });
        click(but_fh, [] { TamselUtil::backToLogin(); });
        item2.show(ItemConst::CHUANSONG_CID);
        item3.show(ItemConst::RandomCS_CID);
        lab_price2.text("每次" + priceOf(ItemConst::CHUANSONG_CID, Merchant::pile, "张"));
        lab_price3.text("每次" + priceOf(ItemConst::RandomCS_CID, Merchant::pile, "张"));
    }
    static std::string priceOf(int32_t cid, int32_t count, const char* each) {
        return "买" + std::to_string(count) + each + "，" + Merchant::priceOf(cid, count).text();
    }
    void dragged() {
        for (const Share& share : shares) share.take();
        doFrameOnce(savePause, [] { SendEvent(Events::s_savefuzhudata); });
    }
    void showQuality() {
        for (int i = 0; i < 3; ++i) qualities[i]->selected(DisplaySettings::getPidIndex() == i + 1);
    }
    void dataSource(const Value&) override {
        read();
        if (int32_t pack = Merchant::getYaoID()) {
            item1.show(pack);
            lab_price1.text("用完时" + priceOf(pack, 1, "包"));
        }
        for (const Share& share : shares) share.show();
        btn_changjing.selected(DisplaySettings::getShowSceneEff());
        btn_zhenpin.selected(DisplaySettings::getFps());
        btn_zhenlv.selected(AnmationdataManger::run_16);
        showQuality();
    }
};

struct GuaJiHeView : Page<fuzhu_youxiUI> {
    struct Kind {
        CheckBox& box;
        Fuzhu::PickBit bit;
    };
    ChoiceMenu& choices = add<ChoiceMenu>();
    std::vector<Kind> kinds{{check_sqsz, Fuzhu::pickShenZhuang},
                            {check_sqhz, Fuzhu::picjHunZhuang},
                            {check_sqyz, Fuzhu::pickYuMao},
                            {check_sqjxz, Fuzhu::pickJueXing},
                            {check_sqzqz, Fuzhu::pickZuoqi}};

    GuaJiHeView() {
        addSwitches({{check_jb, Fuzhu::pickMoney},
                     {check_zb, Fuzhu::pickEquip},
                     {check_yp2, Fuzhu::pickPotions},
                     {check_cl, Fuzhu::pickMaterials},
                     {check_qt, Fuzhu::pickOthers},
                     {check_hjj, Fuzhu::autoZhenBaoSkill},
                     {check_xunboss, Fuzhu::autoFindBoss}});
        for (const Kind& kind : kinds) click(kind.box, [bit = kind.bit] { Fuzhu::setPickValue(bit); });
        choices.setPosition(text_level.x(), text_level.y() + text_level.height());
        choices.visible(false);
        choices.fillFrom(labels);
        choices.choose(then(&GuaJiHeView::chooseLevel));
        click(text_level, [this] { choices.turn(); });
    }
    // The least level of equipment that is worth picking up, and how it is called.
    static constexpr int32_t labels = 215388, levels = 215389;
    static int32_t levelAt(size_t place) { return std::atoi(languageList(levels, place).c_str()); }

    void chooseLevel(int32_t index) {
        if (index < 0) return;
        auto place = static_cast<size_t>(index);
        Fuzhu::arr[Fuzhu::pickLevel] = levelAt(place);
        SendEvent(Events::s_savefuzhudata);
        text_level.label(languageList(labels, place));
        choices.visible(false);
    }
    static size_t placeNow() {
        size_t place = 0;
        while (!languageList(levels, place).empty() && levelAt(place) != Fuzhu::arr[Fuzhu::pickLevel]) ++place;
        return languageList(levels, place).empty() ? 0 : place;
    }
    void dataSource(const Value&) override {
        read();
        for (const Kind& kind : kinds) kind.box.selected(Fuzhu::getPickbyType(kind.bit));
        text_level.label(languageList(labels, placeNow()));
    }
    void startOver() override { choices.visible(false); }
};

struct XiaoGuoView : Page<fuzhu_xiaoguoUI> {
    static constexpr int usual = 30;
    Share music{hslider_music, lab_music, Fuzhu::musicOpen}, sound{hslider_sound, lab_sound, Fuzhu::soundOpen};

    XiaoGuoView() {
        addSwitches({{check_sj, Fuzhu::RecordWorld},
                     {check_hh, Fuzhu::RecordFAMILY},
                     {check_zd, Fuzhu::RecordTeam},
                     {check_fj, Fuzhu::RecordNearby}});
        for (const Share* share : {&music, &sound}) share->slider.callBackHan(then(&XiaoGuoView::dragged));
        click(check_pb12, [this] { hslider_music.setProValue(check_pb12.selected() ? usual : 0, 100); });
        click(check_pb13, [this] { hslider_sound.setProValue(check_pb13.selected() ? usual : 0, 100); });
    }
    void dragged() {
        music.take();
        sound.take();
        check_pb12.selected(Fuzhu::arr[Fuzhu::musicOpen] > 0);
        check_pb13.selected(Fuzhu::arr[Fuzhu::soundOpen] > 0);
        Fuzhu::setSound();
        doFrameOnce(savePause, [] { SendEvent(Events::s_savefuzhudata); });
    }
    void dataSource(const Value&) override {
        read();
        music.show();
        sound.show();
        check_pb12.selected(Fuzhu::arr[Fuzhu::musicOpen] > 0);
        check_pb13.selected(Fuzhu::arr[Fuzhu::soundOpen] > 0);
    }
};

// Whoever raises it saves what he thinks of trades.
const ScriptEvent<> show_jiaoyi_tankuang("show_jiaoyi_tankuang"), showdouli("showdouli");
const OnScript<> savesTrades("show_jiaoyi_tankuang", [] { SendEvent(Events::s_xitong); });

// What is ticked here isn't seen.
struct FuZhuOtherView : fuzhu_qitaUI {
    struct Hidden {
        CheckBox& box;
        Fuzhu::Sight what;
    };
    std::vector<Hidden> boxes{{btn_allplayer, Fuzhu::others}, {btn_faction, Fuzhu::guildMates},
                              {btn_monster, Fuzhu::monsters}, {btn_chibang, Fuzhu::wings},
                              {btn_tejie, Fuzhu::effects},    {check_zhendong, Fuzhu::shaking},
                              {btn_chenghao, Fuzhu::titles},  {btn_yingxiong, Fuzhu::companions}};

    FuZhuOtherView() {
        for (size_t i = 0; i < boxes.size(); ++i)
            click(boxes[i].box, [this, i] {
                take(boxes[i]);
                session<FightPlay>().isShowSkill |= !boxes[i].box.selected();  // skills have no box of their own
                showWhetherAll();
                SendEvent(Events::s_savefuzhudata);
            });
        click(btn_jiaoyi, &FuZhuOtherView::takeTrade);
        click(btn_mima, [] { SendEvent(Events::S_PassWordManage); });
        click(btn_all, &FuZhuOtherView::takeAll);
    }
    static void take(const Hidden& one) {
        constexpr int32_t noGuild = 11306;
        if (one.what == Fuzhu::guildMates && !myself().familyId) alertLanguage(noGuild);
        Fuzhu::show(one.what, !one.box.selected());
    }
    void takeTrade() {
        Setting::deal = !btn_jiaoyi.selected();
        SendEvent(show_jiaoyi_tankuang);
    }
    void takeAll() {
        bool isHidden = btn_all.selected();
        for (const Hidden& one : boxes) {
            one.box.selected(isHidden);
            take(one);
        }
        btn_jiaoyi.selected(isHidden);
        takeTrade();
        DisplaySettings::setShowSceneEff(!isHidden);
        session<FightPlay>().isShowSkill = !isHidden;
        SendEvent(showdouli);
        SendEvent(Events::s_savefuzhudata);
    }
    void dataSource(const Value&) override {
        for (const Hidden& one : boxes) one.box.selected(!Fuzhu::isShown(one.what));
        btn_jiaoyi.selected(Setting::deal != 1);
        showWhetherAll();
    }
    void showWhetherAll() {
        btn_all.selected(!session<FightPlay>().isShowSkill &&
                         std::ranges::all_of(boxes, [](const Hidden& one) { return one.box.selected(); }));
    }
};

struct MobileFuZhuView : fuzhuUI {
    TabPane& tabs = add<TabPane>();

    MobileFuZhuView() {
        tabs.setPosition(20, 104);
        tabs.additem<FuZhuChiYaoView>(but_fuzhu);
        tabs.additem<GuaJiHeView>(but_zhandou);
        tabs.additem<XiaoGuoView>(but_xiaoguo);
        tabs.additem<FuZhuOtherView>(but_qita);
        redrawOn(Events::setfuzhudata, &MobileFuZhuView::refresh);
    }
    void opened() override { tabs.setindex(0, true); }
    void refresh() { tabs.setindex(tabs.index(), true); }
};

const Registered<MobileFuZhuView> shiqu("shiqu");

}  // namespace

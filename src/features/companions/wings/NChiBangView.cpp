#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wings/events.h"
#include "features/companions/wings/messages.h"
#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/hud/events.h"
#include "velm/ObjFilterUtil.h"
#include "world/notices/events.h"
#include "yingxiong_chibangyouUI.h"

namespace {

constexpr int32_t activation = 10029;
constexpr int levels = 10, highest = INT32_MAX;

const Value& rowOf(int32_t wing, int32_t level) { return table("pet_quality")[wing][std::max(level, 1) - 1]; }
const Value& current() { return rowOf(myself().hrwinid, myself().hrwinlvl); }
bool isTop() { return myself().hrwinid && current().i("next_id") <= 0; }
// The next level, or the first one of the next tier; the very first one for who has none yet.
const Value& following() {
    if (!myself().hrwinid) return rowOf(table("goal")[activation]["award_item"][0].i(), 1);
    const Value& next = rowOf(myself().hrwinid, std::max(myself().hrwinlvl, 1) + 1);
    return next.isNull() ? rowOf(current().i("next_id"), 1) : next;
}

bool canTrain() {
    const Value& row = current();
    if (row.isNull()) return session<JionPanel>().isReady(activation);
    if (isTop() || !hasReached(row.i("level"))) return false;
    return row.i("item_id") ? Needed(row).isThere() : MoneyUtil::haveAllMoney(row.d("copper"), Silently);
}

const ScriptEvent<> upherowing_data("upherowing_data"), UP_HERO_WING("UP_HERO_WING");

// Whoever has trained them.
struct HeroWingControl : BaseControl {
    HeroWingControl() {
        reply(trainHeroWings, [](const HeroWing& wing) {
            PlayerData& player = myself();
            int32_t gain = wing.lucky - player.hrwinexp;
            player.hrwinid = wing.id;
            player.hrwinlvl = wing.level;
            player.hrwinexp = wing.lucky;
            if (wing.isRisen != 1) return Alert(language(10206) + std::to_string(gain) + language(10207));
            alertLanguage(215406);
            SendEvent(upherowing_data);
        });
    }
    void sendWingRaise(int32_t mode) { con.Send(trainHeroWings, mode); }
};

// The wings that the heroes share, which make the player stronger as well.
class NChiBangView : public yingxiong_chibangyouUI {
public:
    NChiBangView() {
        showIf(false, btn_xw, but_wh);
        ofHeroes_.setArr(std::array{&lab_name1, &lab_name2}, std::array{&lab_ds, &lab_gj},
                         std::array{&lab_ds1, &lab_gj1});
        ofHeroes_.setJianArr(std::array{&xiajie1, &xiajie2});
        ofHeroes_.setImglabArr(std::array{&test_bar1, &test_bar2});
        ofPlayer_.setArr(std::array{&lab_name3, &lab_name4, &lab_name5}, std::array{&lab_mf, &lab_wf, &lab_wf1},
                         std::array{&lab_mf1, &lab_wf11, &lab_wf2});
        ofPlayer_.setJianArr(std::array{&xiajie3, &xiajie4, &xiajie5});
        ofPlayer_.setImglabArr(std::array{&test_bar3, &test_bar4, &test_bar5});
        click(btn_peiyan, [this] { train(0); });
        click(btn_tp1, [this] { train(0); });
        click(btn_zidong, [this] { train(1); });
        click(btn_zuo, [this] { showPage(page_ - 1); });
        click(btn_you, [this] { showPage(page_ + 1); });
        click(but_jihuo, [] { SendEvent(Events::sendzuoshangdata, activation); });
        addEvent(Events::jihuohero_chibang, [this] {
            SendEvent(Events::send_dun_win_shenqi);
            gongyong.celebrate(UIeffadd::JIHUO);
        });
        addEvent(Events::return_hero_zhaohuan, &NChiBangView::refresh);
        addEvent(Events::player_money_update, &NChiBangView::showCost);
        redrawOn(Events::updateproconts, &NChiBangView::showCost);
        server_.reply(trainHeroWings, *this, &NChiBangView::trained);
    }
    void startOver() override { page_ = highest; }
    void dataSource(const Value&) override { refresh(); }

private:
    void trained(const HeroWing& wing) {
        if (wing.isRisen == 1) {
            page_ = highest;
            gongyong.celebrate(UIeffadd::SHENGJI);
        }
        refresh();
    }

    void refresh() {
        bool has = myself().hrwinid > 0;
        showIf(!has, but_jihuo);
        showIf(has, shensheng1, holy_);
        showIf(has && !isTop(), stars_);
        showPage(page_);
        const Value &row = current(), &next = following();
        showGain(ofHeroes_, row["property"], next["property"]);
        showGain(ofPlayer_, row["player"]["property"], next["player"]["property"]);
        if (!has) {
            showIf(false, btn_peiyan, btn_zidong, btn_tp1, dier, disan);
            return showIf(false, tiao, tiao1, lab_xiaohao, lab_jinbi, lab_xiaohao1, lab_jinbi1);
        }
        holy_.text(row.s("holyshow"));
        stars_.show(std::max(myself().hrwinlvl, 1), levels);
        showCost();
    }
    static void showGain(ProTextShow& rows, const Value& now, const Value& next) {
        rows.setGrowth(now, isTop() ? Value() : next, myself().faction);
    }

    void showCost() {
        const Value& row = current();
        if (row.isNull()) return;
        bool isBreak = row.i("item_id") != 0;
        bool isReady = hasReached(row.i("level")), isHere = page_ == XinheroMange::zhanqiJie(myself().hrwinid);
        showIf(isTop(), lab_top);
        showIf(!isTop(), lab_xiaohao, lab_jinbi, lab_xiaohao1, lab_jinbi1, tiao, tiao1);
        showIf(!isTop() && isHere && isBreak, btn_tp1);
        showIf(!isTop() && isHere && !isBreak && isReady, btn_peiyan, btn_zidong);
        bool isWaiting = !isTop() && isHere && !isBreak && !isReady, isSecond = !XinheroMange::isUnlocked(1);
        showIf(isWaiting && isSecond, dier);
        showIf(isWaiting && !isSecond, disan);
        int64_t have = isBreak ? Needed(row).held() : MoneyUtil::haveMoenyNum(MoneyUtil::Money);
        int32_t need = isBreak ? row.i("item_num") : row.i("copper");
        lab_xiaohao.text(isBreak ? Needed(row).name() : "金币");
        lab_jinbi.text(MoneyUtil::getMoneyShowStr(need));
        lab_jinbi1.text(MoneyUtil::getMoneyShowStr(static_cast<double>(have)));
        lab_jinbi1.color(have >= need ? Color::GREEN : Color::RED);
        ObjFilterUtil::showEffect(btn_peiyan, btn_peiyan.visible() && have >= need);
        SendEvent(UP_HERO_WING);
    }

    void showPage(int page) {
        int own = std::max(XinheroMange::zhanqiJie(myself().hrwinid), 0);
        page_ = std::clamp(page, 0, own);
        std::vector<int32_t> tiers = rowIds(table("pet_quality"));
        if (tiers.empty()) return;
        gongyong.show(std::to_string(tiers[page_]));
        chibang_namenext.index(page_);
        clip_num.index(page_ + 1);
        btn_zuo.visible(page_ > 0 && !isTop());
        btn_you.visible(page_ < own);
        showCost();
    }

    void train(int32_t mode) {
        const Value& row = current();
        if (row.isNull()) return alertLanguage(10205);
        if (!hasReached(row.i("level"))) return Alert(language(215384, XinheroMange::isUnlocked(1) ? 3 : 2));
        bool canPay = row.i("item_id") ? Needed(row).isThere() : MoneyUtil::haveAllMoney(row.d("copper"), Aloud, false);
        if (canPay) session<HeroWingControl>().sendWingRaise(mode);
        else Prompts::showKuaiJie("yx_chibang");
    }

    Regxing& stars_ = addOver<Regxing>(xing1, "png.comp.tipsxing", "png.comp.tipsxinghui", 44);
    ClipText& holy_ = addOver<ClipText>(shensheng2);
    ProTextShow ofHeroes_, ofPlayer_;
    int page_ = highest;  // the tier that he looks at, up to his own
    BaseControl server_;
};

const RedDot heroWingsWait("hero", 2, canTrain);
const Registered<NChiBangView> nChiBangView;
const Controller<HeroWingControl> heroWingControl;
const Offer<&HeroWingControl::sendWingRaise> trainsHeroWings;  // for scripts

}  // namespace

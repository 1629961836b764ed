#include "config/GlobalConfig.h"
#include "features/character/panel/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "juese_jueseUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/lineUp.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/Tween.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"
#include "world/replication/events.h"

namespace {

constexpr int32_t zhuanzhiScenes[] = {MAP_CAMP, MAP_STATION, MAP_THRONE};

std::string pairOf(int32_t least, int32_t most) { return std::to_string(least) + " - " + std::to_string(most); }

std::string levelOf(const PlayerData& player) {
    std::string rebirths = player.trangeLvl > 0 ? std::to_string(player.trangeLvl) + "转" : "";
    return rebirths + std::to_string(player.lvl) + "级";
}

struct Row {
    const char* label;
    std::string (*text)(const PlayerData&);
};
template <auto Member> std::string number(const PlayerData& player) { return std::to_string(player.*Member); }
template <auto Member> std::string share(const PlayerData& player) { return percent(player.*Member); }
template <auto Least, auto Most> std::string range(const PlayerData& player) {
    return pairOf(player.*Least, player.*Most);
}

using P = PlayerData;
const Row rows[] = {
    {"lab_5", range<&P::defmin, &P::defmax>},
    {"lab_6", range<&P::magdefmin, &P::magdefmax>},
    {"lab_7", range<&P::attmin, &P::attmax>},
    {"lab_8", range<&P::magicmin, &P::magicmax>},
    {"lab_9", range<&P::daomin, &P::daomax>},
    {"lab_40", number<&P::crime>},
    {"lab_12", [](const P& player) { return std::to_string(std::max(player.lucky, 0)); }},
    {"lab_11", number<&P::mingzhong>},
    {"lab_10", number<&P::shanbi>},
    {"lab_24", number<&P::renxing>},
    {"lab_14", number<&P::cirt>},
    {"lab_32", number<&P::gedang>},
    {"lab_34", number<&P::fanshang>},
    {"lab_28", share<&P::attadd>},
    {"lab_13", share<&P::cirtlv>},
    {"lab_29", share<&P::attmian>},
    {"lab_33", share<&P::shenyou>},
    {"lab_35", share<&P::shihun>},
    {"lab_36", share<&P::baolv>},
    {"name_1", [](const P& player) { return player.nickname; }},
    {"zhuan", levelOf},
    {"hanghui", [](const P& player) { return player.familyName.empty() ? "无公会" : player.familyName; }},
};

// Asks whether to go where the text leads: "question|link".
void offerWay(int32_t text) {
    auto leading = [](int32_t text) -> Asking {
        std::string all = language(text);
        size_t bar = std::min(all.find('|'), all.size());
        return {all.substr(0, bar),
                {[](const std::string& link) { TaskUtil::exeStr(link); }, all.substr(std::min(bar + 1, all.size()))}};
    };
    MyAlert({leading, text});
}

// What the player wears with each of his classes, and what he is able to.
class EquipView : public juese_jueseUI {
public:
    EquipView() {
        user_eqview.init(true, "juese", true);
        tabs_.addBtnArr({&btn_jc, &btn_fuzhi, &btn_sanzhi});
        click(but_shuxing, [this] { showSheet(!view_jc.visible()); });
        click(btn_zhuanzhi, &EquipView::changeClass);

        addEvent(Events::r_bodyListdata, &EquipView::showActive);
        addEvent(Events::upPlayerfun, &EquipView::showActive);
        addEvent({Events::playerprochange, Events::updataCurrShield, Events::playerhpmpchange},
                 [this] { doFrameOnce(1, &EquipView::refresh); });
        follow(*this, [] { return myself().nickname + myself().familyName; }).tell([this](const std::string&) {
            refresh();
        });
    }
    void dataSource(const Value&) override {
        showActive();
        refresh();
    }
    void removedFromStage() override { showSheet(true); }

private:
    void showActive() { tabs_.setindex(static_cast<int>(ItemDataManager::getFunIndex()), true); }
    void showSheet(bool on) { showIf(on, view_jc, btn_jc); }
    int32_t chosenClass() const {
        const auto& owned = session<UserData>().funArr;
        auto tab = static_cast<size_t>(std::max(tabs_.index(), 0));
        return tab < owned.size() ? owned[tab] : myself().faction;
    }

    void showClass(int tab) {
        auto owned = static_cast<int>(session<UserData>().funArr.size());
        if (tab > 0 && tab >= owned) {
            if (SystemOpen::PageOpen("zhuanzhi", owned - 1, Aloud)) offerWay(215374);
            return tabs_.setselected(lastTab_);
        }
        lastTab_ = tab;
        view_jc.view1.zhiye.text(MoreUtil::jobName(chosenClass()));
        user_eqview.funIndexChange(tab);
        bool isActive = chosenClass() == myself().faction;
        view_jc.sheet.mouseEnabled = isActive;
        showIf(!isActive, youdi, lab_cksx);
        wait_.start(isActive ? 0 : GlobalConfig::daojishi(myself().time));
        view_jc.sheet.scrollTo();
    }
    // Until he may change his class again.
    void showWait(int64_t seconds) {
        zzlq.fillIn(DateUtil::getPeriodTimes_b(seconds));
        zzlq.visible(seconds > 0);
        btn_zhuanzhi.visible(!seconds && chosenClass() != myself().faction);
        lineUp(youdi.x() + youdi.width() / 2, 60, {&but_shuxing, &btn_zhuanzhi});
    }
    void changeClass() {
        int32_t wanted = chosenClass();
        if (wanted == myself().faction) return alertLanguage(215386);
        if (!MapUtil::issafety(avatar().pathPosition)) return AlertCode(-2401);
        if (!has(zhuanzhiScenes, MapUtil::here())) return offerWay(215375);
        SendEvent(Events::playerzhuanzhi, wanted);
    }

    void refresh() {
        if (!scene()) return;
        const PlayerData& player = myself();
        auto& view = view_jc.view1;
        for (const Row& row : rows) dynamic_cast<UILabel&>(*view.getComp(row.label)).text(row.text(player));
        fill(view.hpbar, view.lab_hp, player.hp, player.maxhp);
        fill(view.mpbar, view.lab_mp, player.mp, player.maxmp);
        fill(view.ngbar, view.lab_ng, player.NeiGong, player.maxNeiGongMP);
    }
    static void fill(UIProgressBar& bar, Label& text, int64_t now, int64_t most) {
        Tween::to(bar, .2, {.value = most > 0 ? std::clamp(double(now) / double(most), 0., 1.) : 0});
        text.text(std::to_string(now) + "/" + std::to_string(most));
    }

    TabPane& tabs_ = add<TabPane>(then(&EquipView::showClass), false);
    int lastTab_ = 0;
    Countdown wait_{then(&EquipView::showWait)};
};

const Registered<EquipView> equipView;

}  // namespace

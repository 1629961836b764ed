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

// The rebirths and the level of the player: "2转80级".
std::string levelOf(const PlayerData& player) {
    std::string rebirths = player.trangeLvl > 0 ? std::to_string(player.trangeLvl) + "转" : "";
    return rebirths + std::to_string(player.lvl) + "级";
}

// A label in the list of attributes, and the function that returns its text. Most texts are a number, a percentage or a
// range such as "100 - 200".
struct Row {
    const char* label;  // its name in the layout juese_juese_xx
    std::string (*text)(const PlayerData&);
};
template <auto Member> std::string number(const PlayerData& player) { return std::to_string(player.*Member); }
template <auto Member> std::string share(const PlayerData& player) { return percent(player.*Member); }
template <auto Min, auto Max> std::string range(const PlayerData& player) {
    return std::to_string(player.*Min) + " - " + std::to_string(player.*Max);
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

// Asks the player whether he wants to go to a place. `text` is the number of a text with the question and a link to the
// place: "question|link".
void offerWay(int32_t text) {
    auto askToGo = [](int32_t text) -> Asking {
        std::string questionAndLink = language(text);
        size_t bar = std::min(questionAndLink.find('|'), questionAndLink.size());
        std::string link = questionAndLink.substr(std::min(bar + 1, questionAndLink.size()));
        return {questionAndLink.substr(0, bar), {[](const std::string& link) { TaskUtil::exeStr(link); }, link}};
    };
    MyAlert({askToGo, text});
}

// The first page of the character window. It shows the equipment for each class of the player, and his attributes. Here
// the player also changes his class.
class EquipView : public juese_jueseUI {
public:
    EquipView() {
        equipmentView.init(true, "juese", true);
        tabs_.addBtnArr({&firstClassButton, &secondClassButton, &thirdClassButton});
        click(attributesButton, [this] { showSheet(!attributesSheet.visible()); });
        click(changeClassButton, &EquipView::changeClass);

        // The equipment or the class of the player has changed.
        addEvent(Events::r_bodyListdata, &EquipView::showActive);
        addEvent(Events::upPlayerfun, &EquipView::showActive);
        // His attributes have changed. Several of these events can come in the same frame, and are handled only once.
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
    void showSheet(bool on) { showIf(on, attributesSheet, firstClassButton); }
    // The class of the selected tab.
    int32_t chosenClass() const {
        const auto& learntClasses = session<UserData>().funArr;
        auto tab = static_cast<size_t>(std::max(tabs_.index(), 0));
        return tab < learntClasses.size() ? learntClasses[tab] : myself().faction;
    }

    // Shows the equipment of a class. If the player hasn't learnt the class yet, he is asked whether he wants to go to
    // the teacher.
    void showClass(int tab) {
        auto learntClasses = static_cast<int>(session<UserData>().funArr.size());
        if (tab > 0 && tab >= learntClasses) {
            constexpr int32_t askToVisitTeacher = 215374;
            if (SystemOpen::PageOpen("zhuanzhi", learntClasses - 1, Aloud)) offerWay(askToVisitTeacher);
            return tabs_.setselected(lastTab_);
        }
        lastTab_ = tab;
        equipmentView.funIndexChange(tab);
        attributesSheet.attributesView.classLabel.text(MoreUtil::jobName(chosenClass()));
        // The attributes are only known for the present class of the player.
        bool isPresentClass = chosenClass() == myself().faction;
        attributesSheet.sheetPanel.mouseEnabled = isPresentClass;
        attributesSheet.sheetPanel.scrollTo();
        showIf(!isPresentClass, otherClassImage, otherClassLabel);
        wait_.start(isPresentClass ? 0 : GlobalConfig::daojishi(myself().time));
    }
    // Shows how many seconds the player has to wait before he can change his class again. At 0 the button appears.
    void showWait(int64_t seconds) {
        waitLabel.fillIn(DateUtil::getPeriodTimes_b(seconds));
        waitLabel.visible(seconds > 0);
        changeClassButton.visible(!seconds && chosenClass() != myself().faction);
        lineUp(otherClassImage.x() + otherClassImage.width() / 2, 60, {&attributesButton, &changeClassButton});
    }
    void changeClass() {
        constexpr int32_t isPresentClass = 215386, onlyInSafeZone = -2401, askToGoToCamp = 215375;
        constexpr int32_t allowedScenes[] = {MAP_CAMP, MAP_STATION, MAP_THRONE};
        int32_t job = chosenClass();
        if (job == myself().faction) return alertLanguage(isPresentClass);
        if (!MapUtil::issafety(avatar().pathPosition)) return AlertCode(onlyInSafeZone);
        if (!has(allowedScenes, MapUtil::here())) return offerWay(askToGoToCamp);
        SendEvent(Events::playerzhuanzhi, job);
    }

    void refresh() {
        if (!scene()) return;
        const PlayerData& player = myself();
        auto& view = attributesSheet.attributesView;
        for (const Row& row : rows) dynamic_cast<UILabel&>(*view.getComp(row.label)).text(row.text(player));
        fill(view.lifeBar, view.lifeLabel, player.hp, player.maxhp);
        fill(view.manaBar, view.manaLabel, player.mp, player.maxmp);
        fill(view.innerPowerBar, view.innerPowerLabel, player.NeiGong, player.maxNeiGongMP);
    }
    static void fill(UIProgressBar& bar, Label& label, int64_t value, int64_t maxValue) {
        Tween::to(bar, .2, {.value = maxValue > 0 ? std::clamp(double(value) / double(maxValue), 0., 1.) : 0});
        label.text(std::to_string(value) + "/" + std::to_string(maxValue));
    }

    TabPane& tabs_ = add<TabPane>(then(&EquipView::showClass), false);
    int lastTab_ = 0;
    Countdown wait_{then(&EquipView::showWait)};
};

const Registered<EquipView> equipView;

}  // namespace

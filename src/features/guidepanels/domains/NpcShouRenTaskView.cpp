#include "features/guidepanels/domains/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "renwuyindao_shourengumuUI.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/TaskUtil.h"
#include "script/ScriptEvents.h"
#include "session/events.h"
#include "session/messages.h"

namespace {

// Beside the tomb of the orcs: when its master rises again, and how many books of skills were found.
class NpcShouRenTaskView : public renwuyindao_shourengumuUI {
public:
    NpcShouRenTaskView() {
        left_.overHandler(then([this] { time.text(language(respawnedText)); }));
        click(but_tuichu, [this] { TaskUtil::exeStr(but_tuichu.name); });
        server_.reply(listElites, [this](int32_t, const std::vector<EliteMonster>& bosses, Asked<int32_t> scene) {
            if (parent() && scene == MAP_SHOUREN && !bosses.empty()) left_.start(bosses[0].mstate);
        });
        redrawOn(Events::upherodaojudata, &NpcShouRenTaskView::countBooks);
    }
    void dataSource(const Value&) override {
        countBooks();
        SendEvent(Events::shourengumu_date, 0, 0, 0, 0);
        SendEvent(Events::sgetmosterfash, MAP_SHOUREN);
    }

private:
    static constexpr int32_t respawnedText = 17008;
    void countBooks() { lab_num.fillIn(session<ItemDataManager>().getSkillBookNum()); }

    Countdown left_{time, DateUtil::getPeriodTimes};
    BaseControl server_;
};

const Registered<NpcShouRenTaskView> npcShouRenTaskView;
const ScriptRecord books({"shourengumu_date"}, {"type", "npcid", "itemId", "index"});

}  // namespace

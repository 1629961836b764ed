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

// The panel at the left edge of the screen in the tomb of the orcs (兽人古墓). It shows when the boss comes back, and
// how many skill books the player has.
class NpcShouRenTaskView : public renwuyindao_shourengumuUI {
public:
    NpcShouRenTaskView() {
        timeLeft_.overHandler(then([this] {
            constexpr int32_t hasComeBack = 17008;
            timeLabel.text(language(hasComeBack));
        }));
        // In the layout the name of this button is the place to which the player is led: "(scene,NPC,0,0)".
        click(leaveButton, [this] { TaskUtil::exeStr(leaveButton.name); });
        server_.reply(listElites, [this](int32_t, const std::vector<EliteMonster>& bosses, Asked<int32_t> scene) {
            if (parent() && scene == MAP_SHOUREN && !bosses.empty()) timeLeft_.start(bosses[0].mstate);
        });
        redrawOn(Events::upherodaojudata, &NpcShouRenTaskView::countBooks);
    }
    void dataSource(const Value&) override {
        countBooks();
        // The first event is only for scripts, and its values are always 0. The second one asks the server when the
        // boss comes back.
        SendEvent(Events::shourengumu_date, 0, 0, 0, 0);
        SendEvent(Events::sgetmosterfash, MAP_SHOUREN);
    }

private:
    void countBooks() { booksLabel.fillIn(session<ItemDataManager>().getSkillBookNum()); }

    Countdown timeLeft_{timeLabel, DateUtil::getPeriodTimes};
    BaseControl server_;
};

const Registered<NpcShouRenTaskView> npcShouRenTaskView;
const ScriptRecord books({"shourengumu_date"}, {"type", "npcid", "itemId", "index"});

}  // namespace

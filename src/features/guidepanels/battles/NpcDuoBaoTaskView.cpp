#include "combat/StateMap.h"
#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_duobaoUI.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/TaskUtil.h"
#include "script/ScriptEvents.h"
#include "world/entities/ThingUtil.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"

namespace {

// Attacks the player who carries the treasure, if he is in sight.
constexpr auto attackCarrier = [] {
    const Thing* carrier = ThingUtil::getThingById(session<StateMap>().whoHas(StateMap::TREASURE));
    if (carrier && carrier != &avatar()) avatar().moveToObject(carrier->key, Player::ACTION_KILL);
};

const ScriptEvent<> refresh_pk_king_text("refresh_pk_king_text");

// The panel at the left edge of the screen during the battle for the treasure (夺宝). It shows who carries the
// treasure, and the prizes for the player who has it in the end and for the others.
class NpcDuoBaoTaskView : public renwuyindao_duobaoUI {
public:
    // Keeps the prizes, the time and the name of the player who carries the treasure up to date. A tap on this player's
    // name or picture attacks him.
    NpcDuoBaoTaskView() {
        follow(*this, [] { return session<Battlefield>().phase.unrewarded; }).tell([this](bool isUnrewarded) {
            updatePrizes(isUnrewarded);
        });
        click(carrierImage, attackCarrier);
        click(carrierLabel, attackCarrier);
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        // Scripts send this event before the battle, and the label says that it is being prepared. During the battle
        // the label shows the time that is left.
        addEvent(refresh_pk_king_text, [this] { timeLabel.text(language(Texts::preparation)); });
        follow(*this, [] { return session<Battlefield>().left(); }).tell([this](int32_t secondsLeft) {
            timeLabel.fillIn(DateUtil::getPeriodTimes(secondsLeft));
        });
        follow(*this, [] { return session<StateMap>().whoHas(StateMap::TREASURE); }).tell([this](int64_t carrier) {
            showCarrier(carrier);
        });
        // The player has left the battle. The name is removed, because in the next battle another player carries the
        // treasure.
        sceneLeft().add(then([this] { carrierLabel.text(""); }));
    }

private:
    // Shows the prizes for the winner and for the others. With `isUnrewarded` the player has got all of today's
    // rewards, so each prize is 0.
    void updatePrizes(bool isUnrewarded) {
        const Value& battle = isUnrewarded ? Value() : table("battle")[MAP_DUOBAO];
        showPrizes(battle["award1"], {&winnerPrestige, &winnerIngots, &winnerExperience});
        showPrizes(battle["award2"], {&othersPrestige, &othersIngots, &othersExperience});
    }
    // When the carrier goes out of sight, his name stays, because he still has the treasure.
    void showCarrier(int64_t id) {
        const Thing* carrier = ThingUtil::getThingById(id);
        if (carrier) carrierLabel.text(hrefAndU(carrier->data().nickname, "", TaskUtil::GREEN));
    }
    static void showPrizes(const Value& award, const std::array<Label*, 3>& amounts) {
        for (int i = 0; i < 3; ++i) amounts[static_cast<size_t>(i)]->text(std::to_string(award["award_num"][i].i()));
    }
};

const Registered<NpcDuoBaoTaskView> npcDuoBaoTaskView;
// A player who has the treasure is asked for confirmation before he leaves the battle.
const AtStake treasure(
    [] { return MapUtil::here() == MAP_DUOBAO && session<StateMap>().whoHas(StateMap::TREASURE) == myself().id; },
    [] { return language(Texts::askToGiveUp); });

}  // namespace

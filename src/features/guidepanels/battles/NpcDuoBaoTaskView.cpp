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

constexpr auto attackCarrier = [] {
    const Thing* who = ThingUtil::getThingById(session<StateMap>().whoHas(StateMap::TREASURE));
    if (who && who != &avatar()) avatar().moveToObject(who->key, Player::ACTION_KILL);
};

const ScriptEvent<> refresh_pk_king_text("refresh_pk_king_text");

// Beside the fight for a treasure: who carries it, and what it brings to hold it in the end.
class NpcDuoBaoTaskView : public renwuyindao_duobaoUI {
public:
    NpcDuoBaoTaskView() {
        follow(*this, [] { return session<Battlefield>().phase.unrewarded; }).tell([this](bool isUnrewarded) {
            const Value& terms = isUnrewarded ? Value() : table("battle")[MAP_DUOBAO];
            showPrizes(terms["award1"], {&lab_sw2, &lab_by2, &lab_exp2});
            showPrizes(terms["award2"], {&lab_sw1, &lab_by1, &lab_exp1});
        });
        click(btn_name, attackCarrier);
        click(lab_name, attackCarrier);
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        addEvent(refresh_pk_king_text, [this] { lab_time.text(language(110050)); });
        follow(*this, [] { return session<Battlefield>().left(); }).tell([this](int32_t left) {
            lab_time.fillIn(DateUtil::getPeriodTimes(left));
        });
        follow(*this, [] { return session<StateMap>().whoHas(StateMap::TREASURE); }).tell([this](int64_t carrier) {
            if (const Thing* who = ThingUtil::getThingById(carrier))  // out of sight he still has it
                lab_name.text(hrefAndU(who->data().nickname, "", TaskUtil::GREEN));
        });
        sceneLeft().add(then([this] { lab_name.text(""); }));
    }

private:
    static void showPrizes(const Value& award, const std::array<Label*, 3>& amounts) {
        for (int i = 0; i < 3; ++i) amounts[static_cast<size_t>(i)]->text(std::to_string(award["award_num"][i].i()));
    }
};

const Registered<NpcDuoBaoTaskView> npcDuoBaoTaskView;
const AtStake treasure(
    [] { return MapUtil::here() == MAP_DUOBAO && session<StateMap>().whoHas(StateMap::TREASURE) == myself().id; },
    [] { return language(Texts::askToGiveUp); });

}  // namespace

#include "combat/events.h"
#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_duobaoUI.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/TaskUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"

namespace {

// Beside the fight for a treasure: who carries it, and what it brings to hold it in the end.
class NpcDuoBaoTaskView : public renwuyindao_duobaoUI {
public:
    NpcDuoBaoTaskView() {
        const Value& terms = table("battle")[MAP_DUOBAO];
        showPrizes(terms["award1"], {&lab_sw2, &lab_by2, &lab_exp2});
        showPrizes(terms["award2"], {&lab_sw1, &lab_by1, &lab_exp1});
        click(btn_name, &NpcDuoBaoTaskView::attackCarrier);
        click(lab_name, &NpcDuoBaoTaskView::attackCarrier);
        click(but_tuichu, [] { SendEvent(Events::bigactivity_exit); });
        addEvent(Events::s_pkingdatatimes, [this] {
            if (parent()) left_.start(session<Battlefield>().left());
        });
        addEvent(Events::CHIBAOREN_INFO, [this](int64_t id, const std::string& name) {
            carrier_ = id;
            lab_name.text(hrefAndU(name, "", TaskUtil::GREEN));
        });
    }
    void dataSource(const Value&) override { left_.start(session<Battlefield>().left()); }
    void removedFromStage() override {
        left_.stop();
        carrier_ = 0;
        lab_name.text("");
    }

private:
    static void showPrizes(const Value& award, const std::array<Label*, 3>& amounts) {
        for (int i = 0; i < 3 && !award.isNull(); ++i) amounts[static_cast<size_t>(i)]->text(award["award_num"][i].s());
    }
    void attackCarrier() {
        ThingKey key{AnKind::T_THING, carrier_};
        if (carrier_ != myself().id && session<ThingSprite>().getThing(key))
            avatar().moveToObject(key, Player::ACTION_KILL);
    }

    Countdown left_{lab_time, DateUtil::getPeriodTimes};
    int64_t carrier_ = 0;
};

const Registered<NpcDuoBaoTaskView> npcDuoBaoTaskView;

}  // namespace

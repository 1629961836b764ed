#include "animations/GameClip2D.h"
#include "features/tasks/escort/escort.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/escort/OwnDart.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "session/events.h"
#include "session/messages.h"
#include "velm/Taps.h"
#include "yabiaoUI.h"

namespace {

using Task = TaskTrackItemVO;

constexpr int32_t stablesType = 11, noneToday = -2046, better = 102690, worse = 102691, qualities = 5;

// Where one takes a cart. The better it is, the more its arrival brings.
struct NpcChargeDart : yabiaoUI {
    std::optional<Escort> offer;
    int32_t free = 0, quality = 0;
    GameClip2D& cart = model.add<GameClip2D>();
    BaseControl server;

    NpcChargeDart() {
        cart.setPosition(model.width() / 2, 215);
        cart.scale(1.2);
        click(but_sx, &NpcChargeDart::refresh);
        click(but_lingqu, &NpcChargeDart::accept);
        addEvent(Events::r_charge_dart, &NpcChargeDart::refreshText);
        server.reply(refreshEscort, *this, &NpcChargeDart::refreshed);
    }
    void opened() override {
        showPrice();
        SendEvent(Events::charge_dart, 0);
    }

    void showPrice() {
        showIf(free > 0, lab_shuaxincishu);
        showIf(free <= 0, by, lab_yuanbao);
        lab_shuaxincishu.fillIn(free);
    }
    void refreshText(const Escort& escort) {
        offer = escort;
        const Value& price = escortRules()["refresh_gold"];
        by.skin(MoneyUtil::showMoneyIcon(price[0].i()));
        lab_yuanbao.text(price[1].s());
        free = std::max(0, escortRules().i("refresh_free") - escort.refreshNum);
        showPrice();
        lab_cishu.fillIn(escort.surplusChargeDartNum);
        refreshLvl(escort.taskType);
    }
    void refreshed(int32_t now) {
        alertLanguage(now > quality ? better : worse);
        refreshLvl(now);
        if (!--free) Taps::appeared(but_sx, momentToRead);  // from now on it costs something
        showPrice();
    }
    void refreshLvl(int32_t now) {
        quality = now;
        int32_t row = quality % qualities;
        chibang_name.index(row);
        CartAward award = awardOn(DateUtil::Mydays(), row);
        int i = 0;
        for (UILabel* count : {&lab_4, &lab_5, &lab_6}) count->text(award.counts[i++].s());
        cart.setDir(6);
        cart.setSourcedata("npc", escortRules()["car"][row][0].s());
        cart.setAction(2);
    }

    void refresh() {
        if (escortRules()["refresh_gold"].isNull()) return alertLanguage(10205);
        if (free > 0) return server.con.Send(refreshEscort);
        auto changing = []() -> Asking {
            return paying(escortRules()["refresh_gold"], language(Texts::askToRefresh), [] { Send(refreshEscort); });
        };
        MessageAlert(changing, {.cancel = true, .id = Again::Escort});
    }
    void accept() {
        const auto& running = session<TaskDataManager>().getTaskType(Task::T_chargeDart);
        if (!running.empty() && running[0].tState > Task::ACCEPTED) {
            Alert("请先领取上一辆镖车的奖励");
            close();
            if (auto route = running[0].autoRoute()) SendEvent(Events::player_automove, *route);
            return;
        }
        if (!offer) return;
        if (offer->surplusChargeDartNum <= 0) return AlertCode(noneToday);
        session<OwnDart>().isBaoxian = false;
        SendEvent(Events::s_accpet, offer->taskID);
    }
};

const Registered<NpcChargeDart> panel("yabiao");
const NpcService groom(stablesType, [](int32_t npc) { openAt(npc, {"yabiao", 0, MenuParams::OPEN}); });

// For scripts.
const ScriptCommand otherCartEvent("refresh_lvl", refreshEscort);

}  // namespace

#include "animations/AnConst.h"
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

constexpr int32_t stablesType = 11;  // the type of the NPC

// The window in which the player begins an escort (押镖). He can replace the offered cart by another one: a better cart
// brings more. Some of these refreshes are free each day.
struct NpcChargeDart : yabiaoUI {
    std::optional<Escort> offer;  // nothing until the server has sent it
    int32_t freeRefreshes = 0, quality = 0;
    GameClip2D& cart = cartPlace.add<GameClip2D>();
    BaseControl server;

    NpcChargeDart() {
        cart.setPosition(cartPlace.width() / 2, 215);
        cart.scale(1.2);
        click(refreshButton, &NpcChargeDart::refresh);
        click(beginButton, &NpcChargeDart::accept);
        addEvent(Events::r_charge_dart, &NpcChargeDart::showOffer);
        server.reply(refreshEscort, *this, &NpcChargeDart::refreshed);
    }
    void opened() override {
        showPrice();
        SendEvent(Events::charge_dart, 0);
    }

    void showPrice() {
        showIf(freeRefreshes > 0, freeRefreshesLabel);
        showIf(freeRefreshes <= 0, priceIcon, priceLabel);
        freeRefreshesLabel.fillIn(freeRefreshes);
    }
    // Shows the offer that the server has sent.
    void showOffer(const Escort& escort) {
        offer = escort;
        const Value& price = escortRules()["refresh_gold"];
        int32_t currency = price[0].i();
        priceIcon.skin(MoneyUtil::showMoneyIcon(currency));
        priceLabel.text(price[1].s());
        freeRefreshes = std::max(0, escortRules().i("refresh_free") - escort.refreshNum);
        showPrice();
        runsLeftLabel.fillIn(escort.surplusChargeDartNum);
        showCart(escort.taskType);
    }
    // Called when the player has got another cart.
    void refreshed(int32_t newQuality) {
        constexpr int32_t isBetter = 102690, isNotBetter = 102691;
        alertLanguage(newQuality > quality ? isBetter : isNotBetter);
        showCart(newQuality);
        --freeRefreshes;
        // From now on a refresh costs something, so the button takes no taps until the player can have read the price.
        if (!freeRefreshes) Taps::appeared(refreshButton, momentToRead);
        showPrice();
    }
    // Shows a cart of this quality and its rewards.
    void showCart(int32_t newQuality) {
        constexpr int32_t qualities = 5;
        quality = newQuality;
        int32_t row = quality % qualities;  // in the column "car" of the rules
        qualityImage.index(row);
        CartAward award = awardOn(DateUtil::Mydays(), row);
        rewardCount1.text(award.counts[0].s());
        rewardCount2.text(award.counts[1].s());
        rewardCount3.text(award.counts[2].s());
        cart.setDir(AnConst::LEFT_DOWN);
        cart.setSourcedata("npc", escortRules()["car"][row][0].s());
        cart.setAction(AnConst::RUN);
    }

    void refresh() {
        constexpr int32_t noRefresh = 10205;
        if (escortRules()["refresh_gold"].isNull()) return alertLanguage(noRefresh);
        if (freeRefreshes > 0) server.con.Send(refreshEscort);
        else MessageAlert(refreshing, {.cancel = true, .id = Again::Escort});
    }
    static Asking refreshing() {
        return paying(escortRules()["refresh_gold"], language(Texts::askToRefresh), [] { Send(refreshEscort); });
    }
    // Begins the escort. If the player hasn't taken the reward for the last cart, he is led there first.
    void accept() {
        constexpr int32_t noneLeftToday = -2046;
        const auto& running = session<TaskDataManager>().getTaskType(Task::T_chargeDart);
        if (!running.empty() && running[0].tState > Task::ACCEPTED) {
            Alert("请先领取上一辆镖车的奖励");
            close();
            if (auto route = running[0].autoRoute()) SendEvent(Events::player_automove, *route);
            return;
        }
        if (!offer) return;
        if (offer->surplusChargeDartNum <= 0) return AlertCode(noneLeftToday);
        session<OwnDart>().isBaoxian = false;
        SendEvent(Events::s_accpet, offer->taskID);
    }
};

const Registered<NpcChargeDart> panel("yabiao");
const NpcService groom(stablesType, [](int32_t npc) { openAt(npc, {"yabiao", 0, MenuParams::OPEN}); });

// For scripts.
const ScriptCommand refreshEvent("refresh_lvl", refreshEscort);

}  // namespace

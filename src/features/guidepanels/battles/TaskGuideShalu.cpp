#include "features/guidepanels/battles/PointsGuide.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_shaluzhanchangUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "shaluUI.h"
#include "velm/ObjFilterUtil.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/notices/WayOut.h"
#include "world/replication/events.h"

namespace {

// Where the player stands when the slaughter is over, and what that brings.
class NewShaLuAlertView : public shaluUI {
public:
    NewShaLuAlertView() {
        award_.targetObj(0, width());
        click(btn_likai, [] { session<WayOut>().take(); });
    }
    void ShowB(int32_t rank) {
        constexpr int toRead = 5;
        constexpr double forDigit = 20;
        const Value& terms = table("battle")[MAP_SHALU_MIN];
        if (terms.isNull()) return;
        int band = MoreUtil::rankOf(terms["award_rank"], rank);
        if (band < 0 && rank) band = static_cast<int>(terms["award_rank"].size()) - 1;  // without points: nothing
        place_.text(std::to_string(rank));
        place_.x(clip_paiming.x() - (rank > 9 ? forDigit : 0));
        setAwaditem(award_, terms["award_item"][band], terms["award_num"][band]);
        session<WayOut>().open(*this, toRead, Events::bigactivity_exit, lab_need_jf);
    }

private:
    ClipText& place_ = addOver<ClipText>(clip_paiming, "png.comp.num.clip_shuzi", 1, 11);
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item1, 3, 1, SlotLook{.offx = 20});
};

// Beside the slaughter: who is ahead, and the way to its next level for those who have the points.
class TaskGuideShalu : public PointsGuide<renwuyindao_shaluzhanchangUI> {
public:
    TaskGuideShalu() {
        click(but_jrxc, &TaskGuideShalu::goOn);
        follow(*this, [] { return myself().nickname; }).tell([this](const std::string& own) { lab_name1.text(own); });
        follow(*this, [] { return isTold() ? session<Battlefield>().phase.jifen : -1; }).tell([this](int32_t now) {
            gained(now);
        });
        follow(*this, [] { return std::pair(MapUtil::here(), points() >= pointsForNext()); }).tell([this](const auto&) {
            showWay();
        });
        server_.reply(battleIsOver, [](const Message& message) {
            constexpr int32_t slaughter = 8;
            Reader body(message.body);
            if (body.get<int32_t>() == slaughter) session<NewShaLuAlertView>().ShowB(body.get<int32_t>());
        });
    }

private:
    static int32_t& points() { return session<Battlefield>().shaluIntegral; }
    static int32_t pointsForNext() { return table("battle")[MapUtil::here() + 1].i("enter_point"); }

    // Tells the player how many points were added. `now` is -1 until the server has told the points: the first ones are
    // those that the player had already.
    void gained(int32_t now) {
        constexpr int32_t gains = 110051;
        if (told_ >= 0 && now > told_) Alert(language(gains, now - told_));
        told_ = now;
        if (now >= 0) points() = now;
    }
    void showWay() {
        bool isLast = MapUtil::here() == MAP_SHALU_MAX;
        but_jrxc.disabled(isLast);
        ObjFilterUtil::showEffect(but_jrxc, !isLast && points() >= pointsForNext());
    }
    void goOn() {
        auto tooFewPoints = []() -> Asking { return {language(21501, pointsForNext())}; };
        if (points() < pointsForNext()) return MessageAlert(tooFewPoints);
        SendEvent(Events::SHALUTRANSPORT, MapUtil::here() + 1);
    }

    BaseControl server_;
    int32_t told_ = -1;
};

const Registered<TaskGuideShalu> taskGuideShalu;
const OfferAs result(
    "NewShaLuAlertView.ShowB", [](int32_t rank) { session<NewShaLuAlertView>().ShowB(rank); }, 0);

}  // namespace

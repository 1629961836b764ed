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

// The result of the battle of slaughter (杀戮战场): the player's rank and his reward.
class NewShaLuAlertView : public shaluUI {
public:
    NewShaLuAlertView() {
        rewards_.targetObj(0, width());
        click(leaveButton, [] { session<WayOut>().take(); });
    }
    // Shows the player's rank with its reward, and then takes him out of the battle. `rank` is 0 for a player without
    // points, who gets no reward.
    void showResult(int32_t rank) {
        constexpr int secondsToRead = 5;
        constexpr double digitWidth = 20;
        const Value& rules = table("battle")[MAP_SHALU_MIN];
        if (rules.isNull()) return;
        const Value& ranges = rules["award_rank"];   // ranges of ranks, such as 4 to 10, that share a reward
        int range = MoreUtil::rankOf(ranges, rank);  // the index, or -1 if the rank is in none of them
        bool isBehindLast = range < 0 && rank != 0;
        // A rank behind the last range gets the reward of the last range.
        if (isBehindLast) range = static_cast<int>(ranges.size()) - 1;
        place_.text(std::to_string(rank));
        place_.x(placeImage.x() - (rank > 9 ? digitWidth : 0));
        setAwaditem(rewards_, rules["award_item"][range], rules["award_num"][range]);
        session<WayOut>().open(*this, secondsToRead, Events::bigactivity_exit, timeLabel);
    }

private:
    ClipText& place_ = addOver<ClipText>(placeImage, "png.comp.num.clip_shuzi", 1, 11);
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardsPlace, 3, 1, SlotLook{.offx = 20});
};

// The panel at the left edge of the screen during the battle of slaughter. The battle has several levels. With enough
// points the player can go on to the next one.
class TaskGuideShalu : public PointsGuide<renwuyindao_shaluzhanchangUI> {
public:
    // Keeps the player's points and the button to the next level up to date. After the battle the result opens.
    TaskGuideShalu() {
        click(nextLevelButton, &TaskGuideShalu::enterNextLevel);
        follow(*this, [] { return myself().nickname; }).tell([this](const std::string& name) { nameLabel.text(name); });
        // Until the server has sent the player's points, they count as -1.
        follow(*this, [] { return isTold() ? session<Battlefield>().phase.jifen : -1; }).tell([this](int32_t total) {
            updatePoints(total);
        });
        // The button to the next level changes when the player enters another level, which is a scene of its own, and
        // when he has got enough points for the next one.
        follow(*this, [] { return std::pair(MapUtil::here(), hasEnoughPoints()); }).tell([this](const auto&) {
            showNextLevel();
        });
        server_.reply(battleIsOver, [](const Message& message) {
            constexpr int32_t slaughter = 8;
            Reader body(message.body);
            auto battle = body.get<int32_t>();
            if (battle != slaughter) return;
            auto rank = body.get<int32_t>();
            session<NewShaLuAlertView>().showResult(rank);
        });
    }

private:
    static int32_t& points() { return session<Battlefield>().shaluIntegral; }
    static int32_t pointsForNext() { return table("battle")[MapUtil::here() + 1].i("enter_point"); }
    static bool hasEnoughPoints() { return points() >= pointsForNext(); }

    // Tells the player how many points he has gained. `total` is -1 until the server has sent the points. The first
    // total isn't a gain, because the player may have had these points before.
    void updatePoints(int32_t total) {
        constexpr int32_t pointsGained = 110051;
        if (lastTotal_ >= 0 && total > lastTotal_) Alert(language(pointsGained, total - lastTotal_));
        lastTotal_ = total;
        if (total >= 0) points() = total;
    }
    void showNextLevel() {
        bool isLast = MapUtil::here() == MAP_SHALU_MAX;
        nextLevelButton.disabled(isLast);
        ObjFilterUtil::showEffect(nextLevelButton, !isLast && hasEnoughPoints());
    }
    void enterNextLevel() {
        if (hasEnoughPoints()) SendEvent(Events::SHALUTRANSPORT, MapUtil::here() + 1);
        else MessageAlert(tooFewPoints);
    }
    static Asking tooFewPoints() {
        constexpr int32_t needsPoints = 21501;
        return {language(needsPoints, pointsForNext())};
    }

    BaseControl server_;
    int32_t lastTotal_ = -1;
};

const Registered<TaskGuideShalu> taskGuideShalu;
const OfferAs result(
    "NewShaLuAlertView.ShowB", [](int32_t rank) { session<NewShaLuAlertView>().showResult(rank); }, 0);

}  // namespace

/*
 * Shows the number of a floor in large digits, and fills the panel beside the floor. Scripts reach
 * the digits under four names, two that show them and two that remove them. In the panel,
 * showFloor() has to come before count(), because it keeps the total against which count() writes
 * the monsters that are left.
 */
#include "features/dungeons/tower/FloorPanel.h"

#include "config/GlobalConfig.h"
#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/MainSprite.h"
#include "tongtianta_jishiUI.h"
#include "velm/Tween.h"
#include "world/map/MapUtil.h"
#include "world/notices/NpcPkdaojishi.h"

namespace {

// The number of a floor in large digits, which fades away.
class TongTianTaJinRuView : public tongtianta_jishiUI {
public:
    TongTianTaJinRuView() {
        // The digits lie above the scene, so the mouse has to reach what is below them.
        mouseEnabled = false;
        mouseChildren = false;
        digits_.scale(digitScale);
        standInColumn(*this, Rank::News, Anchor::Middle, -100);
        addEvent(Events::mobiletask_show, [this](bool isScreenFree) {
            if (!isScreenFree) removeSelf();
        });
    }
    void updatetime(int32_t floor) {
        constexpr double secondsToFade = 3, gap = 8;
        digits_.text(std::to_string(floor));
        // The images stand beside the digits as they are seen, so the scale has to be included.
        // Text 50 wide takes 70 at a scale of 1.4, and in a window 300 wide it starts at 115.
        double digitsWidth = digits_.textWidth() * digitScale;
        digits_.x((width() - digitsWidth) / 2);
        leftImage.x(digits_.x() - leftImage.width() - gap);
        rightImage.x(digits_.x() + digitsWidth + gap);
        session<MainSprite>().addChild(*this);
        // The number before may still be fading. Its tween would go on lowering alpha and would
        // remove the new number too early.
        Tween::stop(*this);
        alpha(1);
        Tween::to(*this, secondsToFade, {.alpha = 0}, then([this] { removeSelf(); }), Ease::quadIn);
    }

private:
    static constexpr double digitScale = 1.4;

    ClipText& digits_ = addOver<ClipText>(floorClip, floorClip.skin(), 1, 11);
};

}  // namespace

void showFloorNumber(int32_t floor) { session<TongTianTaJinRuView>().updatetime(floor); }
static void hideFloorNumber() { session<TongTianTaJinRuView>().removeSelf(); }
static const OfferAs floorNumber[] = {
    {"MainSprite.tongtiantaShow", showFloorNumber},
    {"MainSprite.tongtiantaClose", hideFloorNumber},
    {"TongTianTaJinRuView.updatetime", showFloorNumber},
    {"TongTianTaJinRuView.clearTimer", hideFloorNumber},
};

FloorPanel::FloorPanel(int32_t tower, std::string_view document) : renwuyindao_tongtiantaUI(document), tower_(tower) {
    click(leaveButton, [this] { leave(); });
}

bool FloorPanel::isThere() const { return parent() && MapUtil::here() == tower_; }

void FloorPanel::showFloor(const Floor& floor) {
    floorLabel.text(floor.name);
    powerLabel.text(floor.row.s("fight"));
    total_ = floor.total;
    count(floor.left);
    setAwaditem(award_, floor.brings["award_item"], floor.brings["award_num"], false);
    // The sum is made in 64 bits, because a time since 1970 plus the length of the fight could
    // overflow int32_t. If no time is left, the clock is closed, so that none stays from an
    // earlier floor.
    int32_t seconds = GlobalConfig::daojishi(int64_t{floor.began} + floor.row.i("time"));
    if (seconds > 0) session<NpcPkdaojishi>().updatetime(seconds, NpcPkdaojishi::Clock);
    else session<NpcPkdaojishi>().close();
}

void FloorPanel::count(int32_t left) {
    // A caller may count below zero. With a total of 12, a `left` of -1 is shown as "0/12".
    monstersLabel.fillIn(std::to_string(std::max(left, 0)) + "/" + std::to_string(total_));
}

int32_t FloorPanel::sumOf(const Value& counts) {
    int32_t sum = 0;
    for (const Value& count : counts.items()) sum += count.i();
    return sum;
}

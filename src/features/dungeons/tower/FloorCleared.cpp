#include "features/dungeons/tower/FloorCleared.h"

#include "gamedata/UserData.h"
#include "screens/Watcher.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "script/shapes.h"
#include "world/notices/WayOut.h"

FloorCleared::FloorCleared(std::string_view document) : tongtianta_guoguanUI(document) {
    award_.targetObj(0, width());
    click(nextButton, [] { session<WayOut>().take(); });
    click(leaveButton, [this] { session<WayOut>().takeAnother(over_.exit); });
    // If the player dies after his victory, he can't go on, and the window is shown anew.
    follow(*this, [] { return myself().hp > 0; }).tell([this](bool isAlive) {
        if (!isAlive) show();
    });
}

// Shows the reward. After some seconds the player goes to the next floor. If there is no next floor, or if he is dead,
// he leaves the tower instead.
void FloorCleared::begin(const FloorOver& over) {
    over_ = over;
    bool isDead = myself().hp <= 0;
    if (isDead) over_.next = {};
    bool hasNext = static_cast<bool>(over_.next);
    floorLabel.fillIn(over.lvl);
    showIf(hasNext, nextButton);
    leaveButton.x(hasNext ? leaveX_ : (width() - leaveButton.width()) / 2);
    setBoundAward(award_, over.brought["award_item"], over.brought["award_num"]);
    timeLabel.pattern(hasNext ? textForNext_ : "{0}秒后离开");
    // Runs at the end of the countdown. The player can have died meanwhile.
    auto goOnOrLeave = [](const Order& next, const Order& exit) {
        bool canGoOn = myself().hp > 0 && next;
        if (canGoOn) next();
        else exit();
    };
    Order afterCountdown{goOnOrLeave, over_.next, over_.exit};
    session<WayOut>().open(*this, over_.seconds, afterCountdown, timeLabel, Turn::News);
}

void FloorCleared::close(const std::string& type) {
    if (type == WayOut::over || !session<WayOut>().isOpen()) tongtianta_guoguanUI::close(type);
}

namespace {

// The record in which scripts describe a floor.
struct ToldFloor {
    std::optional<int32_t> time;
    std::optional<std::string> lvl;
    std::optional<Value> award_item, award_num;
    std::optional<Order> next, exit;
};
// Reads the tag of the panel: a FloorOver, or a record of a script. Nothing if it is neither.
std::optional<FloorOver> floorIn(const std::any& tag) {
    if (auto* over = std::any_cast<FloorOver>(&tag)) return *over;
    auto* record = std::any_cast<ScriptValue>(&tag);
    if (!record) return {};
    auto floor = fromScript<ToldFloor>(*record);
    Value reward = Value::object(
        {{"award_item", floor.award_item.value_or(Value())}, {"award_num", floor.award_num.value_or(Value())}});
    return FloorOver{floor.lvl.value_or(""), reward, floor.time.value_or(0), floor.next.value_or(Order()),
                     floor.exit.value_or(Order())};
}

struct DaoJiShiView : FloorCleared {
    void show() override {
        constexpr int32_t floorClearedText = 215247;
        auto over = floorIn(tag);
        if (!over) return;
        begin(*over);
        floorLabel.text(language(floorClearedText, over->lvl));
    }
};

const Registered<DaoJiShiView> countdown("daojishi", BesideTheWorld);

}  // namespace

#include "features/dungeons/tower/FloorCleared.h"

#include "gamedata/UserData.h"
#include "screens/Watcher.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "script/shapes.h"
#include "world/notices/WayOut.h"

FloorCleared::FloorCleared(std::string_view document) : tongtianta_guoguanUI(document) {
    award_.targetObj(0, width());
    click(but_1, [] { session<WayOut>().take(); });
    click(but_2, [this] { session<WayOut>().takeAnother(over_.exit); });
    follow(*this, [] { return myself().hp > 0; }).tell([this](bool lives) {
        if (!lives) show();
    });
}

void FloorCleared::begin(const FloorOver& over) {
    over_ = over;
    if (myself().hp <= 0) over_.next = {};  // he has won, but doesn't go on
    lab_1.fillIn(over.lvl);
    showIf(static_cast<bool>(over_.next), but_1);
    but_2.x(over_.next ? outX_ : (width() - but_2.width()) / 2);
    setBoundAward(award_, over.brought["award_item"], over.brought["award_num"]);
    wenzi.pattern(over_.next ? goesOn_ : "{0}秒后离开");
    Order way{[](const Order& next, const Order& exit) { myself().hp > 0 && next ? next() : exit(); }, over_.next,
              over_.exit};
    session<WayOut>().open(*this, over_.seconds, way, wenzi, Turn::News);
}

void FloorCleared::close(const std::string& type) {
    if (type == WayOut::over || !session<WayOut>().isOpen()) tongtianta_guoguanUI::close(type);
}

namespace {

// As scripts tell of a floor.
struct ToldFloor {
    std::optional<int32_t> time;
    std::optional<std::string> lvl;
    std::optional<Value> award_item, award_num;
    std::optional<Order> next, exit;
};
std::optional<FloorOver> floorIn(const std::any& tag) {
    if (auto* over = std::any_cast<FloorOver>(&tag)) return *over;
    auto* record = std::any_cast<ScriptValue>(&tag);
    if (!record) return {};
    auto told = fromScript<ToldFloor>(*record);
    Value brought = Value::object(
        {{"award_item", told.award_item.value_or(Value())}, {"award_num", told.award_num.value_or(Value())}});
    return FloorOver{told.lvl.value_or(""), brought, told.time.value_or(0), told.next.value_or(Order()),
                     told.exit.value_or(Order())};
}

struct DaoJiShiView : FloorCleared {
    void show() override {
        constexpr int32_t floorClearedText = 215247;
        auto over = floorIn(tag);
        if (!over) return;
        begin(*over);
        lab_1.text(language(floorClearedText, over->lvl));
    }
};

const Registered<DaoJiShiView> countdown("daojishi", BesideTheWorld);

}  // namespace

#include "baozang_jilu_listUI.h"
#include "baozang_jiluUI.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "net/ScriptRows.h"
#include "screens/hooks.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

const Refusal treasureRecords(Silent, {ownTreasureLog, treasureLog, treasureFound});

struct Line {
    int32_t equip_id = 0;
    std::string name;
};
std::string linkOf(const ItemCount& item) {
    const Value& row = table("item")[item.cid];
    return hrefAndU(row.s("name"), "", ColorUtil::getColorStr(ColorUtil::getStrByColor(row.i("color"))));
}

struct BaozangJiluItem : baozang_jilu_listUI {
    int32_t cid = 0;
    BaozangJiluItem() {
        var_need.mouseEnabled = false;
        click(di, [this] { Hooks::showTips(MoreUtil::getVobycid(cid), false, ""); });
    }
    void dataSource(const Line& line) {
        cid = line.equip_id;
        var_need.text(line.name);
    }
};

// Who found what.
struct BaozangJiluView : baozang_jiluUI {
    std::vector<Line> all, mine;

    BaozangJiluView() {
        server_.reply(ownTreasureLog, *this, &BaozangJiluView::addMyjiluArr);
        server_.reply(treasureLog, *this, &BaozangJiluView::addAlljilu);
        server_.reply(treasureFound, *this, &BaozangJiluView::addAlljilu1);
    }
    void dataSource(const Value&) override { server_.con.Send(followTreasures); }
    void addAlljilu(const std::vector<TreasureFinder>& finders) {
        all.clear();
        for (const TreasureFinder& finder : finders) tell(finder, all.size());
        showAll();
    }
    void addAlljilu1(const TreasureFinder& finder) {
        tell(finder, 0);
        showAll();
    }
    void addMyjiluArr(const std::vector<ItemCount>& items) {
        mine.clear();
        for (const ItemCount& item : items) mine.push_back({item.cid, language(10191, linkOf(item), item.count)});
        showMine();
    }
    void showAll() { show(list, all, wujilu1); }
    void showMine() { show(list1, mine, wujilu2); }

private:
    void tell(const TreasureFinder& finder, size_t place) {
        for (const ItemCount& item : finder.items)
            all.insert(all.begin() + static_cast<std::ptrdiff_t>(place++),
                       {item.cid, language(10192, Html(finder.name).markup, linkOf(item), item.count)});
    }
    static void show(List& list, const std::vector<Line>& lines, UIBase3D& isEmpty) {
        list.array<BaozangJiluItem>(lines);
        showIf(lines.empty(), isEmpty);
    }

    BaseControl server_;
};

const Registered<BaozangJiluView> baozangJiluView;

// For scripts, which write the lines themselves.
struct ToldLine {
    int32_t cid;
    std::string str;
};
template <auto lines, auto show, bool keeps = false>
void tellLines(BaozangJiluView& view, const std::vector<ToldLine>& told) {
    std::vector<Line> before = std::exchange(view.*lines, {});
    for (const auto& [cid, str] : told) (view.*lines).push_back({cid, str});
    if (keeps) (view.*lines).insert((view.*lines).end(), before.begin(), before.end());
    (view.*show)();
}
using Finds = BaozangJiluView;
const OfferMember findsForScripts[] = {
    {"addAlljilu", tellLines<&Finds::all, &Finds::showAll>},
    {"addAlljilu1", tellLines<&Finds::all, &Finds::showAll, true>},
    {"addMyjiluArr", tellLines<&Finds::mine, &Finds::showMine>},
};
const OfferRow<BaozangJiluItem> recordRow;
const ScriptCommand findsEvent("s_baozangjilu", followTreasures);

}  // namespace

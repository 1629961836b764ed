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

// A record of a found item. Scripts know the fields by these names.
struct Line {
    int32_t equip_id = 0;  // the item's id
    std::string name;      // the whole text of the record
};
// The name of an item as a coloured link.
std::string linkOf(const ItemCount& item) {
    const Value& row = table("item")[item.cid];
    return hrefAndU(row.s("name"), "", ColorUtil::getColorStr(ColorUtil::getStrByColor(row.i("color"))));
}

struct BaozangJiluItem : baozang_jilu_listUI {
    int32_t cid = 0;
    BaozangJiluItem() {
        recordLabel.mouseEnabled = false;
        click(itemButton, [this] { Hooks::showTips(MoreUtil::getVobycid(cid), false, ""); });
    }
    void dataSource(const Line& line) {
        cid = line.equip_id;
        recordLabel.text(line.name);
    }
};

// The page with the items that all players have found, and with those that the player has found.
struct BaozangJiluView : baozang_jiluUI {
    std::vector<Line> allWins, ownWins;

    BaozangJiluView() {
        server_.reply(ownTreasureLog, *this, &BaozangJiluView::addMyjiluArr);
        server_.reply(treasureLog, *this, &BaozangJiluView::addAlljilu);
        server_.reply(treasureFound, *this, &BaozangJiluView::addAlljilu1);
    }
    void dataSource(const Value&) override { server_.con.Send(followTreasures); }
    // The whole list from the server.
    void addAlljilu(const std::vector<TreasureFinder>& finders) {
        allWins.clear();
        for (const TreasureFinder& finder : finders) insertWins(finder, allWins.size());
        showAllWins();
    }
    // A player has just found something: it is inserted at the top.
    void addAlljilu1(const TreasureFinder& finder) {
        insertWins(finder, 0);
        showAllWins();
    }
    void addMyjiluArr(const std::vector<ItemCount>& items) {
        constexpr int32_t ownWinText = 10191;
        ownWins.clear();
        for (const ItemCount& item : items)
            ownWins.push_back({item.cid, language(ownWinText, linkOf(item), item.count)});
        showOwnWins();
    }
    void showAllWins() { show(allWinList, allWins, noWinsLabel1); }
    void showOwnWins() { show(ownWinList, ownWins, noWinsLabel2); }

private:
    void insertWins(const TreasureFinder& finder, size_t index) {
        constexpr int32_t winText = 10192;
        for (const ItemCount& item : finder.items) {
            std::string text = language(winText, Html(finder.name).markup, linkOf(item), item.count);
            allWins.insert(allWins.begin() + static_cast<std::ptrdiff_t>(index), {item.cid, text});
            ++index;
        }
    }
    // `emptyLabel` is shown when there are no records.
    static void show(List& list, const std::vector<Line>& lines, UIBase3D& emptyLabel) {
        list.array<BaozangJiluItem>(lines);
        showIf(lines.empty(), emptyLabel);
    }

    BaseControl server_;
};

const Registered<BaozangJiluView> baozangJiluView;

// Functions with which scripts replace the lists by their own lines. With `keepsOld` the new lines are inserted at the
// top.
struct ScriptLine {
    int32_t cid;
    std::string str;
};
template <auto lines, auto show, bool keepsOld = false>
void setLines(BaozangJiluView& view, const std::vector<ScriptLine>& scriptLines) {
    std::vector<Line> newLines;
    for (const auto& [cid, text] : scriptLines) newLines.push_back({cid, text});
    std::vector<Line>& shownLines = view.*lines;
    if (keepsOld) newLines.insert(newLines.end(), shownLines.begin(), shownLines.end());
    shownLines = newLines;
    (view.*show)();
}
using View = BaozangJiluView;
const OfferMember recordsForScripts[] = {
    {"addAlljilu", setLines<&View::allWins, &View::showAllWins>},
    {"addAlljilu1", setLines<&View::allWins, &View::showAllWins, true>},
    {"addMyjiluArr", setLines<&View::ownWins, &View::showOwnWins>},
};
const OfferRow<BaozangJiluItem> recordRow;
const ScriptCommand recordsEvent("s_baozangjilu", followTreasures);

}  // namespace

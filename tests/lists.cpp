#include "interface.h"
#include "linesUI.h"
#include "listsUI.h"
#include "rowUI.h"
#include "screens/widgets/PagedList.h"
#include "slotUI.h"
#include "velm/ScrollBar.h"
#include "velm/Taps.h"

#include <numeric>

namespace {

// A list calls dataSource() of a row with the record that the row has to show. In most tests the records are numbers.
template <class Layout> struct Numbered : Layout {
    void dataSource(int number) { this->number.text(std::to_string(number)); }
};
using Row = Numbered<rowUI>;
using Slot = Numbered<slotUI>;

struct TextRow : rowUI {
    void dataSource(const std::string& text) { number.text(text); }
};

// A row with two lines of text. The first one is always "a", and the record is the second one.
struct TwoLines : linesUI {
    void dataSource(const std::string& text) { second.text(text); }
};

// The numbers from 0 to count - 1.
std::vector<int> numbers(int count) {
    std::vector<int> result(count);
    std::iota(result.begin(), result.end(), 0);
    return result;
}

// A screen with several lists. `view.down` has room for five rows, which are 50 units high with gaps of 10.
struct Lists : Interface {
    listsUI& view = screen.add<listsUI>();
    // The records in the visible rows, as "0 1 2 ".
    static std::string shown(List& list) {
        std::string records;
        for (const auto& cell : list.cells())
            if (cell->visible())
                records += dynamic_cast<FontClip&>(*static_cast<View&>(*cell).getComp("number")).text() + " ";
        return records;
    }
};

// A list makes only as many rows as are visible, and uses them again for other records when the player scrolls.
TEST_F(Lists, ShowManyRecordsThroughFewRows) {
    view.down.array<Row>(numbers(10000));
    view.across.array<Slot>(numbers(30));
    view.pages.array<Slot>(numbers(10));
    view.written.array(std::vector<Value>{1, 2});
    frame(2);
    EXPECT_EQ(view.down.cells().size(), 6u);
    EXPECT_EQ(view.across.cells().size(), 12u);
    EXPECT_EQ(shown(view.down), "0 1 2 3 4 5 ");
    // The gaps are larger than usual here, so that a row is cut off at the lower edge of the list.
    constexpr int rowAndGap = 65, listHeight = 290, lastGap = 10;
    EXPECT_EQ(view.down.scrollBar()->max(), 10000 * rowAndGap - lastGap - listHeight);
    view.down.scrollBar()->value(130);
    view.across.scrollBar()->value(45);
    view.pages.page(7);
    EXPECT_EQ(shown(view.down), "2 3 4 5 6 7 ");
    EXPECT_EQ(shown(view.pages), "8 9 ");
    frame(2);
    expectPicture("lists");
}

// If a row has less text than its layout has room for, the list moves the text to the middle of the row.
TEST_F(Lists, TextsStandInTheMiddleOfTheirRow) {
    List& list = screen.add<List>();
    list.setSize(200, 160);
    for (std::vector<std::string> secondLines : {std::vector<std::string>{"", "b"}, {"b", ""}}) {
        list.array<TwoLines>(secondLines);
        frame();
        for (int i = 0; i < 2; ++i) {
            auto& row = dynamic_cast<linesUI&>(*list.cells()[i]);
            const UILabel& lastLine = secondLines[i].empty() ? row.first : row.second;
            double spaceAbove = row.first.y(), spaceBelow = row.height() - lastLine.y() - lastLine.textHeight();
            EXPECT_NEAR(spaceAbove, spaceBelow, 3) << secondLines[i];
        }
    }

    // A text that is too long for the row is written smaller.
    list.array<TwoLines>(std::vector<std::string>{"b<br>b<br>b<br>b"});
    frame();
    auto& row = dynamic_cast<linesUI&>(*list.cells()[0]);
    double rowBottom = StageObj::toUI(row.devicePlace(0, 0)).y + row.height();
    double textBottom = StageObj::toUI(row.second.devicePlace(0, row.second.textHeight())).y;
    EXPECT_GE(row.first.y(), 0);
    EXPECT_LE(textBottom, rowBottom);
}

// Three rows with their gaps need 252 units, which is a bit more than the height of the list. The gaps become smaller.
TEST_F(Lists, MakeGapsSmallerIfTheLastRowNearlyFits) {
    constexpr double height = 249;
    List& list = screen.add<List>();
    list.setSize(200, height);
    list.spaceY(6);
    list.array<TwoLines>(std::vector<std::string>(3));
    frame();
    EXPECT_LE(list.cells()[2]->y() + list.cells()[2]->height(), height);
}

// If a list has more rows than it can show, a row at its lower edge must be cut off, so that the player sees that he
// can scroll. Exactly five rows fit into this list. With a sixth one the gaps become larger, so that the fifth is cut
// off.
TEST_F(Lists, CutOffARowIfThereAreMore) {
    List& list = view.down;
    auto bottomOf = [&list](int row) { return list.getCell(row)->y() + list.getCell(row)->height(); };
    list.array<Row>(numbers(5));
    EXPECT_EQ(bottomOf(4), list.height());
    list.array<Row>(numbers(6));
    EXPECT_LT(bottomOf(3), list.height());
    EXPECT_GT(bottomOf(4), list.height() + 10);

    list.array<Row>(numbers(5));
    EXPECT_EQ(bottomOf(4), list.height()) << "with five rows the gaps are as before";

    constexpr double rowAndGap = 50 + 10;
    list.fit(3, {});
    list.array<Row>(numbers(5));
    frame();
    EXPECT_GT(list.height(), 3 * rowAndGap) << "a list for three rows also shows a part of the fourth one";
}

// The first tap on a row that is cut off only scrolls the row into view.
TEST_F(Lists, ATapOnARowThatIsCutOffRevealsIt) {
    List& list = view.down;
    list.array<Row>(numbers(6));
    frame();
    int taps = 0;
    UIBase3D& cutOffRow = *list.getCell(4);
    auto& button = cutOffRow.add<Button>("png.comp.button1");
    button.y(32);
    button.clickHandler(view.then([taps = &taps] { ++*taps; }));
    press(100, 305);
    release(100, 305);
    frame(60);
    EXPECT_EQ(taps, 0);
    EXPECT_LE(cutOffRow.y() + cutOffRow.height() - list.scrollBar()->value(), list.height());
    tap(button);
    EXPECT_EQ(taps, 1);
}

// A list is scrolled with a finger. A tap selects a row, but only if the finger hasn't moved and the list stood
// still.
TEST_F(Lists, FollowTheFingerAndAreFlung) {
    view.down.array<Row>(numbers(10000));
    frame();
    std::vector<int> tappedRows;
    view.down.selectHandler(view.then([tapped = &tappedRows](int index) { tapped->push_back(index); }));
    ScrollBar& bar = *view.down.scrollBar();

    // The list follows the finger. It stops if the finger has stopped before it was lifted.
    press(100, 200);
    move(100, 170);
    move(100, 140);
    EXPECT_EQ(bar.value(), 60);
    frame(5);
    release(100, 140);
    frame(5);
    EXPECT_EQ(bar.value(), 60);
    drag({100, 200}, {100, 170}, 20);
    EXPECT_NEAR(bar.value(), 90, 3) << "small movements add up";

    // After a quick movement the list continues to scroll, until a finger touches it. That isn't a tap.
    frame(60);
    drag({100, 250}, {100, 50}, 5);
    double whenLifted = bar.value();
    frame(2);
    EXPECT_GT(bar.value(), whenLifted + 50);
    press(100, 90);
    release(100, 90);
    double whenStopped = bar.value();
    frame(60);
    EXPECT_EQ(bar.value(), whenStopped);
    EXPECT_TRUE(tappedRows.empty());

    drag({100, 50}, {100, 3000}, 3);
    frame(60);
    EXPECT_EQ(bar.value(), 0);

    // A finger that moves and is lifted within one frame doesn't tap either.
    press(100, 165);
    window.happen({Input::Move, 1, 100, 145});
    release(100, 145);
    EXPECT_TRUE(tappedRows.empty());

    bar.value(0);
    frame(60);
    tap(100, 90);
    EXPECT_EQ(tappedRows, std::vector<int>{1});
    EXPECT_EQ(view.down.selectedIndex(), 1);
}

// The records of a list can change while the player is about to tap a row, for example when another player joins a
// guild. A tap on a row that has just moved is ignored, because he has meant the former one.
TEST_F(Lists, ARowThatHasComeUnderTheFingerTakesNoTapAtFirst) {
    std::vector<int> tappedRows;
    view.down.selectHandler(view.then([tapped = &tappedRows](int index) { tapped->push_back(index); }));
    auto tapSecondRowOf = [&](std::vector<int> records) {
        view.down.array<Row>(std::move(records));
        frame();
        press(100, 90);
        release(100, 90);
        frame(30);
    };
    tapSecondRowOf({5, 6, 7});
    EXPECT_EQ(tappedRows, std::vector<int>{1}) << "the list was empty before";
    tapSecondRowOf({4, 5, 6, 7});
    EXPECT_EQ(tappedRows, std::vector<int>{1}) << "the row has shown 6 before, and now shows 5";
    tapSecondRowOf({4, 5, 6, 7, 8});
    EXPECT_EQ(tappedRows, (std::vector<int>{1, 1})) << "the row still shows 5";
}

// When a list is scrolled, a row that stays visible keeps its component, because one of its buttons may be waiting for
// an answer of the server. When the component shows another record, it doesn't wait any more.
TEST_F(Lists, RowsKeepTheirComponentWhileTheyAreVisible) {
    view.down.array<Row>(numbers(100));
    UIBase3D* third = view.down.getCell(2);
    Taps::hold(*third);
    view.down.scrollBar()->value(130);
    EXPECT_EQ(shown(view.down), "2 3 4 5 6 7 ");
    EXPECT_EQ(view.down.getCell(2), third);
    EXPECT_TRUE(Taps::isHeld(*third));
    view.down.scrollBar()->value(60);
    EXPECT_EQ(view.down.getCell(2), third);

    view.down.scrollBar()->value(1300);
    EXPECT_FALSE(Taps::isHeld(*third));
    Taps::hold(*third);
    std::vector<int> reversed = numbers(100);
    std::ranges::reverse(reversed);
    view.down.array<Row>(reversed);
    EXPECT_FALSE(Taps::isHeld(*third));
}

// While a `quick` button waits for an answer of the server, it counts the taps on it and carries them out afterwards.
// The list forgets such taps on buttons in its rows when it is scrolled, but not those on a button outside the list.
TEST_F(Lists, ScrollWithoutForgettingQuickTapsElsewhere) {
    auto& button = screen.add<Button>("png.comp.button1");
    int taps = 0;
    button.setPosition(600, 400);
    button.quick(true);
    button.clickHandler(view.then([taps = &taps] { ++*taps; }));
    view.down.array<Row>(numbers(100));
    frame();
    Taps::hold(button);
    for (int i = 0; i < 2; ++i) {
        press(620, 420);
        release(620, 420);
    }
    view.down.scrollBar()->value(600);
    EXPECT_EQ(taps, 0);
    Taps::free(button);
    frame(2);
    EXPECT_EQ(taps, 2);
    button.removeSelf();
}

// Code can scroll a list with scrollTo(), and select a record with choose(), which also scrolls to it.
TEST_F(Lists, CanBeScrolledByCode) {
    view.down.array<Row>(numbers(100));
    frame();
    drag({100, 250}, {100, 50}, 5);
    view.down.scrollTo(0);
    frame(30);
    EXPECT_EQ(view.down.scrollBar()->value(), 0) << "scrollTo() also ends a movement that a finger has begun";
    view.down.choose(40);
    EXPECT_EQ(shown(view.down), "40 41 42 43 44 45 ");
    view.down.array<TextRow>(std::vector<std::string>{"7", "8", "9"});
    EXPECT_EQ(shown(view.down), "7 8 9 ");

    // In a list that is too short to be scrolled a finger may move a bit during a tap.
    int chosenRow = -1;
    view.down.selectHandler(view.then([chosenRow = &chosenRow](int index) { *chosenRow = index; }));
    frame(30);
    press(100, 30);
    move(100, 44);
    frame();
    release(100, 44);
    EXPECT_EQ(chosenRow, 0);
}

// Lists can be scrolled even if their layout has no scroll bar: sideways if they have a single row with several
// columns.
TEST_F(Lists, CanBeScrolledWithoutAScrollBar) {
    view.written.array(std::vector<Value>(3));
    view.pages.array<Slot>(numbers(9));
    frame();
    EXPECT_TRUE(view.written.scrollBar()->vertical());
    EXPECT_FALSE(view.pages.scrollBar()->vertical());
    view.pages.scrollTo(8);
    EXPECT_EQ(shown(view.pages), "5 6 7 8 ");
}

// A list that requests its records page by page. The test answers in place of the server.
struct PagedLists : Lists {
    struct Query {
        int kind = 0, page = 0, length = 0;
        void turn(int number, int rows) {
            page = number;
            length = rows;
        }
        bool operator==(const Query&) const = default;
    };
    std::vector<Query> queries;  // that the list has sent
    PagedList<Row, int, Query> pages{
        view.down, view.then([queries = &queries](const Query& query) { queries->push_back(query); })};

    // Answers a query with its part of the 12 records. Those of kind 1 are 100 to 111, those of kind 2 are 200 to 211.
    // Returns false if the list ignores the answer.
    bool answer(const Query& query) {
        constexpr int total = 12;
        std::vector<int> page;
        for (int i = (query.page - 1) * query.length; i < std::min(query.page * query.length, total); ++i)
            page.push_back(query.kind * 100 + i);
        return pages.came(query, page, total);
    }
};

// The list has 12 records and requests the pages that become visible.
TEST_F(PagedLists, AskForWhatComesIntoView) {
    pages.begin({.kind = 1});
    ASSERT_EQ(queries.size(), 1u);
    EXPECT_TRUE(answer(queries[0]));
    view.down.scrollBar()->value(20);
    view.down.scrollTo(9);
    ASSERT_EQ(queries.size(), 3u) << "each page is requested once";
    EXPECT_TRUE(answer(queries[2]));
    EXPECT_TRUE(answer(queries[1]));
    EXPECT_EQ(shown(view.down), "107 108 109 110 111 ");

    // The list changes to other records. Answers for the former ones are ignored.
    pages.begin({.kind = 2});
    EXPECT_EQ(shown(view.down), "");
    EXPECT_FALSE(answer(queries[1]));
    EXPECT_TRUE(answer(queries[3]));
    EXPECT_EQ(shown(view.down), "200 201 202 203 204 0 ") << "the second page hasn't arrived";
    view.down.scrollBar()->value(20);
    EXPECT_EQ(queries.size(), 5u);
    pages.again();
    EXPECT_EQ(queries.size(), 7u) << "both visible pages are requested again";
}

// If two fingers touch a list, only the first one scrolls it.
TEST_F(Lists, ASecondFingerDoesNotDisturbTheFirst) {
    view.down.array<Row>(numbers(100));
    frame();
    press(100, 200, 1);
    press(100, 50, 2);
    move(100, 180, 1);
    move(100, 290, 2);
    EXPECT_EQ(view.down.scrollBar()->value(), 20);
    release(100, 290, 2);
    move(100, 150, 1);
    EXPECT_EQ(view.down.scrollBar()->value(), 50);
    release(100, 150, 1);
}

// The records of a list are replaced while the player looks at it.
TEST_F(Lists, KeepTheirPlaceWhenRecordsChange) {
    // The list has become shorter than the place to which it was scrolled.
    view.down.array<Row>(numbers(100));
    view.down.selectedIndex(50);
    view.down.scrollTo(95);
    frame();
    EXPECT_EQ(shown(view.down), "95 96 97 98 99 ");
    view.down.array<Row>(numbers(7));
    EXPECT_EQ(shown(view.down), "2 3 4 5 6 ") << "scrolled back to the last records";
    EXPECT_EQ(view.down.selectedIndex(), -1) << "the selected record is gone";

    // Single records are changed, deleted and added.
    view.down.changeItem(3, 33);
    view.down.deleteItem<int>(6);
    view.down.addItemAt(9, 2);
    EXPECT_EQ(shown(view.down), "1 9 2 33 4 5 ");

    // The selection follows its record, and the visible records stay visible.
    view.down.selectedIndex(5);
    EXPECT_EQ(*view.down.selectedItem<int>(), 4);
    view.down.array<Row>(std::vector{4, 7, 8});
    EXPECT_EQ(view.down.selectedIndex(), 0);
    std::vector<int> records = numbers(100);
    view.down.array<Row>(records);
    view.down.choose(50);
    records.erase(records.begin(), records.begin() + 10);
    view.down.array<Row>(records);
    EXPECT_EQ(shown(view.down), "50 51 52 53 54 55 ");
    EXPECT_THROW(view.down.getItem<std::string>(0), std::runtime_error) << "the records are numbers";
}

// One list shows details of the record that the player selects in another list. After each selection the details are
// shown from the top. When the details change for another reason, their list stays where the player has scrolled it.
TEST_F(Lists, DetailsOfASelectionBeginAtTheTop) {
    List& details = screen.add<List>();
    details.setPosition(800, 300);
    details.setSize(200, 160);
    auto fill = [list = &details](int index) { list->array<TwoLines>(std::vector<std::string>(20 + index, "b")); };
    view.down.array<Row>(numbers(3));
    view.down.selectHandler(details.then(fill));
    fill(0);
    frame();
    details.scrollTo(3);
    double place = details.scrollBar()->value();
    tap(*details.getCell(3));
    EXPECT_EQ(details.selectedIndex(), -1) << "without a selectHandler rows can't be selected";
    fill(1);
    EXPECT_EQ(details.scrollBar()->value(), place);
    tap(*view.down.cells()[1]);
    EXPECT_EQ(details.scrollBar()->value(), 0);
}

}  // namespace

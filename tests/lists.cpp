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

// Rows that show their number.
template <class Layout> struct Numbered : Layout {
    void dataSource(int number) { this->number.text(std::to_string(number)); }
};
using Row = Numbered<rowUI>;
using Slot = Numbered<slotUI>;

struct Lined : linesUI {
    void dataSource(const std::string& more) { second.text(more); }
};

struct Written : rowUI {
    void dataSource(const std::string& text) { number.text(text); }
};

std::vector<int> numbers(int count) {
    std::vector<int> all(count);
    std::iota(all.begin(), all.end(), 0);
    return all;
}

struct Lists : Interface {
    listsUI& view = screen.add<listsUI>();
    // The records in the rows that are seen.
    static std::string shown(List& list) {
        std::string all;
        for (const auto& cell : list.cells())
            if (cell->visible())
                all += dynamic_cast<FontClip&>(*static_cast<View&>(*cell).getComp("number")).text() + " ";
        return all;
    }
};

TEST_F(Lists, ShowManyRecordsThroughFewRows) {
    view.down.array<Row>(numbers(10000));
    view.across.array<Slot>(numbers(30));
    view.pages.array<Slot>(numbers(10));
    view.written.array(std::vector<Value>{1, 2});
    frame(2);
    EXPECT_EQ(view.down.cells().size(), 6u);
    EXPECT_EQ(view.across.cells().size(), 12u);
    EXPECT_EQ(shown(view.down), "0 1 2 3 4 5 ");
    EXPECT_EQ(view.down.scrollBar()->max(), 10000 * 65 - 290 - 10);
    view.down.scrollBar()->value(130);
    view.across.scrollBar()->value(45);
    view.pages.page(7);
    EXPECT_EQ(shown(view.down), "2 3 4 5 6 7 ");
    EXPECT_EQ(shown(view.pages), "8 9 ");
    frame(2);
    expectPicture("lists");
}

TEST_F(Lists, TextsStandInTheMiddleOfTheirRow) {
    List& list = screen.add<List>();
    list.setSize(200, 160);
    for (std::vector<std::string> second : {std::vector<std::string>{"", "b"}, {"b", ""}}) {
        list.array<Lined>(second);
        frame();
        for (int i = 0; i < 2; ++i) {
            auto& row = dynamic_cast<linesUI&>(*list.cells()[i]);
            const UILabel& last = second[i].empty() ? row.first : row.second;
            double above = row.first.y(), below = row.height() - last.y() - last.textHeight();
            EXPECT_NEAR(above, below, 3) << second[i];
        }
    }
    list.array<Lined>(std::vector<std::string>{"b<br>b<br>b<br>b"});
    frame();
    auto& row = dynamic_cast<linesUI&>(*list.cells()[0]);
    UIPoint end = StageObj::toUI(row.second.devicePlace(0, row.second.textHeight()));
    EXPECT_GE(row.first.y(), 0);
    EXPECT_LE(end.y, StageObj::toUI(row.devicePlace(0, 0)).y + row.height()) << "what is long is smaller";
}

TEST_F(Lists, TheLastRowIsNotCutByAHair) {
    List& list = screen.add<List>();
    list.setSize(200, 249);  // three rows and their gaps need 252
    list.spaceY(6);
    list.array<Lined>(std::vector<std::string>(3));
    frame();
    EXPECT_LE(list.cells()[2]->y() + list.cells()[2]->height(), 249);
}

// The layout has room for five rows, and the sixth would begin right below them.
TEST_F(Lists, OneSeesThatTheyGoOn) {
    List& list = view.down;
    auto endOf = [&list](int row) { return list.getCell(row)->y() + list.getCell(row)->height(); };
    list.array<Row>(numbers(5));
    EXPECT_EQ(endOf(4), list.height());
    list.array<Row>(numbers(6));
    EXPECT_LT(endOf(3), list.height());
    EXPECT_GT(endOf(4), list.height() + 10) << "it is cut";
    frame();
    std::vector<int> taps;
    auto& low = list.getCell(4)->add<Button>("png.comp.button1");
    low.y(32);
    low.clickHandler(view.then([taps = &taps] { taps->push_back(0); }));
    auto tapAtEdge = [&] {
        press(100, 305);
        release(100, 305);
        frame(60);
    };
    tapAtEdge();
    EXPECT_TRUE(taps.empty()) << "it comes into view first";
    EXPECT_LE(endOf(4) - list.scrollBar()->value(), list.height());
    tap(low);
    EXPECT_EQ(taps.size(), 1u);
    list.array<Row>(numbers(5));
    EXPECT_EQ(endOf(4), list.height()) << "as before";
    list.fit(3, {});
    list.array<Row>(numbers(5));
    frame();
    EXPECT_GT(list.height(), 3 * 60) << "it leaves room for a part of the fourth";
}

TEST_F(Lists, FollowTheFingerAndAreFlung) {
    view.down.array<Row>(numbers(10000));
    frame();
    std::vector<int> taps;
    view.down.selectHandler(view.then([taps = &taps](int index) { taps->push_back(index); }));
    ScrollBar& bar = *view.down.scrollBar();
    press(100, 200);
    move(100, 170);
    move(100, 140);
    EXPECT_EQ(bar.value(), 60);
    frame(5);
    release(100, 140);
    frame(5);
    EXPECT_EQ(bar.value(), 60) << "held still before it was lifted";
    drag({100, 200}, {100, 170}, 20);
    EXPECT_NEAR(bar.value(), 90, 3) << "also by halves of a unit";
    frame(60);
    drag({100, 250}, {100, 50}, 5);
    double lifted = bar.value();
    frame(2);
    EXPECT_GT(bar.value(), lifted + 50);
    press(100, 90);
    release(100, 90);
    double rest = bar.value();
    frame(60);
    EXPECT_EQ(bar.value(), rest);
    EXPECT_TRUE(taps.empty()) << "a finger that scrolls or holds what scrolls taps nothing";
    drag({100, 50}, {100, 3000}, 3);
    frame(60);
    EXPECT_EQ(bar.value(), 0);
    press(100, 165);
    window.happen({Input::Move, 1, 100, 145});
    release(100, 145);
    EXPECT_TRUE(taps.empty()) << "also one that does so within a frame";
    bar.value(0);
    frame(60);
    tap(100, 90);
    EXPECT_EQ(taps, std::vector<int>{1});
    EXPECT_EQ(view.down.selectedIndex(), 1);
}

// Somebody else has applied, or left.
TEST_F(Lists, ARowThatHasComeUnderTheFingerTakesNoTapAtFirst) {
    std::vector<int> taps;
    view.down.selectHandler(view.then([taps = &taps](int index) { taps->push_back(index); }));
    auto tapAfter = [&](std::vector<int> rows) {
        view.down.array<Row>(std::move(rows));
        frame();
        press(100, 90);
        release(100, 90);
        frame(30);
    };
    tapAfter({5, 6, 7});
    EXPECT_EQ(taps, std::vector<int>{1}) << "he has waited for them";
    tapAfter({4, 5, 6, 7});
    EXPECT_EQ(taps, std::vector<int>{1});
    tapAfter({4, 5, 6, 7, 8});
    EXPECT_EQ(taps, (std::vector<int>{1, 1})) << "nothing has moved";
}

// A button that waits for its answer belongs to the row in which he has tapped it.
TEST_F(Lists, RowsTakeTheirCellsAlong) {
    view.down.array<Row>(numbers(100));
    UIBase3D* third = view.down.getCell(2);
    auto tap = [third] { Taps::hold(*third); };
    tap();
    view.down.scrollBar()->value(130);
    EXPECT_EQ(shown(view.down), "2 3 4 5 6 7 ");
    EXPECT_EQ(view.down.getCell(2), third);
    EXPECT_TRUE(Taps::isHeld(*third));
    view.down.scrollBar()->value(60);
    EXPECT_EQ(view.down.getCell(2), third);
    view.down.scrollBar()->value(1300);
    EXPECT_FALSE(Taps::isHeld(*third)) << "there is another row by now";
    tap();
    std::vector<int> sorted = numbers(100);
    std::ranges::reverse(sorted);
    view.down.array<Row>(sorted);
    EXPECT_FALSE(Taps::isHeld(*third));
}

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
    EXPECT_EQ(taps, 0) << "it waits for its answer";
    Taps::free(button);
    frame(2);
    EXPECT_EQ(taps, 2);
    button.removeSelf();
}

TEST_F(Lists, StandWhereAScreenPutsThem) {
    view.down.array<Row>(numbers(100));
    frame();
    drag({100, 250}, {100, 50}, 5);
    view.down.scrollTo(0);
    frame(30);
    EXPECT_EQ(view.down.scrollBar()->value(), 0) << "a fling has ended";
    view.down.choose(40);
    EXPECT_EQ(shown(view.down), "40 41 42 43 44 45 ");
    view.down.array<Written>(std::vector<std::string>{"7", "8", "9"});
    EXPECT_EQ(shown(view.down), "7 8 9 ");
    int chosen = -1;
    view.down.selectHandler(view.then([chosen = &chosen](int index) { *chosen = index; }));
    frame(30);
    press(100, 30);
    move(100, 44);
    frame();
    release(100, 44);
    EXPECT_EQ(chosen, 0) << "a finger may slide where nothing scrolls";
}

TEST_F(Lists, GoOnWhereTheLayoutHasNoBar) {
    view.written.array(std::vector<Value>(3));
    view.pages.array<Slot>(numbers(9));
    frame();
    EXPECT_TRUE(view.written.scrollBar()->vertical());
    EXPECT_FALSE(view.pages.scrollBar()->vertical()) << "a single line of columns";
    view.pages.scrollTo(8);
    EXPECT_EQ(shown(view.pages), "5 6 7 8 ");
}

// A server that answers when the test wants it to.
struct PagedLists : Lists {
    struct Query {
        int kind = 0, page = 0, length = 0;
        void turn(int number, int rows) {
            page = number;
            length = rows;
        }
        bool operator==(const Query&) const = default;
    };
    std::vector<Query> asked;
    PagedList<Row, int, Query> pages{view.down,
                                     view.then([asked = &asked](const Query& query) { asked->push_back(query); })};

    // 12 rows, which begin at 100 times their kind.
    bool answer(const Query& query) {
        std::vector<int> page;
        for (int i = (query.page - 1) * query.length; i < std::min(query.page * query.length, 12); ++i)
            page.push_back(query.kind * 100 + i);
        return pages.came(query, page, 12);
    }
};

TEST_F(PagedLists, AskForWhatComesIntoView) {
    pages.begin({.kind = 1});
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_TRUE(answer(asked[0]));
    view.down.scrollBar()->value(20);
    view.down.scrollTo(9);
    ASSERT_EQ(asked.size(), 3u) << "each page once";
    EXPECT_TRUE(answer(asked[2]) && answer(asked[1])) << "in any order";
    EXPECT_EQ(shown(view.down), "107 108 109 110 111 ");

    pages.begin({.kind = 2});
    EXPECT_EQ(shown(view.down), "");
    EXPECT_FALSE(answer(asked[1])) << "that was asked before";
    EXPECT_TRUE(answer(asked[3]));
    EXPECT_EQ(shown(view.down), "200 201 202 203 204 0 ");
    view.down.scrollBar()->value(20);
    EXPECT_EQ(asked.size(), 5u) << "again from the second page on";
    pages.again();
    EXPECT_EQ(asked.size(), 7u) << "what is seen";
}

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

TEST_F(Lists, KeepTheirPlaceWhenRecordsChange) {
    view.down.array<Row>(numbers(100));
    view.down.selectedIndex(50);
    view.down.scrollTo(95);
    frame();
    EXPECT_EQ(shown(view.down), "95 96 97 98 99 ");
    view.down.array<Row>(numbers(7));
    EXPECT_EQ(shown(view.down), "2 3 4 5 6 ") << "it never shows emptiness where there are records";
    EXPECT_EQ(view.down.selectedIndex(), -1) << "what was chosen is gone, and nothing takes its place";
    view.down.changeItem(3, 33);
    view.down.deleteItem<int>(6);
    view.down.addItemAt(9, 2);
    EXPECT_EQ(shown(view.down), "1 9 2 33 4 5 ");
    view.down.selectedIndex(5);
    EXPECT_EQ(*view.down.selectedItem<int>(), 4);
    view.down.array<Row>(std::vector{4, 7, 8});
    EXPECT_EQ(view.down.selectedIndex(), 0) << "wherever it stands now";
    std::vector<int> fewer = numbers(100);
    view.down.array<Row>(fewer);
    view.down.choose(50);
    fewer.erase(fewer.begin(), fewer.begin() + 10);
    view.down.array<Row>(fewer);
    EXPECT_EQ(shown(view.down), "50 51 52 53 54 55 ") << "who saw it still does";
    EXPECT_THROW(view.down.getItem<std::string>(0), std::runtime_error);
}

TEST_F(Lists, WhatAChoiceFillsBeginsAtItsTop) {
    List& about = screen.add<List>();
    about.setPosition(800, 300);
    about.setSize(200, 160);
    auto fill = [list = &about](int count) { list->array<Lined>(std::vector<std::string>(20 + count, "b")); };
    view.down.array<Row>(numbers(3));
    view.down.selectHandler(about.then(fill));
    fill(0);
    frame();
    about.scrollTo(3);
    double read = about.scrollBar()->value();
    tap(*about.getCell(3));
    EXPECT_EQ(about.selectedIndex(), -1) << "nobody hears of it, and nothing marks it";
    fill(1);
    EXPECT_EQ(about.scrollBar()->value(), read) << "who reads on isn't disturbed";
    tap(*view.down.cells()[1]);
    EXPECT_EQ(about.scrollBar()->value(), 0);
}

}  // namespace

#pragma once
#include "base/args.h"
#include "script/registry.h"
#include "script/shapes.h"
#include "velm/Box.h"
#include "velm/IRender.h"
#include "velm/RowKey.h"

#include <map>

class Image;
class ScrollBar;

// Shows any number of records in a grid of cells, which usually has a single column. Only as many cells are created as
// are visible at once: when the player scrolls, they are filled with other records. "Row" and "index" mean the number
// of a record, and "cell" the component that shows it.
class List : public Box, public IRender {
public:
    List();
    void initItems() override;
    void receive(const UIMouseEvent& event) override;

    // Sets the records and the class of the cells: list.array<MailItem>(mails). A cell gets its record through
    // dataSource(). The selected record stays selected if the new records contain it (see RowKey), wherever it stands.
    template <class Cell, class Record> void array(std::vector<Record> records) {
        itemRender<Cell>();
        assign(Records::of<Cell>(std::move(records)));
    }
    // Sets the records for cells that the layout document describes.
    void array(std::vector<Value> records) { assign(Records::of<UIBase3D>(std::move(records))); }
    // Sets the class of the cells.
    template <class Cell> void itemRender() {
        if (kind_ != className<Cell>()) {
            kind_ = className<Cell>();
            itemRender([] { return makeObject<Cell>(); });
        }
    }
    void itemRender(MakeCell makeCell) override;
    void refresh();

    int length() const { return records_.size ? records_.size(records_.all.get()) : 0; }
    // The record with this index. Null when the index is out of range, as it is for selectedItem() without a selection.
    template <class Record> const Record* getItem(int index) const {
        if (index < 0 || index >= length()) return nullptr;
        if (holds<Record>()) return &all<Record>()[index];
        return static_cast<const Record*>(convertedRecord(index, Arg::of<Record>));
    }
    template <class Record> const Record* selectedItem() const { return getItem<Record>(selectedIndex_); }
    // The record with this index as a script value, whatever its type is.
    ScriptValue shownItem(int index) const {
        return index < 0 || index >= length() ? nullptr : records_.show(records_.all.get(), index);
    }
    template <class Record> void changeItem(int index, Record record) {
        if (index < 0 || index >= length()) return;
        if constexpr (!std::is_same_v<Record, Value>)
            if (holds<Value>()) return changeItem(index, toValue(toScript(record)));
        changeable<Record>()[index] = std::move(record);
        renderCell(index - startIndex_);
    }
    template <class Record> void addItem(Record record) { addItemAt(std::move(record), length()); }
    template <class Record> void addItemAt(Record record, int index) {
        auto& all = changeable<Record>();
        all.insert(all.begin() + std::clamp(index, 0, length()), std::move(record));
        refresh();
    }
    template <class Record> void deleteItem(int index) {
        if (index < 0 || index >= length()) return;
        auto& all = changeable<Record>();
        all.erase(all.begin() + index);
        refresh();
    }

    // The number of columns (X) and of visible rows (Y). If it is set to 0, there are as many as fit into the list.
    int repeatX() const { return std::clamp(repeatX_ > 0 ? repeatX_ : fitX_, 1, mostLines); }
    int repeatY() const { return std::clamp(repeatY_ > 0 ? repeatY_ : fitY_, 1, mostLines); }
    void repeatX(int columns) {
        repeatX_ = columns;
        changeCellsLater();
    }
    void repeatY(int rows) {
        repeatY_ = rows;
        changeCellsLater();
    }
    int spaceX() const { return spaceX_; }
    int spaceY() const { return spaceY_; }
    void spaceX(int gap) {
        spaceX_ = gap;
        changeCellsLater();
    }
    void spaceY(int gap) {
        spaceY_ = gap;
        changeCellsLater();
    }

    // Makes the list as high as its records need, but at most `rows` rows. The parts in `around`, such as the
    // background of a menu, grow or shrink by the same height.
    void fit(int rows, std::initializer_list<UIBase3D*> around);

    // Sets the text that appears in the middle of the list while there are no records.
    void empty(std::string_view text);

    // Makes the list scroll vertically or horizontally. If neither is called, a list with a single row scrolls
    // horizontally, and any other list vertically.
    void vScrollBarSkin(std::string_view skin);
    void hScrollBarSkin(std::string_view skin);
    ScrollBar* scrollBar() const { return scrollBar_.get(); }
    // Scrolls until the record is at the top, plus `offset`. Does nothing if the record is visible already.
    void scrollTo(int index, double offset = 0);
    void reveal(int index);  // scrolls only as far as is needed to show the whole record
    void scrollToIndex(int line);
    // Sets the callback that is called when the list was scrolled.
    void setScrollHandler(Callback handler) { scrolled_ = std::move(handler); }

    // The index of the record in the first cell.
    int startIndex() const { return startIndex_; }
    void startIndex(int index);
    int page() const { return page_; }
    void page(int page);
    int totalPage() const { return totalPage_; }

    // The index of the selected record; -1: none is selected.
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    // Selects a record, scrolls to it, and calls the selectHandler even if the record was selected before.
    void choose(int index);
    // Keeps the selection, or selects `otherwise` if there is none. Calls the selectHandler in both cases.
    void keep(int otherwise = 0) { choose(selectedIndex_ < 0 ? otherwise : selectedIndex_); }
    // Whether the player has selected the current record by a tap, and not the code of the window.
    bool isTapped() const { return isTapped_ && selectedIndex_ >= 0; }
    UIBase3D* selection() { return getCell(selectedIndex_); }
    bool selectEnable = true;         // a tap on a cell selects its record
    bool clickRest = false;           // a tap on the selected record calls the selectHandler again
    bool isNeedMouseGesture = false;  // over the list the mouse cursor has the shape for buttons

    // Called with the index of the selected record.
    void selectHandler(Callback handler) { select_ = std::move(handler); }
    // Called with a cell (UIBase3D*) and the index of its record, after the cell was filled.
    void renderHandler(Callback handler) { render_ = std::move(handler); }
    // Called with the UIMouseEvent and the index of the record, for each event on a cell.
    void mouseHandler(Callback handler) { mouse_ = std::move(handler); }

    const std::vector<std::shared_ptr<UIBase3D>>& cells();
    UIBase3D* getCell(int index);
    // The index of the record on whose cell something was dropped, or -1.
    int getDropIndex(const Node3D& dropTarget) const;

protected:
    void resized() override {
        Box::resized();
        changeCellsLater();
    }

private:
    // A std::vector of any record type, and the functions that know this type.
    struct Records {
        std::shared_ptr<void> all;  // the vector, which the functions take as `const void*`
        const Arg::Type* type = nullptr;
        int (*size)(const void*) = nullptr;
        void (*fill)(UIBase3D&, const void*, int) = nullptr;  // gives a cell the record with this index
        // Finds a record of a previous vector in a new one: (previous, index, new). Null for records without a RowKey.
        int (*find)(const void*, int, const void*) = nullptr;
        ScriptValue (*show)(const void*, int) = nullptr;  // the record with this index for scripts

        template <class Cell, class Record> static Records of(std::vector<Record> records) {
            return {std::make_shared<std::vector<Record>>(std::move(records)),
                    &Arg::of<Record>,
                    [](const void* all) { return int(static_cast<const std::vector<Record>*>(all)->size()); },
                    [](UIBase3D& cell, const void* all, int i) {
                        static_cast<Cell&>(cell).dataSource((*static_cast<const std::vector<Record>*>(all))[i]);
                    },
                    finder<Record>(),
                    [](const void* all, int i) {
                        return toScript((*static_cast<const std::vector<Record>*>(all))[static_cast<size_t>(i)]);
                    }};
        }
        template <class Record> static decltype(find) finder() {
            if constexpr (!HasKey<Record>) return nullptr;
            else
                return [](const void* before, int i, const void* all) {
                    const auto& rows = *static_cast<const std::vector<Record>*>(before);
                    return placeOf(keyOf(rows[static_cast<size_t>(i)]), *static_cast<const std::vector<Record>*>(all),
                                   i);
                };
        }
    };
    template <class Record> std::vector<Record>& all() const {
        if (!holds<Record>()) wrongRecord(Arg::of<Record>);
        return *static_cast<std::vector<Record>*>(records_.all.get());
    }
    template <class Record> bool holds() const { return records_.type == &Arg::of<Record>; }
    // The records, to be changed in place. When a script changes records of the game, they are converted to script
    // records first.
    template <class Record> std::vector<Record>& changeable() {
        converted_.clear();
        if constexpr (std::is_same_v<Record, Value>)
            if (!holds<Value>()) convertToValues();
        return all<Record>();
    }
    void convertToValues();
    // The game's record that an OfferRow has made from the script record with this index. Throws when the cells have no
    // OfferRow for the type `wanted`.
    const void* convertedRecord(int index, const Arg::Type& wanted) const;
    [[noreturn]] void wrongRecord(const Arg::Type& wanted) const;

    // Before the next frame the cells are created and filled again. changeCellsNow() does it at once if it is due.
    void changeCellsLater() { callLater(&List::changeCells); }
    void changeCellsNow() { exeCallLater(&List::changeCells); }
    void assign(Records records);
    int newIndexOf(int index, const Records& before) const;
    void changeCells();
    void makeCells();
    int visibleLines() const;
    void addCell(std::shared_ptr<UIBase3D> cell);
    bool startsAtTop() const;
    void reportNewRecords(const Records& before, int oldStart);
    void addScrollBar();
    void measure(const UIBase3D& cell);
    void showEmptyText(bool on);
    void arrangeRows(bool hasMore);
    void updateScrollBar();
    void attach(std::shared_ptr<ScrollBar> bar);
    void scroll();
    void renderCell(int cellIndex);
    void select(int index);
    bool canSelect() const;
    void tapped(int index);
    void updateSelection();
    int cellOf(const Node3D* node) const;

    // A line is a row of a list that scrolls vertically, or a column of one that scrolls horizontally.
    int perLine() const { return vertical_ ? repeatX() : repeatY(); }
    int lines() const { return vertical_ ? repeatY() : repeatX(); }
    double step() const { return std::max(cellSize_ + (vertical_ ? spaceY_ : spaceX_), 1.0); }  // from line to line
    double extent() const { return vertical_ ? height() : width(); }

    Box& content_ = add<Box>();  // holds the cells, and moves when the list is scrolled
    std::shared_ptr<ScrollBar> scrollBar_;
    std::shared_ptr<Image> empty_;  // the text for a list without records
    std::vector<std::shared_ptr<UIBase3D>> cells_;
    Records records_;
    mutable std::map<int, std::shared_ptr<void>> converted_;  // the results of convertedRecord(), by index
    MakeCell makeCell_;
    std::string_view kind_;  // the name of the cells' class
    Callback select_, render_, mouse_, scrolled_;
    static constexpr int mostLines = 100;  // keeps a wrong size in a layout from creating thousands of cells
    int repeatX_ = 1, repeatY_ = 0, fitX_ = 0, fitY_ = 0, spaceX_ = 0, spaceY_ = 0;
    int startIndex_ = 0, selectedIndex_ = -1, page_ = 0, totalPage_ = 0;
    double cellSize_ = 20;  // the height of a line, or its width if the list scrolls horizontally
    bool vertical_ = true, isTapped_ = false;
};

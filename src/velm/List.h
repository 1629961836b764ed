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

// Shows records through a few rows that it makes once and fills again and again, however many records there are. Where
// they need more room than it has, they can be dragged.
class List : public Box, public IRender {
public:
    List();
    void initItems() override;
    void receive(const UIMouseEvent& event) override;

    // Each row is a Cell, whose dataSource() takes the record that it shows: list.array<MailItem>(mails). The selected
    // one stays selected, wherever it stands now, see RowKey; when it is gone none is.
    template <class Cell, class Record> void array(std::vector<Record> records) {
        itemRender<Cell>();
        assign(Records::of<Cell>(std::move(records)));
    }
    // The rows are what the layout document describes.
    void array(std::vector<Value> records) { assign(Records::of<UIBase3D>(std::move(records))); }
    template <class Cell> void itemRender() {
        if (kind_ != className<Cell>()) {
            kind_ = className<Cell>();
            itemRender([] { return makeObject<Cell>(); });
        }
    }
    void itemRender(MakeCell makeCell) override;
    void refresh();

    int length() const { return records_.size ? records_.size(records_.all.get()) : 0; }
    // Nothing outside the list.
    template <class Record> const Record* getItem(int index) const {
        if (index < 0 || index >= length()) return nullptr;
        return holds<Record>() ? &all<Record>()[index] : static_cast<const Record*>(made(index, Arg::of<Record>));
    }
    template <class Record> const Record* selectedItem() const { return getItem<Record>(selectedIndex_); }
    // The same for scripts, whatever kind of record it is.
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

    // Rows and columns; 0: as many as there is room for.
    int repeatX() const { return std::clamp(repeatX_ > 0 ? repeatX_ : fitX_, 1, mostLines); }
    int repeatY() const { return std::clamp(repeatY_ > 0 ? repeatY_ : fitY_, 1, mostLines); }
    void repeatX(int columns) {
        repeatX_ = columns;
        later();
    }
    void repeatY(int rows) {
        repeatY_ = rows;
        later();
    }
    int spaceX() const { return spaceX_; }
    int spaceY() const { return spaceY_; }
    void spaceX(int gap) {
        spaceX_ = gap;
        later();
    }
    void spaceY(int gap) {
        spaceY_ = gap;
        later();
    }

    // As high as its records need it, or so many rows of them. What stands around it keeps its distance.
    void fit(int rows, std::initializer_list<UIBase3D*> around);

    // What it says in its middle while it has nothing to show.
    void empty(std::string_view text);

    // Down or across. Without one of them a single line of columns goes on across, and all else down.
    void vScrollBarSkin(std::string_view skin);
    void hScrollBarSkin(std::string_view skin);
    ScrollBar* scrollBar() const { return scrollBar_.get(); }
    void scrollTo(int index, double offset = 0);
    void reveal(int index);  // the list moves only as far as it must
    void scrollToIndex(int line);
    // Hears that it was scrolled.
    void setScrollHandler(Callback handler) { scrolled_ = std::move(handler); }

    // The record in the first row.
    int startIndex() const { return startIndex_; }
    void startIndex(int index);
    int page() const { return page_; }
    void page(int page);
    int totalPage() const { return totalPage_; }

    // -1: none.
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    void choose(int index);  // also tells when it is selected already; another one comes into view
    void keep(int otherwise = 0) { choose(selectedIndex_ < 0 ? otherwise : selectedIndex_); }  // what is selected
    bool isTapped() const { return isTapped_ && selectedIndex_ >= 0; }  // the player has chosen it, and not the view
    UIBase3D* selection() { return getCell(selectedIndex_); }
    bool selectEnable = true;         // a tap selects
    bool clickRest = false;           // also tells when the selected one is selected again
    bool isNeedMouseGesture = false;  // the mouse has the shape for buttons over it

    // Hears the index.
    void selectHandler(Callback handler) { select_ = std::move(handler); }
    // Hears the row as UIBase3D* and the index, after the row was given its record.
    void renderHandler(Callback handler) { render_ = std::move(handler); }
    // Hears the UIMouseEvent and the index.
    void mouseHandler(Callback handler) { mouse_ = std::move(handler); }

    const std::vector<std::shared_ptr<UIBase3D>>& cells();
    UIBase3D* getCell(int index);
    // The record of the row in which something was dropped; -1 outside of them.
    int getDropIndex(const Node3D& dropTarget) const;

protected:
    void resized() override {
        Box::resized();
        later();
    }

private:
    struct Records {
        std::shared_ptr<void> all;  // the vector
        const Arg::Type* type = nullptr;
        int (*size)(const void*) = nullptr;
        void (*fill)(UIBase3D&, const void*, int) = nullptr;
        int (*find)(const void*, int, const void*) = nullptr;  // one of those before; nothing for rows without a key
        ScriptValue (*show)(const void*, int) = nullptr;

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
    // Where a package changes rows of the game, they become its own.
    template <class Record> std::vector<Record>& changeable() {
        made_.clear();
        if constexpr (std::is_same_v<Record, Value>)
            if (!holds<Value>()) tellRecords();
        return all<Record>();
    }
    void tellRecords();
    // What the game's rows show of a package's record.
    const void* made(int index, const Arg::Type& wanted) const;
    [[noreturn]] void wrongRecord(const Arg::Type& wanted) const;

    void later() { callLater(&List::changeCells); }
    void assign(Records records);
    void changeCells();
    void makeCells();
    void attach(std::shared_ptr<ScrollBar> bar);
    void scroll();
    void renderCell(int cell);
    void select(int index);
    bool isChoice() const;
    void updateSelection();
    int cellOf(const Node3D* node) const;

    int perLine() const { return vertical_ ? repeatX() : repeatY(); }
    int lines() const { return vertical_ ? repeatY() : repeatX(); }
    double step() const { return std::max(cellSize_ + (vertical_ ? spaceY_ : spaceX_), 1.0); }
    double extent() const { return vertical_ ? height() : width(); }

    Box& content_ = add<Box>();
    std::shared_ptr<ScrollBar> scrollBar_;
    std::shared_ptr<Image> empty_;
    std::vector<std::shared_ptr<UIBase3D>> cells_;
    Records records_;
    mutable std::map<int, std::shared_ptr<void>> made_;  // by their places
    MakeCell makeCell_;
    std::string_view kind_;
    Callback select_, render_, mouse_, scrolled_;
    static constexpr int mostLines = 100;  // that anybody sees at once
    int repeatX_ = 1, repeatY_ = 0, fitX_ = 0, fitY_ = 0, spaceX_ = 0, spaceY_ = 0;
    int startIndex_ = 0, selectedIndex_ = -1, page_ = 0, totalPage_ = 0;
    double cellSize_ = 20;
    bool vertical_ = true, isTapped_ = false;
};

#include "velm/List.h"

#include "base/lists.h"
#include "platform/Window.h"
#include "velm/anew.h"
#include "velm/Clip.h"
#include "velm/HScrollBar.h"
#include "velm/Image.h"
#include "velm/items.h"
#include "velm/OfferRow.h"
#include "velm/Properties.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/TextInput.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"
#include "velm/VScrollBar.h"

namespace {

// The player chooses a row. Lists that this fills begin at their top, but for those in which he chooses himself.
struct Choosing {
    ~Choosing() { isOn = before; }
    static inline bool isOn = false;
    const bool before = std::exchange(isOn, true);
};

// Where there are more rows than one sees, the last one is cut: else nobody would know.
double cutOff(double row) { return std::min(row * .4, 30.); }

}  // namespace

List::List() { content_.name = "content"; }

static const Properties<List> listProperties{
    {"repeatX", &List::repeatX, &List::repeatX},
    {"repeatY", &List::repeatY, &List::repeatY},
    {"spaceX", &List::spaceX, &List::spaceX},
    {"spaceY", &List::spaceY, &List::spaceY},
    {"empty", &List::empty},
    {"vScrollBarSkin", &List::vScrollBarSkin},
    {"hScrollBarSkin", &List::hScrollBarSkin},
    {"selectedIndex", &List::selectedIndex, &List::selectedIndex},
    {"selectEnable", &List::selectEnable},
    {"clickRest", &List::clickRest},
    {"isNeedMouseGesture", &List::isNeedMouseGesture},
};

// Rows that stand in the document itself stay for good.
void List::initItems() {
    if (!makeCell_) cells_ = namedItems(*this);
    auto* bar = dynamic_cast<ScrollBar*>(getChildByName("scrollBar"));
    if (bar && bar != scrollBar_.get()) attach(std::static_pointer_cast<ScrollBar>(bar->self()));
}

void List::itemRender(MakeCell makeCell) {
    makeCell_ = std::move(makeCell);
    later();
}

void List::empty(std::string_view text) {
    constexpr double beside = 14, above = 6, high = 38;
    empty_ = make<Image>("png.comp.zanwu");
    empty_->mouseEnabled = false;
    empty_->sizeGrid({8, 8, 8, 8});
    auto& label = empty_->add<UILabel>();
    label.align("center");
    label.size(20);
    label.color(0xF0C878);
    label.text(text);
    label.y(above);
    label.width(label.textWidth() + 2 * beside);
    empty_->setSize(label.width(), high);
}

void List::fit(int rows, std::initializer_list<UIBase3D*> around) {
    exeCallLater(&List::changeCells);
    repeatY(std::clamp(length(), 1, rows));
    double row = cells_.front()->height(), high = length() ? repeatY_ * (row + spaceY_) - spaceY_ : 0;
    if (length() > rows) high += spaceY_ + row - cutOff(row);
    double grown = high - height();
    height(high);
    for (UIBase3D* part : around) part->height(part->height() + grown);
}

void List::vScrollBarSkin(std::string_view skin) {
    attach(make<VScrollBar>());
    scrollBar_->skin(skin);
}

void List::hScrollBarSkin(std::string_view skin) {
    attach(make<HScrollBar>());
    scrollBar_->skin(skin);
}

void List::attach(std::shared_ptr<ScrollBar> bar) {
    if (scrollBar_) scrollBar_->removeSelf();
    scrollBar_ = std::move(bar);
    scrollBar_->name = "scrollBar";
    scrollBar_->target(*this);
    listen(*scrollBar_, UIEvent::change, &List::scroll);
    vertical_ = scrollBar_->vertical();
    add(std::shared_ptr<Node3D>(scrollBar_));
    later();
}

void List::changeCells() {
    if (makeCell_) makeCells();
    uirect = Rectangle{0, 0, width(), height()};
    if (records_.all) refresh();
}

// Where the last row would be cut by a hair, the gaps make room for it.
static int fittingGap(int gap, double row, double room) {
    constexpr double few = 8;
    double rows = std::round((room + gap) / (row + gap)), lacking = rows * (row + gap) - gap - room;
    if (rows < 2 || lacking <= 0 || lacking > few) return gap;
    int less = toInt(std::ceil(lacking / (rows - 1)));
    return less < gap ? gap - less : gap;
}

// How much room a row takes then. Where the last one is cut already they stand as they are.
static double cutRow(double row, double gap, double room) {
    double whole = std::floor((room + gap) / (row + gap)), seen = room - whole * (row + gap);
    bool isTooLittle = seen<std::min(row * .35, 24.), isTooMuch = seen> row * .8;
    if (isTooLittle) --whole;
    if (whole < 1 || (!isTooLittle && !isTooMuch)) return row;
    return std::floor((room - row + cutOff(row)) / whole - gap);
}

void List::makeCells() {
    for (const auto& cell : std::exchange(cells_, {})) cell->removeSelf();
    std::shared_ptr<UIBase3D> next = makeCell_();
    if (vertical_ && height_) spaceY_ = fittingGap(spaceY_, next->height(), *height_);
    double cellWidth = next->width() + spaceX_, cellHeight = next->height() + spaceY_;
    cellSize_ = vertical_ ? next->height() : next->width();
    if (width_ && cellWidth > 0) fitX_ = toInt(std::round(*width_ / cellWidth));
    if (height_ && cellHeight > 0) fitY_ = toInt(std::round(*height_ / cellHeight));
    content_.setSize(width_.value_or(cellWidth * repeatX() - spaceX_),
                     height_.value_or(cellHeight * repeatY() - spaceY_));
    if (scrollBar_) scrollRect({0, 0, content_.width(), content_.height()});

    // Columns that don't fill the width stand in the middle of it.
    double rest = vertical_ ? content_.width() - (cellWidth * repeatX() - spaceX_) : 0,
           left = std::floor(std::max(rest, 0.0) / 2);

    // One line more than there is room for: it comes into view while another leaves.
    double room = vertical_ ? content_.height() : content_.width();
    int seen = scrollBar_ ? std::max(lines(), std::min(toInt(std::ceil(room / step())), mostLines)) + 1 : lines();
    for (int i = 0; i < seen * perLine(); ++i) {
        std::shared_ptr<UIBase3D> cell = i ? makeCell_() : std::move(next);
        int line = i / perLine(), place = i % perLine();
        cell->setPosition(left + (vertical_ ? place : line) * cellWidth, (vertical_ ? line : place) * cellHeight);
        cell->name = "item" + std::to_string(i);
        if (!cell->uirect) cell->uirect = Rectangle{0, 0, cell->width(), cell->height()};  // also between its parts
        cell->visible(false);  // until it shows a record, and not the sample of its layout
        cells_.push_back(cell);
        content_.addChild(std::move(cell));
    }
}

// Where nobody hears of it and nothing marks it, a tap chooses nothing.
bool List::isChoice() const {
    return select_.alive() || any(cells_, [](const auto& cell) { return cell->getChildByName("selectBox"); });
}

void List::assign(Records records) {
    Records before = std::exchange(records_, {});  // they aren't for other rows
    made_.clear();
    exeCallLater(&List::changeCells);
    records_ = std::move(records);
    // Where a row of before stands now.
    auto now = [&](int row) {
        if (!before.all || row < 0 || row >= before.size(before.all.get())) return row;
        if (before.type != records_.type) return -1;
        return before.find ? before.find(before.all.get(), row, records_.all.get()) : row;
    };
    int place = selectedIndex_, first = startIndex_;
    bool wasSeen = place >= startIndex_ && place - startIndex_ < std::ssize(cells_);
    selectedIndex_ = now(place);
    refresh();
    for (int i = 0; i < std::ssize(cells_); ++i)
        if (UIBase3D& cell = *cells_[static_cast<size_t>(i)]; now(first + i) != startIndex_ + i) {
            Taps::appeared(cell);
            Taps::forget(cell);
        }
    if (beginsAtTop || (Choosing::isOn && !select_.alive())) {
        scrollTo(0);
        scrollTo(std::max(selectedIndex_, 0));
    } else if (wasSeen && selectedIndex_ >= 0 && selectedIndex_ != place) scrollTo(selectedIndex_);
}

void List::tellRecords() {
    std::vector<Value> told;
    for (int i = 0; i < length(); ++i) told.push_back(toValue(shownItem(i)));
    records_ = Records::of<UIBase3D>(std::move(told));
}

const void* List::made(int index, const Arg::Type& wanted) const {
    const OfferedRows::Row* row = cells_.empty() ? nullptr : OfferedRows::of(*cells_.front());
    if (!holds<Value>() || !row || row->record != &wanted) wrongRecord(wanted);
    auto& made = made_[index];
    if (!made) made = row->make(all<Value>()[static_cast<size_t>(index)]);
    return made.get();
}

void List::refresh() {
    exeCallLater(&List::changeCells);
    int perPage = repeatX() * repeatY(), count = length();
    if (empty_ && count) empty_->removeSelf();
    else if (empty_) {
        addChild(*empty_);
        empty_->setPosition((content_.width() - empty_->width()) / 2, (content_.height() - empty_->height()) / 2);
    }
    if (count > perPage && !scrollBar_) {
        repeatX() > 1 && repeatY() == 1 ? hScrollBarSkin("1") : vScrollBarSkin("1");
        return exeCallLater(&List::changeCells);  // which comes back
    }
    totalPage_ = (count + perPage - 1) / perPage;
    if (makeCell_ && vertical_ && repeatX() == 1) {
        double row = cells_.front()->height(), size = count > perPage ? cutRow(row, spaceY_, content_.height()) : row;
        if (cellSize_ != size) {
            cellSize_ = size;
            for (int i = 0; const auto& cell : cells_) cell->y(i++ * step());
        }
    }
    selectedIndex_ = std::min(selectedIndex_, count - 1);
    if (startIndex_ >= count) startIndex_ = std::max(count - 1, 0) / perPage * perPage;
    startIndex(startIndex_);
    if (!scrollBar_) return;

    int all = (count + perLine() - 1) / perLine();
    // Without a size of its own it would measure the rows, which move.
    double seen = !makeCell_ ? extent() : vertical_ ? content_.height() : content_.width();
    double rest = all * step() - seen, before = scrollBar_->value();
    scrollBar_->visible(totalPage_ > 1);
    scrollBar_->thumbPercent = all ? double(lines()) / all : 1;
    scrollBar_->max(rest > 0 ? toInt(rest - (step() - cellSize_)) : 0);
    if (scrollBar_->value() != before) scroll();
}

// Rows that stay in view take their cells along, with all that goes on there.
static void turnCells(std::vector<std::shared_ptr<UIBase3D>>& cells, Box& content, int by) {
    auto count = static_cast<int>(cells.size());
    if (!by || !count) return;
    std::vector<UIPoint> places;
    for (const auto& cell : cells) places.push_back({cell->x(), cell->y()});
    by = std::clamp(by, -count, count);
    std::ranges::rotate(cells, cells.begin() + (by > 0 ? by : count + by));
    for (int i = 0; i < count; ++i) {
        UIBase3D& cell = *cells[static_cast<size_t>(i)];
        bool isForAnother = by > 0 ? i >= count - by : i < -by;
        if (isForAnother) Taps::forget(cell);
        cell.setPosition(places[static_cast<size_t>(i)].x, places[static_cast<size_t>(i)].y);
        cell.name = "item" + std::to_string(i);
        content.setChildIndex(cell, i);
    }
}

void List::startIndex(int index) {
    int before = std::exchange(startIndex_, std::max(index, 0));
    turnCells(cells_, content_, startIndex_ - before);
    for (size_t i = 0; i < cells_.size(); ++i) renderCell(static_cast<int>(i));
    updateSelection();
}

static bool saysSomething(const Node3D& part) {
    if (!part.visible()) return false;
    if (auto* label = dynamic_cast<const UILabel*>(&part)) return !label->text().empty();
    return any(part.children(), [](const auto& child) { return saysSomething(*child); });
}

// The texts in its box "lines" stand in its middle, one below the other, whichever of them say something. Where they
// are too long for that they are smaller.
static void arrangeLines(const UIBase3D& cell) {
    constexpr double widest = 6;
    auto* lines = static_cast<UIBase3D*>(cell.getChildByName("lines"));
    if (!lines) return;
    std::vector<UIBase3D*> said;
    double free = cell.height();
    for (const auto& line : lines->children())
        if (saysSomething(*line)) {
            said.push_back(static_cast<UIBase3D*>(line.get()));
            free -= said.back()->measureHeight();
        }
    lines->scale(std::min(cell.height() / (cell.height() - free), 1.));
    free = std::max(free, 0.);
    auto gaps = static_cast<double>(said.size()) - 1, gap = std::min(free / (gaps + 2), widest);
    double y = std::round((free - gaps * gap) / 2);
    for (UIBase3D* line : said) {
        line->y(y);
        y += line->measureHeight() + gap;
    }
}

void List::renderCell(int place) {
    if (place < 0 || place >= static_cast<int>(cells_.size())) return;
    UIBase3D& cell = *cells_[place];
    int index = startIndex_ + place;
    cell.visible(index < length());
    if (!cell.visible()) return;
    records_.fill(cell, records_.all.get(), index);
    if (auto* ground = dynamic_cast<Clip*>(cell.getChildByName("diwen"))) ground->index(index % 2);
    render_(&cell, index);
    arrangeLines(cell);
}

void List::updateSelection() {
    for (size_t i = 0; i < cells_.size(); ++i) {
        Node3D* mark = cells_[i]->getChildByName("selectBox");
        if (!mark) continue;
        bool selected = selectedIndex_ == startIndex_ + static_cast<int>(i);
        mark->visible(selected);
        cells_[i]->selected(selected);
    }
}

void List::selectedIndex(int index) {
    if (index != selectedIndex_ || clickRest) select(index);
}

void List::choose(int index) {
    if (index != selectedIndex_) scrollTo(std::max(index, 0));
    select(index);
}

void List::select(int index) {
    bool isKept = isShownAnew && index <= 0 && selectedIndex_ > 0;  // who names another row knows why
    if (!isKept) {
        isTapped_ &= selectedIndex_ == index;
        selectedIndex_ = index;
    }
    if (beginsAtTop) scrollTo(std::max(selectedIndex_, 0));
    updateSelection();
    select_(selectedIndex_);
}

void Taps::moveOn(List& list, int row) {
    if (list.selectedIndex() >= 0 && list.selectedIndex() != row) appeared(*list.parent(), momentToRead);
    list.choose(row);
}

void List::page(int page) {
    page_ = length() ? std::clamp(page, 0, totalPage_ - 1) : page;
    if (length()) startIndex(page_ * repeatX() * repeatY());
}

// The rows move by less than a line; then they get other records.
void List::scroll() {
    exeCallLater(&List::changeCells);
    double value = scrollBar_->value();
    int first = toInt(value / step()) * perLine();
    if (first != startIndex_) startIndex(first);
    scrolled_();
    double rest = -std::fmod(value, step());
    vertical_ ? content_.y(rest) : content_.x(rest);
}

void List::scrollTo(int index, double offset) {
    exeCallLater(&List::changeCells);
    if (!scrollBar_) return;
    double at = index / perLine() * step(), from = scrollBar_->value();
    if (at >= from && at + cellSize_ <= from + extent()) return;  // it is seen already
    scrollBar_->value(at + offset);
    scroll();
}

void List::reveal(int index) {
    exeCallLater(&List::changeCells);
    double least = index / perLine() * step() + cellSize_ - extent();
    if (!scrollBar_ || scrollBar_->value() >= least) return scrollTo(index);
    scrollBar_->value(least);
    scroll();
}

void List::scrollToIndex(int line) {
    if (scrollBar_) scrollBar_->value(line * cellSize_ + std::max(line - 1, 0) * (step() - cellSize_));
}

const std::vector<std::shared_ptr<UIBase3D>>& List::cells() {
    exeCallLater(&List::changeCells);
    return cells_;
}

UIBase3D* List::getCell(int index) {
    int count = static_cast<int>(cells().size());
    return index < 0 || !count ? nullptr : cells_[std::max(index - startIndex_, 0) % count].get();
}

int List::cellOf(const Node3D* node) const {
    for (; node && node != this; node = node->parent())
        for (size_t i = 0; i < cells_.size(); ++i)
            if (cells_[i].get() == node) return static_cast<int>(i);
    return -1;
}

int List::getDropIndex(const Node3D& dropTarget) const {
    int cell = cellOf(&dropTarget);
    return cell < 0 ? -1 : startIndex_ + cell;
}

// A tap on a row that is cut brings it into view. A part of it that he doesn't see by half takes none.
static void uncover(List& list, int row, const UIMouseEvent& event) {
    int finger = event.touchPointID;
    if (!UIMouseMgr::isTap(finger) || !UIMouseMgr::isStill(finger)) return;
    DevicePoint middle = UIMouseMgr::middleOf(*event.hit), from = list.devicePlace(0, 0),
                to = list.devicePlace(list.width(), list.height());
    bool isSeen = middle.x >= from.x && middle.x <= to.x && middle.y >= from.y && middle.y <= to.y;
    if (!isSeen) UIMouseMgr::cancelClick(finger);
    list.reveal(row);
}

void List::receive(const UIMouseEvent& event) {
    bool hasCome = event.type == UIEvent::rollOver;
    if (isNeedMouseGesture && TextInput::window && (hasCome || event.type == UIEvent::rollOut))
        TextInput::window->buttonCursor(hasCome);
    if (int cell = cellOf(event.hit); cell >= 0) {
        int index = startIndex_ + cell;
        if (event.type == UIEvent::mouseUp) uncover(*this, index, event);
        if (event.type == UIEvent::click && selectEnable && isChoice()) {
            std::optional<Choosing> another;
            if (index != selectedIndex_) another.emplace();
            selectedIndex(index);
            isTapped_ = index == selectedIndex_;
        }
        mouse_(event, index);
    }
    Box::receive(event);
}

void List::wrongRecord(const Arg::Type& wanted) const {
    throw std::runtime_error("List " + name + ": its records are " +
                             std::string(records_.type ? records_.type->name : "missing") + ", not " +
                             std::string(wanted.name));
}

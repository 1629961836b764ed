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

// Lives while a tap of the player selects another record. Lists that are filled because of it, such as the rewards of
// the selected task, scroll to their beginning. Lists with a selectHandler of their own don't.
struct Choosing {
    ~Choosing() { isOn = before; }
    static inline bool isOn = false;
    const bool before = std::exchange(isOn, true);
};

// How much of the last visible row is hidden when there are more rows. A row that is cut off shows the player that he
// can scroll.
double cutOff(double rowHeight) { return std::min(rowHeight * .4, 30.); }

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

// Takes over the cells and the scroll bar that stand in the layout document itself.
void List::initItems() {
    if (!makeCell_) cells_ = namedItems(*this);
    auto* bar = dynamic_cast<ScrollBar*>(getChildByName("scrollBar"));
    if (bar && bar != scrollBar_.get()) attach(std::static_pointer_cast<ScrollBar>(bar->self()));
}

void List::itemRender(MakeCell makeCell) {
    makeCell_ = std::move(makeCell);
    changeCellsLater();
}

// Creates the text on its background. showEmptyText() shows it when the list has no records.
void List::empty(std::string_view text) {
    constexpr double marginX = 14, marginY = 6, boxHeight = 38;
    empty_ = make<Image>("png.comp.zanwu");
    empty_->mouseEnabled = false;
    empty_->sizeGrid({8, 8, 8, 8});  // the corners aren't stretched with the rest
    auto& label = empty_->add<UILabel>();
    label.align("center");
    label.size(20);
    label.color(0xF0C878);
    label.text(text);
    label.y(marginY);
    label.width(label.textWidth() + 2 * marginX);
    empty_->setSize(label.width(), boxHeight);
}

void List::fit(int rows, std::initializer_list<UIBase3D*> around) {
    changeCellsNow();
    repeatY(std::clamp(length(), 1, rows));
    double rowHeight = cells_.front()->height();
    double newHeight = length() ? repeatY_ * (rowHeight + spaceY_) - spaceY_ : 0;
    bool hasMore = length() > rows;
    if (hasMore) newHeight += spaceY_ + rowHeight - cutOff(rowHeight);  // the visible part of one more row
    double growth = newHeight - height();
    height(newHeight);
    for (UIBase3D* part : around) part->height(part->height() + growth);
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
    changeCellsLater();
}

// Creates the cells again after a change of their class, number or gaps, and fills them.
void List::changeCells() {
    if (makeCell_) makeCells();
    uirect = Rectangle{0, 0, width(), height()};
    if (records_.all) refresh();
}

// If only a few units are missing for the last row to fit into the room, returns a smaller gap between the rows, with
// which the last row fits. Otherwise returns the same gap.
static int fittingGap(int gap, double rowHeight, double room) {
    constexpr double mostToGain = 8;
    double rows = std::round((room + gap) / (rowHeight + gap));
    double missing = rows * (rowHeight + gap) - gap - room;
    bool isWorthIt = missing > 0 && missing <= mostToGain;
    if (rows < 2 || !isWorthIt) return gap;
    int lessPerGap = toInt(std::ceil(missing / (rows - 1)));
    return lessPerGap < gap ? gap - lessPerGap : gap;
}

// The height that a row takes in a list that has more rows than fit. It is changed a little if otherwise almost
// nothing, or almost all, of the last row was visible: the player has to see that this row is cut off.
static double heightForCutRow(double rowHeight, double gap, double room) {
    double wholeRows = std::floor((room + gap) / (rowHeight + gap));
    double visiblePart = room - wholeRows * (rowHeight + gap);
    bool showsTooLittle = visiblePart < std::min(rowHeight * .35, 24.);
    bool showsTooMuch = visiblePart > rowHeight * .8;
    if (!showsTooLittle && !showsTooMuch) return rowHeight;
    if (showsTooLittle) --wholeRows;  // the last whole row becomes the one that is cut off
    if (wholeRows < 1) return rowHeight;
    double roomForWholeRows = room - rowHeight + cutOff(rowHeight);
    return std::floor(roomForWholeRows / wholeRows - gap);
}

// Computes from the size of one cell how many cells fit, and how large the content is.
void List::measure(const UIBase3D& cell) {
    if (vertical_ && height_) spaceY_ = fittingGap(spaceY_, cell.height(), *height_);
    double cellWidth = cell.width() + spaceX_, cellHeight = cell.height() + spaceY_;
    cellSize_ = vertical_ ? cell.height() : cell.width();
    if (width_ && cellWidth > 0) fitX_ = toInt(std::round(*width_ / cellWidth));
    if (height_ && cellHeight > 0) fitY_ = toInt(std::round(*height_ / cellHeight));
    content_.setSize(width_.value_or(cellWidth * repeatX() - spaceX_),
                     height_.value_or(cellHeight * repeatY() - spaceY_));
    if (scrollBar_) scrollRect({0, 0, content_.width(), content_.height()});
}

// Replaces all cells by new ones, as many as are visible at once.
void List::makeCells() {
    for (const auto& cell : std::exchange(cells_, {})) cell->removeSelf();
    std::shared_ptr<UIBase3D> first = makeCell_();
    measure(*first);
    double distanceX = first->width() + spaceX_, distanceY = first->height() + spaceY_;  // from cell to cell

    // Columns that don't fill the width of the list stand in its middle.
    double freeWidth = vertical_ ? content_.width() - (distanceX * repeatX() - spaceX_) : 0;
    double left = std::floor(std::max(freeWidth, 0.0) / 2);

    int count = visibleLines() * perLine();
    for (int i = 0; i < count; ++i) {
        std::shared_ptr<UIBase3D> cell = i ? makeCell_() : std::move(first);
        int line = i / perLine(), placeInLine = i % perLine();
        int column = vertical_ ? placeInLine : line, row = vertical_ ? line : placeInLine;
        cell->setPosition(left + column * distanceX, row * distanceY);
        addCell(std::move(cell));
    }
}

// The number of lines for which cells are needed. While the list scrolls, one more line is partly visible than fits
// into it.
int List::visibleLines() const {
    if (!scrollBar_) return lines();
    double room = vertical_ ? content_.height() : content_.width();
    int fittingLines = std::min(toInt(std::ceil(room / step())), mostLines);
    return std::max(lines(), fittingLines) + 1;
}

void List::addCell(std::shared_ptr<UIBase3D> cell) {
    cell->name = "item" + std::to_string(cells_.size());
    if (!cell->uirect) cell->uirect = Rectangle{0, 0, cell->width(), cell->height()};  // taps count between its parts
    cell->visible(false);  // until it has a record, or the sample texts of its layout would appear
    cells_.push_back(cell);
    content_.addChild(std::move(cell));
}

// A tap selects a record only if the selection has an effect: it is shown by a child "selectBox" of the cells, or the
// list has a selectHandler.
bool List::canSelect() const {
    return select_.alive() || any(cells_, [](const auto& cell) { return cell->getChildByName("selectBox"); });
}

// The index that a record of the previous content has in the current one, or -1 when it is gone. Records without a key
// are identified by their index.
int List::newIndexOf(int index, const Records& before) const {
    bool hadRecord = before.all && index >= 0 && index < before.size(before.all.get());
    if (!hadRecord) return index;
    if (before.type != records_.type) return -1;
    return before.find ? before.find(before.all.get(), index, records_.all.get()) : index;
}

// Replaces the records. The same record stays selected, and stays visible if it was.
void List::assign(Records records) {
    // Empties the list first, because changeCells() would fill cells of a new class with the old records.
    Records before = std::exchange(records_, {});
    converted_.clear();
    changeCellsNow();
    records_ = std::move(records);
    int oldSelection = selectedIndex_, oldStart = startIndex_;
    bool wasSelectionVisible = oldSelection >= oldStart && oldSelection - oldStart < std::ssize(cells_);
    selectedIndex_ = newIndexOf(oldSelection, before);
    refresh();
    reportNewRecords(before, oldStart);

    bool hasSelectionMoved = selectedIndex_ >= 0 && selectedIndex_ != oldSelection;
    if (startsAtTop()) {
        scrollTo(0);
        scrollTo(std::max(selectedIndex_, 0));
    } else if (wasSelectionVisible && hasSelectionMoved) {
        scrollTo(selectedIndex_);
    }
}

// Whether new records are shown from the first one on. They are when the window was just opened, and when the player
// has selected a record in another list, to which the new records belong.
bool List::startsAtTop() const {
    bool isFilledByChoice = Choosing::isOn && !select_.alive();
    return beginsAtTop || isFilledByChoice;
}

// Cells that show another record than before take no taps for a moment: the player may still mean the previous record.
// `oldStart` was the index of the record in the first cell.
void List::reportNewRecords(const Records& before, int oldStart) {
    for (int i = 0; i < std::ssize(cells_); ++i) {
        bool hasSameRecord = newIndexOf(oldStart + i, before) == startIndex_ + i;
        if (hasSameRecord) continue;
        UIBase3D& cell = *cells_[static_cast<size_t>(i)];
        Taps::appeared(cell);
        Taps::forget(cell);  // its buttons no longer wait for an answer of the server
    }
}

void List::convertToValues() {
    std::vector<Value> values;
    for (int i = 0; i < length(); ++i) values.push_back(toValue(shownItem(i)));
    records_ = Records::of<UIBase3D>(std::move(values));
}

const void* List::convertedRecord(int index, const Arg::Type& wanted) const {
    const OfferedRows::Row* row = cells_.empty() ? nullptr : OfferedRows::of(*cells_.front());
    if (!holds<Value>() || !row || row->record != &wanted) wrongRecord(wanted);
    auto& converted = converted_[index];
    if (!converted) converted = row->make(all<Value>()[static_cast<size_t>(index)]);
    return converted.get();
}

// Shows the current records, and adapts the scroll bar to their number.
void List::refresh() {
    changeCellsNow();
    int perPage = repeatX() * repeatY(), count = length();
    bool hasMoreThanFit = count > perPage;
    showEmptyText(count == 0);
    if (hasMoreThanFit && !scrollBar_) {
        addScrollBar();
        return changeCellsNow();  // makes room for the bar, and calls refresh() again
    }
    totalPage_ = (count + perPage - 1) / perPage;
    arrangeRows(hasMoreThanFit);
    selectedIndex_ = std::min(selectedIndex_, count - 1);
    int lastPage = std::max(count - 1, 0) / perPage;
    if (startIndex_ >= count) startIndex_ = lastPage * perPage;
    startIndex(startIndex_);  // fills the cells
    if (scrollBar_) updateScrollBar();
}

void List::addScrollBar() {
    bool isSingleRow = repeatX() > 1 && repeatY() == 1;
    if (isSingleRow) hScrollBarSkin("1");
    else vScrollBarSkin("1");
}

void List::showEmptyText(bool on) {
    if (!empty_) return;
    if (!on) {
        empty_->removeSelf();
        return;
    }
    addChild(*empty_);
    empty_->setPosition((content_.width() - empty_->width()) / 2, (content_.height() - empty_->height()) / 2);
}

// In a list with one column the distance of the rows depends on whether there are more than fit.
void List::arrangeRows(bool hasMore) {
    bool hasOneColumn = makeCell_ && vertical_ && repeatX() == 1;
    if (!hasOneColumn) return;
    double rowHeight = cells_.front()->height();
    if (hasMore) rowHeight = heightForCutRow(rowHeight, spaceY_, content_.height());
    if (cellSize_ == rowHeight) return;
    cellSize_ = rowHeight;
    for (int i = 0; const auto& cell : cells_) cell->y(i++ * step());
}

// Computes how far the list can scroll.
void List::updateScrollBar() {
    int allLines = (length() + perLine() - 1) / perLine();
    // A list whose cells stand in its layout uses its own size, because its content may have none. Otherwise the size
    // of the content counts: a list without a size of its own would measure the cells, which move.
    bool areCellsInLayout = !makeCell_;
    double contentSize = vertical_ ? content_.height() : content_.width();
    double visibleSize = areCellsInLayout ? extent() : contentSize;
    double hiddenSize = allLines * step() - visibleSize;
    double lastGap = step() - cellSize_;  // the gap behind the last line isn't scrolled into view
    double positionBefore = scrollBar_->value();
    scrollBar_->visible(totalPage_ > 1);
    scrollBar_->thumbPercent = allLines ? double(lines()) / allLines : 1;
    scrollBar_->max(hiddenSize > 0 ? toInt(hiddenSize - lastGap) : 0);
    bool hasMoved = scrollBar_->value() != positionBefore;  // it was beyond the new end
    if (hasMoved) scroll();
}

// When the list scrolls by `scrolled` records, the cells move with their records. So a record that stays visible keeps
// its cell and what is going on there, such as an animation or a button that waits. The cells that leave the list on
// one side are reused on the other. A negative number means that the list scrolls back.
static void turnCells(std::vector<std::shared_ptr<UIBase3D>>& cells, Box& content, int scrolled) {
    auto count = static_cast<int>(cells.size());
    if (!scrolled || !count) return;
    std::vector<UIPoint> places;
    for (const auto& cell : cells) places.push_back({cell->x(), cell->y()});
    scrolled = std::clamp(scrolled, -count, count);
    bool isForward = scrolled > 0;
    int newFirst = isForward ? scrolled : count + scrolled;
    std::ranges::rotate(cells, cells.begin() + newFirst);
    for (int i = 0; i < count; ++i) {
        UIBase3D& cell = *cells[static_cast<size_t>(i)];
        UIPoint place = places[static_cast<size_t>(i)];
        bool isReused = isForward ? i >= count - scrolled : i < -scrolled;
        if (isReused) Taps::forget(cell);
        cell.setPosition(place.x, place.y);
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

static bool hasVisibleText(const Node3D& part) {
    if (!part.visible()) return false;
    if (auto* label = dynamic_cast<const UILabel*>(&part)) return !label->text().empty();
    return any(part.children(), [](const auto& child) { return hasVisibleText(*child); });
}

// Centers the texts in the cell's box "lines" vertically, one below the other. Empty texts take no room. If the others
// are higher than the cell, they are scaled down.
static void arrangeLines(const UIBase3D& cell) {
    constexpr double largestGap = 6;
    auto* box = static_cast<UIBase3D*>(cell.getChildByName("lines"));
    if (!box) return;
    std::vector<UIBase3D*> lines;
    for (const auto& child : box->children())
        if (hasVisibleText(*child)) lines.push_back(static_cast<UIBase3D*>(child.get()));
    double freeHeight = cell.height();
    for (const UIBase3D* line : lines) freeHeight -= line->measureHeight();
    double textHeight = cell.height() - freeHeight;
    box->scale(std::min(cell.height() / textHeight, 1.));
    freeHeight = std::max(freeHeight, 0.);
    auto gaps = static_cast<double>(lines.size()) - 1;
    double gapsAndMargins = gaps + 2;  // all have the same height, unless that exceeds the largest gap
    double gap = std::min(freeHeight / gapsAndMargins, largestGap);
    double nextY = std::round((freeHeight - gaps * gap) / 2);
    for (UIBase3D* line : lines) {
        line->y(nextY);
        nextY += line->measureHeight() + gap;
    }
}

// Fills a cell with its record, or hides it when there is none.
void List::renderCell(int cellIndex) {
    bool hasCell = cellIndex >= 0 && cellIndex < static_cast<int>(cells_.size());
    if (!hasCell) return;
    UIBase3D& cell = *cells_[cellIndex];
    int index = startIndex_ + cellIndex;
    bool hasRecord = index < length();
    cell.visible(hasRecord);
    if (!hasRecord) return;
    records_.fill(cell, records_.all.get(), index);
    auto* background = dynamic_cast<Clip*>(cell.getChildByName("diwen"));
    if (background) background->index(index % 2);  // the rows have two colours in turn
    render_(&cell, index);
    arrangeLines(cell);
}

// Shows the child "selectBox" in the cell of the selected record, and hides it in all others.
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

// While an open window is refreshed, its code selects the first record or none, as when it was opened. The player's own
// selection then stays. Another index has a reason, and is selected.
void List::select(int index) {
    bool isDefault = index <= 0;
    bool keepsSelection = isShownAnew && isDefault && selectedIndex_ > 0;
    if (!keepsSelection) {
        if (selectedIndex_ != index) isTapped_ = false;
        selectedIndex_ = index;
    }
    if (beginsAtTop) scrollTo(std::max(selectedIndex_, 0));
    updateSelection();
    select_(selectedIndex_);
}

void Taps::moveOn(List& list, int row) {
    bool isOther = list.selectedIndex() >= 0 && list.selectedIndex() != row;
    if (isOther) appeared(*list.parent(), momentToRead);
    list.choose(row);
}

void List::page(int page) {
    page_ = length() ? std::clamp(page, 0, totalPage_ - 1) : page;
    if (length()) startIndex(page_ * repeatX() * repeatY());
}

// The scroll bar has moved. Whole lines are scrolled by giving the cells other records, and the rest by moving the
// content by less than one line.
void List::scroll() {
    changeCellsNow();
    double value = scrollBar_->value();
    int first = toInt(value / step()) * perLine();
    if (first != startIndex_) startIndex(first);
    scrolled_();
    double offset = -std::fmod(value, step());
    if (vertical_) content_.y(offset);
    else content_.x(offset);
}

void List::scrollTo(int index, double offset) {
    changeCellsNow();
    if (!scrollBar_) return;
    int line = index / perLine();
    double lineStart = line * step(), lineEnd = lineStart + cellSize_;
    double viewStart = scrollBar_->value(), viewEnd = viewStart + extent();
    bool isVisible = lineStart >= viewStart && lineEnd <= viewEnd;
    if (isVisible) return;
    scrollBar_->value(lineStart + offset);
    scroll();
}

void List::reveal(int index) {
    changeCellsNow();
    int line = index / perLine();
    double lineEnd = line * step() + cellSize_;
    double recordAtLowerEdge = lineEnd - extent();  // the scroll position
    bool isBelow = scrollBar_ && scrollBar_->value() < recordAtLowerEdge;
    if (!isBelow) return scrollTo(index);
    scrollBar_->value(recordAtLowerEdge);
    scroll();
}

void List::scrollToIndex(int line) {
    if (scrollBar_) scrollBar_->value(line * cellSize_ + std::max(line - 1, 0) * (step() - cellSize_));
}

const std::vector<std::shared_ptr<UIBase3D>>& List::cells() {
    changeCellsNow();
    return cells_;
}

UIBase3D* List::getCell(int index) {
    int count = static_cast<int>(cells().size());
    if (index < 0 || !count) return nullptr;
    int cellIndex = std::max(index - startIndex_, 0) % count;
    return cells_[cellIndex].get();
}

// The number of the cell that contains the node, or -1.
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

// Scrolls a record into view when the player taps its cell, which may be cut off. If less than half of the tapped
// button was visible, the button doesn't get the click.
static void revealTapped(List& list, int index, const UIMouseEvent& event) {
    int finger = event.touchPointID;
    bool isTap = UIMouseMgr::isTap(finger) && UIMouseMgr::isStill(finger);
    if (!isTap) return;
    DevicePoint middle = UIMouseMgr::middleOf(*event.hit);
    DevicePoint from = list.devicePlace(0, 0), to = list.devicePlace(list.width(), list.height());
    bool isMiddleVisible = middle.x >= from.x && middle.x <= to.x && middle.y >= from.y && middle.y <= to.y;
    if (!isMiddleVisible) UIMouseMgr::cancelClick(finger);
    list.reveal(index);
}

// Selects the record that the player has tapped.
void List::tapped(int index) {
    std::optional<Choosing> choosing;
    if (index != selectedIndex_) choosing.emplace();
    selectedIndex(index);
    isTapped_ = index == selectedIndex_;
}

// Passes events on a cell to the mouseHandler, together with the index of the cell's record. A click selects the
// record.
void List::receive(const UIMouseEvent& event) {
    bool isEntered = event.type == UIEvent::rollOver, isLeft = event.type == UIEvent::rollOut;
    bool changesCursor = isNeedMouseGesture && (isEntered || isLeft);
    if (changesCursor && TextInput::window) TextInput::window->buttonCursor(isEntered);
    int cell = cellOf(event.hit);
    if (cell >= 0) {
        int index = startIndex_ + cell;
        if (event.type == UIEvent::mouseUp) revealTapped(*this, index, event);
        if (event.type == UIEvent::click && selectEnable && canSelect()) tapped(index);
        mouse_(event, index);
    }
    Box::receive(event);
}

void List::wrongRecord(const Arg::Type& wanted) const {
    throw std::runtime_error("List " + name + ": its records are " +
                             std::string(records_.type ? records_.type->name : "missing") + ", not " +
                             std::string(wanted.name));
}

/*
 * Spreads lists of attributes over rows of labels and empties or hides what stays unused. setArr()
 * has to come first, because it discards the rows together with their arrows and grounds. The
 * functions for present values store in each row which attribute it shows, and setNext() later
 * uses this to find the matching next value. `haveLen` tells write() how many rows to fill when
 * the caller gives no count.
 */
#include "screens/widgets/ProTextShow.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/widgets/fitText.h"
#include "velm/UILabel.h"

namespace {

std::string titleOf(int part, bool hero) { return (hero && part == 31 ? language(215410) : attributeName(part)) + ":"; }

}  // namespace

ProTextShow::Cell& ProTextShow::Cell::operator=(UILabel* shown) {
    label = shown;
    // Kept from the layout, so that write() can pass the original size to fitText() for each new
    // text.
    size = shown ? shown->size() : 0;  // scripts may pass null
    return *this;
}

// Writes a long range like "10000 - 20000" in a smaller font, so that it doesn't cover the next column.
void ProTextShow::Cell::write(const std::string& text) const {
    constexpr double leastRoom = 130;
    if (!label) return;
    label->text(text);
    fitText(*label, size, leastRoom);
}

// Without `which` the part becomes -1, which setNext() takes as a row without an attribute. An
// empty title also hides the arrow and the ground. The label for the next value isn't touched.
void ProTextShow::Row::fill(const std::string& title, const std::string& value, int which) {
    part = which;
    name.write(title);
    reg.write(value);
    show(!title.empty());
}

void ProTextShow::Row::show(bool on) const {
    if (arrow) arrow->visible(on);
    if (ground) ground->visible(on);
}

void ProTextShow::write(Cell Row::*place, const std::string& text, int count) const {
    if (!count) count = haveLen;
    // With a count of 2 and four rows, the first two get the text and the others are emptied.
    for (const Row& row : rows_) (row.*place).write(count-- > 0 ? text : "");
}

void ProTextShow::setRegText(const Value& vector, int job, bool filter, const std::vector<Attribute>& following,
                             bool hero) {
    auto all = getNeedProArr(vector, job, true, filter);
    regLen = static_cast<int>(all.size());
    // Counted before the attributes of `following` are added, so rows that only the upgrade brings
    // aren't included in either number.
    haveLen = std::min(regLen, static_cast<int>(rows_.size()));
    all = withThoseOf(std::move(all), following);
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (i < all.size()) rows_[i].fill(titleOf(all[i].part, hero), all[i].value, all[i].part);
        else rows_[i].fill("", "");
    }
}

void ProTextShow::setNext(const Value& vector, int job, bool filter) {
    auto all = getNeedProArr(vector, job, true, filter);
    // Each next value is written beside the present value of the same attribute. If the rows show no present values,
    // the next ones are written from the first row on.
    bool hasPresentValues = any(rows_, [](const Row& row) { return row.part >= 0; });
    for (size_t i = 0; i < rows_.size(); ++i) {
        int part = !hasPresentValues && i < all.size() ? all[i].part : rows_[i].part;
        // Looked up by attribute and not by position, since the two lists may differ in order or
        // length.
        rows_[i].next.write(fieldOf(all, part, &Attribute::part, &Attribute::value));
    }
}

void ProTextShow::setGrowth(const Value& now, const Value& next, int job, const std::string& top) {
    // The present values go first, because setNext() depends on the parts stored here. Passing the
    // next attributes gives new ones a row of their own.
    setRegText(now, job, true, getNeedProArr(next, job));
    if (next.isNull()) clearNext(top);
    else setNext(next, job);
}

void ProTextShow::setAwardText(const std::vector<std::string>& ids, const std::vector<std::string>& counts) {
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (i < ids.size()) rows_[i].fill(table("item")[ids[i]].s("name"), i < counts.size() ? counts[i] : "");
        else rows_[i].fill("", "");
    }
}

void ProTextShow::setProt(const Value& vector, int job, bool filter) {
    auto all = getNeedProArr(vector, job, true, filter);
    regLen = static_cast<int>(all.size());
    haveLen = std::min(regLen, static_cast<int>(rows_.size()));
    for (int i = 0; i < haveLen; ++i) {
        rows_[i].reg.write(all[i].value);
        rows_[i].part = all[i].part;
    }
}

void ProTextShow::setProtName(const Value& vector, int job, bool filter, bool ranges) {
    setProt(vector, job, filter);
    auto all = getNeedProArr(vector, job, ranges, filter);
    for (int i = 0; i < haveLen; ++i) rows_[i].fill(attributeName(all[i].part), all[i].value, all[i].part);
}

void ProTextShow::setProtNameValu(const std::vector<Attribute>& all, const std::vector<int>& parts) {
    for (size_t i = 0; i < rows_.size() && i < parts.size(); ++i)
        rows_[i].fill(attributeName(parts[i]), getProNameValue(parts[i], all), parts[i]);
}

void ProTextShow::clearName(const std::string& text, int count) {
    // The arrows and grounds disappear in all rows, even in those that get a text.
    write(&Row::name, text, count);
    for (const Row& row : rows_) row.show(false);
}

void ProTextShow::clearNextAll(int last) {
    for (size_t i = 0; i < rows_.size(); ++i) {
        // Rows up to `last` keep their texts, and their arrows and grounds are shown again.
        if (static_cast<int>(i) <= last) rows_[i].show(true);
        else rows_[i].fill("", "");
    }
}

void ProTextShow::setLableVisible(bool on) {
    for (const Row& row : rows_) {
        // Rows without a value are skipped, so that switching the others on doesn't bring back
        // their arrows and grounds.
        if (!row.reg.label || row.reg.label->text().empty()) continue;
        for (UIBase3D* part : {static_cast<UIBase3D*>(row.name.label), static_cast<UIBase3D*>(row.reg.label),
                               static_cast<UIBase3D*>(row.next.label), row.arrow, row.ground})
            if (part) part->visible(on);
    }
}

#include "velm/Tree.h"

#include "base/Log.h"
#include "velm/Properties.h"

#include <pugixml.hpp>

#include <map>

Tree::Tree() { setSize(200, 200); }

static const Properties<Tree> treeProperties{
    {"scrollBarSkin", &Tree::scrollBarSkin},
    {"spaceBottom", &Tree::spaceBottom},
    {"spaceLeft", &Tree::spaceLeft, &Tree::spaceLeft},
    {"keepOpenStatus", &Tree::keepOpenStatus},
};

// The attributes of an element as the fields of a record. "true" and "false" become flags.
static Value recordOf(const pugi::xml_node& element) {
    Value record = Value::object();
    for (const pugi::xml_attribute& attribute : element.attributes()) {
        std::string_view text = attribute.value();
        bool isFlag = text == "true" || text == "false";
        record.set(attribute.name(), isFlag ? Value(text == "true") : Value(text));
    }
    return record;
}

// Adds a record for each element below `parent`, which has the index `parentRow`; -1: it is the root and has no record.
static void addRecords(const pugi::xml_node& parent, int parentRow, std::vector<Value>& records) {
    for (const pugi::xml_node& element : parent.children()) {
        Value record = recordOf(element);
        bool isDirectory = !element.first_child().empty();
        record.set("hasChild", isDirectory);
        if (isDirectory) record.set("isDirectory", true);
        if (parentRow >= 0) record.set("nodeParent", parentRow);
        records.push_back(std::move(record));
        addRecords(element, static_cast<int>(records.size()) - 1, records);
    }
}

void Tree::xml(const std::string& text) {
    constexpr int noParent = -1;
    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_string(text.c_str());
    if (!result) return Log::warn("no tree", result.description());
    std::vector<Value> records;
    addRecords(document.document_element(), noParent, records);
    array(std::move(records));
}

void Tree::array(std::vector<Value> records) {
    constexpr int noParent = -1;
    std::map<std::string, bool> wasOpen;  // by the paths of the visible directories
    for (int row : visible_)
        if (source_[row].record.b("isDirectory")) wasOpen.emplace(path(row), isOpen(row));

    source_.clear();
    for (Value& record : records) {
        int row = static_cast<int>(source_.size()), previousRow = row - 1;
        // A parent stands before its children. A wrong index must not lead in a circle.
        int parent = std::clamp(record.i("nodeParent", noParent), noParent, previousRow);
        source_.push_back({.record = std::move(record), .parent = parent});

        Value& stored = source_.back().record;
        auto before = wasOpen.find(path(row));
        bool wasThere = stored.b("isDirectory") && before != wasOpen.end();
        if (keepOpenStatus && wasThere) stored.set("isOpen", before->second);
    }
    refresh();
}

std::vector<Value> Tree::source() const {
    std::vector<Value> records;
    for (const Row& row : source_) records.push_back(row.record);
    return records;
}

void Tree::open(int row, bool on) {
    if (row < 0 || row >= static_cast<int>(visible_.size())) return;
    source_[visible_[row]].record.set("isOpen", on);
    refresh();
}

bool Tree::isOpen(int row) const { return source_[row].record.b("isOpen"); }

bool Tree::isVisible(int row) const {
    int parent = source_[row].parent;
    return parent < 0 || (isOpen(parent) && isVisible(parent));
}

int Tree::depth(int row) const { return source_[row].parent < 0 ? 0 : 1 + depth(source_[row].parent); }

// The labels of the record and of its ancestors. They identify a directory when the records are replaced.
std::string Tree::path(int row) const {
    int parent = source_[row].parent;
    return (parent < 0 ? "" : path(parent) + "\n") + source_[row].record.s("label");
}

// Fills the list with the visible records. Their field "x" is the indent.
void Tree::refresh() {
    std::vector<Value> rows;
    visible_.clear();
    for (int row = 0; row < static_cast<int>(source_.size()); ++row) {
        if (!isVisible(row)) continue;
        Value& record = source_[row].record;
        record.set("x", spaceLeft_ * depth(row));
        visible_.push_back(row);
        rows.push_back(record);
    }
    list.array(std::move(rows));
}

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

void Tree::xml(const std::string& text) {
    pugi::xml_document document;
    if (auto result = document.load_string(text.c_str()); !result) return Log::warn("no tree", result.description());
    std::vector<Value> records;
    auto add = [&](auto& self, const pugi::xml_node& parent, int parentRow) -> void {
        for (const pugi::xml_node& element : parent.children()) {
            Value record = Value::object();
            for (const pugi::xml_attribute& field : element.attributes()) {
                std::string_view text = field.value();
                record.set(field.name(), text == "true" || text == "false" ? Value(text == "true") : Value(text));
            }
            bool isDirectory = !element.first_child().empty();
            record.set("hasChild", isDirectory);
            if (isDirectory) record.set("isDirectory", true);
            if (parentRow >= 0) record.set("nodeParent", parentRow);
            records.push_back(std::move(record));
            self(self, element, static_cast<int>(records.size()) - 1);
        }
    };
    add(add, document.document_element(), -1);
    array(std::move(records));
}

void Tree::array(std::vector<Value> records) {
    std::map<std::string, bool> wasOpen;
    for (int row : seen_)
        if (source_[row].record.b("isDirectory")) wasOpen.emplace(path(row), isOpen(row));

    source_.clear();
    for (Value& record : records) {
        int row = static_cast<int>(source_.size()), parent = std::min(record.i("nodeParent", -1), row - 1);
        source_.push_back({std::move(record), std::max(parent, -1)});
        auto before = wasOpen.find(path(row));
        if (source_[row].record.b("isDirectory") && keepOpenStatus && before != wasOpen.end())
            source_[row].record.set("isOpen", before->second);
    }
    refresh();
}

std::vector<Value> Tree::source() const {
    std::vector<Value> records;
    for (const Row& row : source_) records.push_back(row.record);
    return records;
}

void Tree::open(int row, bool on) {
    if (row < 0 || row >= static_cast<int>(seen_.size())) return;
    source_[seen_[row]].record.set("isOpen", on);
    refresh();
}

bool Tree::isOpen(int row) const { return source_[row].record.b("isOpen"); }

bool Tree::isSeen(int row) const {
    int parent = source_[row].parent;
    return parent < 0 || (isOpen(parent) && isSeen(parent));
}

int Tree::depth(int row) const { return source_[row].parent < 0 ? 0 : 1 + depth(source_[row].parent); }

std::string Tree::path(int row) const {
    int parent = source_[row].parent;
    return (parent < 0 ? "" : path(parent) + "\n") + source_[row].record.s("label");
}

void Tree::refresh() {
    std::vector<Value> rows;
    seen_.clear();
    for (int row = 0; row < static_cast<int>(source_.size()); ++row) {
        if (!isSeen(row)) continue;
        source_[row].record.set("x", spaceLeft_ * depth(row));
        seen_.push_back(row);
        rows.push_back(source_[row].record);
    }
    list.array(std::move(rows));
}

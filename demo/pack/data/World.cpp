#include "data/World.h"

#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "data/Shape.h"

#include <chrono>
#include <filesystem>
#include <stdexcept>

namespace {

// Reads the files of some kinds, in the order of their names, and calls `f` with the path in the project and the text.
template <class F>
void eachFile(const std::string& project, const char* folder, const std::vector<std::string>& kinds, F f) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(project + "/" + folder))
        if (entry.is_regular_file() && has(kinds, entry.path().extension()))
            files.push_back(entry.path().string().substr(project.size() + 1));
    std::ranges::sort(files);
    for (const std::string& file : files) f(file, readFile(project + "/" + file).value_or(""));
}

// "fields" of a file says what the code reads of the rows of its tables. Tables of the same fields stand together, with
// blanks between their names.
void addShape(const Value& fields, const std::string& rows, Shape& shape) {
    if (fields.kind() == Value::Text) shape.add(rows, fields.s());
    for (const Value::Field& field : fields.fields()) shape.add(rows + "." + field.key.s(), field.value.s());
}

void addShapes(const Document& document, Shape& shape) {
    for (const Value::Field& tables : document.value["fields"].fields())
        for (std::string_view table : split(tables.name(), ' '))
            addShape(tables.value, std::string(table) + ".*", shape);
}

// "mall.*" stands for all that the mall has.
void addValues(const Value& value, std::string_view path, std::vector<Value>& found) {
    if (path.empty()) return found.push_back(value);
    size_t point = std::min(path.find('.'), path.size());
    std::string_view name = path.substr(0, point), rest = path.substr(std::min(point + 1, path.size()));
    for (const Value::Field& field : value.fields())
        if (name == "*" || field.key.s() == name) addValues(field.value, rest, found);
}

void addUnplayed(const Document& document, const Value& tables, std::vector<std::string>& found) {
    for (const Value::Field& declared : document.value["fields"].fields()) {
        Shape shape;
        addShape(declared.value, "*", shape);
        std::vector<Value> alike;
        for (std::string_view table : split(declared.name(), ' ')) addValues(tables, table, alike);
        shape.addUnplayed(alike, std::string(split(declared.name(), ' ')[0]), found);
    }
}

void addRows(const Document& document, Value& tables, Mistakes& mistakes) {
    for (const Value::Field& table : document.value.fields()) {
        if (table.name() == "fields") continue;
        Value rows = tables[table.name()];
        for (const Value::Field& row : table.value.fields()) {
            std::string path = table.key.s() + "." + row.key.s();
            if (!rows[row.name()].isNull())
                mistakes.add(document.file, document.lines.at(path), path + " is there twice");
            rows.set(row.name(), row.value);
        }
        tables.set(table.name(), rows);
    }
}

template <class F> void eachLine(std::string_view text, F f) {
    int number = 0;
    for (std::string_view line : split(text, '\n')) f(line, ++number);
}

void addTexts(const std::string& file, const std::string& all, std::map<std::string, std::string>& texts,
              Mistakes& mistakes) {
    eachLine(all, [&](std::string_view line, int number) {
        size_t equals = line.find('=');
        if (equals == line.npos) return;
        std::string id(trim(line.substr(0, equals)));
        bool isNew = texts.emplace(id, trim(line.substr(equals + 1))).second;
        if (!isNew) mistakes.add(file, number, "text " + id + " is there twice");
    });
}

// Calls `f` with what stands behind each `call` in a line, up to one of `ends`.
template <class F> void eachCall(std::string_view line, std::string_view call, const char* ends, F f) {
    for (size_t at = line.find(call); at != line.npos; at = line.find(call, at + 1)) {
        std::string_view rest = line.substr(at + call.size());
        f(std::string(rest.substr(0, rest.find_first_of(ends))));
    }
}

bool isNumber(std::string_view text) { return !text.empty() && text.find_first_not_of("-0123456789") == text.npos; }

// The numbers that constants of a file stand for, as far as it has been read.
class Constants {
public:
    void read(std::string_view line) {
        isOpen_ |= line.find("constexpr") != line.npos;
        for (size_t at = line.find(" = "); isOpen_ && at != line.npos; at = line.find(" = ", at + 1)) {
            std::string_view name = line.substr(0, at), value = line.substr(at + 3);
            value = value.substr(0, value.find_first_of(",;"));
            if (isNumber(value)) all_[std::string(name.substr(name.rfind(' ') + 1))] = value;
        }
        isOpen_ &= line.find(';') == line.npos;
    }
    std::string operator()(std::string_view word) const {
        auto known = all_.find(word);
        return known == all_.end() ? std::string(word) : known->second;
    }
    const std::map<std::string, std::string, std::less<>>& all() const { return all_; }

private:
    std::map<std::string, std::string, std::less<>> all_;
    bool isOpen_ = false;
};

}  // namespace

World::World(const std::string& project) {
    Shape shape;
    Mistakes mistakes;
    std::vector<Document> documents;
    eachFile(project, "demo/data", {".json5", ".txt"}, [&](const std::string& file, const std::string& text) {
        auto changed = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(project + "/" + file));
        time = std::max(time, std::chrono::floor<std::chrono::milliseconds>(changed.time_since_epoch()).count());
        if (file.ends_with("/words.txt")) words = text;
        else if (file.ends_with(".txt")) addTexts(file, text, texts, mistakes);
        else documents.emplace_back(file, text, mistakes);
    });
    for (const Document& document : documents) {
        addShapes(document, shape);
        addRows(document, tables, mistakes);
    }
    fields = shape.toValue();
    for (const Document& document : documents) shape.checkTables(document, tables, mistakes);
    for (const Document& document : documents) addUnplayed(document, tables, unplayed);

    // A player would see a number in place of a text that isn't there.
    eachFile(project, "src", {".cpp", ".h"}, [&](const std::string& file, const std::string& text) {
        Constants constants;
        auto check = [&](const std::string& id, int number) {
            if (isNumber(id) && !texts.contains(id))
                mistakes.add(file, number, "no file in demo/data has a text " + id);
        };
        eachLine(text, [&](std::string_view line, int number) {
            constants.read(line);
            eachCall(line, "table(\"", "\"", [&](const std::string& name) {
                if (!shape.has(name)) mistakes.add(file, number, "no file in demo/data has a table \"" + name + "\"");
            });
            for (const char* call : {"anguage(", "anguageList(", "AlertCode("})
                eachCall(line, call, ",)", [&](const std::string& id) {
                    for (std::string_view choice : split(id, ':'))
                        check(constants(trim(choice.substr(choice.rfind('?') + 1))), number);
                });
        });
        if (file.ends_with("/texts.h"))
            for (const auto& [name, id] : constants.all()) check(id, 1);
    });
    if (!mistakes.text.empty()) throw std::runtime_error(mistakes.text);
}

#include "data/World.h"

#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "data/Shape.h"

#include <chrono>
#include <filesystem>
#include <stdexcept>

namespace {

// Calls `f` for all files of the folder with one of the extensions, ordered by path. `f` gets the path relative to the
// project, and the text of the file.
template <class F>
void eachFile(const std::string& project, const char* folder, const std::vector<std::string>& extensions, F f) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(project + "/" + folder))
        if (entry.is_regular_file() && has(extensions, entry.path().extension()))
            files.push_back(entry.path().string().substr(project.size() + 1));
    std::ranges::sort(files);
    for (const std::string& file : files) f(file, readFile(project + "/" + file).value_or(""));
}

// Adds what the code reads of a table's rows, as the entry "fields" of a file declares it: a type, or an object with
// the type of each field. `rows` is the path of the rows in the shape.
void addShape(const Value& declaration, const std::string& rows, Shape& shape) {
    if (declaration.kind() == Value::Text) shape.add(rows, declaration.s());
    for (const Value::Field& field : declaration.fields()) shape.add(rows + "." + field.key.s(), field.value.s());
}

// Tables with the same fields share a declaration. Its name lists them, separated by blanks.
void addShapes(const Document& document, Shape& shape) {
    for (const Value::Field& declared : document.value["fields"].fields())
        for (std::string_view table : split(declared.name(), ' '))
            addShape(declared.value, std::string(table) + ".*", shape);
}

// Adds all values at a path. "*" in the path stands for all fields: "mall.*" is everything in the mall.
void addValues(const Value& value, std::string_view path, std::vector<Value>& found) {
    if (path.empty()) return found.push_back(value);
    size_t point = std::min(path.find('.'), path.size());
    std::string_view name = path.substr(0, point);
    std::string_view remainingPath = path.substr(std::min(point + 1, path.size()));
    for (const Value::Field& field : value.fields())
        if (name == "*" || field.key.s() == name) addValues(field.value, remainingPath, found);
}

// Tables that share a declaration are examined together: a field counts as played when it differs between their rows.
void addUnplayed(const Document& document, const Value& tables, std::vector<std::string>& found) {
    for (const Value::Field& declared : document.value["fields"].fields()) {
        Shape shape;
        addShape(declared.value, "*", shape);
        std::vector<std::string_view> names = split(declared.name(), ' ');
        std::vector<Value> tablesOfShape;
        for (std::string_view name : names) addValues(tables, name, tablesOfShape);
        shape.addUnplayed(tablesOfShape, std::string(names[0]), found);
    }
}

// Adds the rows of a file to the tables. Several files may have rows of the same table, but no two the same row.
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

// Calls `f` with each line and its number, which begins with 1.
template <class F> void eachLine(std::string_view text, F f) {
    int number = 0;
    for (std::string_view line : split(text, '\n')) {
        ++number;
        f(line, number);
    }
}

// Adds the texts of a file with lines such as "10013=The bag is full".
void addTexts(const std::string& file, const std::string& content, std::map<std::string, std::string>& texts,
              Mistakes& mistakes) {
    eachLine(content, [&](std::string_view line, int number) {
        size_t equals = line.find('=');
        if (equals == line.npos) return;
        std::string id(trim(line.substr(0, equals)));
        bool isNew = texts.emplace(id, trim(line.substr(equals + 1))).second;
        if (!isNew) mistakes.add(file, number, "text " + id + " is there twice");
    });
}

// Calls `f` with the first argument of each call in a line of code. `call` is the name of the function with its
// bracket, such as "table(", and `ends` are the characters that can follow the argument.
template <class F> void eachArgument(std::string_view line, std::string_view call, const char* ends, F f) {
    for (size_t at = line.find(call); at != line.npos; at = line.find(call, at + 1)) {
        std::string_view afterBracket = line.substr(at + call.size());
        f(std::string(afterBracket.substr(0, afterBracket.find_first_of(ends))));
    }
}

bool isNumber(std::string_view text) { return !text.empty() && text.find_first_not_of("-0123456789") == text.npos; }

// The numeric constants of a code file, by their names. They are collected line by line.
class Constants {
public:
    // A declaration may continue over several lines: "constexpr int a = 1," and "b = 2;".
    void read(std::string_view line) {
        constexpr std::string_view equals = " = ";
        if (line.find("constexpr") != line.npos) isInDeclaration_ = true;
        if (!isInDeclaration_) return;
        for (size_t at = line.find(equals); at != line.npos; at = line.find(equals, at + 1)) {
            std::string_view beforeEquals = line.substr(0, at), value = line.substr(at + equals.size());
            value = value.substr(0, value.find_first_of(",;"));
            std::string name(beforeEquals.substr(beforeEquals.rfind(' ') + 1));
            if (isNumber(value)) numbers_[name] = value;
        }
        if (line.find(';') != line.npos) isInDeclaration_ = false;
    }
    // The number of a constant. Any other word is returned as it is.
    std::string resolve(std::string_view word) const {
        auto known = numbers_.find(word);
        return known == numbers_.end() ? std::string(word) : known->second;
    }
    const std::map<std::string, std::string, std::less<>>& all() const { return numbers_; }

private:
    std::map<std::string, std::string, std::less<>> numbers_;
    bool isInDeclaration_ = false;
};

// Reads all files in demo/data: the texts and words directly into the world, the files with rows as documents.
std::vector<Document> readFiles(const std::string& project, World& world, Mistakes& mistakes) {
    std::vector<Document> documents;
    eachFile(project, "demo/data", {".json5", ".txt"}, [&](const std::string& file, const std::string& text) {
        auto changed = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(project + "/" + file));
        auto milliseconds = std::chrono::floor<std::chrono::milliseconds>(changed.time_since_epoch()).count();
        world.time = std::max(world.time, milliseconds);
        if (file.ends_with("/words.txt")) world.words = text;
        else if (file.ends_with(".txt")) addTexts(file, text, world.texts, mistakes);
        else documents.emplace_back(file, text, mistakes);
    });
    return documents;
}

// Finds tables and texts that a code file asks for, but that the demo world doesn't have. The player would see the
// number of a missing text instead of the text.
void checkCode(const std::string& file, const std::string& code, const World& world, const Shape& shape,
               Mistakes& mistakes) {
    Constants constants;
    auto checkTable = [&](const std::string& name, int line) {
        if (!shape.has(name)) mistakes.add(file, line, "no file in demo/data has a table \"" + name + "\"");
    };
    auto checkText = [&](const std::string& id, int line) {
        bool isMissing = isNumber(id) && !world.texts.contains(id);
        if (isMissing) mistakes.add(file, line, "no file in demo/data has a text " + id);
    };
    // The id of a text can be a number, a constant, or a choice such as "isOpen ? a : b".
    auto checkTexts = [&](const std::string& argument, int line) {
        for (std::string_view choice : split(argument, ':'))
            checkText(constants.resolve(trim(choice.substr(choice.rfind('?') + 1))), line);
    };
    eachLine(code, [&](std::string_view text, int line) {
        constants.read(text);
        eachArgument(text, "table(\"", "\"", [&](const std::string& name) { checkTable(name, line); });
        for (const char* call : {"anguage(", "anguageList(", "AlertCode("})  // also alertLanguage( and others
            eachArgument(text, call, ",)", [&](const std::string& argument) { checkTexts(argument, line); });
    });
    if (file.ends_with("/texts.h"))
        for (const auto& [name, id] : constants.all()) checkText(id, 1);
}

}  // namespace

World::World(const std::string& project) {
    Shape shape;
    Mistakes mistakes;
    std::vector<Document> documents = readFiles(project, *this, mistakes);
    // The checks look up ids in the tables of all files, so these are merged first.
    for (const Document& document : documents) {
        addShapes(document, shape);
        addRows(document, tables, mistakes);
    }
    fields = shape.toValue();
    for (const Document& document : documents) shape.checkTables(document, tables, mistakes);
    for (const Document& document : documents) addUnplayed(document, tables, unplayed);
    eachFile(project, "src", {".cpp", ".h"},
             [&](const std::string& file, const std::string& code) { checkCode(file, code, *this, shape, mistakes); });
    if (!mistakes.text.empty()) throw std::runtime_error(mistakes.text);
}

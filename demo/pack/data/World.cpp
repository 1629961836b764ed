#include "data/World.h"

#include "base/files.h"
#include "base/text.h"
#include "data/Shape.h"

#include <chrono>
#include <filesystem>

namespace {

using Mistakes = std::vector<std::string>;

// Paths in the project, in the order of their names.
std::vector<std::string> filesBelow(const std::string& folder, const std::vector<std::string>& kinds) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/" + folder))
        if (std::ranges::count(kinds, entry.path().extension().string()))
            files.push_back(entry.path().string().substr(sizeof SOURCE_DIR));
    std::ranges::sort(files);
    return files;
}

// "fields" of a file says what the code reads of the rows of its tables.
void addShapes(const Document& document, Shape& shape) {
    for (const Value::Field& table : document.value["fields"].fields()) {
        std::string rows = table.key.s() + ".*";
        if (table.value.kind() == Value::Text) shape.add(rows, table.value.s());
        for (const Value::Field& field : table.value.fields()) shape.add(rows + "." + field.key.s(), field.value.s());
    }
}

void addRows(const Document& document, Value& tables, Mistakes& mistakes) {
    for (const Value::Field& table : document.value.fields()) {
        if (table.name() == "fields") continue;
        Value rows = tables[table.name()];
        for (const Value::Field& row : table.value.fields()) {
            std::string path = table.key.s() + "." + row.key.s();
            if (!rows[row.name()].isNull())
                mistakes.push_back(Mistake(document.file, document.lines.at(path), path + " is there twice").what());
            rows.set(row.name(), row.value);
        }
        tables.set(table.name(), rows);
    }
}

void addTexts(const std::string& file, std::map<std::string, std::string>& texts, Mistakes& mistakes) {
    std::string all = readFile(SOURCE_DIR "/" + file).value_or("");
    int line = 0;
    for (std::string_view text : split(all, '\n')) {
        ++line;
        size_t equals = text.find('=');
        if (equals == text.npos) continue;
        std::string id(trim(text.substr(0, equals)));
        bool isNew = texts.emplace(id, trim(text.substr(equals + 1))).second;
        if (!isNew) mistakes.push_back(Mistake(file, line, "text " + id + " is there twice").what());
    }
}

// Calls `f` for what stands behind each `call` in a line.
template <class F> void eachCall(std::string_view line, std::string_view call, F f) {
    for (size_t at = line.find(call); at != line.npos; at = line.find(call, at + 1)) f(line.substr(at + call.size()));
}

// What the code asks for must be there, or a player would see a number in place of a text.
void checkCode(const Shape& shape, const std::map<std::string, std::string>& texts, Mistakes& mistakes) {
    for (const std::string& file : filesBelow("src", {".cpp", ".h"})) {
        std::string code = readFile(SOURCE_DIR "/" + file).value_or("");
        int number = 0;
        for (std::string_view line : split(code, '\n')) {
            ++number;
            eachCall(line, "table(\"", [&](std::string_view rest) {
                std::string name(rest.substr(0, rest.find('"')));
                if (!shape.has(name))
                    mistakes.push_back(Mistake(file, number, "demo/data has no table \"" + name + "\"").what());
            });
            for (const char* call : {"anguage(", "AlertCode("})
                eachCall(line, call, [&](std::string_view rest) {
                    std::string id(rest.substr(0, rest.find_first_not_of("-0123456789")));
                    if (!id.empty() && !texts.contains(id))
                        mistakes.push_back(Mistake(file, number, "demo/data has no text " + id).what());
                });
        }
    }
}

int64_t changeTime(const std::string& file) {
    auto time = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(SOURCE_DIR "/" + file));
    return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}

}  // namespace

World::World() {
    Shape shape;
    Mistakes mistakes;
    std::vector<Document> documents;
    for (const std::string& file : filesBelow("demo/data", {".json5", ".txt"})) {
        time = std::max(time, changeTime(file));
        if (file.ends_with("/words.txt")) words = readFile(SOURCE_DIR "/" + file).value_or("");
        else if (file.ends_with(".txt")) addTexts(file, texts, mistakes);
        else documents.emplace_back(file);
    }
    for (const Document& document : documents) addShapes(document, shape), addRows(document, tables, mistakes);
    for (const Document& document : documents) shape.checkTables(document, tables, mistakes);
    checkCode(shape, texts, mistakes);
    std::string all;
    for (const std::string& mistake : mistakes) all += "\n" + mistake;
    if (!all.empty()) throw std::runtime_error(all);
}

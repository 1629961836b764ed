/*
 * Converts between the bytes of an effect pack and the maps of EffectPack, with a Value tree as
 * the step between them. Reading and writing mirror each other: readTable() and writeTable() walk
 * through the rows, and a small function passed to them converts each single value. A field that
 * is added to one direction needs its counterpart in the other, under the same name.
 */
#include "engine/io/EffectPack.h"

#include "engine/io/ReadObj.h"

namespace {

// Converts the fields of an object into a map. `read` converts a single value.
template <class T, class F> std::map<std::string, T> readTable(const Value& table, F read) {
    std::map<std::string, T> rows;
    // If a name came twice, emplace() would keep the first row.
    for (const auto& field : table.fields()) rows.emplace(field.name(), read(field.value));
    return rows;
}

template <class Table, class F> Value writeTable(const Table& rows, F write) {
    Value table = Value::object();
    // The rows come from a std::map, so they are added in the order of their names.
    for (const auto& [name, row] : rows) table.set(name, write(row));
    return table;
}

std::vector<std::string> readTexts(const Value& list) {
    std::vector<std::string> texts;
    for (const Value& text : list.items()) texts.push_back(text.s());
    return texts;
}

Value writeTexts(const std::vector<std::string>& texts) { return std::vector<Value>(texts.begin(), texts.end()); }

// For tables whose rows stay as Value in both directions, such as `part` and `mesh`.
Value unchanged(const Value& value) { return value; }

}  // namespace

std::optional<EffectPack> readEffectPack(std::string_view bytes) {
    Value pack = readOBJ(bytes);
    // Only the outermost kind is checked here. The number in `ver` is taken over without a
    // comparison.
    if (pack.kind() != Value::Object) return {};
    auto readBytes = [](const Value& file) { return std::string(file.view()); };
    // A program is a list without names, so the position alone tells what a part means. The order
    // has to be the same as in writeProgram.
    auto readProgram = [](const Value& program) {
        return EffectPack::Program{.vertex = program[0].s(),
                                   .fragment = program[1].s(),
                                   .attributes = readTexts(program[2]),
                                   .vertexMap = program[3]};
    };
    return EffectPack{.ver = pack.i("ver"),
                      .eff = readTable<std::vector<std::string>>(pack["eff"], readTexts),
                      .part = readTable<Value>(pack["part"], unchanged),
                      .texture = readTable<std::string>(pack["texture"], readBytes),
                      .mesh = readTable<Value>(pack["mesh"], unchanged),
                      .shader = readTable<EffectPack::Program>(pack["shader"], readProgram)};
}

std::string writeEffectPack(const EffectPack& pack) {
    auto writeProgram = [](const EffectPack::Program& program) {
        // Index 0 is the vertex shader, 1 the fragment shader, 2 the attributes and 3 the
        // `vertexMap`.
        return Value(std::vector<Value>{Value::bytes(program.vertex), Value::bytes(program.fragment),
                                        writeTexts(program.attributes), program.vertexMap});
    };
    // Empty maps are written too, as objects without fields.
    return writeOBJ(Value::object({{"ver", pack.ver},
                                   {"eff", writeTable(pack.eff, writeTexts)},
                                   {"part", writeTable(pack.part, unchanged)},
                                   {"texture", writeTable(pack.texture, Value::bytes)},
                                   {"mesh", writeTable(pack.mesh, unchanged)},
                                   {"shader", writeTable(pack.shader, writeProgram)}}));
}

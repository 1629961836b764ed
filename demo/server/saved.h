#pragma once
#include "base/bytes.h"
#include "base/value.h"

#include <limits>
#include <map>

// Converts data of the server to rows of the file in which they are saved, and back. A row contains a number, a text,
// or a list of rows. A struct becomes the list of its fields, in their order and without their names. If it has a
// function body(), this function chooses the fields.
namespace demo {

template <class T>
concept HasBody = requires(T& t, Writer& writer) {
    t.body(writer);
};
template <class T>
concept IsMap = requires {
    typename T::mapped_type;
};
template <class T>
concept IsSequence = requires(T& t) {
    t.emplace_back();
};

template <class T> Value toRow(const T& kept);

struct RowWriter {
    template <class... T> void operator()(const T&... fields) { (row.push(toRow(fields)), ...); }
    Value row = Value::list();
};

template <class T> Value toRow(const T& kept) {
    if constexpr (std::is_enum_v<T>) return static_cast<int64_t>(kept);
    else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) return kept;
    else {
        RowWriter rows;
        if constexpr (IsMap<T>)
            for (const auto& [key, value] : kept) rows(key, value);
        else if constexpr (IsSequence<T>)
            for (const auto& item : kept) rows(item);
        else if constexpr (HasBody<T>) const_cast<T&>(kept).body(rows);  // body() only reads the fields here
        else eachField(kept, rows);
        return std::move(rows.row);
    }
}

template <class T> void fromRow(const Value& row, T& kept);

// Reads the fields of a struct from its row. If the row was saved before the struct got further fields, these keep
// their values.
struct RowReader {
    template <class... T> void operator()(T&... fields) { (next(fields), ...); }
    template <class T> void next(T& field) {
        if (at >= row.size()) return;
        fromRow(row[static_cast<int64_t>(at)], field);
        ++at;
    }
    const Value& row;
    size_t at = 0;  // the next element of the row
};

// Converts a number to the type T. A number that is too large or too small for T becomes the largest or smallest one.
template <class T> T within(double number) {
    using Limits = std::numeric_limits<T>;
    if (!(number > static_cast<double>(Limits::lowest()))) return Limits::lowest();
    return number < static_cast<double>(Limits::max()) ? static_cast<T>(number) : Limits::max();
}

template <class T> void fromRow(const Value& row, T& kept) {
    if constexpr (std::is_same_v<T, std::string>) kept = row.s();
    else if constexpr (std::is_enum_v<T>) kept = static_cast<T>(within<std::underlying_type_t<T>>(row.d()));
    else if constexpr (std::is_arithmetic_v<T>) kept = within<T>(row.d());
    else {
        RowReader reader{row};
        if constexpr (IsMap<T>) {
            kept.clear();
            while (reader.at + 1 < row.size()) {
                std::pair<typename T::key_type, typename T::mapped_type> entry{};
                reader(entry.first, entry.second);
                kept.insert(std::move(entry));
            }
        } else if constexpr (IsSequence<T>) {
            kept.clear();
            while (reader.at < row.size()) reader(kept.emplace_back());
        } else if constexpr (HasBody<T>) kept.body(reader);
        else eachField(kept, reader);
    }
}

}  // namespace demo

#include "base/value.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

// Deeper nested texts are rejected, because they could overflow the stack. Real configuration files and web replies are
// much flatter.
constexpr int mostNestedJson = 64;

// Receives the parser's events, such as "an object begins", and builds a Value from them. A function that returns false
// stops the parser. `stack` contains the objects and lists that haven't ended yet, and `keys` for each of them the name
// of the field that is being read.
class Builder : public nlohmann::json_sax<json> {
public:
    bool null() override { return put({}); }
    bool boolean(bool on) override { return put(on); }
    bool number_integer(int64_t number) override { return put(number); }
    bool number_unsigned(uint64_t number) override { return put(static_cast<double>(number)); }
    bool number_float(double number, const std::string&) override { return put(number); }
    bool string(std::string& text) override { return put(text); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return open(Value::object()); }
    bool start_array(size_t) override { return open(Value::list()); }
    bool key(std::string& name) override {
        keys.back() = name;
        return true;
    }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool parse_error(size_t, const std::string&, const json::exception&) override { return false; }

    Value result;

private:
    bool open(Value container) {
        stack.push_back(std::move(container));
        keys.emplace_back();
        return stack.size() <= mostNestedJson;
    }
    bool close() {
        Value done = std::move(stack.back());
        stack.pop_back();
        keys.pop_back();
        return put(std::move(done));
    }
    bool put(Value value) {
        if (stack.empty()) result = std::move(value);
        else if (stack.back().kind() == Value::List) stack.back().push(std::move(value));
        else stack.back().set(keys.back(), std::move(value));
        return true;
    }

    std::vector<Value> stack;
    std::vector<std::string> keys;
};

constexpr double largestWhole = 9e15;  // doubles up to here hold whole numbers exactly

nlohmann::ordered_json convert(const Value& value) {
    switch (value.kind()) {
        case Value::Null: return nullptr;
        case Value::Bool: return value.b();
        case Value::Number: {
            double number = value.d();
            bool isWhole = std::abs(number) < largestWhole && number == std::trunc(number);
            if (isWhole) return static_cast<int64_t>(number);  // otherwise 3 would be written as "3.0"
            return number;
        }
        case Value::Text:
        case Value::Bytes: return std::string(value.view());
        case Value::List: {
            auto list = nlohmann::ordered_json::array();
            for (const Value& item : value.items()) list.push_back(convert(item));
            return list;
        }
        case Value::Object: break;
    }
    auto object = nlohmann::ordered_json::object();
    for (const auto& field : value.fields()) object[std::string(field.name())] = convert(field.value);
    return object;
}

}  // namespace

std::optional<Value> parseJson(std::string_view text) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
    Builder builder;
    if (!json::sax_parse(text, &builder)) return {};
    return std::move(builder.result);
}

std::string toJson(const Value& value) {
    return convert(value).dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

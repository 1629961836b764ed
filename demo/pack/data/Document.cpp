#include "data/Document.h"

#include <charconv>
#include <stdexcept>

namespace {

// Reads the text of a JSON5 file into a document. It stops at the first mistake.
class Parser {
public:
    Parser(Document& document, const std::string& text) : document_(document), text_(text) {}

    void parse(Mistakes& mistakes) {
        try {
            document_.value = value("");
            if (next()) fail("something stands after the end");
        } catch (const std::runtime_error& error) { mistakes.add(document_.file, line_, error.what()); }
    }

private:
    [[noreturn]] static void fail(const std::string& what) { throw std::runtime_error(what); }

    // Skips blanks and comments, and returns the character that follows without passing it. 0 means the end of the
    // text.
    char next() {
        for (; position_ < text_.size(); ++position_) {
            bool isComment = text_.compare(position_, 2, "//") == 0;
            if (isComment) position_ = std::min(text_.find('\n', position_), text_.size());
            char character = text_[position_];
            bool isBlank = character == ' ' || character == '\t' || character == '\r';
            if (character == '\n') ++line_;
            else if (!isBlank) return character;
        }
        return 0;
    }
    // Passes the next character if it is `wanted`, and returns whether it was.
    bool take(char wanted) {
        if (next() != wanted) return false;
        ++position_;
        return true;
    }
    // Calls `readItem` for each item of an object or list, until the closing bracket `end`.
    template <class F> void eachItem(char end, F readItem) {
        while (!take(end)) {
            readItem();
            if (!take(',') && next() != end) fail(std::string("expected \",\" or \"") + end + "\"");
        }
    }

    // Reads a value of any type. `path` is its place in the document, such as "item.7.name".
    Value value(const std::string& path) {
        char first = next();
        document_.lines[path] = line_;
        if (take('{')) return object(path);
        if (take('[')) return list(path);
        if (first == '"') return text();
        std::string word = this->word();
        if (word == "true" || word == "false") return word == "true";
        double number = 0;
        const char* end = word.data() + word.size();
        bool isNumber = !word.empty() && std::from_chars(word.data(), end, number).ptr == end;
        if (!isNumber) fail("\"" + word + "\" is no value");
        return number;
    }
    Value object(const std::string& path) {
        Value fields = Value::object();
        eachItem('}', [&] {
            std::string name = next() == '"' ? text() : word();
            if (name.empty()) fail("expected a name");
            if (!fields[name].isNull()) fail("\"" + name + "\" is there already");
            if (!take(':')) fail("expected \":\" after \"" + name + "\"");
            fields.set(name, value(path.empty() ? name : path + "." + name));
        });
        return fields;
    }
    Value list(const std::string& path) {
        Value items = Value::list();
        eachItem(']', [&] { items.push(value(path + "." + std::to_string(items.size()))); });
        return items;
    }
    // Reads a text in quotes. A backslash keeps the next character as it is, except that \n is a new line.
    std::string text() {
        std::string text;
        ++position_;  // the opening quote
        while (text_[position_] != '"') {
            if (position_ >= text_.size() || text_[position_] == '\n') fail("a text has no end");
            bool isEscaped = text_[position_] == '\\';
            if (isEscaped) ++position_;
            char character = text_[position_];
            text += isEscaped && character == 'n' ? '\n' : character;
            ++position_;
        }
        ++position_;
        return text;
    }
    // Reads a name or value without quotes.
    std::string word() {
        size_t start = position_;
        position_ = std::min(text_.find_first_of(" \t\r\n:,{}[]\"", position_), text_.size());
        return text_.substr(start, position_ - start);
    }

    Document& document_;
    const std::string& text_;
    size_t position_ = 0;
    int line_ = 1;
};

}  // namespace

Document::Document(std::string file, const std::string& text, Mistakes& mistakes) : file(std::move(file)) {
    Parser(*this, text).parse(mistakes);
}

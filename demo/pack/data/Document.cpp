#include "data/Document.h"

#include <charconv>
#include <stdexcept>

namespace {

class Parser {
public:
    Parser(Document& to, const std::string& text) : to_(to), text_(text) {}

    void parse(Mistakes& mistakes) {
        try {
            to_.value = value("");
            if (next()) fail("something stands after the end");
        } catch (const std::runtime_error& error) { mistakes.add(to_.file, line_, error.what()); }
    }

private:
    [[noreturn]] static void fail(const std::string& what) { throw std::runtime_error(what); }

    // The next character that means something; 0 at the end.
    char next() {
        for (; at_ < text_.size(); ++at_) {
            if (text_.compare(at_, 2, "//") == 0) at_ = std::min(text_.find('\n', at_), text_.size());
            if (text_[at_] == '\n') ++line_;
            else if (text_[at_] != ' ' && text_[at_] != '\t' && text_[at_] != '\r') return text_[at_];
        }
        return 0;
    }
    bool take(char wanted) {
        if (next() != wanted) return false;
        ++at_;
        return true;
    }
    // Calls `item` for each, up to the bracket.
    template <class F> void each(char end, F item) {
        while (!take(end)) {
            item();
            if (!take(',') && next() != end) fail(std::string("expected \",\" or \"") + end + "\"");
        }
    }

    Value value(const std::string& path) {
        char first = next();
        to_.lines[path] = line_;
        if (take('{')) return object(path);
        if (take('[')) return list(path);
        if (first == '"') return text();
        std::string written = word();
        if (written == "true" || written == "false") return written == "true";
        double number = 0;
        auto end = std::from_chars(written.data(), written.data() + written.size(), number).ptr;
        if (written.empty() || end != written.data() + written.size()) fail("\"" + written + "\" is no value");
        return number;
    }
    Value object(const std::string& path) {
        Value all = Value::object();
        each('}', [&] {
            std::string name = next() == '"' ? text() : word();
            if (name.empty()) fail("expected a name");
            if (!all[name].isNull()) fail("\"" + name + "\" is there already");
            if (!take(':')) fail("expected \":\" after \"" + name + "\"");
            all.set(name, value(path.empty() ? name : path + "." + name));
        });
        return all;
    }
    Value list(const std::string& path) {
        Value all = Value::list();
        each(']', [&] { all.push(value(path + "." + std::to_string(all.size()))); });
        return all;
    }
    std::string text() {
        std::string text;
        while (text_[++at_] != '"') {
            if (at_ >= text_.size() || text_[at_] == '\n') fail("a text has no end");
            if (text_[at_] != '\\') text += text_[at_];
            else text += text_[++at_] == 'n' ? '\n' : text_[at_];
        }
        ++at_;
        return text;
    }
    std::string word() {
        size_t from = at_;
        at_ = std::min(text_.find_first_of(" \t\r\n:,{}[]\"", at_), text_.size());
        return text_.substr(from, at_ - from);
    }

    Document& to_;
    const std::string& text_;
    size_t at_ = 0;
    int line_ = 1;
};

}  // namespace

Document::Document(std::string file, const std::string& text, Mistakes& mistakes) : file(std::move(file)) {
    Parser(*this, text).parse(mistakes);
}

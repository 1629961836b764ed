// Finds statements with more than one effect, such as `a.show(), b.hide();`. The sources are read as text, and must be
// formatted by clang-format: its spaces tell the "<" of a template from a comparison, and a call from a plain "(".
#include "base/files.h"
#include "base/lists.h"
#include "clone.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

namespace {

// A statement that should be divided, and how.
struct Fault {
    int line;
    std::string advice;
};

// The code between two brackets, from the last semicolon on; the outermost one is the file. An inner pair of brackets
// is shortened to "()", to "(=)" if something is assigned between them, or to "(,)" if there is a comma. String
// literals are shortened to a quote, and comments are left out.
struct Section {
    char bracket;
    std::string text;
    std::vector<int> lines;  // the line of each character of `text`

    void add(char character, int line) {
        if (character == '\n') character = ' ';
        if (character == ' ' && (text.empty() || text.back() == ' ')) return;
        text += character;
        lines.push_back(line);
    }
    bool has(std::string_view part) const { return text.find(part) != text.npos; }
};

// A kind of dense statement. `advice` says how to write it instead.
struct DenseShape {
    std::string_view part;  // a text without this part can't match `shape`, which takes much longer to try
    std::regex shape;
    const char* advice;
};

// Parts of statements as regular expressions, from which the patterns for dense statements are built.
const std::string aName = R"([^\s,;=]+)";
const std::string aStart = R"((?:^|[)}] |\b(?:else|do|return|case \S+:|default:) ))";
const std::string aCall = aName + R"(\(\S?\))", aStep = aName + R"((?:\+\+|--)|(?:\+\+|--))" + aName;
const std::string assigned = R"( (?:[-+*/%&|^]|<<|>>)?= )";
const std::string compared = R"((?:[=!<>]=|[<>]) )";

constexpr const char* splitIt = "a comma between effects: give each a statement of its own";
// Whole statements that begin with a call, a step such as `++i` or an assignment, and go on behind a comma.
const DenseShape inStatements[] = {
    {", ", std::regex(aStart + "(?:" + aCall + "|" + aStep + "|" + aName + assigned + R"((?:[^,]|,\))*),(?= ))"),
     splitIt},
};
const DenseShape everywhere[] = {
    {"(,)", std::regex(R"((?:^|[ (!])\(,\)(?!\.\.\.))"), splitIt},
    {"=", std::regex(R"([\w)\]]\[=\]|\(=\)(?!, \.\.\.))"),
     "an assignment in a condition, an index or an argument: give it a statement of its own"},
    {"std::exchange", std::regex(R"(std::exchange\(\S?\) )" + compared + "| " + compared + R"(std::exchange\()"),
     "a comparison with the result of std::exchange: compare first, and assign in the next statement"},
};

// Reads the text of a source file and collects its dense statements.
class SourceReader {
public:
    explicit SourceReader(const std::string& code) : code_(code) {
        while (at_ < code_.size()) read();
    }
    std::vector<Fault> faults;

private:
    // Reads the next character, or a whole comment or literal.
    void read() {
        char character = code_[at_];
        if (comes("//")) return skip("\n");
        if (comes("/*")) return skip("*/");
        if (comes("R\"")) {  // a raw string, such as R"end(text)end"
            std::string delimiter = code_.substr(at_ + 2, code_.find('(', at_) - at_ - 2);
            return skip(")" + delimiter + "\"");
        }
        bool isInNumber = at_ && std::isdigit(static_cast<unsigned char>(code_[at_ - 1]));  // as in 1'000
        if (character == '"' || (character == '\'' && !isInNumber)) return skipText();

        if (opens(character)) sections_.push_back({character, {}, {}});
        else if (closes(character)) close();
        else inner().add(character, line_);
        if (character == ';' && inner().bracket == '{') endStatement();
        line_ += character == '\n';
        ++at_;
    }
    // Whether the text goes on with `sign`.
    bool comes(std::string_view sign) const { return code_.compare(at_, sign.size(), sign) == 0; }
    // Skips a comment or a raw string, up to the end of `end`.
    void skip(const std::string& end) {
        size_t behind = std::min(code_.find(end, at_ + 2), code_.size() - end.size()) + end.size();
        line_ += static_cast<int>(std::count(code_.begin() + at_, code_.begin() + behind, '\n'));
        at_ = behind;
    }
    // Skips a string or character literal. Only a quote is left of it.
    void skipText() {
        char quote = code_[at_];
        for (++at_; code_[at_] != quote; ++at_) at_ += code_[at_] == '\\';
        ++at_;
        inner().add('"', line_);
    }

    Section& inner() { return sections_.back(); }
    // A "<" without a space before it begins the arguments of a template.
    bool opens(char character) {
        const std::string& before = inner().text;
        if (character != '<') return has(std::string_view("([{"), character);
        if (before.empty() || before.ends_with("operator")) return false;
        return before.ends_with("template ") || std::isalnum(static_cast<unsigned char>(before.back()));
    }
    bool closes(char character) {
        return character == '>' ? inner().bracket == '<' : has(std::string_view(")]}"), character);
    }
    // Ends the innermost section, and adds its short form to the one around it.
    void close() {
        static const std::regex assignment(R"((?:^|[,;?:] |&& |\|\| |!))" + aName + assigned);
        check(everywhere);
        Section closed = std::move(inner());
        sections_.pop_back();
        bool isLoop = inner().text.ends_with("for "), isPlain = closed.bracket == '(' && !isLoop;
        inner().add(closed.bracket, line_);
        if ((isPlain || closed.bracket == '[') && closed.has("= ") && std::regex_search(closed.text, assignment))
            inner().add('=', line_);
        else if (isPlain && closed.has(", ") && !closed.has("...")) inner().add(',', line_);
        inner().add(code_[at_], line_);
    }
    void endStatement() {
        check(everywhere);
        check(inStatements);
        inner() = {'{', {}, {}};
    }
    void check(std::span<const DenseShape> shapes) {
        std::smatch found;
        for (const DenseShape& dense : shapes)
            if (inner().has(dense.part) && std::regex_search(inner().text, found, dense.shape))
                faults.push_back({inner().lines[found.position() + found.length() - 1], dense.advice});
    }

    const std::string& code_;
    size_t at_ = 0;
    int line_ = 1;
    std::vector<Section> sections_{{'{', {}, {}}};
};

}  // namespace

// The statements of the first list must be found, those of the second one not.
TEST(Statements, WithSeveralEffectsAreFound) {
    for (const char* dense : {
             "a.show(), b.hide();",
             "if (on) ++a, b = 2;",
             "case Kind::Two: a = {}, b(); break;",
             "f([&] { return g<A, B>(1, 2), true; });",
             "const bool isKnown = (enter(a), true);",
             "if ((a = f(1, 2))) g();",
             "while (a && (at = text.find(b)) != text.npos) g();",
             "list[last = 2].show();",
             "f(1, sum += 2);",
             "if (std::exchange(a, b) != b) g();",
         })
        EXPECT_EQ(SourceReader(dense).faults.size(), 1) << dense;
    for (const char* plain : {
             "int a = f(), *b = g(1, 2);",
             "std::map<int, A> a = f(1, 2), b;",
             "Row() : a(1), b{2} { f(); }",
             "void f(int a = 1, const B& b = {}); enum C { D, E = 2 };",
             "for (int i = 0, n = f(); i < n; ++i, ++at) g(a, b);",
             "if (auto a = f(); a == b || a <= c) g({.d = 1, .e = 2});",
             "list.each([sum = 0](int a) mutable { sum += a; });",
             "((sum += numbers), ...);",
             "auto old = std::exchange(a, b); out << std::exchange(c, d) << e;",
             "// a(), b();\nf(\"a(), b();\", 'c', R\"(a(), b();)\", 1'000);",
         })
        EXPECT_TRUE(SourceReader(plain).faults.empty()) << plain;
}

TEST(Statements, HaveOneEffect) {
    for (const char* folder : {"src", "demo", "tests", "benchmarks", "tools"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(inSources(folder))) {
            if (!has(std::array{".h", ".cpp"}, entry.path().extension())) continue;
            std::string code = *readFile(entry.path().string());
            for (const Fault& fault : SourceReader(code).faults)
                ADD_FAILURE_AT(entry.path().c_str(), fault.line) << fault.advice;
        }
}

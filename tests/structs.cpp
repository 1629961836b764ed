#include "structs.h"

#include "base/files.h"
#include "base/text.h"

#include <regex>

std::multimap<std::string, Declared> structs;
std::map<std::string, std::set<std::string>> states;

namespace {

// Replaces all parts of the text that match the pattern, or removes them.
std::string replaced(const std::string& text, const char* pattern, const char* instead = "") {
    return std::regex_replace(text, std::regex(pattern), instead);
}
std::string trimmed(std::string_view text) { return std::string(trim(text)); }

// The place of the brace that closes the one at `open`.
size_t endOf(const std::string& text, size_t open) {
    int depth = 0;
    for (size_t at = open; at < text.size(); ++at)
        if (text[at] == '{') ++depth;
        else if (text[at] == '}' && !--depth) return at;
    return text.size();
}

// The text without the contents of its inner braces.
std::string outermost(const std::string& body) {
    std::string text;
    for (size_t at = 0; at < body.size(); ++at) {
        text += body[at];
        if (body[at] == '{') {
            at = endOf(body, at);
            text += '}';
        }
    }
    return text;
}

// Splits a list at its commas, but not at those inside of "<>" and "()".
std::vector<std::string> splitList(const std::string& text) {
    std::vector<std::string> parts(1);
    int depth = 0;
    for (char c : text) {
        depth += (c == '<' || c == '(') - (c == '>' || c == ')');
        if (c == ',' && !depth) parts.emplace_back();
        else parts.back() += c;
    }
    for (std::string& part : parts) part = trimmed(part);
    return parts;
}

// The names of the variables that are declared in a text, in their order. Their types are added to `types`.
std::vector<std::string> declaredIn(const std::string& text, std::map<std::string, std::string>& types) {
    static const std::regex field("(.*[^\\w])(\\w+)"),
        noVariable("^(struct|class|enum|using|static|friend|template)\\b|\\boperator\\b");
    std::vector<std::string> names;
    for (std::string_view line : split(text, ';')) {
        std::string statement = trimmed(line), type;
        bool isFunction = statement.substr(0, statement.find('=')).find('(') != statement.npos;
        if (isFunction || std::regex_search(statement, noVariable)) continue;
        for (const std::string& part : splitList(statement)) {
            std::string name = trimmed(part.substr(0, part.find('=')));
            if (std::smatch found; type.empty() && std::regex_match(name, found, field)) {
                type = found[1];
                name = found[2];
            }
            if (!name.empty() && types.emplace(name, type).second) names.push_back(name);
        }
    }
    return names;
}

// Reads the fields of a struct from the text between its braces. If a function "body(Stream& s)" or "rows(S& s)" lists
// the saved fields by calling `s(...)`, only those count.
void readFields(Declared& declared, const std::string& body) {
    // Bodies of functions are replaced by a semicolon. Labels such as "public:" and initial values in braces are
    // removed.
    std::string text = replaced(outermost(body), "\\)[^;{}]*\\{\\}", ");");
    text = replaced(replaced(text, "\\b(public|private):"), "\\{\\}");
    declared.fields = declaredIn(text, declared.types);

    // The functions that save the struct, and the calls in them that name the fields.
    static const std::regex savingFunction("void \\w+\\((?:S|Stream)& s\\)"), call("\\bs\\(([^()]*)\\)");
    std::vector<std::string> saved;
    for (std::sregex_iterator at(body.begin(), body.end(), savingFunction), end; at != end; ++at) {
        size_t open = body.find('{', static_cast<size_t>(at->position()));
        std::string rows = body.substr(open + 1, endOf(body, open) - open - 1);
        declaredIn(rows, declared.types);  // variables for values that are read, but no longer used
        for (std::sregex_iterator row(rows.begin(), rows.end(), call); row != end; ++row)
            for (const std::string& name : splitList((*row)[1])) saved.push_back(name);
    }
    if (!saved.empty()) declared.fields = saved;
}

// Removes the lines "using Name = Type;", and writes the type wherever such a name was used.
std::string withoutAliases(std::string text) {
    static const std::regex alias("\\nusing (\\w+) = ([^;]+);");
    for (std::smatch found; std::regex_search(text, found, alias);) {
        std::string name = "\\b" + found.str(1) + "\\b", type = found[2];
        text.erase(static_cast<size_t>(found.position()), found.str().size());
        text = replaced(text, name.c_str(), type.c_str());
    }
    return text;
}

}  // namespace

// Finds the structs of a source file with regular expressions, after removing its comments.
void readStructs(const std::filesystem::path& file) {
    // The name and the bases of a struct, and the name under which a struct is saved.
    static const std::regex head("\\b(?:struct|class) (\\w+)((?: : [^;{}()]*)?) \\{");
    static const std::regex savedName("char\\* saved = \"([^\"]*)\"");
    std::string text = withoutAliases(replaced(*readFile(file.string()), "//[^\\n]*"));
    for (std::sregex_iterator at(text.begin(), text.end(), head), end; at != end; ++at) {
        size_t open = static_cast<size_t>(at->position() + at->length() - 1);
        std::string body = text.substr(open + 1, endOf(text, open) - open - 1), ownText = outermost(body);
        Declared declared{file.string(), (*at)[2], "", {}, {}};
        if (std::smatch found; std::regex_search(ownText, found, savedName)) declared.state = found[1];
        readFields(declared, body);
        structs.emplace((*at)[1], declared);
    }
    for (std::sregex_iterator at(text.begin(), text.end(), savedName), end; at != end; ++at)
        states[(*at)[1]].insert(file.string());
}

#include "structs.h"

#include "base/files.h"
#include "base/text.h"

#include <regex>

std::multimap<std::string, Declared> structs;
std::map<std::string, std::set<std::string>> states;

namespace {

std::string without(const std::string& text, const char* pattern, const char* instead = "") {
    return std::regex_replace(text, std::regex(pattern), instead);
}
std::string trimmed(std::string_view text) { return std::string(trim(text)); }

size_t endOf(const std::string& text, size_t open) {
    int depth = 0;
    for (size_t at = open; at < text.size(); ++at)
        if (text[at] == '{') ++depth;
        else if (text[at] == '}' && !--depth) return at;
    return text.size();
}

// Without what stands in inner braces.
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

std::vector<std::string> listed(const std::string& text) {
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

// What is declared in a text, in its order, and the types of that.
std::vector<std::string> declaredIn(const std::string& text, std::map<std::string, std::string>& types) {
    static const std::regex field("(.*[^\\w])(\\w+)"),
        other("^(struct|class|enum|using|static|friend|template)\\b|\\boperator\\b");
    std::vector<std::string> names;
    for (std::string_view line : split(text, ';')) {
        std::string statement = trimmed(line), type;
        if (std::regex_search(statement, other) || statement.substr(0, statement.find('=')).find('(') != statement.npos)
            continue;
        for (const std::string& part : listed(statement)) {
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

void readFields(Declared& one, const std::string& body) {
    std::string text = without(outermost(body), "\\)[^;{}]*\\{\\}", ");");
    one.fields = declaredIn(without(without(text, "\\b(public|private):"), "\\{\\}"), one.types);
    static const std::regex own("void \\w+\\((?:S|Stream)& s\\)"), call("\\bs\\(([^()]*)\\)");
    std::vector<std::string> named;
    for (std::sregex_iterator at(body.begin(), body.end(), own), end; at != end; ++at) {
        size_t open = body.find('{', static_cast<size_t>(at->position()));
        std::string rows = body.substr(open + 1, endOf(body, open) - open - 1);
        declaredIn(rows, one.types);  // places of what is no longer kept
        for (std::sregex_iterator row(rows.begin(), rows.end(), call); row != end; ++row)
            for (const std::string& name : listed((*row)[1])) named.push_back(name);
    }
    if (!named.empty()) one.fields = named;
}

}  // namespace

void readStructs(const std::filesystem::path& file) {
    static const std::regex head("\\b(?:struct|class) (\\w+)((?: : [^;{}()]*)?) \\{"),
        alias("\\nusing (\\w+) = ([^;]+);"), kept("char\\* saved = \"([^\"]*)\"");
    std::string text = without(*readFile(file.string()), "//[^\\n]*");
    for (std::smatch found; std::regex_search(text, found, alias);) {
        std::string name = "\\b" + found.str(1) + "\\b", type = found[2];
        text =
            without(text.erase(static_cast<size_t>(found.position()), found.str().size()), name.c_str(), type.c_str());
    }
    for (std::sregex_iterator at(text.begin(), text.end(), head), end; at != end; ++at) {
        size_t open = static_cast<size_t>(at->position() + at->length() - 1);
        std::string body = text.substr(open + 1, endOf(text, open) - open - 1), own = outermost(body);
        Declared one{file.string(), (*at)[2], "", {}, {}};
        if (std::smatch found; std::regex_search(own, found, kept)) one.state = found[1];
        readFields(one, body);
        structs.emplace((*at)[1], one);
    }
    for (std::sregex_iterator at(text.begin(), text.end(), kept), end; at != end; ++at)
        states[(*at)[1]].insert(file.string());
}

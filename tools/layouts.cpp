// layouts SOURCES OUT: writes for each layout document NAME.xml a header NAMEUI.h with a class that has a typed member
// for each part the document names. The member is called like the part's `var`, or by its English name where the part
// has an `as`. SOURCES lists the documents, and the headers in which their classes stand. A header that wouldn't change
// stays untouched, so that only the users of a changed document are built again.
#include <pugixml.hpp>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

namespace {

struct Part {
    std::string name, var, kind;  // `name` is the member's, `var` the one that scripts know
};
struct Layout {
    std::string name, base;
    std::vector<Part> parts;
    std::set<std::string> own;  // classes that the document puts in a place
};

using Complain = std::function<void(ptrdiff_t offset, const std::string& message)>;

std::map<std::string, std::string> headers;  // class: its header

std::string readText(const fs::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

bool isIdentifier(const std::string& name) {
    auto inside = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    return !name.empty() && !std::isdigit(static_cast<unsigned char>(name[0])) && std::ranges::all_of(name, inside);
}

// The class behind an element. One that only its own .cpp knows is made by name, and is a View for everybody else.
std::string classOf(const pugi::xml_node& element, Layout& layout) {
    std::string runtime = element.attribute("runtime").value();
    std::string name = runtime.empty() ? element.name() : runtime;
    if (!headers.contains(name)) return runtime.empty() ? throw std::runtime_error("no component " + name) : "View";
    if (!runtime.empty()) layout.own.insert(name);
    return name;
}

// The name of the part's member. An `as` has two words at least: a single one could be a keyword of C++, or hide a
// function of the window such as `close`.
std::string memberName(const pugi::xml_node& element) {
    static const std::regex words("[a-z][a-z0-9]*([A-Z][a-z0-9]*)+");
    if (!element.attribute("as")) return element.attribute("var").value();
    std::string name = element.attribute("as").value();
    if (!std::regex_match(name, words))
        throw std::runtime_error("as=\"" + name + "\" must say what the part is and its kind, like \"acceptButton\"");
    return name;
}

void addPart(const pugi::xml_node& element, const std::string& kind, Layout& layout) {
    Part part{memberName(element), element.attribute("var").value(), kind};
    if (!isIdentifier(part.var)) throw std::runtime_error("\"" + part.var + "\" can't name a part");
    for (const Part& other : layout.parts) {
        if (other.var == part.var) throw std::runtime_error("two parts are called " + part.var);
        if (other.name == part.name)
            throw std::runtime_error(other.var + " and " + part.var + " are both called " + part.name);
    }
    layout.parts.push_back(part);
}

// What stands in a list's cell is made for each row: it belongs to the row and isn't a part of the screen.
void collect(const pugi::xml_node& parent, bool inCell, Layout& layout, const Complain& complain) {
    for (const pugi::xml_node& element : parent.children()) {
        if (element.type() != pugi::node_element) continue;
        bool isCell = inCell || element.attribute("name").value() == std::string("render");
        try {
            std::string kind = classOf(element, layout);
            if (element.attribute("var") && !isCell) addPart(element, kind, layout);
            else if (element.attribute("as"))
                throw std::runtime_error("an as needs a var beside it, and has no use in a list's cell");
        } catch (const std::exception& error) { complain(element.offset_debug(), error.what()); }
        collect(element, isCell, layout, complain);
    }
}

// img_1 to img_6 are also the array img_. Numbers with a gap make none, because img_[3] would be another than img_3;
// name1 and name2 make none either, as each component has a name of its own.
std::map<std::string, std::map<int, Part>> numbered(const Layout& layout) {
    std::map<std::string, std::map<int, Part>> runs;
    for (const Part& part : layout.parts) {
        size_t digits = part.name.find_last_not_of("0123456789") + 1;
        if (digits == part.name.size() || part.name.size() - digits > 8) continue;
        runs[part.name.substr(0, digits)][std::stoi(part.name.substr(digits))] = part;
    }
    std::erase_if(runs, [&](const auto& run) {
        const auto& [stem, parts] = run;
        auto other = [&](const auto& at) { return at.second.kind != parts.begin()->second.kind; };
        bool gap = parts.rbegin()->first - parts.begin()->first + 1 != static_cast<int>(parts.size());
        return stem == "name" || parts.size() < 2 || gap || std::ranges::any_of(parts, other) ||
               std::ranges::count(layout.parts, stem, &Part::name);
    });
    return runs;
}

std::set<std::string> includes(const Layout& layout) {
    std::set<std::string> all = {headers[layout.base]};
    for (const Part& part : layout.parts) all.insert(headers[part.kind]);
    for (const std::string& kind : layout.own) all.insert(headers[kind]);
    if (headers.contains("screen")) all.insert(headers["screen"]);  // what every screen uses
    return all;
}

std::string header(const Layout& layout) {
    auto runs = numbered(layout);
    std::ostringstream out;
    out << "#pragma once\n";
    for (const std::string& include : includes(layout)) out << "#include \"" << include << "\"\n";
    if (!runs.empty()) out << "\n#include <array>\n";
    // Screens that differ in their looks alone have a document each, and one class.
    out << "\nclass " << layout.name << "UI : public " << layout.base << " {\npublic:\n    explicit " << layout.name
        << "UI(std::string_view document = \"" << layout.name << "\") : " << layout.base << "(document, {";
    for (const char* between = ""; const std::string& kind : layout.own)
        out << std::exchange(between, ", ") << "classOf<" << kind << ">";
    out << "}) {}\n\n";
    for (const Part& part : layout.parts)
        out << "    " << part.kind << "& " << part.name << " = View::part(\"" << part.var << "\");\n";
    for (const auto& [stem, parts] : runs) {
        out << "    std::array<" << parts.begin()->second.kind << "*, " << parts.size() << "> " << stem << "{";
        for (const char* between = ""; const auto& [number, part] : parts)
            out << std::exchange(between, ", ") << "&" << part.name;
        out << "};\n";
    }
    out << "};\n";
    return out.str();
}

void write(const fs::path& target, const std::string& text) {
    if (!fs::exists(target) || readText(target) != text) std::ofstream(target) << text;
}

Layout read(const pugi::xml_node& root, const std::string& name, const Complain& complain) {
    Layout layout{name, root.name(), {}, {}};
    if (layout.base != "View" && layout.base != "Dialog")
        complain(root.offset_debug(), "the outermost element is a View or a Dialog");
    collect(root, false, layout, complain);
    return layout;
}

// False after a complaint that names the file and the line.
bool convert(const fs::path& file, const fs::path& out) {
    std::string text = readText(file);
    bool sound = true;
    Complain complain = [&](ptrdiff_t offset, const std::string& message) {
        auto line = 1 + std::count(text.begin(), text.begin() + std::max<ptrdiff_t>(offset, 0), '\n');
        std::cerr << file.string() << ":" << line << ": " << message << "\n";
        sound = false;
    };
    pugi::xml_document document;
    if (auto result = document.load_buffer(text.data(), text.size()); !result)
        complain(result.offset, result.description());
    else if (Layout layout = read(document.document_element(), file.stem(), complain); sound)
        write(out / (layout.name + "UI.h"), header(layout));
    return sound;
}

}  // namespace

int main(int, char** argv) {
    std::ifstream sources(argv[1]);
    std::vector<fs::path> documents;
    bool sound = true;
    for (std::string line; std::getline(sources, line);) {
        std::string name = fs::path(line).stem();
        if (line.ends_with(".h")) headers[name] = line;
        else if (headers.emplace(name + "UI", name + "UI.h").second) documents.emplace_back(line);
        else std::cerr << line << ": another layout has this name\n", sound = false;
    }
    for (const fs::path& document : documents) sound &= convert(document, argv[2]);
    return !sound;
}

// "make_layouts SOURCES FOLDER" writes a header NAMEUI.h for each layout NAME.xml. It has a class with a typed member
// for each part that the layout names. The member has the name in the part's attribute `as`, or else in `var`. SOURCES
// is a file that lists the layouts, and the headers of the components. A header whose content stays the same isn't
// written, so that only the users of a changed layout are compiled again.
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
    std::string name;  // of the member in C++
    std::string var;   // the name by which scripts know the part
    std::string kind;  // its class
};
struct Layout {
    std::string name, base;  // `base` is the class of the outermost element
    std::vector<Part> parts;
    std::set<std::string> customClasses;  // classes that the layout uses by their attribute `runtime`
};

// Reports a mistake at this offset in the layout.
using Complain = std::function<void(ptrdiff_t offset, const std::string& message)>;

std::map<std::string, std::string> headers;  // the header of each class

std::string readText(const fs::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

bool isIdentifier(const std::string& name) {
    auto isAllowed = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    bool beginsWithDigit = !name.empty() && std::isdigit(static_cast<unsigned char>(name[0]));
    return !name.empty() && !beginsWithDigit && std::ranges::all_of(name, isAllowed);
}

// The class of an element: its attribute `runtime`, or else its name. A `runtime` class without a header is known only
// to its own .cpp file. It can still be created by its name, and the generated member has the type View.
std::string classOf(const pugi::xml_node& element, Layout& layout) {
    std::string runtime = element.attribute("runtime").value();
    if (runtime.empty()) {
        std::string name = element.name();
        if (!headers.contains(name)) throw std::runtime_error("no component " + name);
        return name;
    }
    if (!headers.contains(runtime)) return "View";
    layout.customClasses.insert(runtime);
    return runtime;
}

// The name of the part's member. An `as` must consist of at least two words, because a single word could be a keyword
// of C++, or hide a function of the window such as `close`.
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

// Adds the parts of all elements below `parent`. Elements in the cell of a list are created for each row. They belong
// to the row, so they don't become members.
void collect(const pugi::xml_node& parent, bool isInCell, Layout& layout, const Complain& complain) {
    for (const pugi::xml_node& element : parent.children()) {
        if (element.type() != pugi::node_element) continue;
        bool isCell = isInCell || element.attribute("name").value() == std::string("render");
        bool isPart = element.attribute("var") && !isCell;
        try {
            std::string kind = classOf(element, layout);
            if (isPart) addPart(element, kind, layout);
            else if (element.attribute("as"))
                throw std::runtime_error("an as needs a var beside it, and has no use in a list's cell");
        } catch (const std::exception& error) { complain(element.offset_debug(), error.what()); }
        collect(element, isCell, layout, complain);
    }
}

using Numbered = std::map<int, Part>;  // parts by the number at the end of their names

// Whether these parts also become an array: numbers without a gap, so that the index can be computed from the number,
// the same class, and a name that no other part has. `name1` and `name2` stay single, because each component already
// has a `name`.
bool isArray(const std::string& stem, const Numbered& parts, const Layout& layout) {
    int firstNumber = parts.begin()->first, lastNumber = parts.rbegin()->first;
    const std::string& kind = parts.begin()->second.kind;
    bool hasGap = lastNumber - firstNumber + 1 != static_cast<int>(parts.size());
    bool isMixed = std::ranges::any_of(parts, [&](const auto& entry) { return entry.second.kind != kind; });
    bool isNameTaken = stem == "name" || std::ranges::count(layout.parts, stem, &Part::name);
    return parts.size() >= 2 && !hasGap && !isMixed && !isNameTaken;
}

// The arrays of a layout by their names: the parts img_1 to img_6 are also the array img_.
std::map<std::string, Numbered> arraysOf(const Layout& layout) {
    constexpr size_t mostDigits = 8;  // larger numbers are ids
    std::map<std::string, Numbered> arrays;
    for (const Part& part : layout.parts) {
        size_t stemLength = part.name.find_last_not_of("0123456789") + 1, digits = part.name.size() - stemLength;
        if (digits == 0 || digits > mostDigits) continue;
        arrays[part.name.substr(0, stemLength)][std::stoi(part.name.substr(stemLength))] = part;
    }
    std::erase_if(arrays, [&](const auto& entry) { return !isArray(entry.first, entry.second, layout); });
    return arrays;
}

std::set<std::string> includes(const Layout& layout) {
    std::set<std::string> needed = {headers[layout.base]};
    for (const Part& part : layout.parts) needed.insert(headers[part.kind]);
    for (const std::string& name : layout.customClasses) needed.insert(headers[name]);
    if (headers.contains("screen")) needed.insert(headers["screen"]);  // all windows use it
    return needed;
}

template <class List, class F> std::string joined(const List& list, F textOf) {
    std::string text;
    for (const auto& item : list) text += (text.empty() ? "" : ", ") + textOf(item);
    return text;
}

// The content of the generated header.
std::string header(const Layout& layout) {
    auto arrays = arraysOf(layout);
    std::ostringstream out;
    out << "#pragma once\n";
    for (const std::string& include : includes(layout)) out << "#include \"" << include << "\"\n";
    if (!arrays.empty()) out << "\n#include <array>\n";
    // The constructor takes the name of the layout, because several layouts that only look different can share a class.
    out << "\nclass " << layout.name << "UI : public " << layout.base << " {\npublic:\n    explicit " << layout.name
        << "UI(std::string_view document = \"" << layout.name << "\") : " << layout.base << "(document, {"
        << joined(layout.customClasses, [](const std::string& name) { return "classOf<" + name + ">"; }) << "}) {}\n\n";
    for (const Part& part : layout.parts)
        out << "    " << part.kind << "& " << part.name << " = View::part(\"" << part.var << "\");\n";
    for (const auto& [name, parts] : arrays)
        out << "    std::array<" << parts.begin()->second.kind << "*, " << parts.size() << "> " << name << "{"
            << joined(parts, [](const auto& entry) { return "&" + entry.second.name; }) << "};\n";
    out << "};\n";
    return out.str();
}

void writeIfChanged(const fs::path& target, const std::string& text) {
    if (!fs::exists(target) || readText(target) != text) std::ofstream(target) << text;
}

Layout read(const pugi::xml_node& root, const std::string& name, const Complain& complain) {
    Layout layout{name, root.name(), {}, {}};
    if (layout.base != "View" && layout.base != "Dialog")
        complain(root.offset_debug(), "the outermost element is a View or a Dialog");
    collect(root, false, layout, complain);
    return layout;
}

// Writes the header of a layout. After a mistake it prints the file, the line and the mistake, and returns false.
bool convert(const fs::path& file, const fs::path& out) {
    std::string text = readText(file);
    bool isCorrect = true;
    Complain complain = [&](ptrdiff_t offset, const std::string& message) {
        auto line = 1 + std::count(text.begin(), text.begin() + std::max<ptrdiff_t>(offset, 0), '\n');
        std::cerr << file.string() << ":" << line << ": " << message << "\n";
        isCorrect = false;
    };
    pugi::xml_document document;
    auto result = document.load_buffer(text.data(), text.size());
    if (!result) {
        complain(result.offset, result.description());
        return false;
    }
    Layout layout = read(document.document_element(), file.stem(), complain);
    if (isCorrect) writeIfChanged(out / (layout.name + "UI.h"), header(layout));
    return isCorrect;
}

}  // namespace

int main(int, char** argv) {
    std::ifstream sources(argv[1]);
    std::vector<fs::path> documents;
    bool areAllCorrect = true;
    for (std::string line; std::getline(sources, line);) {
        std::string name = fs::path(line).stem();
        if (line.ends_with(".h")) {
            headers[name] = line;
            continue;
        }
        bool isNew = headers.emplace(name + "UI", name + "UI.h").second;
        if (isNew) {
            documents.emplace_back(line);
        } else {
            std::cerr << line << ": another layout has this name\n";
            areAllCorrect = false;
        }
    }
    for (const fs::path& document : documents)
        if (!convert(document, argv[2])) areAllCorrect = false;
    return areAllCorrect ? 0 : 1;
}

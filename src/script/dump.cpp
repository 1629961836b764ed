/*
 * Turns a syntax tree into text in two forms, an indented listing of nodes and a rough imitation
 * of the source. Both forms of a whole class share one frame of package, imports and class, into
 * which each member is printed by a recursive walk over its child nodes. Node names come from a
 * table indexed by the type's number, so its order and its empty entries must match GNodeType.
 */
#include "script/dump.h"

#include "script/GenTree.h"

namespace {

// The names of the node types by their numbers.
constexpr std::string_view names[] = {
    "FunDecl",   "VarDecl",   "Params",       "MOP",       "LOP",       "COP",     "Stms",  "AssignStm", "IfElseStm",
    "WhileStm",  "ForStm",    "ReturnStm",    "FunCall",   "VarID",     "ConstID", "EXPS",  "",          "newClass",
    "ERROR",     "importStm", "CLASS",        "",          "LOPNot",    "Nagtive", "IDENT", "ForInStm",  "newArray",
    "newObject", "Index",     "SWITCH",       "CASE",      "DEFAULT",   "TRY",     "CATCH", "FINALLY",   "BREAK",
    "CONTINUE",  "ELSEIF",    "PREINCREMENT", "INCREMENT", "ForEACHStm"};

std::string_view kindOf(const GNode& node) { return getName(static_cast<int>(node.nodeType)); }

bool isDeclaration(const GNode& node) {
    return node.nodeType == GNodeType::VarDecl || node.nodeType == GNodeType::FunDecl;
}

// A constant is printed from its value, other nodes from their word.
std::string wordOf(const GNode& node) { return node.nodeType == GNodeType::ConstID ? node.value.text() : node.word; }

// `text` prints one member. Fields come before methods, whatever their order in the script.
template <class F> std::string classText(const GenTree& tree, F text) {
    std::string all = "package" + tree.Package + "{\r";
    for (const std::string& name : tree.imports) all += "import " + name + ";\r";
    all += "class " + tree.name + "{\r";
    for (const GNodeTable* table : {&tree.fields, &tree.motheds})
        for (const auto& node : table->all()) all += text(*node) + "\r";
    return all + "}\r}";
}

}  // namespace

std::string_view getName(int kind) {
    // The table has no entry for this type, so it is checked before the range.
    if (kind == static_cast<int>(GNodeType::threeStm)) return "threeStm";
    return kind >= 0 && kind < static_cast<int>(std::size(names)) ? names[kind] : "";
}

std::string toString(const GNode& node, int depth) {
    std::string word = wordOf(node), line = isDeclaration(node) ? node.vartype + " " : "";
    line.append(static_cast<size_t>(depth) * 4, ' ').append(kindOf(node));
    if (!word.empty()) line += " " + word;
    line += "\n";
    // Each child's text already ends with a line break, so none is added here.
    for (const auto& child : node.childs) line += toString(*child, depth + 1);
    return line;
}

std::string toAS(const GNode& node) {
    auto children = [&] {
        std::string lines;
        for (const auto& child : node.childs) lines += toAS(*child) + "\n";
        return lines;
    };
    switch (node.nodeType) {
        case GNodeType::VarDecl: return "public var " + node.word + ":" + node.vartype;
        // Only the body, the second child, is printed, and the parentheses stay empty. The node
        // must have at least two children.
        case GNodeType::FunDecl: return "public function " + node.word + "():" + node.vartype + toAS(node[1]);
        case GNodeType::ConstID: return wordOf(node);
        case GNodeType::AssignStm: return toAS(node[0]) + node.word + toAS(node[1]);
        case GNodeType::Stms: return "{\n" + children() + "}";
        // Types without a case show their name and word unseparated, then one child per line: a
        // MOP "+" of the constants 1 and 2 gives "MOP+", "1", "2".
        default: return std::string(kindOf(node)) + node.word + (node.childs.empty() ? "" : "\n" + children());
    }
}

std::string toString(const GenTree& tree) {
    // The lambda picks the overload for nodes, as an overloaded name alone can't be deduced as
    // `F`.
    return classText(tree, [](const GNode& node) { return toString(node); });
}

std::string toAS(const GenTree& tree) {
    return classText(tree, [](const GNode& node) { return toAS(node); });
}

#include "script/ASC.h"

#include "base/lists.h"

namespace {

// The smallest number of children that a node of each kind can have. A kind that isn't listed here is an error.
const std::map<GNodeType, size_t> minChildren = {
    {GNodeType::FunDecl, 2},   {GNodeType::VarDecl, 0},      {GNodeType::Params, 0},    {GNodeType::MOP, 2},
    {GNodeType::LOP, 2},       {GNodeType::COP, 2},          {GNodeType::Stms, 0},      {GNodeType::AssignStm, 2},
    {GNodeType::IfElseStm, 1}, {GNodeType::WhileStm, 2},     {GNodeType::ForStm, 4},    {GNodeType::ReturnStm, 0},
    {GNodeType::FunCall, 0},   {GNodeType::VarID, 0},        {GNodeType::ConstID, 0},   {GNodeType::EXPS, 0},
    {GNodeType::newClass, 1},  {GNodeType::importStm, 0},    {GNodeType::LOPNot, 1},    {GNodeType::Nagtive, 1},
    {GNodeType::IDENT, 1},     {GNodeType::ForInStm, 3},     {GNodeType::newArray, 0},  {GNodeType::newObject, 0},
    {GNodeType::Index, 1},     {GNodeType::SWITCH, 1},       {GNodeType::CASE, 1},      {GNodeType::DEFAULT, 0},
    {GNodeType::TRY, 2},       {GNodeType::CATCH, 2},        {GNodeType::BREAK, 0},     {GNodeType::CONTINUE, 0},
    {GNodeType::ELSEIF, 2},    {GNodeType::PREINCREMENT, 1}, {GNodeType::INCREMENT, 1}, {GNodeType::ForEACHStm, 3},
    {GNodeType::threeStm, 3}};

// Nodes of these kinds are stored with a word, but without a value.
constexpr GNodeType kindsWithoutValue[] = {GNodeType::LOPNot,   GNodeType::Nagtive,  GNodeType::importStm,
                                           GNodeType::BREAK,    GNodeType::CONTINUE, GNodeType::PREINCREMENT,
                                           GNodeType::INCREMENT};

// A stored node is a list: kind, whether it is static, type, word, value, and then its children.
constexpr size_t firstChild = 5;

Value valueOf(const GNode& node) {
    if (node.nodeType == GNodeType::ConstID) return toValue(node.value);
    return node.word.empty() || has(kindsWithoutValue, node.nodeType) ? Value() : Value(node.word);
}

// The word is left out if it is the same as the value.
Value encodeNode(const GNode& node) {
    Value value = valueOf(node);
    bool isWordInValue = value.kind() != Value::Bool && value.s() == node.word;
    Value word = isWordInValue || node.word.empty() ? Value() : Value(node.word);
    std::vector<Value> stored{static_cast<int>(node.nodeType), node.istatic, node.vartype, word, value};
    for (const auto& child : node.childs) stored.push_back(encodeNode(*child));
    return stored;
}

// Reads a node from the list that encodeNode() has written.
std::shared_ptr<GNode> decodeNode(const Value& stored) {
    auto type = static_cast<GNodeType>(stored[0].i(255));
    auto known = minChildren.find(type);
    // Code that the configuration had switched off is stored without its children. It is read as an empty block.
    bool isSwitchedOff = known != minChildren.end() && known->second > 0 && stored.size() == firstChild;
    if (isSwitchedOff) {
        type = GNodeType::Stms;
        known = minChildren.find(type);
    }
    if (isTooDeep() || known == minChildren.end() || stored.size() < firstChild + known->second)
        throw ScriptError("a stored script is damaged");
    auto node = std::make_shared<GNode>(GNode{type, stored[3].s()});
    node->istatic = stored[1].b();
    node->vartype = stored[2].s();
    node->value = fromValue(stored[4]);
    if (node->word.empty() && stored[4].kind() == Value::Text) node->word = stored[4].s();
    for (size_t i = firstChild; i < stored.size(); ++i)
        node->childs.push_back(decodeNode(stored[static_cast<int64_t>(i)]));
    return node;
}

// Encodes each item of a list. An empty list becomes null.
template <class List, class F> Value listOf(const List& list, F encode) {
    std::vector<Value> all;
    for (const auto& item : list) all.push_back(encode(item));
    return all.empty() ? Value() : Value(std::move(all));
}

Value encodeTable(const GNodeTable& table) {
    return listOf(table.all(), [](const auto& node) { return encodeNode(*node); });
}

void decodeTable(const Value& stored, GNodeTable& table) {
    for (const Value& node : stored.items()) table.set(decodeNode(node));
}

}  // namespace

// A stored class is a list of these nine entries, in the same order as in encode().
std::shared_ptr<GenTree> ASC::decode(const Value& stored) {
    if (isTooDeep() || stored.size() != 9 || stored[1].view().empty()) throw ScriptError("a stored script is damaged");
    auto tree = std::make_shared<GenTree>();
    tree->baseClass = stored[0].s();
    tree->name = stored[1].s();
    tree->callSuper = stored[2].b();
    for (const Value& name : stored[3].items()) tree->import(name.s());
    decodeTable(stored[4], tree->fields);
    decodeTable(stored[5], tree->motheds);
    decodeTable(stored[6], tree->sets);
    decodeTable(stored[7], tree->gets);
    for (const Value& inner : stored[8].items()) tree->innerClasss.push_back(decode(inner));
    return tree;
}

Value ASC::encode(const GenTree& tree) {
    return std::vector<Value>{tree.baseClass.empty() ? Value() : Value(tree.baseClass),
                              tree.name,
                              tree.callSuper,
                              listOf(tree.imports, [](const std::string& name) { return Value(name); }),
                              encodeTable(tree.fields),
                              encodeTable(tree.motheds),
                              encodeTable(tree.sets),
                              encodeTable(tree.gets),
                              listOf(tree.innerClasss, [](const auto& inner) { return encode(*inner); })};
}

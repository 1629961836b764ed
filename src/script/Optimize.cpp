/*
 * Folds constants and cuts unreachable statements in one walk, changing the tree in place.
 */
#include "script/Optimize.h"

void Optimize::optimizeTree(GenTree& tree) {
    for (const GNodeTable* table : {&tree.fields, &tree.motheds, &tree.gets, &tree.sets})
        for (const auto& node : table->all()) optimize(*node);
}

void Optimize::optimize(GNode& node) {
    if (isTooDeep()) throw ScriptError("an expression is nested too deeply");
    // Children come first, so that results can be folded again: for 1 + 2 * 3 the product becomes
    // 6, then the sum 7.
    for (size_t i = 0; i < node.size(); ++i) {
        optimize(*node.childs[i]);
        // The shorter list also ends the loop.
        if (node[i].nodeType == GNodeType::ReturnStm) node.childs.resize(i + 1);
    }
    bool isNegation = node.nodeType == GNodeType::Nagtive;
    bool isCalculation = isNegation || node.nodeType == GNodeType::MOP;
    auto isConstant = [](const auto& child) { return child->nodeType == GNodeType::ConstID; };
    if (!isCalculation || !std::ranges::all_of(node.childs, isConstant)) return;
    if (isNegation) node.value = -node[0].value.number();
    else node.value = scriptOperator(node.word, node[0].value, node[1].value);
    node.nodeType = GNodeType::ConstID;
    node.childs.clear();
}

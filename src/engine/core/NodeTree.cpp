/*
 * Describes a tree of nodes as nested values by recursion. The root's own class and name don't
 * appear, and a node without children gets no "c".
 */
#include "engine/core/NodeTree.h"

#include "engine/core/Node3D.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

namespace {

std::string classOfNode(const Node3D& node) {
    std::unique_ptr<char, void (*)(void*)> whole(abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr),
                                                 std::free);
    std::string name = whole ? whole.get() : typeid(node).name();
    // Cuts off the namespaces. Without a colon, rfind() returns npos, and npos + 1 is 0, so the
    // whole name stays.
    return name.substr(name.rfind(':') + 1);
}

}  // namespace

Value getNodeTree(const Node3D& root) {
    Value children = Value::list();
    for (const auto& child : root.children()) {
        Value one = child->numChildren() ? getNodeTree(*child) : Value::object();
        one.set("name", classOfNode(*child) + (child->name.empty() ? "" : "(" + child->name + ")"));
        children.push(std::move(one));
    }
    return Value::object({{"c", std::move(children)}});
}

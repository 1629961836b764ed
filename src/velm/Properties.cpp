#include "velm/Properties.h"

#include <typeindex>
#include <unordered_map>

// They are filled before main() runs, by files in any order.
std::vector<PropertyTable>& propertyTables() {
    static std::vector<PropertyTable> all;
    return all;
}

const LayoutProperty* findProperty(const Node3D& component, std::string_view name) {
    static std::unordered_map<std::type_index, std::unordered_map<std::string_view, const LayoutProperty*>> classes;
    auto [own, isNew] = classes.try_emplace(typeid(component));
    if (isNew)
        for (const PropertyTable& table : propertyTables()) {
            if (!table.fits(&component)) continue;
            for (const LayoutProperty& one : table.all)
                if (!own->second.emplace(one.name, &one).second)
                    throw std::logic_error("a component has two properties called " + std::string(one.name));
        }
    auto known = own->second.find(name);
    return known == own->second.end() ? nullptr : known->second;
}

bool UIBase3D::set(std::string_view property, std::string_view value) {
    const LayoutProperty* known = findProperty(*this, property);
    if (known) known->set(*this, value);
    return known;
}

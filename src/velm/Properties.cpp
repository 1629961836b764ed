#include "velm/Properties.h"

#include <typeindex>
#include <unordered_map>

using PropertiesByName = std::unordered_map<std::string_view, const LayoutProperty*>;

// Collects the properties that the component has from its own class and from all base classes.
static void collectProperties(const Node3D& component, PropertiesByName& collected) {
    for (const PropertyTable& table : propertyTables()) {
        if (!table.fits(&component)) continue;
        for (const LayoutProperty& property : table.all) {
            bool isNew = collected.emplace(property.name, &property).second;
            if (!isNew) throw std::logic_error("a component has two properties called " + std::string(property.name));
        }
    }
}

// A function with a static local instead of a global: the tables are filled before main() runs, by static objects of
// other files, and those may be constructed before a global of this file would be.
std::vector<PropertyTable>& propertyTables() {
    static std::vector<PropertyTable> all;
    return all;
}

const LayoutProperty* findProperty(const Node3D& component, std::string_view name) {
    static std::unordered_map<std::type_index, PropertiesByName> propertiesByClass;
    auto [entry, isNewClass] = propertiesByClass.try_emplace(typeid(component));
    PropertiesByName& properties = entry->second;
    if (isNewClass) collectProperties(component, properties);
    auto found = properties.find(name);
    return found == properties.end() ? nullptr : found->second;
}

bool UIBase3D::set(std::string_view property, std::string_view value) {
    const LayoutProperty* known = findProperty(*this, property);
    if (known) known->set(*this, value);
    return known != nullptr;
}

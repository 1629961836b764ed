#include "velm/Properties.h"

#include <typeindex>
#include <unordered_map>

namespace {

struct Table {
    bool (*fits)(const UIBase3D*);
    std::vector<LayoutProperty> all;
};

// They are filled before main() runs, by files in any order.
std::vector<Table>& propertyTables() {
    static std::vector<Table> all;
    return all;
}

}  // namespace

void enterProperties(bool (*fits)(const UIBase3D*), std::vector<LayoutProperty> all) {
    propertyTables().push_back({fits, std::move(all)});
}

bool UIBase3D::set(std::string_view property, std::string_view value) {
    static std::unordered_map<std::type_index, std::unordered_map<std::string_view, const LayoutProperty*>> classes;
    auto [own, isNew] = classes.try_emplace(typeid(*this));
    if (isNew)
        for (const Table& table : propertyTables()) {
            if (!table.fits(this)) continue;
            for (const LayoutProperty& one : table.all)
                if (!own->second.emplace(one.name, &one).second)
                    throw std::logic_error("a component has two properties called " + std::string(one.name));
        }
    auto known = own->second.find(property);
    if (known == own->second.end()) return false;
    known->second->set(*this, value);
    return true;
}

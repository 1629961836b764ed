#pragma once
#include <string_view>

class Basebox;
class Value;
struct EquipVO;

// Shows all marks for a piece of equipment on its slot: level and kind, stars, class, insurance.
void markEquipment(Basebox& slot, const EquipVO& equipment);
// Scripts use the following functions to show or hide single marks. Null as the equipment hides them. A picture is
// named by its skin.
void showPicture(Basebox& slot, std::string_view skin, bool on);
void unmark(Basebox& slot, std::string_view mark);
void showLvl(Basebox& slot, const EquipVO* equipment, bool on);  // the level, the kind and the stars
void addYSLable(Basebox& slot, const EquipVO* equipment);        // the marks of spirit equipment
// A record for scripts with the enhancement level of a piece (`reglvl`), the highest possible level (`maxReglvl`), and
// the attributes at each level (`partProper`).
Value getEquptPart(const EquipVO& equipment);
// Marks a slot of the bag that the player can't use yet, such as one for VIP players. `id` is the catalogue id of its
// content. Returns false, and changes nothing, when that is an item.
bool markClosedCell(Basebox& slot, int id);

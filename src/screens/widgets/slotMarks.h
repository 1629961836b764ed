#pragma once
#include <string_view>

class Basebox;
class Value;
struct EquipVO;

// The marks of a piece of equipment: its level and kind, stars, class and protection.
void markEquipment(Basebox& slot, const EquipVO& equipment);
// Some of them alone, as scripts set them; without a piece they go. A picture goes by its skin.
void showPicture(Basebox& slot, std::string_view skin, bool on);
void unmark(Basebox& slot, std::string_view mark);
void showLvl(Basebox& slot, const EquipVO* equipment, bool on);
void addYSLable(Basebox& slot, const EquipVO* equipment);
// Nothing of ours calls it: how far it is enhanced (`reglvl`), the most that can be (`maxReglvl`), and what that gives
// at each level (`partProper`).
Value getEquptPart(const EquipVO& equipment);
// What a cell of the bag shows that can't be used yet. False when the catalogue id is that of an item.
bool markClosedCell(Basebox& slot, int id);

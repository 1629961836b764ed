/*
 * Reads an upgrade's cost once from its table row, but asks for the player's stock anew on each
 * call.
 */
#include "screens/widgets/Needed.h"

#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "screens/widgets/Color.h"
#include "velm/UILabel.h"

// For a null row isKnown keeps isThere() false, whatever count was read.
Needed::Needed(const Value& row)
    : cid(row.i("sub_item", row.i("item_id"))), count(row.i("sub_num", row.i("item_num"))), isKnown(!row.isNull()) {}

int64_t Needed::held() const { return heldOf(cid); }
std::string Needed::name() const { return table("item")[cid].s("name"); }
bool Needed::show(UILabel& label) const { return showShare(label, held(), count); }

bool showShare(UILabel& label, int64_t have, int64_t need) {
    label.text(std::to_string(have) + "/" + std::to_string(need));
    // Equal is enough: 5/5 turns green, 4/5 red.
    label.color(have >= need ? Color::GREEN : Color::RED);
    return have >= need;
}

/*
 * Draws one gem slot: its gem, or else the kind that fits and, while the slot is closed, what it
 * requires. The setters for the number and the gem store their value and redraw everything, so
 * their order doesn't matter. Scripts go through the same setters.
 */
#include "features/forge/soulstones/BaoShiItem.h"

#include "features/forge/soulstones/NewBaoShiGan.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"

namespace {

// The kind of gem that each of the seven slots takes. The last slot takes all kinds.
constexpr const char* kinds[] = {"内功", "生命", "攻击", "魔防", "物防", "暴击", "通用"};

const Registered<BaoShiItem> slot;

}  // namespace

BaoShiItem::BaoShiItem() {
    gemBox.isKuan = gemBox.isShowColor = gemBox.isShowTipsBut = gemBox.showTips = false;
    draw();
}

void BaoShiItem::part(int number) {
    // Keeps the index part_ - 1 inside `kinds`: 0 becomes 1, and 9 becomes 7.
    part_ = std::clamp(number, 1, NewBaoShiGan::slots);
    draw();
}

void BaoShiItem::stone(Stone newStone) {
    stone_ = std::move(newStone);
    draw();
}

void BaoShiItem::draw() {
    int slot = part_ - 1;
    gemBox.data(stone_);
    showIf(!stone_, kindLabel);
    kindLabel.text(kinds[slot]);
    // The requirement is read only during a redraw, so a slot that opens later keeps its old text
    // until the next one.
    if (stone_) levelLabel.text(levelOf(*stone_));
    else levelLabel.text(NewBaoShiGan::isOpens(slot, Silently) ? "" : NewBaoShiGan::kongWeiLvl(slot));
}

void BaoShiItem::upshenjiErrfert() { UIeffadd::playOnceEff("baoshisj", *this, 39, 35); }

std::string BaoShiItem::levelOf(const PropsVO& stone) {
    const std::string_view levelSign = "级";
    size_t found = stone.name.find(levelSign);
    // Sizes are in bytes: in UTF-8 the sign in "3级攻击宝石" starts at 1 and takes 3, so the first 4
    // bytes give "3级".
    return found == std::string::npos ? "" : stone.name.substr(0, found + levelSign.size());
}

// For scripts, which get the gem of a slot inside a record.
struct GemRecord {
    BaoShiItem::Stone data;
};
static std::optional<GemRecord> gemOf(BaoShiItem& slot) {
    if (!slot.stone()) return {};
    return GemRecord{slot.stone()};
}
static const Offer<&BaoShiItem::upshenjiErrfert> effect;
static const OfferMember stoneMembers[] = {
    {"setDataSour", [](BaoShiItem& slot, const GemRecord& record) { slot.stone(record.data); }},
    {"getDataSour", gemOf},
    {"clearAll", [](BaoShiItem& slot) { slot.stone(nullptr); }},
};
static const OfferProperty place(
    "part", [](BaoShiItem& slot) { return slot.part(); }, [](BaoShiItem& slot, int number) { slot.part(number); });

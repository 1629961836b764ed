#include "features/spirit/equipment/YuanShenGuaiListItem.h"

#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/UILoader.h"

YuanShenGuaiListItem::YuanShenGuaiListItem() : head_(addOver<UILoader>(headImage)) {
    head_.setSize(headImage.width(), headImage.height());
}

// Fills the card with the chosen spirit, or else with the one that the player wears on the part. If he wears none, the
// card is grey and names a spirit that he could get for this part. The card has no picture of the spirit itself: it
// shows the monster that belongs to the part. The table has both for each group: the monsters in "bosses" and the
// spirits in "yuanshens", in the order of the parts.
void YuanShenGuaiListItem::dataSource(const SpiritChoice& choice) {
    const auto& rules = session<NewYuanShenGan>();
    part = choice.part;
    piece = choice.ev.value_or(nullptr);
    if (!piece) piece = rules.wornOn(part);
    gray(!piece);
    const Spirits::Parts* group = rules.groupOf(part);
    if (!group) return;
    auto index = std::ranges::find(*group, part) - group->begin();
    const Value& row = table("equip_illustrations")[rules.groupNumber(part)];
    head_.load(UrlManager::getBossHead(row["bosses"][index].s()));
    if (piece) show(piece->cid, piece->lucky, piece->reglvl);
    else show(row["yuanshens"][index].i(), 0, 0);
}

void YuanShenGuaiListItem::show(int32_t cid, int32_t level, int32_t stars) {
    const Value& item = table("item")[cid];
    nameLabel.text(item.s("name"));
    levelLabel.fillIn(level);
    starsLabel.text(std::to_string(stars));
    qualityClip.index(std::max(item.i("color"), 1) - 1);
}

static const Registered<YuanShenGuaiListItem> yuanShenGuaiListItem;
static const OfferRow<YuanShenGuaiListItem, SpiritChoice> spiritCard;
static const OfferProperty isFilled("ishave", [](YuanShenGuaiListItem& card) { return card.piece != nullptr; });

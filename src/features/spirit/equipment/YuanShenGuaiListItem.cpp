#include "features/spirit/equipment/YuanShenGuaiListItem.h"

#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "velm/UILoader.h"

YuanShenGuaiListItem::YuanShenGuaiListItem() : head_(addOver<UILoader>(headImage)) {
    head_.setSize(headImage.width(), headImage.height());
}

// Shows the chosen spirit, or else the one that is worn on the part. If none is worn, the card is grey and shows the
// spirit that the table names for this part. The picture is that of the monster for the part. For each group of parts
// the table has a list of monsters and a list of spirits, both in the order of the parts.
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

#include "features/forge/soulstones/BaoShiItem.h"

#include "features/forge/soulstones/NewBaoShiGan.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"

namespace {

constexpr const char* kinds[] = {"内功", "生命", "攻击", "魔防", "物防", "暴击", "通用"};

const Registered<BaoShiItem> slot;

}  // namespace

BaoShiItem::BaoShiItem() {
    gezi.isKuan = gezi.isShowColor = gezi.isShowTipsBut = gezi.showTips = false;
    draw();
}

void BaoShiItem::part(int number) {
    part_ = std::clamp(number, 1, NewBaoShiGan::slots);
    draw();
}

void BaoShiItem::stone(Stone shown) {
    stone_ = std::move(shown);
    draw();
}

void BaoShiItem::draw() {
    int place = part_ - 1;
    gezi.data(stone_);
    showIf(!stone_, lab_kong);
    lab_kong.text(kinds[place]);
    if (stone_) lab_1.text(levelOf(*stone_));
    else lab_1.text(NewBaoShiGan::isOpens(place, Silently) ? "" : NewBaoShiGan::kongWeiLvl(place));
}

void BaoShiItem::upshenjiErrfert() { UIeffadd::playOnceEff("baoshisj", *this, 39, 35); }

std::string BaoShiItem::levelOf(const PropsVO& stone) {
    const std::string_view end = "级";
    size_t at = stone.name.find(end);
    return at == std::string::npos ? "" : stone.name.substr(0, at + end.size());
}

// For scripts.
struct SetIn {
    BaoShiItem::Stone data;
};
static const Offer<&BaoShiItem::upshenjiErrfert> flashes;
static const OfferMember stoneMembers[] = {
    {"setDataSour", [](BaoShiItem& slot, const SetIn& given) { slot.stone(given.data); }},
    {"getDataSour", [](BaoShiItem& slot) { return slot.stone() ? std::optional(SetIn{slot.stone()}) : std::nullopt; }},
    {"clearAll", [](BaoShiItem& slot) { slot.stone(nullptr); }},
};
static const OfferProperty place(
    "part", [](BaoShiItem& slot) { return slot.part(); }, [](BaoShiItem& slot, int number) { slot.part(number); });

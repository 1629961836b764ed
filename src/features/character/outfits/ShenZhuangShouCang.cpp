#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "rongyaoshenzhuang1UI.h"
#include "rongyaoshenzhuang2UI.h"
#include "rongyaoshenzhuang_list1UI.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

// A piece of the outfit, with a link that leads the player to the place where he gets it.
struct ShownOutfit {
    int32_t cid;
    std::string source;
};

// A row with a piece of the outfit. The two lists of the window have different layouts for it.
template <class Layout> struct ShownItem : Layout {
    std::string source;

    ShownItem() {
        this->click(this->sourceButton, [this] {
            if (!source.empty()) TaskUtil::exeStr(source);
        });
    }
    void dataSource(const ShownOutfit& piece) {
        EquipVO equip(piece.cid);
        auto worn = wornAt(equip.part);
        source = piece.source;
        this->itemBox.show(piece.cid);
        this->nameLabel.text(equip.name);
        this->sourceButton.label(TaskUtil::getStrName(source));
        showIf(worn && worn->cid == piece.cid, this->wornImage);
    }
};
struct ShenZhuangItem1 : ShownItem<rongyaoshenzhuang_list1UI> {};
struct ShenZhuangItem2 : ShownItem<rongyaoshenzhuang2UI> {};

// The window that shows all pieces of an outfit for the player's class, and the boss that drops them.
class ShenZhuangShouCang : public rongyaoshenzhuang1UI {
public:
    ShenZhuangShouCang() {
        const Value& firstPiece = table("shenzhuang")[1];
        power_.align("center");
        power_.clipWidth(300);
        setEff(firstPiece.s("effect"), firstPiece.s("boss"));
    }
    void setEff(const std::string& effect, const std::string& boss) {
        effectClip.setSourcedata("effect", effect, true);
        bossPodium.show(boss);
        bossLabel.text(table("scene_elite")[boss].s("name"));
    }
    // Fills the two lists with the pieces for the player's class, and shows the combat power of the whole outfit.
    void opened() override {
        std::vector<ShownOutfit> pieces;
        int64_t power = 0;
        for (const Value::Field& row : table("shenzhuang").fields()) {
            int32_t cid = row.value["item_id"][myself().faction - 1].i();
            pieces.push_back({cid, row.value.s("button")});
            EquipVO equip(cid);
            power += ZhanDouLi::getEqVoValue(&equip);
        }
        power_.text(std::to_string(power));
        auto middle = pieces.begin() + std::ssize(pieces) / 2;
        firstList.array<ShenZhuangItem1>(std::vector(pieces.begin(), middle));
        secondList.array<ShenZhuangItem2>(std::vector(middle, pieces.end()));
    }

private:
    ClipText& power_ = addOver<ClipText>(powerClip, powerClip.skin());
};

const Registered<ShenZhuangShouCang> shenZhuangShouCang("shoucangsh");
const Offer<&ShenZhuangShouCang::setEff> shownBoss;  // for scripts
const OfferRow<ShenZhuangItem1, ShownOutfit> firstRow;
const OfferRow<ShenZhuangItem2, ShownOutfit> lastRow;

}  // namespace

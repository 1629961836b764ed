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

// A piece of the outfit that is shown, and a link to where one gets it.
struct ShownOutfit {
    int32_t cid;
    std::string source;
};

template <class Layout> struct ShownItem : Layout {
    std::string source;

    ShownItem() {
        this->click(this->but_qianwang, [this] {
            if (!source.empty()) TaskUtil::exeStr(source);
        });
    }
    void dataSource(const ShownOutfit& piece) {
        EquipVO item(piece.cid);
        auto worn = wornAt(item.part);
        source = piece.source;
        this->img_wp1.show(piece.cid);
        this->lab_num.text(item.name);
        this->but_qianwang.label(TaskUtil::getStrName(source));
        showIf(worn && worn->cid == piece.cid, this->yizhuangbei);
    }
};
struct ShenZhuangItem1 : ShownItem<rongyaoshenzhuang_list1UI> {};
struct ShenZhuangItem2 : ShownItem<rongyaoshenzhuang2UI> {};

// A whole outfit for the player's class, and the boss that guards it.
class ShenZhuangShouCang : public rongyaoshenzhuang1UI {
public:
    ShenZhuangShouCang() {
        const Value& first = table("shenzhuang")[1];
        power_.align("center");
        power_.clipWidth(300);
        setEff(first.s("effect"), first.s("boss"));
    }
    void setEff(const std::string& effect, const std::string& boss) {
        guanghuan.setSourcedata("effect", effect, true);
        podium.show(boss);
        boss_img.text(table("scene_elite")[boss].s("name"));
    }
    void opened() override {
        std::vector<ShownOutfit> all;
        int64_t power = 0;
        for (const Value::Field& row : table("shenzhuang").fields()) {
            all.push_back({row.value["item_id"][myself().faction - 1].i(), row.value.s("button")});
            EquipVO piece(all.back().cid);
            power += ZhanDouLi::getEqVoValue(&piece);
        }
        power_.text(std::to_string(power));
        auto half = all.begin() + std::ssize(all) / 2;
        list_renwu.array<ShenZhuangItem1>(std::vector(all.begin(), half));
        list_renwu1.array<ShenZhuangItem2>(std::vector(half, all.end()));
    }

private:
    ClipText& power_ = addOver<ClipText>(clip_num, clip_num.skin());
};

const Registered<ShenZhuangShouCang> shenZhuangShouCang("shoucangsh");
const Offer<&ShenZhuangShouCang::setEff> shownBoss;  // for scripts
const OfferRow<ShenZhuangItem1, ShownOutfit> firstRow;
const OfferRow<ShenZhuangItem2, ShownOutfit> lastRow;

}  // namespace

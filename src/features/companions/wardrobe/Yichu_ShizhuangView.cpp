#include "config/GlobalConfig.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wardrobe/events.h"
#include "features/companions/wardrobe/YiChuControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "juese_shizhuang_xiao_listUI.h"
#include "screens/hooks.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/PageUIControl.h"
#include "screens/widgets/ProPanlView.h"
#include "screens/widgets/Regxing.h"
#include "velm/OfferRow.h"
#include "yichu_shizhuangUI.h"

namespace {

using Wardrobe = YiChuControl;
constexpr int onPage = 5;

Value times(const Value& property, double percent) {
    return MoreUtil::times(getproperArrByFac(property), 1 + percent / 100);
}
const Value& levelOf(const EquipVO& fashion, int more = 0) {
    return Wardrobe::levelsOf(fashion.cid)[fashion.reglvl + more];
}

class JueseShizhuangListItemView : public juese_shizhuang_xiao_listUI {
public:
    JueseShizhuangListItemView() {
        item.showTips = false;
        item.mouseEnabled = false;
    }
    void dataSource(const Wardrobe::Fashion& fashion) {
        visible(fashion.data != nullptr);  // a script's list may have gaps
        if (!fashion.data) return;
        shown_ = fashion;
        const EquipVO& vo = *fashion.data;
        item.data(fashion.data);
        lab_name.text(vo.name);
        stars_.show(vo.reglvl, vo.reglvl);
        int who = session<Wardrobe>().getChuanJob(vo);
        zhujue.visible(fashion.have && who >= 0);
        zhujue.text(languageList(215531, std::max(who, 0)));
        followTishi(*this, 60, 6, [this] { return Wardrobe::canUpOrJIhuo(shown_.data->cid); });
        clearTimer(&JueseShizhuangListItemView::countDown);
        countDown();
        if (fashion.have && vo.never) doLoop(1000, &JueseShizhuangListItemView::countDown);
    }

private:
    void countDown() {
        const EquipVO& vo = *shown_.data;
        int32_t left = GlobalConfig::daojishi(int64_t{vo.exp_qiu} + vo.never);
        bool isTimed = shown_.have && vo.never;
        lab_time.visible(isTimed && left > 0);
        lab_name.y(vo.reglvl || lab_time.visible() ? 10 : 27);
        lab_time.text(DateUtil::getPeriodTimes_b(std::max(left, 0)));
        item.gray(!shown_.have || (isTimed && left <= 0));
        if (isTimed && left <= 0) clearTimer(&JueseShizhuangListItemView::countDown);
    }

    Wardrobe::Fashion shown_;
    Regxing& stars_ = addOver<Regxing>(xing, "png.comp.tipsxing", "png.comp.tipsxinghui", 20);
};

// Outfits of one kind: what the player has and could have, how each looks, what it gives, and who wears it.
class Yichu_ShizhuangView : public yichu_shizhuangUI {
public:
    Yichu_ShizhuangView() {
        list_sd.selectHandler(then(&Yichu_ShizhuangView::setIndex));
        list_sd.clickRest = true;
        click(btn_jh, &Yichu_ShizhuangView::activate);
        click(btn_sx, &Yichu_ShizhuangView::raise);
        click(btn_cd, &Yichu_ShizhuangView::wear);
        click(btn_pt, [this] { showType(kinds()[0]); });
        click(btn_xy, [this] { showType(kinds()[1]); });
        tips_gd.choose(then(&Yichu_ShizhuangView::dress));
        addChild(tips_gd);
        addEvent(Events::r_shizhuang, [this] { doOnce(50, &Yichu_ShizhuangView::upDateList); });
        addEvent(Events::upDateYiChuTishi, [this] {  // something has come into the bag
            list_sd.refresh();
            if (const auto* fashion = selected()) showCost(*fashion);
        });
    }
    void startOver() override {
        type_ = 0;
        list_sd.selectedIndex(-1);
    }
    void dataSource(const Value& tab) override {
        page_ = static_cast<int>(tab.i());
        showIf(kinds().size() > 1, btn_pt, btn_xy);
        showIf(kinds().size() == 1, lab_name1);
        bool hasRare = !session<Wardrobe>().getListData(kinds()[0]).empty();
        showType(type_ ? type_ : hasRare ? kinds().front() : kinds().back());
    }

private:
    // Of mounts and wings there are some that one sees only when one has them; they come first.
    std::vector<int32_t> kinds() const {
        if (page_ == 3) return {Wardrobe::RareMount, Wardrobe::Mount};
        if (page_ == 4) return {Wardrobe::Wings, Wardrobe::RareWings};
        return {page_ == 5 ? Wardrobe::Steps : Wardrobe::Clothes};
    }
    void showType(int32_t type) {
        type_ = type;
        btn_pt.selected(type == kinds().front());
        btn_xy.selected(type == kinds().back());
        upDateList();
    }
    void showSum() {
        constexpr int32_t title = 215294;
        Value sum;
        for (const auto& item : session<ItemDataManager>().getContainer(SequenceUtil::shizhuang))
            if (auto owned = asEquip(item); owned && has(kinds(), owned->type))
                MoreUtil::addPro(sum, times(owned->property, levelOf(*owned).d("shuxing_rate")));
        std::string text;
        for (const auto& [part, value] : getNeedProArr(sum, myself().faction))
            text += "\n" + attributeName(part) + ": " + value;
        btn_shuxing.toolTip(language(title) + (text.empty() ? "\n无" : text));
    }
    // The same outfit stays chosen, wherever it stands now: others nearby change theirs as well.
    void upDateList() {
        if (!parent()) return;
        showSum();
        const auto* chosen = list_sd.selectedItem<Wardrobe::Fashion>();
        RowKey key = chosen ? keyOf(*chosen) : RowKey();
        all_ = session<Wardrobe>().getListData(type_);
        pages_.setData(static_cast<int>(all_.size()));
        int place = placeOf(key, all_);
        bool isDressing = tips_gd.visible() && place >= 0;
        pages_.setIndex(std::max(place, 0) / onPage + 1);
        tips_gd.visible(isDressing);
        lab_wu.visible(all_.empty());
    }
    void showRows(int) {
        list_sd.array<JueseShizhuangListItemView>(pages_.getcurrArr(all_));
        list_sd.keep();
    }

    const Wardrobe::Fashion* selected() const {
        return list_sd.getItem<Wardrobe::Fashion>(std::max(list_sd.selectedIndex(), 0));
    }
    void setIndex(int) {
        tips_gd.visible(false);
        const Wardrobe::Fashion* fashion = selected();
        details.visible(fashion);
        view_model.visible(fashion);
        item.visible(fashion);
        clip_zdl.visible(fashion);
        attributes_.visible(fashion);
        showIf(fashion, btn_jh, btn_sx, btn_cd, lab_cl, shangxian, wufa);
        if (!fashion) return;
        const EquipVO& vo = *fashion->data;
        lab_name.text(vo.name);
        lab_des.text(vo.des);
        showIf(!fashion->have, btn_jh);
        showIf(fashion->have, btn_cd);
        btn_cd.label(session<Wardrobe>().getChuanJob(vo) < 0 ? "穿戴" : "卸下");
        showCost(*fashion);
        const Value &now = levelOf(vo), &next = levelOf(vo, 1);
        Value gives = times(vo.property, now.d("shuxing_rate"));
        int32_t job = myself().faction;
        bool grows = fashion->have && !next.isNull();
        attributes_.setData(
            getNeedProArr(gives, job),
            grows ? getNeedProArr(times(vo.property, next.d("shuxing_rate")), job) : std::vector<Attribute>(),
            fashion->have);
        clip_zdl.text(std::to_string(ZhanDouLi::eqZhanli(gives, job)));
        view_model.showOutfit(vo.cid);
    }
    void showCost(const Wardrobe::Fashion& fashion) {
        const EquipVO& vo = *fashion.data;
        const Value& levels = Wardrobe::levelsOf(vo.cid);
        bool isFixed = levels[0].i("show") == 1, isTop = vo.reglvl + 1 >= static_cast<int32_t>(levels.size());
        bool canGrow = !isFixed && !isTop;
        showIf(isFixed, wufa);
        showIf(!isFixed && isTop, shangxian);
        showIf(canGrow, item, lab_cl);
        showIf(canGrow && fashion.have, btn_sx);
        if (!canGrow) return;
        Needed needed(levelOf(vo));
        item.show(needed.cid);
        btn_sx.disabled(!needed.show(lab_cl));
    }

    void activate() {
        const EquipVO& vo = *selected()->data;
        auto item = session<ItemDataManager>().getBagItemVoByCid(vo.cid);
        if (item) Hooks::usePros(item);
        else Prompts::exeStr(levelOf(vo).s("path"));
    }
    void raise() { session<Wardrobe>().s_lvlUp(selected()->data->id); }
    void wear() {
        const EquipVO& vo = *selected()->data;
        bool isWorn = session<Wardrobe>().getChuanJob(vo) >= 0;
        if (page_ == 3 && !session<GameStatic>().mcid) return AlertCode(215239);
        if (page_ || isWorn) return session<Wardrobe>().shizhuangchuan(vo.id, 0);
        std::vector<std::string> wearers;
        for (size_t i = 0; i < 4; ++i) wearers.push_back(languageList(215531, i));
        tips_gd.fill(wearers);
        tips_gd.turn();
    }
    void dress(int who) {
        if (who < 0 || !tips_gd.visible()) return;
        if (who && !XinheroMange::isState(who)) return AlertCode(215532);
        session<Wardrobe>().shizhuangchuan(selected()->data->id, who);
        tips_gd.visible(false);
    }

    int page_ = 0;
    int32_t type_ = 0;
    std::vector<Wardrobe::Fashion> all_;
    ProPanlView& attributes_ = add<ProPanlView>(view_sx);
    PageUIControl pages_{btn_zuo, btn_you, lab_ye, onPage, then(&Yichu_ShizhuangView::showRows)};
};

const Registered<Yichu_ShizhuangView> yichu_ShizhuangView;
const OfferRow<JueseShizhuangListItemView> fashionRow;

}  // namespace

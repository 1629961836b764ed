#include "base/text.h"
#include "gamedata/DateUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "kaifu_tehui_libaoUI.h"
#include "kaifu_tehuiUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t noSecondClass = 215374;

// What a row says in one text: the picture of its button, that of its headline, and the models of men and women.
enum PartOfPack { ButtonSkin, PackHeadline, Model, WomansModel };

struct TeHuilistItem : kaifu_tehui_libaoUI {
    void dataSource(const ShownRow& pack) { img.skin(pack.part(ButtonSkin)); }
};

// Packs that are there for some days, each of them once.
class XinTeHuiView : public kaifu_tehuiUI, public ActivityRowsPanel {
public:
    XinTeHuiView() {
        contents_.setPosition(556, 70);
        list_item.selectHandler(then(&XinTeHuiView::select));
        click(but_gm, &XinTeHuiView::buy);
    }

    void startOver() override { list_item.selectedIndex(-1); }

private:
    void redraw() override {
        std::vector<ShownRow> packs = rows();
        if (packs.empty()) return;
        left_.start(secondsLeft(packs[0].data["kf_day"]));
        list_item.array<TeHuilistItem>(std::move(packs));
        list_item.keep();
    }
    static int64_t secondsLeft(const Value& days) {
        int32_t length = days[1].i() - days[0].i() + 1;
        if (days.isNull() || length <= 0) length = 7;
        int32_t today = DateUtil::Mydays() - days[0].i() + 1;
        return DateUtil::shenyutimeNums(today < 1 || today > length ? length : today, length);
    }

    void select(int index) {
        auto* pack = list_item.getItem<ShownRow>(index);
        if (!pack) return;
        showContents(*pack);
        img_bt.skin("png.kaifu.tehui." + pack->part(PackHeadline));
        std::string womans = pack->part(WomansModel);
        bool hasBoth = !womans.empty();
        view_model.figure.setSourcedata(hasBoth ? "neiguan" : "player",
                                        hasBoth && myself().gender != 1 ? womans : pack->part(Model), true);
        lab_jg.text(pack->data["consume_num"][0].s());
        int32_t level = pack->data.i("get_condition1");
        showIf(level > 0 && !pack->isDone(), lab_tq);
        lab_tq.text(language(Texts::privilegeNeeded, ItemConst::TeQuanName(level - 1)));
        showIf(index == 0, mysy);
        showIf(pack->isDue(), but_gm);
        showIf(pack->isDone(), yilingqu);
        ObjFilterUtil::showEffect(but_gm, pack->isDue());
    }
    void showContents(const ShownRow& pack) {
        std::vector<BaseBoxpanel::Item> shown;
        const Value& items = pack.data["award_items"];
        for (int i = 0; i < static_cast<int>(items.size()); ++i) {
            auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(items[i].i()));
            if (!item || ItemUtil::isEqupetJop(*item, pack.data.i("career_limit") > 0)) continue;
            item->counts = pack.data["award_num"][i].d();
            shown.push_back(item);
        }
        contents_.setData(shown);
    }

    void buy() {
        auto* pack = list_item.selectedItem<ShownRow>();
        if (!pack) return;
        if (myself().tequanLvl < pack->data.i("get_condition1"))
            return UIopenManager::Open({"quanli", 0, MenuParams::OPEN});
        if (pack->data.i("career_limit") == 1 && session<UserData>().funArr.size() < 2) return offerSecondClass();
        auto buying = [](const ShownRow& pack) {
            return pack.asking(language(Texts::askToBuy, Deal::sum, 1, "礼包"),
                               {MoneyUtil::Yuanbao, pack.data["consume_num"][0].d(), false});
        };
        MessageAlert({buying, *pack}, {.cancel = true});
    }
    void offerSecondClass() {
        MyAlert([]() -> Asking {
            auto learn = [] {
                std::string text = language(noSecondClass);
                if (SystemOpen::PageOpen("zhuanzhi", 0, Aloud)) Prompts::exeStr(std::string(split(text, '|')[1]));
            };
            return {std::string(split(language(noSecondClass), '|')[0]), learn};
        });
    }

    BaseBoxpanel& contents_ = add<BaseBoxpanel>(3, 2, SlotLook{.offx = 10, .offy = 10});
    Countdown left_{lab_hddjs, DateUtil::getPeriodTimes_b};
};
const ActivityKind<XinTeHuiView> xinTeHuiView(2);
const OfferRow<TeHuilistItem, ShownRow> buttonRow;

}  // namespace

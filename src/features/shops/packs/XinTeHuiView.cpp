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

// A text with two parts: the question whether the player wants to learn a second class, and the way to the teacher.
constexpr int32_t learnSecondClass = 215374;

// The parts of the text that a pack has in its row: the skin of its button, the skin of its headline, and the names of
// two models. The second one is for women; without it both genders see the first one.
enum PartOfPack { ButtonSkin, PackHeadline, Model, WomansModel };

// A row in the list of packs.
struct TeHuilistItem : kaifu_tehui_libaoUI {
    void dataSource(const ShownRow& pack) { packImage.skin(pack.part(ButtonSkin)); }
};

// The page of an activity that sells packs of items (特惠礼包) for some days. The player can buy each pack once.
class XinTeHuiView : public kaifu_tehuiUI, public ActivityRowsPanel {
public:
    XinTeHuiView() {
        contents_.setPosition(556, 70);
        packList.selectHandler(then(&XinTeHuiView::showPack));
        click(buyButton, &XinTeHuiView::buy);
    }

    void startOver() override { packList.selectedIndex(-1); }

private:
    void redraw() override {
        std::vector<ShownRow> packs = rows();
        if (packs.empty()) return;
        countdown_.start(secondsLeft(packs[0].data["kf_day"]));
        packList.array<TeHuilistItem>(std::move(packs));
        packList.keep();
    }
    // The seconds until the end of the activity. `days` are its first and its last day, counted from the opening of the
    // server.
    static int64_t secondsLeft(const Value& days) {
        constexpr int32_t usualLength = 7;
        int32_t firstDay = days[0].i(), length = days[1].i() - firstDay + 1;
        if (days.isNull() || length <= 0) length = usualLength;
        int32_t today = DateUtil::Mydays() - firstDay + 1;
        if (today < 1 || today > length) today = length;
        return DateUtil::shenyutimeNums(today, length);
    }

    // Shows the selected pack: its model, its contents, its price, and the privilege that the player needs to buy it.
    void showPack(int index) {
        auto* pack = packList.getItem<ShownRow>(index);
        if (!pack) return;
        headlineImage.skin("png.kaifu.tehui." + pack->part(PackHeadline));
        showModel(*pack);
        showContents(*pack);
        priceLabel.text(pack->data["consume_num"][0].s());
        int32_t privilege = pack->data.i("get_condition1");
        showIf(privilege > 0 && !pack->isDone(), privilegeLabel);
        privilegeLabel.text(language(Texts::privilegeNeeded, ItemConst::TeQuanName(privilege - 1)));
        showIf(index == 0, recommendedImage);
        showIf(pack->isDue(), buyButton);
        showIf(pack->isDone(), doneImage);
        ObjFilterUtil::showEffect(buyButton, pack->isDue());
    }
    void showModel(const ShownRow& pack) {
        std::string womansModel = pack.part(WomansModel);
        bool hasBoth = !womansModel.empty(), isWoman = myself().gender != 1;
        modelPodium.figure.setSourcedata(hasBoth ? "neiguan" : "player",
                                         hasBoth && isWoman ? womansModel : pack.part(Model), true);
    }
    // Shows the items in the pack, without those for other classes.
    void showContents(const ShownRow& pack) {
        std::vector<BaseBoxpanel::Item> contents;
        bool isForSecondClass = pack.data.i("career_limit") > 0;
        const Value& items = pack.data["award_items"];
        for (int i = 0; i < static_cast<int>(items.size()); ++i) {
            auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(items[i].i()));
            if (!item || ItemUtil::isEqupetJop(*item, isForSecondClass)) continue;
            item->counts = pack.data["award_num"][i].d();
            contents.push_back(item);
        }
        contents_.setData(contents);
    }

    void buy() {
        auto* pack = packList.selectedItem<ShownRow>();
        if (!pack) return;
        bool hasPrivilege = myself().tequanLvl >= pack->data.i("get_condition1");
        if (!hasPrivilege) return UIopenManager::Open({"quanli", 0, MenuParams::OPEN});
        bool needsSecondClass = pack->data.i("career_limit") == 1;
        if (needsSecondClass && session<UserData>().funArr.size() < 2) return MyAlert(askToLearnClass);
        MessageAlert({askToBuy, *pack}, {.cancel = true});
    }
    static Asking askToBuy(const ShownRow& pack) {
        return pack.asking(language(Texts::askToBuy, Deal::sum, 1, "礼包"),
                           {MoneyUtil::Yuanbao, pack.data["consume_num"][0].d(), false});
    }
    // The question whether the player wants to go to the teacher of a second class.
    static Asking askToLearnClass() {
        std::string text = language(learnSecondClass);
        return {std::string(split(text, '|')[0]), goToTeacher};
    }
    static void goToTeacher() {
        std::string text = language(learnSecondClass);
        if (SystemOpen::PageOpen("zhuanzhi", 0, Aloud)) Prompts::exeStr(std::string(split(text, '|')[1]));
    }

    BaseBoxpanel& contents_ = add<BaseBoxpanel>(3, 2, SlotLook{.offx = 10, .offy = 10});
    Countdown countdown_{timeLabel, DateUtil::getPeriodTimes_b};
};
const ActivityKind<XinTeHuiView> xinTeHuiView(2);
const OfferRow<TeHuilistItem, ShownRow> buttonRow;

}  // namespace

#include "base/text.h"
#include "features/social/friends/events.h"
#include "features/social/friends/FriendDataControl.h"
#include "gamedata/MoreUtil.h"
#include "haoyou_listUI.h"
#include "haoyou_shenqing_itemUI.h"
#include "haoyou_shenqingUI.h"
#include "haoyouUI.h"
#include "screens/panels/rules.h"
#include "screens/widgets/MobileOtherView.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "velm/OfferRow.h"

namespace {

const Screen<UIBase3D> players("TeamNearUser");

enum { Friends, Enemies, Blacklist, Requests, Nearby };
enum Decision : int32_t { Accept, Refuse };
constexpr int64_t everybody = 0;
constexpr double headHeight = 34;  // of the captions over a list, which stand here already

const std::string& guildOf(const FriendVO& other) {
    static const std::string none = "无";
    return other.familyName.empty() ? none : other.familyName;
}

struct FriendList : haoyou_listUI {
    void dataSource(const FriendVO& other) {
        namelab.text(other.name);
        zhiye.text(MoreUtil::jobName(other.faction));
        shuju.text(std::to_string(other.lvl));
        wanjiabanghui.text(guildOf(other));
        zaixianzhuangtai.text(languageList(10010, other.line ? 1 : 0));
        zaixianzhuangtai.color(other.line ? 0x55E714 : 0x808080);
    }
};

struct FriendsItem : haoyou_shenqing_itemUI {
    int64_t id = 0;
    FriendsItem() {
        click(but_ty, [this] { answer(Accept); });
        click(but_jj, [this] { answer(Refuse); });
    }
    void dataSource(const FriendVO& other) {
        id = other.id;
        lab_name.text(other.name);
        lab_lvl.text(std::to_string(other.lvl));
        lab_zy.text(MoreUtil::jobName(other.faction));
        wanjiabanghui.text(guildOf(other));
        but_ty.disabled(false);
        but_jj.disabled(false);
    }
    void answer(Decision answer) {
        SendEvent(Events::s_friendaddinfo, int32_t{answer}, id);
        but_ty.disabled(true);
        but_jj.disabled(true);
    }
};

struct FriendSView : haoyou_shenqingUI {
    BaseControl server;
    FriendSView() {
        addEvent(Events::friendsenddaata, &FriendSView::requestsCame);
        server.failed(Events::s_friendaddinfo,
                      [] { SendEvent(Events::s_friendsend); });  // who couldn't be answered still asks
        click(but_yjty, [this] { answerAll(Accept); });
        click(but_jujue, [this] { answerAll(Refuse); });
    }
    void requestsCame(const std::vector<FriendVO>& all) {
        Flist.array<FriendsItem>(all);
        Flist.selectedIndex(-1);
        clip_wanjia.index(Requests);
        showIf(all.empty(), clip_wanjia);
    }
    void answerAll(Decision answer) {
        if (Flist.length()) SendEvent(Events::s_friendaddinfo, int32_t{answer}, everybody);
    }
};

class FriendView : public haoyouUI {
public:
    FriendView() {
        tabs_.addBtnArr({&btn_hao, &btn_chou, &btn_hei, &btn_shen, &btn_fujin});
        addEvent(Events::friendupdate, [this] { showTab(tabs_.index()); });
        liebiao.selectHandler(then(&FriendView::openMenu));
        liebiao.clickRest = true;
        listen(text_haoyou, UIEvent::focusIn, [this] {
            isInput_ = true;
            text_haoyou.text("");
        });
        click(but_tj, &FriendView::sendAdd);
        tabs_.setindex(Friends);
    }
    void startOver() override { liebiao.selectedIndex(-1); }
    void opened() override {
        SendEvent(Events::s_friendsAll);
        tabs_.setindex(index);
    }

private:
    void showTab(int tab) {
        bool isList = tab >= Friends && tab <= Blacklist;
        showIf(isList, vie_haoyou, name5);
        showIf(!isList, name4);
        showIf(tab == Requests, requests_);
        clip_wanjia.visible(false);
        if (isList) {
            const std::vector<FriendVO>& list = known_.getAllData()[static_cast<size_t>(tab)];
            liebiao.array<FriendList>(list);
            clip_wanjia.index(tab);
            showIf(list.empty(), clip_wanjia);
        }
        if (tab == Requests) SendEvent(Events::s_friendsend);
        if (tab == Nearby && !nearby_) {
            nearby_ = players.fresh();
            if (nearby_) {
                nearby_->setPosition(requests_.x(), requests_.y() - headHeight);
                addChild(nearby_);
            }
        }
        if (nearby_) nearby_->visible(tab == Nearby);
        if (nearby_ && tab == Nearby) nearby_->dataSource(Value("friend"));
    }
    void openMenu(int index) {
        using Do = UserGNControl;
        static const std::vector<int> actions[] = {{Do::LOOK, Do::Team, Do::TALK, Do::DelFriend, Do::AddBlack},
                                                   {Do::LOOK, Do::Team, Do::DelConFriend, Do::ADDfriend},
                                                   {Do::LOOK, Do::Team, Do::Delblack, Do::ADDfriend}};
        if (auto* other = liebiao.getItem<FriendVO>(index))
            session<MobileOtherView>().showOther(*other, actions[std::clamp(other->priority, 0, 2)]);
    }
    void sendAdd() {
        std::string name(trim(text_haoyou.text()));
        if (!isInput_ || name.empty()) return AlertCode(130351);
        SendEvent(Events::s_addfriend_name, name);
    }

    FriendDataControl& known_ = session<FriendDataControl>();
    FriendSView& requests_ = addOver<FriendSView>(vie_shenqing);
    std::shared_ptr<UIBase3D> nearby_;
    TabPane& tabs_ = add<TabPane>(then(&FriendView::showTab));
    bool isInput_ = false;
};

const Registered<FriendView> haoyou("haoyou");
const OfferRow<FriendList, FriendVO> knownRow;
const OfferRow<FriendsItem, FriendVO> askingRow;
const RedDot requests("haoyou", Requests, [] { return !session<FriendDataControl>().yaoQingList.empty(); });

}  // namespace

#include "features/crossserver/season/events.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/Scenes.h"
#include "saiji_diUI.h"
#include "saiji_list1UI.h"
#include "saijiUI.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "script/Screen.h"

namespace {

const Screen<UIBase3D> awards("SaiJiAwardShow");

// What a division may bring, and how strong one should be.
class SaiJiZhanShiItem : public saiji_list1UI {
public:
    SaiJiZhanShiItem() { award_.targetObj(0, width()); }
    void dataSource(const Value& division) override {
        const Value& season = SaiJiControl::getJsonData();
        setAward(season["show_item"][0][division.i()], season["fighting"]);
    }
    void setAward(const Value& items, const Value& fighting) {
        setAwaditem(award_, items, {});
        lab_tj.fillIn(fighting);
    }

private:
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item_1, 3, 1);
};

// The divisions of the season: signing up for one, and in the end its champion.
class SaiJiView : public saijiUI {
public:
    SaiJiView() {
        UIBase3D* cards[] = {&card1, &card2, &card3};
        for (int32_t i = 0; i < 3; ++i) {
            cards[i]->dataSource(Value(i));
            click(*saijidi_[static_cast<size_t>(i)], [this, i = int64_t{i}] { select(static_cast<int32_t>(i)); });
        }
        click(btn_bm, [this] { MessageAlert({signingUp, division_}); });
        click(btn_jr, [] {
            if (SaiJiControl::getDataObj().state3) season().s_enterMap();
            else Alert("参赛资格不足");
        });
        click(btn_jl, &SaiJiView::turnAwards);
        redrawOn(Events::MobileKuaFuMateState, &SaiJiView::refresh);
        addEvent(Events::r_saijidiyilist, [this](const std::vector<PlayerCard>& champions) {
            for (size_t i = 0; i < lab_name.size(); ++i) {
                bool isThere = i < champions.size() && champions[i].id;
                lab_name[i]->text(isThere ? champions[i].chengzhuname : language(Texts::vacant));
            }
        });
    }
    void startOver() override { select(0); }
    void dataSource(const Value&) override {
        session<KuaFuDataControl>().s_State(Map_Saiji);
        refresh();
    }

private:
    static Asking signingUp(int32_t division) {
        constexpr int32_t forTheMonth = 180307, tooLate = -3523;
        if (SaiJiControl::now().getState() > SeasonCalendar::Points) {
            AlertCode(tooLate);
            return Asking();
        }
        return {language(forTheMonth, SaiJiControl::divisionName(division)),
                {[](int32_t division) { season().s_baoMing(division); }, division}};
    }
    void select(int32_t division) {
        division_ = division;
        for (int32_t i = 0; i < 3; ++i) xuanzhong[static_cast<size_t>(i)]->visible(i == division);
    }
    void refresh() {
        const auto& own = SaiJiControl::getDataObj();
        SeasonCalendar now = SaiJiControl::now();
        btn_bm.disabled(own.state3 > 0);
        btn_bm.label(own.state3 > 0 ? "已报名" : "报名");
        bool isForPoints = now.getState() == SeasonCalendar::Points,
             isKnockout = now.getState() == SeasonCalendar::Knockout;
        constexpr const char* stages[] = {"16进8", "8进4", "半决赛", "决赛"};
        for (size_t i = 0; i < 3; ++i) {
            clip_num[i]->visible(now.getState() == SeasonCalendar::SignUp);
            clip_jd[i]->visible(isForPoints || (isKnockout && !now.isOver()));
            lab_name[i]->visible(now.isOver());
            clip_num[i]->text("已报名 " + std::to_string(own.numArr[i]) + " 人");
            clip_jd[i]->text(isForPoints ? "积分赛进行中" : stages[std::clamp(now.getTaotaiday(), 0, 3)]);
        }
        if (now.isOver() && scene()) season().s_diyipaihang();
    }
    void turnAwards() {
        if (UIBase3D* shown = awards_.turn(8)) shown->dataSource(Value());
    }

    Sheet<UIBase3D>& awards_ = add<Sheet<UIBase3D>>([] { return awards.fresh(); });
    int32_t division_ = 0;
};

class SaiJiMaxView : public saiji_diUI {
public:
    SaiJiMaxView() {
        tabs_.setPosition(20, 104);
        tabs_.additem<SaiJiView>(but_saiji);
        tabs_.additem(btn_duizhen, "SaiJiDuiZhenMaxView");
        tabs_.additem(btn_paihang, "SaiJiPaiHang");
        tabs_.additem(btn_sc, "SaiJiShop");
        tabs_.additem(btn_gz, "SaiJiGuiZeView");
        closesWithScene(*this);
    }
    void opened() override {
        season().buyShop(0, 0);
        tabs_.setindex(index, true);
    }

private:
    TabPane& tabs_ = add<TabPane>();
};

const Registered<SaiJiMaxView> saiji("saiji");
const Registered<SaiJiZhanShiItem> saiJiZhanShiItem;
const OfferMember setAward("setAward", &SaiJiZhanShiItem::setAward);
const NpcEntrance gate(750, [](int32_t) { season().s_enterMap(); });

}  // namespace

#include "base/lists.h"
#include "combat/events.h"
#include "combat/skills/events.h"
#include "combat/skills/SkillDataMain.h"
#include "combat/skills/SkillSheZhiPanel.h"
#include "combat/skills/SkillShuoMingPanel.h"
#include "combat/skills/TupoSkillPanel.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "jineng_jinengUI.h"
#include "jineng_jinengwupinUI.h"
#include "jinengUI.h"
#include "jinengwupong_listUI.h"
#include "screens/panels/rules.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "skill_itemUI.h"
#include "skill_tupoUI.h"
#include "velm/OfferRow.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

using Skill = SkillStore::Skill;

constexpr int32_t maxText = 10055, setText = 20077;
constexpr int32_t firstItem = 50;  // smaller numbers are currencies

bool isFull(const SkillVO& skill) { return skill.maxexp() > 0 && skill.exp >= skill.maxexp(); }
bool canRaise(const SkillVO& skill) { return skill.lvl > 0 && skill.lvl < SkillConst::SkillMaxlvl && isFull(skill); }

// Of a class, without what everybody can do. Secret books, and all that a realm teaches, show when they are learned.
bool changeJineng_GJ(const SkillVO& skill) { return skill.use_lvl > 0 && skill.lvl <= 0; }
bool mijiCan(const SkillVO& skill) {
    int32_t before = skill.id - SkillConst::secret;
    return table("skill")[before].isNull() || (skill.lvl > 0 && !table("skill_up")[before].isNull());
}
std::vector<Skill> shownSkills() {
    std::vector<Skill> shown;
    for (const Skill& skill : session<SkillStore>().getSkill()) {
        bool isPlain = skill->id == SkillConst::PRODUCE_SKILL || skill->id == SkillConst::BASIC_SKILL;
        bool isKnown = !changeJineng_GJ(*skill) && mijiCan(*skill);
        if (!isPlain && SkillUtil::isBaseSFunkill(skill->id) && isKnown) shown.push_back(skill);
    }
    sortBy(shown, [](const Skill& skill) { return skill->id; });
    return shown;
}
const OfferAs skillRules[] = {
    {"JueseTishi.changeJineng_GJ", [](Skill skill) { return skill && changeJineng_GJ(*skill); }},
    {"JueseTishi.mijiCan", [](Skill skill) { return skill && mijiCan(*skill); }},
};

struct Skillitem : skill_itemUI {
    Skill shown = std::make_shared<SkillVO>();
    const std::string timeText = skill_time.text();

    Skillitem() {
        follow(*this, [this] { return coolLeft(); }).tell([this](int32_t left) {
            skill_time.text(left ? fillIn(timeText, {DateUtil::getPeriodTimes(left)}) : "");
        });
        icon.isSkill = true;
        icon.showTips = false;
        click(check_kg, [this] { FuzhuDatacontrol::addAutoSkill(shown->id, !check_kg.selected()); });
    }
    void dataSource(const Skill& skill) {
        shown = skill;
        bool isLearned = skill->lvl > 0;
        icon.data(skill);
        icon.lock(!isLearned);
        skill_name.text(skill->name);
        skill_name.gray(!isLearned);
        dengji.text("LV." + std::to_string(skill->lvl));
        lab_huode.text(skill->huode == "None" ? "" : skill->huode);
        showIf(isLearned, dengji, jineng, clip_lab);
        showIf(!isLearned, lab_huode);
        showIf(has(session<SkillStore>().getHotKey(), skill->id), yzb);
        bool isAuto = isLearned && SkillUtil::isAtuoSkill(skill->id, myself().faction);
        showIf(isAuto, check_kg, zidong);
        check_kg.selected(FuzhuDatacontrol::autoSkillIndex(skill->id) < 0);
        if (skill->tejies) showIf(false, jineng, clip_lab);
        int32_t most = skill->maxexp();
        bool isAtTop = !most || (skill->lvl >= SkillConst::SkillMaxlvl && skill->exp >= most);
        jineng.value(isAtTop ? 1 : std::min(1., static_cast<double>(skill->exp) / most));
        clip_lab.text(isAtTop ? language(maxText) : std::to_string(skill->exp) + "/" + std::to_string(most));
        showTishi(*this, canRaise(*skill), width() - 50);
    }
    int32_t coolLeft() const {
        bool isTold = any(table("fight_sundry")[29].items(), [&](const Value& id) { return id.i() == shown->id; });
        double until = isTold ? session<SkillStore>().getCDskill(shown->id) : 0;
        return std::max(0, GlobalConfig::daojishi(static_cast<int64_t>(until)));
    }
};

const OfferRow<Skillitem, Skill> skillRow;

struct Skill_WuPinItem : jinengwupong_listUI {
    void dataSource(const Value& told) override {
        auto shown = fromScript<std::shared_ptr<const DragVO>>(fromValue(told));
        if (shown) dataSource(shown);
    }
    void dataSource(const std::shared_ptr<const DragVO>& shown) {
        auto* skill = dynamic_cast<const SkillVO*>(shown.get());
        auto* item = dynamic_cast<const PropsVO*>(shown.get());
        lab_name.text(skill ? skill->name : item ? item->name : "");
        btn_xuanze.skin("png.skill." + std::to_string(shown->cid));
        btn_xuanze.setSize(83, 83);
        btn_xuanze.gray(skill && skill->lvl <= 0);
    }
};

// What can be put on the bar.
struct SkillSetView : jineng_jinengwupinUI {
    void setListArr() {
        std::vector<std::shared_ptr<DragVO>> skills, items;
        for (const Skill& skill : shownSkills())
            if (!skill->isPassive()) skills.push_back(skill);
        const Value& days = table("fight_sundry")[32];
        int64_t place = 0;
        for (const Value& item : table("fight_sundry")[27].items())
            if (DateUtil::kfDayNum() + 1 >= days[place++].i()) items.push_back(MoreUtil::getVobycid(item.i()));
        list_skill.array<Skill_WuPinItem>(skills);
        list_wp.array<Skill_WuPinItem>(items);
        if (list_wp.selectedIndex() < 0) list_skill.keep();
    }
};

struct TupoListItem : skill_tupoUI {
    int32_t skill = 0;

    TupoListItem() {
        icon.isSkill = true;
        icon.showTips = false;
        click(btn_jinengshu, [this] { SendEvent(Events::send_jinengtupo, skill); });
        follow(*this, [this] { return std::pair(SkillDataMain::canPay(skill), isReady()); }).tell([this](const auto&) {
            showReady();
        });
    }
    bool isReady() const {
        auto& main = session<SkillDataMain>();
        return main.isCantup(skill + SkillConst::secret) && main.SingeMijiBoo(skill);
    }
    void showReady() {
        skill_name1.color(SkillDataMain::canPay(skill) ? Color::GREEN : Color::RED);
        btn_jinengshu.disabled(!isReady());
        showTishi(*this, isReady(), width() - 50);
    }
    void dataSource(const Value& told) override { dataSource(told.i()); }
    void dataSource(int32_t book) {
        skill = book - SkillConst::secret;
        const Value& cost = table("skill")[skill];
        auto shown = session<SkillStore>().getSkillvo(book);
        bool isLearned = shown && shown->lvl > 0;
        icon.data(shown);
        skill_name.text(table("skill")[book].s("name"));
        int32_t item = cost.i("item_id");
        bool isMoney = item < firstItem;
        showIf(isMoney, money);
        if (isMoney) money.skin(MoneyUtil::showMoneyIcon(item));
        skill_name1.x(isMoney ? money.x() + 34 : money.x());
        skill_name1.text(isMoney ? MoneyUtil::getMoneyShowStr(cost.d("item_num"))
                                 : table("item")[item].s("name") + "x" + cost.s("item_num"));
        showIf(isLearned, yixuexi);
        showIf(!isLearned, skill_name1, btn_jinengshu);
        if (isLearned) showIf(false, money);
        showReady();
    }
};

// The skills on the left, and beside them what the chosen one does, or the places of the bar.
struct JinengPanelView : jineng_jinengUI {
    SkillShuoMingPanel& shuoming = add<SkillShuoMingPanel>();
    SkillSheZhiPanel& shezhi = add<SkillSheZhiPanel>();
    TupoSkillPanel& tupo = add<TupoSkillPanel>();
    SkillSetView& view_wuping = add<SkillSetView>();
    const std::string usualText = btn_peiyan.label();
    const double aboveButton = list_xz.height();

    JinengPanelView() {
        for (UIBase3D* panel : std::initializer_list<UIBase3D*>{&shuoming, &shezhi, &tupo}) panel->setPosition(588, 12);
        view_wuping.setPosition(12, 12);
        list_tupo.clickRest = true;
        list_tupo.selectHandler(then([this](int32_t index) {
            if (const int32_t* book = list_tupo.getItem<int32_t>(index)) tupo.show(*book);
        }));
        list_xz.clickRest = true;
        list_xz.selectHandler(then([this](int32_t index) {
            if (const Skill* skill = list_xz.getItem<Skill>(index)) shuoming.setdata(*skill);
        }));
        for (List* list : {&view_wuping.list_skill, &view_wuping.list_wp})
            list->selectHandler(then([this, list](int32_t index) { choose(*list, index); }));
        click(btn_peiyan, [this] { isshezhi(!shezhi.visible()); });
    }
    void choose(List& list, int32_t index) {
        if (index < 0) return;
        SkillSetView& all = view_wuping;
        (&list == &all.list_skill ? all.list_wp : all.list_skill).selectedIndex(-1);
        shezhi.choose(*list.getItem<std::shared_ptr<DragVO>>(index));
    }
    void showJiNengArr() {
        std::vector<Skill> skills = shownSkills();
        int first = indexOf(skills, true, [](const Skill& skill) { return canRaise(*skill); });
        list_xz.height(aboveButton);
        list_xz.array<Skillitem>(std::move(skills));
        list_xz.keep(std::max(first, 0));
    }
    void showBooks() {
        showIf(true, list_tupo, tupo);
        showIf(false, shezhi, view_wuping, shuoming, list_xz, btn_peiyan);
        list_tupo.array<TupoListItem>(session<SkillDataMain>().getmijiArr());
        list_tupo.keep();
    }
    void showRings() {
        list_xz.height(list_tupo.height());
        showIf(false, list_tupo, tupo, shezhi, view_wuping, btn_peiyan);
        showIf(true, shuoming, list_xz);
        list_xz.array<Skillitem>(SkillStore::getTeJieSkill());
        list_xz.keep();
    }
    void changeTab(int32_t tab) {
        if (tab == 1) showBooks();
        else if (tab == 2) showRings();
        else isshezhi(shezhi.visible());
    }
    void isshezhi(bool on) {
        showIf(false, list_tupo, tupo);
        showIf(true, btn_peiyan);
        btn_peiyan.label(on ? language(setText) : usualText);
        showIf(on, shezhi, view_wuping);
        showIf(!on, shuoming, list_xz);
        if (!on) return showJiNengArr();
        shezhi.shezhis();
        view_wuping.setListArr();
    }
};

struct SkillView : jinengUI {
    struct Answers : BaseControl {
        explicit Answers(SkillView& view) {
            reply(Events::upgrade_skilllevel, [view = &view] {
                if (view->isPopup())
                    UIeffadd::playOnceEff(UIeffadd::SHENGJI, *view, view->width() / 2, view->height() / 2);
            });
        }
    } answers{*this};
    TabPane& tabs = add<TabPane>(then(&SkillView::setTabindex));
    JinengPanelView& panel = add<JinengPanelView>();

    SkillView() {
        tabs.setPosition(24, 106);
        panel.setPosition(20, 104);
        tabs.addBtnArr({&btn_yx, &btn_tupo, &btn_shenji});
        tabs.additem(btn_heji, "HeJiSkillView");
        redrawOn(Events::skill_tupo_showgan, &SkillView::redraw);
        redrawOn(Events::return_jinengtupo, &SkillView::redraw);
        redrawOn(Events::skill_isuplevelshow, &SkillView::redraw);
    }
    // Two tabs fill the list, each from its first row on.
    void startOver() override {
        auto* wanted = std::any_cast<std::string>(&tag);
        panel.shezhi.visible(wanted && *wanted == "set");
        panel.list_xz.selectedIndex(-1);
        tag.reset();
    }
    void opened() override {
        SendEvent(Events::skill_info_sendjichu);
        SendEvent(Events::send_mijineng_infos);
        tabs.setindex(index, true);
    }
    void setTabindex(int32_t tab) {
        constexpr int32_t combos = 3;
        showIf(tab != combos, panel);
        if (tab == combos) return TabPane::tell(*tabs.getCom(tab), tab);
        panel.changeTab(tab);
    }
    void redraw() {
        if (tabs.index() == 1) panel.showBooks();
        else if (tabs.index() == 0 && !panel.shezhi.visible()) panel.showJiNengArr();
    }
};

const Registered<SkillView> jineng("jineng");
const Offer<&SkillView::setTabindex, &SkillShuoMingPanel::setdata, &SkillShuoMingPanel::SendSkillLevel,
            &SkillSheZhiPanel::shezhis, &SkillSetView::setListArr, &JinengPanelView::showJiNengArr,
            &JinengPanelView::changeTab>
    skillWindow;
const OfferMember skillWindowToo[] = {
    {"selecetap", [](SkillView& view, int32_t tab) { view.tabs.setindex(tab); }},
    {"isshezhi", [](SkillView& view) { view.panel.isshezhi(!view.panel.shezhi.visible()); }},
    {"isshezhi", [](JinengPanelView& panel) { panel.isshezhi(!panel.shezhi.visible()); }},
    {"setdata", &SkillSheZhiPanel::choose, nullptr},
    {"setPro", &SkillSheZhiPanel::choose, nullptr},
    {"shePro", &SkillSheZhiPanel::shezhis},
};
const OfferAs shownTab("SkillDataMain.indexType", Told{[] {
                           auto* view = session().find<SkillView>();
                           return view ? view->tabs.index() : 0;
                       }});
const RedDot raises("jineng", 0,
                    [] { return any(shownSkills(), [](const Skill& skill) { return canRaise(*skill); }); });
const RedDot breaksThrough("jineng", 1, [] { return session<SkillDataMain>().istupoGan(); });

}  // namespace

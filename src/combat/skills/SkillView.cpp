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

constexpr int32_t highestLevelText = 10055, backText = 20077;
constexpr int32_t firstItem = 50;  // smaller ids are currencies

bool isFull(const SkillVO& skill) { return skill.maxexp() > 0 && skill.exp >= skill.maxexp(); }
bool canUpgrade(const SkillVO& skill) { return skill.lvl > 0 && skill.lvl < SkillConst::SkillMaxlvl && isFull(skill); }

// True for a skill that the player must reach a level for, and that he hasn't learned yet.
bool changeJineng_GJ(const SkillVO& skill) { return skill.use_lvl > 0 && skill.lvl <= 0; }
// True if the skill window lists the skill. A secret book is only listed when the player has learned it.
bool mijiCan(const SkillVO& skill) {
    int32_t plainForm = skill.id - SkillConst::secret;
    bool isBook = !table("skill")[plainForm].isNull();
    return !isBook || (skill.lvl > 0 && !table("skill_up")[plainForm].isNull());
}
// The skills of the player's class that the window lists. Skills that all classes have are left out.
std::vector<Skill> shownSkills() {
    std::vector<Skill> skills;
    for (const Skill& skill : session<SkillStore>().getSkill()) {
        bool isOfAllClasses = skill->id == SkillConst::PRODUCE_SKILL || skill->id == SkillConst::BASIC_SKILL;
        bool isOfClass = !isOfAllClasses && SkillUtil::isBaseSFunkill(skill->id);
        if (isOfClass && !changeJineng_GJ(*skill) && mijiCan(*skill)) skills.push_back(skill);
    }
    sortBy(skills, [](const Skill& skill) { return skill->id; });
    return skills;
}
const OfferAs skillRules[] = {
    {"JueseTishi.changeJineng_GJ", [](Skill skill) { return skill && changeJineng_GJ(*skill); }},
    {"JueseTishi.mijiCan", [](Skill skill) { return skill && mijiCan(*skill); }},
};

// A row of the list of skills: icon, level, experience and cooldown.
struct Skillitem : skill_itemUI {
    Skill shown = std::make_shared<SkillVO>();
    const std::string cooldownText = cooldownLabel.text();

    Skillitem() {
        follow(*this, [this] { return cooldownLeft(); }).tell([this](int32_t seconds) {
            cooldownLabel.text(seconds ? fillIn(cooldownText, {DateUtil::getPeriodTimes(seconds)}) : "");
        });
        icon.isSkill = true;
        icon.showTips = false;
        click(manualCheckBox, [this] { FuzhuDatacontrol::addAutoSkill(shown->id, !manualCheckBox.selected()); });
    }
    // Shows the skill in this row.
    void dataSource(const Skill& skill) {
        shown = skill;
        bool isLearned = skill->lvl > 0;
        icon.data(skill);
        icon.lock(!isLearned);
        nameLabel.text(skill->name);
        nameLabel.gray(!isLearned);
        levelLabel.text("LV." + std::to_string(skill->lvl));
        sourceLabel.text(skill->huode == "None" ? "" : skill->huode);
        showIf(isLearned, levelLabel, expBar, expLabel);
        showIf(!isLearned, sourceLabel);
        showIf(has(session<SkillStore>().getHotKey(), skill->id), onBarLabel);
        bool canBeAutomatic = isLearned && SkillUtil::isAtuoSkill(skill->id, myself().faction);
        showIf(canBeAutomatic, manualCheckBox, manualCaption);
        manualCheckBox.selected(FuzhuDatacontrol::autoSkillIndex(skill->id) < 0);
        if (skill->tejies) showIf(false, expBar, expLabel);  // the skills of special rings have no experience
        showExp(*skill);
        showTishi(*this, canUpgrade(*skill), width() - 50);
    }
    void showExp(const SkillVO& skill) {
        int32_t neededExp = skill.maxexp();
        bool isAtTop = !neededExp || (skill.lvl >= SkillConst::SkillMaxlvl && skill.exp >= neededExp);
        expBar.value(isAtTop ? 1 : std::min(1., static_cast<double>(skill.exp) / neededExp));
        std::string exp = std::to_string(skill.exp) + "/" + std::to_string(neededExp);
        expLabel.text(isAtTop ? language(highestLevelText) : exp);
    }
    // The seconds until the skill can be used again. Only skills with a long cooldown show it; a table lists them.
    int32_t cooldownLeft() const {
        constexpr int64_t skillsWithCooldown = 29;
        const Value& listed = table("fight_sundry")[skillsWithCooldown];
        if (!any(listed.items(), [&](const Value& id) { return id.i() == shown->id; })) return 0;
        double end = session<SkillStore>().getCDskill(shown->id);
        return std::max(0, GlobalConfig::daojishi(static_cast<int64_t>(end)));
    }
};

const OfferRow<Skillitem, Skill> skillRow;

// A skill or an item that the player can put on the skill bar.
struct Skill_WuPinItem : jinengwupong_listUI {
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        auto content = fromScript<std::shared_ptr<const DragVO>>(fromValue(record));
        if (content) dataSource(content);
    }
    void dataSource(const std::shared_ptr<const DragVO>& content) {
        auto* skill = dynamic_cast<const SkillVO*>(content.get());
        auto* item = dynamic_cast<const PropsVO*>(content.get());
        if (skill) nameLabel.text(skill->name);
        else nameLabel.text(item ? item->name : "");
        iconImage.skin("png.skill." + std::to_string(content->cid));
        iconImage.setSize(83, 83);
        iconImage.gray(skill && skill->lvl <= 0);
    }
};

// The two lists of skills and items that the player can put on the skill bar.
struct SkillSetView : jineng_jinengwupinUI {
    void setListArr() {
        std::vector<std::shared_ptr<DragVO>> skills;
        for (const Skill& skill : shownSkills())
            if (!skill->isPassive()) skills.push_back(skill);
        skillList.array<Skill_WuPinItem>(skills);
        itemList.array<Skill_WuPinItem>(itemsForBar());
        if (itemList.selectedIndex() < 0) skillList.keep();
    }
    // Some items can only be used from a certain day on, counted from the opening of the server.
    static std::vector<std::shared_ptr<DragVO>> itemsForBar() {
        constexpr int64_t itemsRow = 27, firstDaysRow = 32;
        const Value& firstDays = table("fight_sundry")[firstDaysRow];
        int today = DateUtil::kfDayNum() + 1;
        std::vector<std::shared_ptr<DragVO>> items;
        int64_t column = 0;
        for (const Value& item : table("fight_sundry")[itemsRow].items()) {
            if (today >= firstDays[column].i()) items.push_back(MoreUtil::getVobycid(item.i()));
            ++column;
        }
        return items;
    }
};

// A row of the list of secret books: its price, and the button that breaks through to it.
struct TupoListItem : skill_tupoUI {
    int32_t skill = 0;

    TupoListItem() {
        icon.isSkill = true;
        icon.showTips = false;
        click(breakThroughButton, [this] { SendEvent(Events::send_jinengtupo, skill); });
        follow(*this, [this] { return std::pair(SkillDataMain::canPay(skill), isReady()); }).tell([this](const auto&) {
            showReady();
        });
    }
    bool isReady() const {
        auto& books = session<SkillDataMain>();
        return books.isCantup(skill + SkillConst::secret) && books.SingeMijiBoo(skill);
    }
    void showReady() {
        priceLabel.color(SkillDataMain::canPay(skill) ? Color::GREEN : Color::RED);
        breakThroughButton.disabled(!isReady());
        showTishi(*this, isReady(), width() - 50);
    }
    void dataSource(const Value& book) override { dataSource(book.i()); }  // for scripts
    void dataSource(int32_t book) {
        skill = book - SkillConst::secret;
        auto record = session<SkillStore>().getSkillvo(book);
        bool isLearned = record && record->lvl > 0;
        icon.data(record);
        nameLabel.text(table("skill")[book].s("name"));
        showPrice(table("skill")[skill]);
        showIf(isLearned, learnedLabel);
        showIf(!isLearned, priceLabel, breakThroughButton);
        if (isLearned) showIf(false, moneyIcon);
        showReady();
    }
    // Shows the price of a secret book: money or an item. `row` is the row of the plain skill in the table of skills,
    // which has the price of the improved form.
    void showPrice(const Value& row) {
        constexpr double iconWidth = 34;
        int32_t item = row.i("item_id");
        bool isMoney = item < firstItem;
        showIf(isMoney, moneyIcon);
        if (isMoney) {
            moneyIcon.skin(MoneyUtil::showMoneyIcon(item));
            priceLabel.text(MoneyUtil::getMoneyShowStr(row.d("item_num")));
        } else {
            priceLabel.text(table("item")[item].s("name") + "x" + row.s("item_num"));
        }
        priceLabel.x(moneyIcon.x() + (isMoney ? iconWidth : 0));
    }
};

// The content of the skill window's first three tabs. On the left is a list of skills or secret books. On the right is
// the description of the selected one, or the skill bar while the player changes that.
struct JinengPanelView : jineng_jinengUI {
    SkillShuoMingPanel& description = add<SkillShuoMingPanel>();
    SkillSheZhiPanel& barSettings = add<SkillSheZhiPanel>();
    TupoSkillPanel& bookDescription = add<TupoSkillPanel>();
    SkillSetView& barChoices = add<SkillSetView>();
    const std::string settingsText = settingsButton.label();
    const double heightAboveButton = skillList.height();

    // Lays out the panels, and shows in them what the player selects in the lists.
    JinengPanelView() {
        for (UIBase3D* panel : std::initializer_list<UIBase3D*>{&description, &barSettings, &bookDescription})
            panel->setPosition(588, 12);
        barChoices.setPosition(12, 12);
        bookList.clickRest = true;
        bookList.selectHandler(then([this](int32_t index) {
            if (const int32_t* book = bookList.getItem<int32_t>(index)) bookDescription.show(*book);
        }));
        skillList.clickRest = true;
        skillList.selectHandler(then([this](int32_t index) {
            if (const Skill* skill = skillList.getItem<Skill>(index)) description.setdata(*skill);
        }));
        for (List* list : {&barChoices.skillList, &barChoices.itemList})
            list->selectHandler(then([this, list](int32_t index) { choose(*list, index); }));
        click(settingsButton, [this] { isshezhi(!barSettings.visible()); });
    }
    // The player has selected a skill or an item for the bar. The selection in the other list is removed.
    void choose(List& list, int32_t index) {
        if (index < 0) return;
        bool isSkill = &list == &barChoices.skillList;
        List& otherList = isSkill ? barChoices.itemList : barChoices.skillList;
        otherList.selectedIndex(-1);
        barSettings.choose(*list.getItem<std::shared_ptr<DragVO>>(index));
    }
    // Lists the skills of the class. When nothing is selected yet, the first skill that can be upgraded is selected.
    void showJiNengArr() {
        std::vector<Skill> skills = shownSkills();
        int firstToUpgrade = indexOf(skills, true, [](const Skill& skill) { return canUpgrade(*skill); });
        skillList.height(heightAboveButton);
        skillList.array<Skillitem>(std::move(skills));
        skillList.keep(std::max(firstToUpgrade, 0));
    }
    void showBooks() {
        showIf(true, bookList, bookDescription);
        showIf(false, barSettings, barChoices, description, skillList, settingsButton);
        bookList.array<TupoListItem>(session<SkillDataMain>().getmijiArr());
        bookList.keep();
    }
    // Lists the skills that the player has by his special rings.
    void showRings() {
        skillList.height(bookList.height());
        showIf(false, bookList, bookDescription, barSettings, barChoices, settingsButton);
        showIf(true, description, skillList);
        skillList.array<Skillitem>(SkillStore::getTeJieSkill());
        skillList.keep();
    }
    void changeTab(int32_t tab) {
        if (tab == booksTab) showBooks();
        else if (tab == ringsTab) showRings();
        else isshezhi(barSettings.visible());
    }
    enum Tab : int32_t { skillsTab, booksTab, ringsTab, combinedTab };

    // Shows the first tab: with the settings of the skill bar, or with the list of skills.
    void isshezhi(bool showsSettings) {
        showIf(false, bookList, bookDescription);
        showIf(true, settingsButton);
        settingsButton.label(showsSettings ? language(backText) : settingsText);
        showIf(showsSettings, barSettings, barChoices);
        showIf(!showsSettings, description, skillList);
        if (!showsSettings) return showJiNengArr();
        barSettings.shezhis();
        barChoices.setListArr();
    }
};

// The skill window (技能).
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
        tabs.addBtnArr({&classTabButton, &booksTabButton, &ringsTabButton});
        tabs.additem(combinedTabButton, "HeJiSkillView");
        redrawOn(Events::skill_tupo_showgan, &SkillView::redraw);
        redrawOn(Events::return_jinengtupo, &SkillView::redraw);
        redrawOn(Events::skill_isuplevelshow, &SkillView::redraw);
    }
    // The tag "set" opens the window with the settings of the skill bar. No skill is selected, because the tabs of the
    // class and of the rings share the list.
    void startOver() override {
        auto* text = std::any_cast<std::string>(&tag);
        panel.barSettings.visible(text && *text == "set");
        panel.skillList.selectedIndex(-1);
        tag.reset();
    }
    void opened() override {
        SendEvent(Events::skill_info_sendjichu);
        SendEvent(Events::send_mijineng_infos);
        tabs.setindex(index, true);
    }
    void setTabindex(int32_t tab) {
        bool isCombined = tab == JinengPanelView::combinedTab;
        showIf(!isCombined, panel);
        if (isCombined) return TabPane::tell(*tabs.getCom(tab), tab);
        panel.changeTab(tab);
    }
    // Updates the open tab after the server has changed something. The settings of the bar stay as they are.
    void redraw() {
        int32_t tab = tabs.index();
        if (tab == JinengPanelView::booksTab) panel.showBooks();
        else if (tab == JinengPanelView::skillsTab && !panel.barSettings.visible()) panel.showJiNengArr();
    }
};

const Registered<SkillView> jineng("jineng");
const Offer<&SkillView::setTabindex, &SkillShuoMingPanel::setdata, &SkillShuoMingPanel::SendSkillLevel,
            &SkillSheZhiPanel::shezhis, &SkillSetView::setListArr, &JinengPanelView::showJiNengArr,
            &JinengPanelView::changeTab>
    skillWindow;
const OfferMember skillWindowCalls[] = {
    {"selecetap", [](SkillView& view, int32_t tab) { view.tabs.setindex(tab); }},
    {"isshezhi", [](SkillView& view) { view.panel.isshezhi(!view.panel.barSettings.visible()); }},
    {"isshezhi", [](JinengPanelView& panel) { panel.isshezhi(!panel.barSettings.visible()); }},
    {"setdata", &SkillSheZhiPanel::choose, nullptr},
    {"setPro", &SkillSheZhiPanel::choose, nullptr},
    {"shePro", &SkillSheZhiPanel::shezhis},
};
const OfferAs shownTab("SkillDataMain.indexType", Told{[] {
                           auto* view = session().find<SkillView>();
                           return view ? view->tabs.index() : 0;
                       }});
// The red dots on the button of the window and on its first two tabs.
const RedDot upgrades("jineng", 0,
                      [] { return any(shownSkills(), [](const Skill& skill) { return canUpgrade(*skill); }); });
const RedDot breaksThrough("jineng", 1, [] { return session<SkillDataMain>().istupoGan(); });

}  // namespace

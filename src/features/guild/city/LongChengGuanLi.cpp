#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "gamedata/serverOfRole.h"
#include "gamedata/UserData.h"
#include "longcheng_itemUI.h"
#include "npc_longcheng1UI.h"
#include "npc_longcheng2UI.h"
#include "npc_longcheng3_listUI.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/texts.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/MobileOtherView.h"
#include "velm/OfferRow.h"

namespace {

constexpr const char* panelKey = "longchengguanli";
constexpr int npcType = 61;  // the NPC that opens the panel

// A row in the list of the city's members.
struct QuanXianList : longcheng_itemUI {
    void dataSource(const CityMember& member) {
        constexpr const char* posts[] = {"成员", "副领主", "领主"};
        nameLabel.text(member.name);
        serverLabel.text(std::to_string(serverOfRole(member.id)));
        postLabel.text(posts[city().canExe(member.id)]);
    }
};

// A task for the granary (粮仓) that a lord can publish for all players of the city. The record is its row in the table
// `guojia_liangcang`.
class FaBuList : public npc_longcheng3_listUI {
public:
    FaBuList() {
        click(publishButton, [this] { MyAlert({askToPublish, task_}); });
    }
    void dataSource(const int32_t& task) {
        task_ = task;
        rewardSlot.show(row()["award_item"][0].i(), row()["award_num"][0].d());
        taskLabel.text(row().s("renwuname"));
        int32_t price = row().i("money_num");
        showIf(price > 0, moneyIcon);
        moneyIcon.index(row().i("money_type") - 1);
        priceLabel.text(price ? std::to_string(price) : "免费");
        publishButton.disabled(!city().canFaBu());
    }

private:
    const Value& row() const { return table("guojia_liangcang")[task_]; }
    // The question before a task is published. It closes when another lord has published a task in the meantime.
    static Asking askToPublish(int32_t task) {
        constexpr int32_t notAtThisTime = 215506, onlyOnceADay = 215505, askToPay = 215188;
        const Value &row = table("guojia_liangcang")[task], &hours = row["fabu_time"];  // when it can be published
        if (!DateUtil::isOpenActivity(hours[0].i(), hours[1].i())) {
            alertLanguage(notAtThisTime);
            return Asking();
        }
        if (!city().canFaBu()) {
            alertLanguage(onlyOnceADay);
            return Asking();
        }
        Deal deal{.costs = {{row.i("money_type"), row.i("money_num")}}, .isEveryday = true};
        return deal.asking(language(askToPay), {[](int32_t task) { city().s_fabu(task); }, task});
    }

    int32_t task_ = 0;
};

// The page with the rights of the lords (领主权限). The lord gives posts to members of the city there, and publishes
// the tasks for the granary.
class LongChengQuanXian : public npc_longcheng2UI {
public:
    LongChengQuanXian() {
        memberList.selectHandler(then(&LongChengQuanXian::openMenu));
        memberList.clickRest = true;
        addEvent(Events::longchenginfo, &LongChengQuanXian::showMembers);
        addEvent(Events::longchengliangcang, [this] { taskList.refresh(); });
    }
    void addedToStage() override {
        showMembers();
        taskList.array<FaBuList>(rowIds(table("guojia_liangcang")));
    }

private:
    void showMembers() {
        if (const CityData* data = city().getData()) memberList.array<QuanXianList>(data->list);
    }
    void openMenu(int index) {
        const CityMember* member = memberList.getItem<CityMember>(index);
        if (!member || city().canExe(myself().id) != LongChengControl::Lord) return;
        LongChengControl::Post post = city().canExe(member->id);
        if (post == LongChengControl::Lord) return;
        std::vector<int> actions{UserGNControl::L_yijiao, UserGNControl::L_renMing};
        if (post == LongChengControl::ViceLord) actions.push_back(UserGNControl::L_xie);
        session<MobileOtherView>().showOther({.id = member->id, .name = member->name}, actions);
    }
};

// The window in which the lords manage the city of their side (主城管理). Its level raises the damage and the
// protection of all players of the side.
class LongChengGuanLi : public npc_longcheng1UI {
public:
    LongChengGuanLi() {
        rights_->setPosition(24, 66);
        click(raiseButton, [] {
            if (checkIsLord()) city().s_lvlup();
        });
        click(rightsButton, [this] {
            if (checkIsLord()) showRights(true);
        });
        click(rights_->backButton, [this] { showRights(false); });
        addEvent(Events::longchenginfo, &LongChengGuanLi::showCity);
    }
    void opened() override {
        showRights(rights_->parent());  // keeps the page when the window is opened again at the beginning of a day
        showCity();
    }
    void close(const std::string& type) override {
        npc_longcheng1UI::close(type);
        rights_->removeSelf();
    }

private:
    // Whether the player is a lord or vice lord. If not, he is told that only they can do this.
    static bool checkIsLord() {
        constexpr int32_t onlyForLords = 215494;
        if (city().canExe(myself().id)) return true;
        alertLanguage(onlyForLords);
        return false;
    }
    // Switches between the page with the rights and the data of the city.
    void showRights(bool on) {
        city().s_data();
        showIf(!on, infoBox);
        if (on) addChild(rights_);
        else rights_->removeSelf();
    }
    // Shows the level and the funds of the city, what its level brings, and its lords.
    void showCity() {
        bool hasLostRights = rights_->parent() && !city().canExe(myself().id);
        if (hasLostRights) showRights(false);
        const CityData data = city().dataObj.value_or(CityData{});
        const Value& row = table("guojia")[data.lvl];
        int32_t price = row.i("exp");
        levelLabel.text(std::to_string(data.lvl));
        fundsLabel.text(std::to_string(data.money));
        priceLabel.text(row.s("exp"));
        raiseButton.disabled(price > data.money);
        damageLabel.text(fillIn(damageText_, {shortPercent(row.d("damage"))}));
        protectionLabel.text(fillIn(protectionText_, {shortPercent(row.d("hurt"))}));

        const std::vector<CityOfficer>& vices = data.item;
        showOfficer(&data.lord, lordLabel, lordImage);
        showOfficer(vices.size() > 0 ? &vices[0] : nullptr, viceLabel1, viceImage1);
        showOfficer(vices.size() > 1 ? &vices[1] : nullptr, viceLabel2, viceImage2);
    }
    static void showOfficer(const CityOfficer* officer, UILabel& name, Image& face) {
        bool isHeld = officer && officer->id;
        name.text(isHeld ? officer->name : language(Texts::vacant));
        showIf(isHeld, face);
        if (isHeld) face.skin("png.zuoshang." + std::to_string(officer->fun) + "_" + std::to_string(officer->sex));
    }

    // In the layout each of the two labels has the text of the other one.
    const std::string protectionText_ = damageLabel.text(), damageText_ = protectionLabel.text();
    const std::shared_ptr<LongChengQuanXian> rights_ = makeObject<LongChengQuanXian>();
};

const Registered<LongChengGuanLi> longChengGuanLi(panelKey);
const OfferRow<QuanXianList, CityMember> cityMemberRow;
const OfferRow<FaBuList> cityTaskRow([](const Value& record) { return record.i("id"); });
const NpcService service(npcType, [](int32_t npc) { openAt(npc, {.type = panelKey, .action = MenuParams::OPEN}); });

}  // namespace

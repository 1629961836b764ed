#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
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

constexpr const char* keeping = "longchengguanli";
constexpr int npcType = 61;
constexpr int32_t forLords = 215494;

struct QuanXianList : longcheng_itemUI {
    void dataSource(const CityMember& member) {
        constexpr const char* posts[] = {"成员", "副领主", "领主"};
        lab_mz.text(member.name);
        lab_gongxiang.text(std::to_string(member.id / 100000));
        lab_zhiwei.text(posts[city().canExe(member.id)]);
    }
};

// A task that the whole city can be given, by its row.
class FaBuList : public npc_longcheng3_listUI {
public:
    FaBuList() {
        click(btn_shao, [this] { MyAlert({publishing, task_}); });
    }
    void dataSource(const int32_t& task) {
        task_ = task;
        img_wp.show(row()["award_item"][0].i(), row()["award_num"][0].d());
        lab_jisha.text(row().s("renwuname"));
        int32_t price = row().i("money_num");
        showIf(price > 0, yuanbao1);
        yuanbao1.index(row().i("money_type") - 1);
        lab_yb.text(price ? std::to_string(price) : "免费");
        btn_shao.disabled(!city().canFaBu());
    }

private:
    const Value& row() const { return table("guojia_liangcang")[task_]; }
    // Another one who leads may have published one while he reads the question.
    static Asking publishing(int32_t task) {
        constexpr int32_t notNow = 215506, onceADay = 215505, costs = 215188;
        const Value &row = table("guojia_liangcang")[task], &open = row["fabu_time"];
        if (!DateUtil::isOpenActivity(open[0].i(), open[1].i())) {
            alertLanguage(notNow);
            return Asking();
        }
        if (!city().canFaBu()) {
            alertLanguage(onceADay);
            return Asking();
        }
        return Deal{.costs = {{row.i("money_type"), row.i("money_num")}}, .isEveryday = true}.asking(
            language(costs), {[](int32_t task) { city().s_fabu(task); }, task});
    }

    int32_t task_ = 0;
};

// The members, whom the lord can give posts, and the tasks.
class LongChengQuanXian : public npc_longcheng2UI {
public:
    LongChengQuanXian() {
        list_chengyuan1.selectHandler(then(&LongChengQuanXian::openMenu));
        list_chengyuan1.clickRest = true;
        addEvent(Events::longchenginfo, &LongChengQuanXian::showMembers);
        addEvent(Events::longchengliangcang, [this] { shop_listy.refresh(); });
    }
    void addedToStage() override {
        showMembers();
        shop_listy.array<FaBuList>(rowIds(table("guojia_liangcang")));
    }

private:
    void showMembers() {
        if (const CityData* data = city().getData()) list_chengyuan1.array<QuanXianList>(data->list);
    }
    void openMenu(int index) {
        const CityMember* member = list_chengyuan1.getItem<CityMember>(index);
        if (!member || city().canExe(myself().id) != LongChengControl::Lord) return;
        LongChengControl::Post post = city().canExe(member->id);
        if (post == LongChengControl::Lord) return;
        std::vector<int> actions{UserGNControl::L_yijiao, UserGNControl::L_renMing};
        if (post == LongChengControl::ViceLord) actions.push_back(UserGNControl::L_xie);
        session<MobileOtherView>().showOther({.id = member->id, .name = member->name}, actions);
    }
};

// Where the city grows, and its lord finds his rights.
class LongChengGuanLi : public npc_longcheng1UI {
public:
    LongChengGuanLi() {
        rights_->setPosition(24, 66);
        click(but_shengji, [] {
            if (checkLord()) city().s_lvlup();
        });
        click(but_quanxian, [this] {
            if (checkLord()) open(true);
        });
        click(rights_->but_quanxian, [this] { open(false); });
        addEvent(Events::longchenginfo, &LongChengGuanLi::showCity);
    }
    void opened() override {
        open(rights_->parent());  // another day begins while he looks at them
        showCity();
    }
    void close(const std::string& type) override {
        npc_longcheng1UI::close(type);
        rights_->removeSelf();
    }

private:
    static bool checkLord() {
        if (city().canExe(myself().id)) return true;
        alertLanguage(forLords);
        return false;
    }
    void open(bool isRights) {
        city().s_data();
        showIf(!isRights, box_info);
        if (isRights) addChild(rights_);
        else rights_->removeSelf();
    }
    void showCity() {
        if (rights_->parent() && !city().canExe(myself().id)) open(false);  // he has handed them over
        const CityData data = city().dataObj.value_or(CityData{});
        const Value& row = table("guojia")[data.lvl];
        lab_skill1.text(fillIn(damage_, {shortPercent(row.d("damage"))}));
        lab_skill2.text(fillIn(hurt_, {shortPercent(row.d("hurt"))}));
        lab_zysm.text(std::to_string(data.money));
        lab_zysm1.text(row.s("exp"));
        lab_lddj.text(std::to_string(data.lvl));
        but_shengji.disabled(row.i("exp") > data.money);
        showOfficer(&data.lord, lab_lzname, img_tx1);
        showOfficer(data.item.size() > 0 ? &data.item[0] : nullptr, lab_flzname1, img_tx2);
        showOfficer(data.item.size() > 1 ? &data.item[1] : nullptr, lab_flzname2, img_tx3);
    }
    static void showOfficer(const CityOfficer* who, UILabel& name, Image& face) {
        bool isHeld = who && who->id;
        name.text(isHeld ? who->name : language(Texts::vacant));
        showIf(isHeld, face);
        if (isHeld) face.skin("png.zuoshang." + std::to_string(who->fun) + "_" + std::to_string(who->sex));
    }

    // The layout has the two texts in each other's place.
    const std::string hurt_ = lab_skill1.text(), damage_ = lab_skill2.text();
    const std::shared_ptr<LongChengQuanXian> rights_ = makeObject<LongChengQuanXian>();
};

const Registered<LongChengGuanLi> longChengGuanLi(keeping);
const OfferRow<QuanXianList, CityMember> cityMemberRow;
const OfferRow<FaBuList> cityTaskRow([](const Value& told) { return told.i("id"); });
const NpcService service(npcType, [](int32_t npc) { openAt(npc, {.type = keeping, .action = MenuParams::OPEN}); });

}  // namespace

#include "base/random.h"
#include "config/GlobalConfig.h"
#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "npc_lcchengqiangUI.h"
#include "npc_longcheng6UI.h"
#include "npc_longcheng7UI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "session/NewHeroZhaoHuan.h"

namespace {

constexpr int32_t firstTower = 800502030, sides = 8;

const Value& bricks(int32_t quality) { return table("guojia_banzhuan")[quality]; }
const Value& rules() { return bricks(1); }
int32_t ownSide() { return myself().getLongChengIndex() - 1; }

bool checkOpen() {
    if (DateUtil::isOpenActivity(rules()["open_time"][0].i(), rules()["open_time"][1].i())) return true;
    AlertCode(Texts::notBegun);
    return false;
}

// The tower of a city's wall. Bricks are taken from the walls of the others and brought to one's own.
class LongChengTaLou : public npc_lcchengqiangUI {
public:
    LongChengTaLou() {
        award_.targetObj(own_->but_jianshe2.x(), own_->but_jianshe2.width());
        wait_.overHandler(then(&LongChengTaLou::showChange));
        click(own_->but_jianshe2, &LongChengTaLou::build);
        click(other_->but_cq, [] { demolish(LongChengControl::Take); });
        click(other_->but_genghuan, [] { demolish(LongChengControl::Change); });
        click(other_->but_cq1, [this] {
            if (walkTo(ownSide())) close();
        });
        redrawOn(Events::lczhuaninfo, &LongChengTaLou::showBricks);
    }
    void opened() override {
        const auto* npc = std::any_cast<int32_t>(&tag);
        bool isOwn = npc && *npc % 10 == ownSide();
        pan.removeAllChild();
        if (isOwn) pan.addChild(own_);
        else pan.addChild(other_);
        showBricks();
        city().s_zhuanInfo();
        if (npc) UIopenManager::addDisclose(*npc, "lctalou");
    }

private:
    static bool carries() { return city().zhuanInfo.lvl > 0; }

    static bool walkTo(int32_t side) {
        auto route = getThingVo(MAP_LONGCHENG, firstTower + side);
        if (route) SendEvent(Events::player_automove, *route);
        return route.has_value();
    }
    static void demolish(LongChengControl::Brick what) {
        if (!checkOpen()) return;
        bool isNew = what == LongChengControl::Take;
        session<NewHeroZhaoHuan>().showView({[](LongChengControl::Brick what) { city().s_chengZhuan(what); }, what},
                                            isNew ? NewHeroZhaoHuan::Demolish : NewHeroZhaoHuan::Build);
    }
    void build() {
        if (carries()) return city().s_completeZhuan();
        if (!checkOpen()) return;
        int32_t others = static_cast<int32_t>(chance() * (sides - 1)) % (sides - 1);
        walkTo((ownSide() + 1 + others) % sides);
        close();
    }

    void showBricks() {
        constexpr int32_t qualities = 215507;
        const CityBricks& state = city().zhuanInfo;
        int32_t left = rules().i("award_count") - state.num;
        std::string quality = languageList(qualities, static_cast<size_t>(std::max(0, state.lvl)));
        own_->lab_pzsm.fillIn(quality);
        other_->lab_zkpz1.fillIn(quality);
        own_->lab_bzcs.fillIn(left);
        other_->lab_hzcs.fillIn(left);
        own_->but_jianshe2.label(carries() ? "完成任务" : "前往拆墙");
        own_->but_jianshe2.disabled(left <= 0);
        other_->but_cq.disabled(left <= 0);
        const Value& award = bricks(carries() ? state.lvl : 1);
        setAwaditem(award_, award["award_item"], award["award_num"]);
        showIf(!carries(), other_->but_cq);
        showIf(carries(), other_->but_cq1);
        other_->but_genghuan.disabled(true);
        wait_.start(std::max(0, GlobalConfig::daojishi(int64_t{state.time} + rules().i("change_time"))));
    }
    void showChange() {
        bool hasBetter = !bricks(city().zhuanInfo.lvl + 1).isNull();
        other_->but_genghuan.disabled(!carries() || !hasBetter);
    }

    const std::shared_ptr<npc_longcheng7UI> own_ = make<npc_longcheng7UI>();
    const std::shared_ptr<npc_longcheng6UI> other_ = make<npc_longcheng6UI>();
    BaseBoxpanel& award_ = own_->addOver<BaseBoxpanel>(own_->zs_item1, 4, 1);
    Countdown wait_{other_->lab_lqsj};
};

const Registered<LongChengTaLou> longChengTaLou("lctalou");

}  // namespace

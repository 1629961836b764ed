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

constexpr int32_t firstTower = 800502030;  // the NPC on the wall of the first side; the others follow
constexpr int32_t sides = 8;

// The row for bricks of this quality, with their reward.
const Value& bricks(int32_t quality) { return table("guojia_banzhuan")[quality]; }
// The first row also has the rules for all bricks: the opening hours, and how many can be delivered each day.
const Value& rules() { return bricks(1); }
int32_t ownSide() { return myself().getLongChengIndex() - 1; }  // from 0

// Whether the player can take bricks at this time of the day. If not, he is told so.
bool checkOpen() {
    if (DateUtil::isOpenActivity(rules()["open_time"][0].i(), rules()["open_time"][1].i())) return true;
    AlertCode(Texts::notBegun);
    return false;
}

// The window of a tower on a city wall (城墙塔楼). At a tower of another side the player takes a brick out of the wall.
// At the tower of his own side he delivers it for a reward.
class LongChengTaLou : public npc_lcchengqiangUI {
public:
    LongChengTaLou() {
        reward_.targetObj(ownPage_->buildButton.x(), ownPage_->buildButton.width());
        wait_.overHandler(then(&LongChengTaLou::enableChange));
        click(ownPage_->buildButton, &LongChengTaLou::deliverOrFetch);
        click(otherPage_->takeButton, [] { takeBrick(LongChengControl::Take); });
        click(otherPage_->changeButton, [] { takeBrick(LongChengControl::Change); });
        click(otherPage_->returnButton, [this] {
            if (walkTo(ownSide())) close();
        });
        redrawOn(Events::lczhuaninfo, &LongChengTaLou::showBricks);
    }
    void opened() override {
        const auto* npc = std::any_cast<int32_t>(&tag);
        bool isOwnTower = npc && *npc % 10 == ownSide();  // the last digit of the NPC's id is the side
        pageBox.removeAllChild();
        if (isOwnTower) pageBox.addChild(ownPage_);
        else pageBox.addChild(otherPage_);
        showBricks();
        city().s_zhuanInfo();
        if (npc) UIopenManager::addDisclose(*npc, "lctalou");
    }

private:
    static bool carriesBrick() { return city().zhuanInfo.lvl > 0; }

    // Leads the player to the tower of a side. Returns false when there is no way.
    static bool walkTo(int32_t side) {
        auto route = getThingVo(MAP_LONGCHENG, firstTower + side);
        if (route) SendEvent(Events::player_automove, *route);
        return route.has_value();
    }
    // Takes a brick, or changes the carried one. A progress bar fills first, and the player mustn't move meanwhile.
    static void takeBrick(LongChengControl::Brick what) {
        if (!checkOpen()) return;
        auto progress = what == LongChengControl::Take ? NewHeroZhaoHuan::Demolish : NewHeroZhaoHuan::Build;
        session<NewHeroZhaoHuan>().showView({[](LongChengControl::Brick what) { city().s_chengZhuan(what); }, what},
                                            progress);
    }
    // Delivers the brick that the player carries. Without one, leads him to the tower of another side, chosen by
    // chance.
    void deliverOrFetch() {
        if (carriesBrick()) return city().s_completeZhuan();
        if (!checkOpen()) return;
        constexpr int32_t otherSides = sides - 1;
        int32_t choice = static_cast<int32_t>(chance() * otherSides) % otherSides;
        walkTo((ownSide() + 1 + choice) % sides);
        close();
    }

    // Shows the quality of the carried brick, and how many bricks the player can still deliver today, on both pages.
    void showBricks() {
        constexpr int32_t qualityNames = 215507;
        const CityBricks& bricks = city().zhuanInfo;
        int32_t left = rules().i("award_count") - bricks.num;
        std::string quality = languageList(qualityNames, static_cast<size_t>(std::max(0, bricks.lvl)));
        showOwnPage(quality, left);
        showOtherPage(quality, left);
    }
    void showOwnPage(const std::string& quality, int32_t left) {
        ownPage_->qualityLabel.fillIn(quality);
        ownPage_->leftLabel.fillIn(left);
        ownPage_->buildButton.label(carriesBrick() ? "完成任务" : "前往拆墙");
        ownPage_->buildButton.disabled(left <= 0);
        const Value& reward = bricks(carriesBrick() ? city().zhuanInfo.lvl : 1);
        setAwaditem(reward_, reward["award_item"], reward["award_num"]);
    }
    void showOtherPage(const std::string& quality, int32_t left) {
        otherPage_->qualityLabel.fillIn(quality);
        otherPage_->leftLabel.fillIn(left);
        otherPage_->takeButton.disabled(left <= 0);
        showIf(!carriesBrick(), otherPage_->takeButton);
        showIf(carriesBrick(), otherPage_->returnButton);
        otherPage_->changeButton.disabled(true);  // until `wait_` has ended
        int64_t changeTime = int64_t{city().zhuanInfo.time} + rules().i("change_time");
        wait_.start(std::max(0, GlobalConfig::daojishi(changeTime)));
    }
    void enableChange() {
        bool hasBetter = !bricks(city().zhuanInfo.lvl + 1).isNull();
        otherPage_->changeButton.disabled(!carriesBrick() || !hasBetter);
    }

    const std::shared_ptr<npc_longcheng7UI> ownPage_ = make<npc_longcheng7UI>();    // at the tower of the own side
    const std::shared_ptr<npc_longcheng6UI> otherPage_ = make<npc_longcheng6UI>();  // at the tower of another side
    BaseBoxpanel& reward_ = ownPage_->addOver<BaseBoxpanel>(ownPage_->rewardImage, 4, 1);
    Countdown wait_{otherPage_->waitLabel};  // until the player can change his brick
};

const Registered<LongChengTaLou> longChengTaLou("lctalou");

}  // namespace

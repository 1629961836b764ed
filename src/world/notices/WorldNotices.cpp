#include "config/Config.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/entities/Produce.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace {

const Refusal world(ByCode, {500959});
const Refusal worldQuietly(Silent, {800315, 801191});
const Refusal worldAlways(Never, {800603});

struct Statues {  // 800801
    Statue first, second, third;
};

struct WorldNotices : BaseControl {
    std::vector<Statue> diaoxiangArr;

    WorldNotices() {
        reply(801191, *this, &WorldNotices::gathers);
        request(Events::upLvlShield, 101120);
        request(Events::s_gongxun, 100678);
        reply(500678, [] {});
        request(Events::s_qilinginfo, 101104);
        reply(500959, [](int32_t kind, int32_t isAccepted) {
            constexpr int32_t texts[2][2] = {{215512, 215510}, {215513, 215511}};
            alertLanguage(texts[kind != 0][isAccepted != 0]);
        });
        reply(500142, *this, &WorldNotices::jailed);
        request(Events::s_zhuizong, 100209);
        reply(500209, [](const ScenePlace& place) {
            SendEvent(Events::r_zhuizong, place.sceneId, Cell{place.posX, place.posY});
        });
        reply(800801, [this](const Statues& all) {
            diaoxiangArr = {all.first, all.second, all.third};
            tellStatues();
        });
        addEvent(Events::hasStatue, [this](const Statue& his) {
            auto place = std::ranges::find(diaoxiangArr, his.scenId, &Statue::scenId);
            place == diaoxiangArr.end() ? diaoxiangArr.push_back(his) : void(*place = his);
            tellStatues();
        });
        reply(500685, [](const std::vector<TreasurePoints>& points, const std::vector<PieceCount>& pieces) {
            SendEvent(Events::r_zhenbaoxinxi, points, pieces);
        });
        reply(800315, [](const PlatformVip& vip) {
            if (AgentConfig::banben == 1) SendEvent(Events::squillodata, vip);
        });
        reply(800603, [](int32_t) {});
    }

    // Only a package shows them.
    void tellStatues() const {
        if (UIopenManager::isOpen("DiaoXiang")) SendEvent(Events::s_diaoxiang, diaoxiangArr);
    }

    // Who gathers something stands over it, and turns to it.
    void gathers(const Gathers& notice) {
        auto* user = dynamic_cast<User*>(ThingUtil::getThingById(notice.who));
        auto* found = dynamic_cast<Produce*>(ThingUtil::getThingById(notice.what));
        if (!user || !found) return;
        found->tellOf(notice.name);
        bool begins = !notice.name.empty();
        if (begins && user->pathPosition != found->pathPosition)
            user->Dir(MapUtil::getDirection(user->pathPosition, found->pathPosition));
        user->wakuang(begins);
    }

    // Who was too fast has to wait.
    void jailed(int32_t until) {
        auto notice = [](int32_t left) -> Asking {
            return {"本游戏禁止使用加速,多次使用将会长期封号\n剩余时间：" + DateUtil::getPeriodTimes(left)};
        };
        if (int32_t left = GlobalConfig::daojishi(until); left > 0) MessageAlert({notice, left});
    }
};

const Controller<WorldNotices> worldNotices;
const Offer<&WorldNotices::diaoxiangArr> statues("GlobalVar");

}  // namespace

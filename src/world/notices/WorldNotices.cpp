#include "config/Config.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/ScriptEvents.h"
#include "world/entities/Produce.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/notices/Statues.h"
#include "world/replication/messages.h"

namespace {

const Refusal world(ByCode, {cityTaskAnswered});
const Refusal worldQuietly(Silent, {newPlatformVip, somebodyGathers});
const Refusal worldAlways(Never, {mergedServersChanged});

struct WorldNotices : BaseControl {
    WorldNotices() {
        reply(somebodyGathers, *this, &WorldNotices::gathers);
        reply(cityTaskAnswered, [](int32_t kind, int32_t isAccepted) {
            constexpr int32_t texts[2][2] = {{215512, 215510}, {215513, 215511}};
            alertLanguage(texts[kind != 0][isAccepted != 0]);
        });
        reply(askVillage, *this, &WorldNotices::jailed);
        reply(Events::s_zhuizong,
              [](const ScenePlace& place) { SendEvent(Events::r_zhuizong, place.sceneId, place.posX, place.posY); });
        reply(newStatues, [](const Statue& first, const Statue& second, const Statue& third) {
            session<Statues>().diaoxiangArr = {first, second, third};
            if (UIopenManager::isOpen("DiaoXiang")) SendEvent(Events::s_diaoxiang);
        });
        reply(treasurePointsChanged,
              [](const std::vector<TreasurePoints>& points, const std::vector<PieceCount>& pieces) {
                  SendEvent(Events::r_zhenbaoxinxi, points, pieces);
              });
        reply(newPlatformVip, [](const PlatformVip& vip) {
            if (AgentConfig::banben != 1) return;
            PlayerData& me = myself();
            me.isHorL = vip.isHorL;
            me.hlvl = vip.hlvl;
            me.nhlvl = vip.nhlvl;
            me.bluelvl = vip.bluelvl;
            me.nbluelvl = vip.nbluelvl;
            SendEvent(Events::squillodata, vip);
        });
        reply(mergedServersChanged, [this](int32_t servers) { lianfu = servers; });
    }

    // Who gathers something stands over it, and turns to it.
    void gathers(const Gathers& notice) {
        auto* user = dynamic_cast<User*>(ThingUtil::getThingById(notice.who));
        auto* found = dynamic_cast<Produce*>(ThingUtil::getThingById(notice.what));
        bool begins = !notice.name.empty();
        if (begins && notice.who != myself().id) ThingUtil::addNotPro(notice.what);
        if (found) found->tellOf(notice.name);
        if (!user || !found) return;
        if (begins && user->pathPosition != found->pathPosition)
            user->Dir(MapUtil::getDirection(user->pathPosition, found->pathPosition));
        user->wakuang(begins);
    }

    int32_t lianfu = 0;  // whether the server is linked with others, or has been merged

    // Who was too fast has to wait.
    void jailed(int32_t until) {
        auto notice = [](int32_t until) -> Asking {
            int32_t left = GlobalConfig::daojishi(until);
            if (left <= 0) return {};
            return {"本游戏禁止使用加速,多次使用将会长期封号\n剩余时间：" + DateUtil::getPeriodTimes(left)};
        };
        NoticeAlert({notice, until});
    }
};

const Controller<WorldNotices> worldNotices;
const ScriptRecord followed({"r_zhuizong"}, {"scenId", "px", "py"});
const OfferAs linked("ServerConfig.lianfu", &WorldNotices::lianfu);
const Offer<&Statues::diaoxiangArr> honoured("GlobalVar");

}  // namespace

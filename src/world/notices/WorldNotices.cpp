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

// Receives messages about other players and the servers that belong to no single feature.
struct WorldNotices : BaseControl {
    WorldNotices() {
        reply(somebodyGathers, *this, &WorldNotices::gathers);
        reply(cityTaskAnswered, *this, &WorldNotices::showAnswer);
        reply(askVillage, *this, &WorldNotices::showPenalty);
        reply(newPlatformVip, *this, &WorldNotices::setPlatformVip);
        reply(mergedServersChanged, [this](int32_t servers) { lianfu = servers; });
        hearForScripts();
    }

    // Messages that only windows of scripts show: where another player is, the statues of the town, and the player's
    // treasures.
    void hearForScripts() {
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
    }

    // Another player has answered the player's request or invitation for a task in the guild city.
    void showAnswer(int32_t kind, int32_t isAccepted) {
        constexpr int32_t requestRefused = 215512, requestAccepted = 215510;
        constexpr int32_t invitationRefused = 215513, invitationAccepted = 215511;
        bool isInvitation = kind != 0;
        if (isInvitation) alertLanguage(isAccepted ? invitationAccepted : invitationRefused);
        else alertLanguage(isAccepted ? requestAccepted : requestRefused);
    }

    // Stores the player's VIP levels at the platform. Only one edition of the game has them.
    void setPlatformVip(const PlatformVip& vip) {
        constexpr int editionWithLevels = 1;
        if (AgentConfig::banben != editionWithLevels) return;
        PlayerData& me = myself();
        me.isHorL = vip.isHorL;
        me.hlvl = vip.hlvl;
        me.nhlvl = vip.nhlvl;
        me.bluelvl = vip.bluelvl;
        me.nbluelvl = vip.nbluelvl;
        SendEvent(Events::squillodata, vip);
    }

    // A player has begun or stopped to gather from a plant. His name is written over the plant, and he turns to it.
    void gathers(const Gathers& notice) {
        auto* user = dynamic_cast<User*>(ThingUtil::getThingById(notice.who));
        auto* plant = dynamic_cast<Produce*>(ThingUtil::getThingById(notice.what));
        bool begins = !notice.name.empty(), isOther = notice.who != myself().id;
        if (begins && isOther) ThingUtil::addNotPro(notice.what);  // the player can't gather from it for now
        if (plant) plant->tellOf(notice.name);
        if (!user || !plant) return;
        if (begins && user->pathPosition != plant->pathPosition)
            user->Dir(MapUtil::getDirection(user->pathPosition, plant->pathPosition));
        user->wakuang(begins);
    }

    int32_t lianfu = 0;  // not 0 if the server is connected with others, or was merged with them

    // A player who has moved faster than the game allows is held in the village until this time, and is told why.
    void showPenalty(int32_t until) {
        auto notice = [](int32_t until) -> Asking {
            int32_t secondsLeft = GlobalConfig::daojishi(until);
            if (secondsLeft <= 0) return {};
            return {"本游戏禁止使用加速,多次使用将会长期封号\n剩余时间：" + DateUtil::getPeriodTimes(secondsLeft)};
        };
        NoticeAlert({notice, until});
    }
};

const Controller<WorldNotices> worldNotices;
const ScriptRecord followed({"r_zhuizong"}, {"scenId", "px", "py"});
const OfferAs linked("ServerConfig.lianfu", &WorldNotices::lianfu);
const Offer<&Statues::diaoxiangArr> honoured("GlobalVar");

}  // namespace

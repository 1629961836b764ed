#include "config/GlobalConfig.h"
#include "config/StoredSettings.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/UserData.h"
#include "login/messages.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/Player.h"
#include "world/replication/events.h"

namespace {

const Refusal character(Silent, {Events::s_alltitle, Events::s_hero_tran, ownTitlesChanged});
const Refusal power(Never, {combatPowerChanged});

// The player's own character: his titles, settings, mount, name and class.
struct CharacterNotices : BaseControl {
    int64_t mergedUntil = 0;  // with his hero

    CharacterNotices() {
        reply(Events::s_alltitle, *this, &CharacterNotices::setTitles);
        reply(ownTitlesChanged, *this, &CharacterNotices::setTitles);
        refused(Events::s_addtitle, [](int32_t) { SendEvent(Events::r_chenghaocheng); });  // he wears what he wore
        reply(askSettings, [](const StoredSettings& stored) {
            if (!stored.take()) SendEvent(Events::s_xitong);
        });
        addEvent(Events::s_xitong, [this] {
            Setting::loaded ? con.Save(saveSettings, SettingsUpdate::current()) : con.Send(askSettings);
        });

        addEvent(Events::s_addmounts, [this] {
            if (MapUtil::isCanAddzuoji()) con.Send(mountOrDismount);
        });
        reply(combatPowerChanged, [](int32_t power) {
            myself().zhandou = power;
            SendEvent(Events::updataZuoShangZhanDouLi);
            SendEvent(Events::upzhangdouli_num);
            SendEvent(Events::playerprochange);
        });
        reply(mountActivated, *this, &CharacterNotices::activated);
        reply(chatterSilenced, [](const std::string& name) { SendEvent(Events::deleteChatByName, name); });
        reply(becameRed, [] { MyAlert(215252); });

        reply(Events::s_hero_tran, [] {
            for (const auto& hero : myself().heroId)
                if (hero) hero->gjstate = 0;
            SendEvent(Events::return_hero_zhaohuan);
        });
        reply(heroPauseChanged, [this](int32_t seconds) {
            mergedUntil = GlobalConfig::secondsAfter(seconds);
            avatar().yingxiongheit(seconds);
        });
        reply(Events::s_hero_heti, [] {});
        addEvent(Events::longcheng_zhanling,
                 [this](int32_t state, std::optional<int32_t> on) { con.Send(tellCityState, state, on.value_or(1)); });
    }
    void start() override {
        con.Send(Events::s_alltitle);
        if (!Setting::loaded) con.Send(askSettings);
    }

    void setTitles(const std::vector<OwnTitle>& titles) {
        session<OwnTitles>().all = titles;
        SendEvent(Events::TitleChange, titles);
    }

    // The server has given him something that he wears from now on.
    void activated(int32_t cid) {
        int32_t part = table("item")[cid].i("part");
        if (part == EqConst::MOUNT) SendEvent(Events::jihuozuoqi, cid);
        else if (part == EqConst::MEDAL || part == EqConst::WING) session<ItemDataManager>().addEquByCid(cid);
    }
};

const Controller<CharacterNotices> characterNotices;
const OfferAs isHeti("GlobalVar.isHeti",
                     Told{[] { return GlobalConfig::daojishi(session<CharacterNotices>().mergedUntil) > 0; }});

}  // namespace

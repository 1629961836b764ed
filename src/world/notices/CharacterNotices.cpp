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

// Receives the messages about the player's own character: titles, settings, combat power, mount and heroes.
struct CharacterNotices : BaseControl {
    int64_t mergedUntil = 0;  // the server's time in seconds until which he is merged with his hero

    CharacterNotices() {
        reply(Events::s_alltitle, *this, &CharacterNotices::setTitles);
        reply(ownTitlesChanged, *this, &CharacterNotices::setTitles);
        // If the server refuses the title that the player has chosen, the windows show again the titles that he wears.
        refused(Events::s_addtitle, [](int32_t) { SendEvent(Events::r_chenghaocheng); });
        reply(askSettings, [](const StoredSettings& stored) {
            if (!stored.take()) SendEvent(Events::s_xitong);
        });
        addEvent(Events::s_xitong, [this] {
            if (Setting::loaded) con.Save(saveSettings, SettingsUpdate::current());
            else con.Send(askSettings);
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
        reply(becameRed, [] {
            constexpr int32_t losesMoreItems = 215252;
            MyAlert(losesMoreItems);
        });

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

    // The player has got a mount, a medal or wings, and wears them from now on. `cid` is the id of the item's row.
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

// Offers functions of the game to scripts that belong to no other file, and the player's settings.
#include "app/ScriptApp.h"
#include "combat/FightControl.h"
#include "config/Setting.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/dungeons/mining/GuajiControl.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Recharges.h"
#include "gamedata/speakWord.h"
#include "gamedata/UrlManager.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/ScriptEvents.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"

#include <variant>

namespace {

// The functions are template arguments, so the list is fixed when the program is built, and
// renaming or removing one of them breaks the build here. Names that differ only in case, such as
// getZuoShangImg and getZuoshangImg, are separate functions, and both entries are needed.
const Offer<&UrlManager::getIcon, &UrlManager::getBossHead, &UrlManager::getStateImg, &UrlManager::getToolImg,
            &UrlManager::getKqiQiImg, &UrlManager::getZhenbaoSkill, &UrlManager::getLianHunimg,
            &UrlManager::getModuleSkin, &UrlManager::getItemicon, &UrlManager::getOtherImg, &UrlManager::getDescHeadImg,
            &UrlManager::getNpcBiaoti, &UrlManager::getMaxmapurl, &UrlManager::getSkillIcon, &UrlManager::getDiyiImg,
            &UrlManager::getTitleimg, &UrlManager::diedTishi, &UrlManager::getTeHui, &UrlManager::getCangBImg,
            &UrlManager::getActivity, &UrlManager::getGuangHui, &UrlManager::getGoJiDiTuImg, &UrlManager::getImgURLpng,
            &UrlManager::getImgURLCangbaotu, &UrlManager::getYongzheImg, &UrlManager::getFuLiImg,
            &UrlManager::getShiZhuangName, &UrlManager::getShiZhuang, &UrlManager::getZuoShangImg,
            &UrlManager::getZuoshangImg, &UrlManager::getNewBieopneImg, &UrlManager::getMinMapImg,
            &UrlManager::getFubenImg, &UrlManager::getGongChengTiShi, &UrlManager::getBianqiangimg>
    addresses;
const Offer<&ItemDataManager::getItemCntByItemCid, &ItemDataManager::getItemArrByItemCid, &ItemDataManager::getVoByCid,
            &ItemDataManager::getItemDaZaoCid, &ItemDataManager::getItemHeItemCid, &ItemDataManager::getItemEQLvl,
            &ItemDataManager::getItemBaoshiNum, &ItemDataManager::getGemCntByCid, &ItemDataManager::getSkillBookNum,
            &ItemDataManager::getBagitemBytype, &ItemDataManager::getOpenNeedMoney, &ItemDataManager::getBagItemVoByCid,
            &ItemDataManager::getDataByPart, &ItemDataManager::getBodyitem, &ItemDataManager::getRoleEquptNum,
            &ItemDataManager::IsBagfall>
    things;
// One list may mix functions of several classes, so a single function can be added here without a
// list for its class.
const Offer<&MoneyUtil::getMoneyIcon, &Recharges::dayChongZhi, &MapUtil::isBossScene, &ThingUtil::getThingByName,
            &SystemOpen::isOpenlvl, &XinheroMange::isdie, &GuajiControl::sendBuyHZC, &FightControl::isBaseSkill>
    others;
// A free function names no class in its template argument, unlike the entries above. Here a name
// is passed to the constructor instead.
const Offer<getSpeakWord> words("Definitions");

// The player's settings. Changes by a script are sent to the server with the event "s_xitong".
struct Settings : ScriptObject {
    using Variable = std::variant<int32_t*, bool*>;
    // Returns null if there is no setting of this name.
    static const Variable* find(const std::string& name) {
        // Built at the first call and never changed, so the returned pointers stay valid until the
        // program ends. The entries hold addresses of the live settings, not copies, and the keys
        // are literals that need no owner. The variant takes its alternative from the type of the
        // address, so a setting that is neither int32_t nor bool doesn't compile until Variable is
        // extended.
        static const std::map<std::string_view, Variable> all = {{"level", &Setting::level},
                                                                 {"volume", &Setting::volume},
                                                                 {"soundOpen", &Setting::soundOpen},
                                                                 {"soundVolume", &Setting::soundVolume},
                                                                 {"musicVolume", &Setting::musicVolume},
                                                                 {"commonFight", &Setting::commonFight},
                                                                 {"team", &Setting::team},
                                                                 {"deal", &Setting::deal},
                                                                 {"challenge", &Setting::challenge},
                                                                 {"otherHp", &Setting::otherHp},
                                                                 {"selfHp", &Setting::selfHp},
                                                                 {"effect", &Setting::effect},
                                                                 {"otherBody", &Setting::otherBody},
                                                                 {"loaded", &Setting::loaded},
                                                                 {"lineNum", &Setting::lineNum}};
        // The name has to match exactly, including case: "Level" doesn't find "level".
        auto found = all.find(name);
        return found == all.end() ? nullptr : &found->second;
    }
    ScriptValue get(const std::string& name) override {
        const Variable* found = find(name);
        // The visitor is compiled once for int32_t and once for bool, so toScript receives the
        // setting's real type. An unknown name gives a default ScriptValue instead of an error.
        return found ? std::visit([](auto* setting) { return toScript(*setting); }, *found) : ScriptValue();
    }
    // Writes straight into the static variable, so code that reads the setting sees the change at
    // once. Nothing is sent from here, and an unknown name is ignored.
    void set(const std::string& name, const ScriptValue& value) override {
        const Variable* found = find(name);
        if (!found) return;
        // The target type comes from the pointer: for a bool* the value is read with
        // fromScript<bool>, for an int32_t* with fromScript<int32_t>. A setting thus keeps its
        // type whatever the script assigns.
        std::visit([&](auto* setting) { *setting = fromScript<std::remove_pointer_t<decltype(setting)>>(value); },
                   *found);
    }
};

}  // namespace

// The offers above are static objects of this file, which are ready before this function runs in
// normal program flow. A call from the static initialisation of another file could come before
// them.
void addForScripts() {
    ScriptEvents::define();
    ScriptOffers::define();
    // The object has no data of its own, because the values live in the static members of Setting.
    // It only translates between names and variables, so the settings don't depend on how long it
    // lives.
    Script::define("Setting", std::make_shared<Settings>());
}

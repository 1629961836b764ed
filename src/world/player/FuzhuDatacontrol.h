#pragma once
#include "net/BaseControl.h"
#include "world/player/events.h"

// The player's assist settings (辅助): what his character does automatically, such as drinking potions and picking up
// items, and what is shown in the scene. The server stores them as a list of numbers, and only the client knows what
// they mean. Code that changes a setting raises Events::s_savefuzhudata afterwards.
class FuzhuDatacontrol : public BaseControl {
public:
    // The places of the settings in the list. Where nothing else is said, 1 means on and 0 off.
    enum Setting : size_t {
        autoYao,      // drink a potion when the player's health falls below HpValue
        HpValue,      // in percent, like the other values of health
        autoHeroYao,  // the same for his hero
        heroHpValue,
        autoBuyBack,  // use a scroll to return to the camp below autoBackHp, and buy one if there is none
        autoBackHp,
        autoBuyChuan,  // the same for a scroll that leads to a random place
        autoChuanHp,
        autoUseSkill,  // use skills automatically
        autoZhaoHuan,  // summon a creature automatically
        pickMoney,     // pick up money; the next four are for other kinds of items
        pickEquip,
        pickPotions,
        pickMaterials,
        pickOthers,
        pickLevel,  // the lowest level of equipment that is picked up
        musicOpen,  // the volume of the music
        PingMuZhenDong,
        autoZhenBaoSkill,  // use combined skills against bosses and players
        autoFindBoss,      // walk through the scene to look for monsters
        soundOpen,         // the volume of sounds
        autoPickOther,     // bits from PickBit: the kinds of special equipment that are picked up
        IsUserItem,
        RecordTeam,  // play voice messages of the team automatically; the next three are for other chat channels
        RecordWorld,
        RecordNearby,
        RecordFAMILY,
        autoZuoJi,     // mount before a walk
        xianDuixiang,  // bits from Sight: what is shown in the scene
        HuiShouIndex,
        firstSkill,  // from here on, the list contains the ids of the skills that are used automatically
    };
    // The kinds of things and effects that the player can hide in the scene. Each number is the position of a bit in
    // the setting `xianDuixiang`.
    enum Sight { others = 1, guildMates, monsters, wings, effects, shaking, titles, companions };
    // The kinds of special equipment that the player can let his character pick up: divine equipment, soul equipment,
    // feathers of wings, awakened equipment, and gear for mounts.
    enum PickBit { pickShenZhuang, picjHunZhuang, pickYuMao, pickJueXing, pickZuoqi };

    FuzhuDatacontrol();
    void start() override;
    ~FuzhuDatacontrol() override { arr = usual; }

    static const std::vector<int32_t> usual;  // the settings of a new player, without skills
    static std::vector<int32_t> arr;          // the current settings

    static bool isAutoFindBoss() { return arr[autoFindBoss]; }
    static bool getPickbyType(PickBit bit) { return arr[autoPickOther] >> bit & 1; }
    static void setPickValue(PickBit bit);
    static bool isShown(Sight what);  // whether this kind is shown. Until the player has chosen, all kinds are
    static void show(Sight what, bool on);
    static int32_t autoSkillIndex(int32_t skill);       // the skill's place in `arr`; -1 if it isn't used automatically
    static void addAutoSkill(int32_t skill, bool add);  // lets a skill be used automatically, or with `false` no more

    static void setSound();  // applies the volumes of the settings

    bool isLoaded() const { return isLoaded_; }

private:
    void loaded(std::vector<int32_t> stored);
    std::vector<int32_t> merged(const std::vector<int32_t>& stored) const;
    static void storeVolumes();

    std::vector<int32_t> before_ = usual;  // `arr` at the time when the client asked the server for the settings
    bool isLoaded_ = false;                // the server's settings have come. Before that, nothing may be stored
};

#pragma once
#include "net/BaseControl.h"
#include "world/player/events.h"

// What the player wants to happen by itself: drinking, picking up, which skills are used. The server only keeps it, as
// a list of numbers; all the rules are the client's. Who changes something raises "s_savefuzhudata".
class FuzhuDatacontrol : public BaseControl {
public:
    enum Setting : size_t {
        autoYao,  // drinks below HpValue per cent
        HpValue,
        autoHeroYao,
        heroHpValue,
        autoBuyBack,  // scrolls that lead home below so many per cent, or elsewhere; bought when there are none
        autoBackHp,
        autoBuyChuan,
        autoChuanHp,
        autoUseSkill,
        autoZhaoHuan,
        pickMoney,
        pickEquip,
        pickPotions,
        pickMaterials,
        pickOthers,
        pickLevel,  // of equipment, at least
        musicOpen,
        PingMuZhenDong,
        autoZhenBaoSkill,  // combined skills against bosses and players
        autoFindBoss,      // goes and looks for monsters
        soundOpen,
        autoPickOther,  // bits of kinds of equipment, from PickBit
        IsUserItem,
        RecordTeam,  // voices of the chat that play by themselves
        RecordWorld,
        RecordNearby,
        RecordFAMILY,
        autoZuoJi,
        xianDuixiang,  // bits of what is shown
        HuiShouIndex,
        firstSkill,  // from here on the skills that are used by themselves
    };
    // What the player may hide, by its bit.
    enum Sight { others = 1, guildMates, monsters, wings, effects, shaking, titles, companions };
    enum PickBit { pickShenZhuang, picjHunZhuang, pickYuMao, pickJueXing, pickZuoqi };

    FuzhuDatacontrol();
    void start() override;
    ~FuzhuDatacontrol() override { arr = usual; }

    static const std::vector<int32_t> usual;
    static std::vector<int32_t> arr;

    static bool isAutoFindBoss() { return arr[autoFindBoss]; }
    static bool getPickbyType(PickBit bit) { return arr[autoPickOther] >> bit & 1; }
    static void setPickValue(PickBit bit);
    static bool isShown(Sight what);  // all is, until the player has chosen
    static void show(Sight what, bool on);
    static int32_t autoSkillIndex(int32_t skill);  // -1 when it isn't there
    static void addAutoSkill(int32_t skill, bool add);

    static void setSound();  // as loud as the settings say

    bool isLoaded() const { return isLoaded_; }

private:
    void loaded(std::vector<int32_t> list);
    static void storeVolumes();

    std::vector<int32_t> before_ = usual;  // when he asked for them
    bool isLoaded_ = false;                // since then: nothing is written before it was read
};

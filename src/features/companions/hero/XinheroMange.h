#pragma once
#include "base/Tell.h"
#include "base/value.h"
#include "gamedata/ThingData.h"
#include "script/session.h"
#include "world/entities/Pet.h"

// The heroes of the player, one of each class: how they fare, and when they can be called.
class XinheroMange : public Owner {
public:
    static constexpr int slots = 3;

    XinheroMange();

    // Whoever is no hero of the player is nobody here.
    static std::shared_ptr<PetData> herodata(int64_t id);
    static std::shared_ptr<PetData> heroAt(int slot);
    static bool isUnlocked(int slot);

    // What the scene tells of them.
    void cheakPetHp(int64_t id, int64_t hp, int64_t maxhp);
    static void cheakHD(int64_t id, int32_t shield, int32_t most);
    static void isheroChangeS();  // none fights any more

    // Some battles are for players alone.
    static bool IsCanChuzhan(Tell tell);
    static bool isdie();                   // one of them is alive, whatever its name says; for scripts
    static bool zhuantai();                // and one fights
    static bool isState(int32_t faction);  // the one of this class does
    static bool isCanChuZhanBoo();         // one rests
    static bool isZhaoHuanBoo();           // one has fallen
    static bool isCanTishi();              // no one is left
    static bool isZidongZhaoHuan();        // so many rest that the player wants them called by themselves

    // Times that the player may call them today without paying: what is left, and all.
    static int32_t MaxZhNum() { return std::max(0, haveMaxNum() - calls()); }
    static int32_t haveMaxNum();
    static int32_t ZhanItemId();  // each further time takes one

    static int32_t JNmaxLvl();
    static bool singlePetBoo(int slot);  // he can be trained
    static bool jingmaiBoo();
    static int zhanqiJie(int32_t wing);  // the tier of their wings, from 0

    // What one of them looks like in the scene, and in the player's window.
    static Pet::Look pethudun(int32_t wing, int32_t gender, int32_t faction);
    static Pet::Look dunpai(const PetData& hero);

    // The title that brings calling by itself, see the activity of this name.
    static bool ChengHaoBoo();
    static bool ChengHaoIsOpen();

    int32_t dieNum = 1;  // so many must have fallen, as the player chose last
    void offer();
    void sendChuZhanData();  // calls them; what it costs is asked before
    // They are called by themselves, when enough have fallen and the player wants that.
    static bool isZidong();
    void isDiesZidongZhaoh();
    // One has lost his life.
    void cheakTishi();

private:
    static int32_t calls();
    void stateChanged();
    void ask();
    void begin();
    void call();
};

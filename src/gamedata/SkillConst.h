#pragma once
#include "base/value.h"

// Skills that have rules of their own. The one that a secret book brings has a number that is 100 higher.
struct SkillConst {
    enum Id : int32_t {
        PRODUCE_SKILL = 410000006,  // gathering
        BASIC_SKILL = 411000001,    // the plain blow of everybody
        BANYUE = 411000003,         // hits those in front
        GONGSHA = 411000004,        // works by itself: now and then a blow is a special one
        CISHA = 411000005,          // hits two cells ahead
        LIEHUO = 411000006,         // makes the next blow a special one, and so does ZHURI
        ChongZhuang = 411000007,    // the charge
        ZHURI = 411000008,
        QinNaShou = 411000010,
        KAITIAN = 411000011,
        HUOQIU = 421000001,
        LEIDIAN = 421000002,
        MOFADUN = 421000003,
        HUOQIANG = 421000004,  // a wall of fire, where a finger wants it
        JGDY = 421000006,
        BINGPAOXIAO = 421000008,
        LIUXING = 421000009,
        SHUNYI = 421000010,  // blinks to another place
        HUOFU = 431000001,
        SHIDU = 431000002,
        ZHAOHUANXIAO = 431000003,
        FANGYU = 431000005,
        QUNTISHIDU = 431000008,
        WUJI = 431000011,
        ZhenBaoSkill = 462000011,  // the usual combined skill; all of them wait together, under this number
        HERO_SOUL_FIRE_SPELL = 473000001,
    };
    static constexpr int32_t secret = 100;  // from a skill to the one of its secret book

    // States that come from LIEHUO and ZHURI; a blow that carries one is marked with it.
    enum Mark : int32_t { Plain = 0, Special = 1, OfLIEHUO = 108, OfZHURI = 109 };

    static constexpr int32_t BaseAttack[] = {CISHA + secret, CISHA, BASIC_SKILL};  // blows of warriors
    static constexpr int32_t FunBasearr[] = {CISHA, LEIDIAN, HUOFU, CISHA + secret, LEIDIAN + secret, HUOFU + secret};
    // The player casts them on himself, with a message of their own.
    static constexpr int32_t BUFFAttack[] = {LIEHUO + secret, LIEHUO, ZHURI, ZHURI + secret};
    static constexpr int32_t LineSkill[] = {CISHA,   CISHA + secret,   BASIC_SKILL, JGDY,           JGDY + secret,
                                            KAITIAN, KAITIAN + secret, LIEHUO,      LIEHUO + secret};
    // The server doesn't wait to hear that they have hit.
    static constexpr int32_t noSendarr[] = {ChongZhuang, ChongZhuang + secret, SHUNYI, QinNaShou, QinNaShou + secret};

    static constexpr int ProduceTime = 5000, Attacktimer = 300, AttackoverTimer = 1200;  // milliseconds
    // Until a blow hits, as its row limits it.
    static int32_t atiemr(const Value& limit) { return limit["prepare"].truthy() ? limit.i("prepare") : Attacktimer; }
    static constexpr int SkillMaxlvl = 100;

    // Combined skills, and those among them that a treasure brings.
    static constexpr bool isHeJi(int32_t id) { return id > 461000000 && id < 470000000; }
    static constexpr bool isHejiSkill(int32_t id) { return id / 1000000 == 462 && id % 100 > 10; }
    static constexpr bool isSecretOrPlain(int32_t id, int32_t skill) { return id == skill || id == skill + secret; }
};

#pragma once
#include "base/value.h"

// The ids of skills with special rules. From a secret book the player learns an improved form of a skill, whose id is
// larger by 100.
struct SkillConst {
    enum Id : int32_t {
        PRODUCE_SKILL = 410000006,  // gathering plants and ore
        BASIC_SKILL = 411000001,    // the ordinary attack, which all characters have
        BANYUE = 411000003,         // hits all targets in front
        GONGSHA = 411000004,        // a passive skill, by which some attacks become special ones
        CISHA = 411000005,          // reaches two cells ahead
        LIEHUO = 411000006,         // makes the next attack a special one, as ZHURI does
        ChongZhuang = 411000007,    // a charge
        ZHURI = 411000008,
        QinNaShou = 411000010,
        KAITIAN = 411000011,
        HUOQIU = 421000001,
        LEIDIAN = 421000002,
        MOFADUN = 421000003,
        HUOQIANG = 421000004,  // a wall of fire at a place that the player taps
        JGDY = 421000006,
        BINGPAOXIAO = 421000008,
        LIUXING = 421000009,
        SHUNYI = 421000010,  // takes the character to another place nearby
        HUOFU = 431000001,
        SHIDU = 431000002,
        ZHAOHUANXIAO = 431000003,
        FANGYU = 431000005,
        QUNTISHIDU = 431000008,
        WUJI = 431000011,
        ZhenBaoSkill =
            462000011,  // the usual combined skill of player and hero. The cooldown of all is stored under it
        HERO_SOUL_FIRE_SPELL = 473000001,
    };
    static constexpr int32_t secret = 100;  // the difference between the ids of a skill and its improved form

    // How an attack is marked in messages. LIEHUO and ZHURI give the character a buff, and an attack that uses it up
    // has the number of this buff.
    enum Mark : int32_t { Plain = 0, Special = 1, OfLIEHUO = 108, OfZHURI = 109 };

    // The attacks that a warrior repeats automatically, the best one first.
    static constexpr int32_t BaseAttack[] = {CISHA + secret, CISHA, BASIC_SKILL};
    static constexpr int32_t FunBasearr[] = {CISHA, LEIDIAN, HUOFU, CISHA + secret, LEIDIAN + secret, HUOFU + secret};
    // Skills that only give the character a buff. They have their own command.
    static constexpr int32_t BUFFAttack[] = {LIEHUO + secret, LIEHUO, ZHURI, ZHURI + secret};
    static constexpr int32_t LineSkill[] = {CISHA,   CISHA + secret,   BASIC_SKILL, JGDY,           JGDY + secret,
                                            KAITIAN, KAITIAN + secret, LIEHUO,      LIEHUO + secret};
    // After these skills the client doesn't tell the server when they have hit.
    static constexpr int32_t noSendarr[] = {ChongZhuang, ChongZhuang + secret, SHUNYI, QinNaShou, QinNaShou + secret};

    static constexpr int ProduceTime = 5000, Attacktimer = 300, AttackoverTimer = 1200;  // milliseconds
    // The milliseconds until an attack hits. `limit` is this column in the skill's row.
    static int32_t atiemr(const Value& limit) { return limit["prepare"].truthy() ? limit.i("prepare") : Attacktimer; }
    static constexpr int SkillMaxlvl = 100;

    // Whether it is a combined skill, and whether it is one that the player gets from a treasure.
    static constexpr bool isHeJi(int32_t id) { return id > 461000000 && id < 470000000; }
    static constexpr bool isHejiSkill(int32_t id) { return id / 1000000 == 462 && id % 100 > 10; }
    // Whether `id` is this skill or its improved form.
    static constexpr bool isSecretOrPlain(int32_t id, int32_t skill) { return id == skill || id == skill + secret; }
};

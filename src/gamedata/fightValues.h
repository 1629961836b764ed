#pragma once
#include "gamedata/ThingData.h"

// What somebody is able to in a fight, in the order in which it always travels. Heroes lack the last two.
constexpr int32_t AnData::*fightValues[] = {
    &AnData::attmin,    &AnData::attmax,   &AnData::magicmin,  &AnData::magicmax,  &AnData::daomin,
    &AnData::daomax,    &AnData::defmin,   &AnData::defmax,    &AnData::magdefmin, &AnData::magdefmax,
    &AnData::mingzhong, &AnData::shanbi,   &AnData::cirt,      &AnData::cirtlv,    &AnData::renxing,
    &AnData::gedang,    &AnData::fanshang, &AnData::lucky,     &AnData::shenyou,   &AnData::shihun,
    &AnData::attadd,    &AnData::attmian,  &AnData::shensheng, &AnData::heromian,  &AnData::baolv};
constexpr size_t heroValues = std::size(fightValues) - 2;

// The first of them, as many as are told; the others stay as they are.
struct FightValues {
    std::vector<int32_t> values;

    template <class S> void body(S& s) {
        s.items(values, static_cast<int32_t>(std::size(fightValues)), [&s](int32_t& value) { s(value); });
    }
    void apply(AnData& who) const {
        for (size_t i = 0; i < values.size(); ++i) who.*fightValues[i] = values[i];
    }
};

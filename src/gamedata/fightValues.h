#pragma once
#include "gamedata/Strength.h"
#include "gamedata/ThingData.h"

// What somebody is able to in a fight, in the order in which it always travels, and its place in the tables. Heroes
// lack the last two.
struct FightValue {
    int32_t AnData::*value;
    int32_t place;
};
constexpr FightValue fightValues[] = {
    {&AnData::attmin, Strength::Attack},
    {&AnData::attmax, Strength::Attack + 1},
    {&AnData::magicmin, Strength::Attack + 2},
    {&AnData::magicmax, Strength::Attack + 3},
    {&AnData::daomin, Strength::Attack + 4},
    {&AnData::daomax, Strength::Attack + 5},
    {&AnData::defmin, Strength::Defence},
    {&AnData::defmax, Strength::Defence + 1},
    {&AnData::magdefmin, Strength::MagicDefence},
    {&AnData::magdefmax, Strength::MagicDefence + 1},
    {&AnData::mingzhong, Strength::Hit},
    {&AnData::shanbi, Strength::Dodge},
    {&AnData::cirt, Strength::Heavy},
    {&AnData::cirtlv, Strength::HeavyRate},
    {&AnData::renxing, Strength::Toughness},
    {&AnData::gedang, Strength::Block},
    {&AnData::fanshang, Strength::Thorns},
    {&AnData::lucky, Strength::Luck},
    {&AnData::shenyou, Strength::Protection},
    {&AnData::shihun, Strength::SoulDrain},
    {&AnData::attadd, Strength::MoreDamage},
    {&AnData::attmian, Strength::LessDamage},
    {&AnData::shensheng, Strength::Holy},
    {&AnData::heromian, Strength::LessFromHeroes},
    {&AnData::baolv, Strength::Loot},
};
constexpr size_t heroValues = std::size(fightValues) - 2;

// The first of them, as many as are told; the others stay as they are.
struct FightValues {
    std::vector<int32_t> values;

    static FightValues of(const std::vector<double>& strength, size_t count = std::size(fightValues)) {
        FightValues told;
        for (size_t i = 0; i < count; ++i)
            told.values.push_back(static_cast<int32_t>(strength[static_cast<size_t>(fightValues[i].place)]));
        return told;
    }
    template <class S> void body(S& s) {
        s.items(values, static_cast<int32_t>(std::size(fightValues)), [&s](int32_t& value) { s(value); });
    }
    void apply(AnData& who) const {
        for (size_t i = 0; i < values.size(); ++i) who.*fightValues[i].value = values[i];
    }
};

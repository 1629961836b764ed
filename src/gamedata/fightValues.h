#pragma once
#include "gamedata/Strength.h"
#include "gamedata/ThingData.h"

// The attributes of a character that matter in a fight, in the order in which messages contain them. `value` is the
// field of AnData, and `place` the index of the attribute in the lists of the tables.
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
constexpr size_t heroValues = std::size(fightValues) - 2;  // heroes don't have the last two

// The part of a message that contains the attributes of a character for a fight, in the order of `fightValues`. For
// heroes the last attributes are missing. apply() copies the attributes to a character, and doesn't change those that
// are missing.
struct FightValues {
    std::vector<int32_t> values;

    // `strength` contains the attributes in the order of Strength::Place.
    static FightValues of(const std::vector<double>& strength, size_t count = std::size(fightValues)) {
        FightValues message;
        for (size_t i = 0; i < count; ++i)
            message.values.push_back(static_cast<int32_t>(strength[static_cast<size_t>(fightValues[i].place)]));
        return message;
    }
    template <class S> void body(S& s) {
        s.items(values, static_cast<int32_t>(std::size(fightValues)), [&s](int32_t& value) { s(value); });
    }
    void apply(AnData& who) const {
        for (size_t i = 0; i < values.size(); ++i) who.*fightValues[i].value = values[i];
    }
};

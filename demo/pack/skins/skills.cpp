// The icons of the skills, by the ids of the skills. Their colours show the element, such as fire or ice.
#include "skins/Skins.h"

namespace {

struct Skill {
    int id, icon;
    Colour colour;
};
const Colour steel = rgb(0xB8742E), fire = rgb(0xC83C14), ice = rgb(0x2E78D8), storm = rgb(0x6A44D8);
const Colour poison = rgb(0x3F8A1E), life = rgb(0x2E9A5A), charm = rgb(0x8A3CB8);
const Skill skills[] = {
    {411000001, 1, steel},   {411000003, 22, steel}, {411000004, 31, steel},  {411000005, 32, steel},
    {411000006, 37, fire},   {411000007, 9, steel},  {421000001, 34, fire},   {421000002, 7, storm},
    {421000003, 4, ice},     {421000004, 18, fire},  {421000008, 24, ice},    {431000001, 28, fire},
    {431000002, 27, poison}, {431000004, 11, life},  {431000005, 15, charm},  {441000001, 4, life},
    {441000002, 18, fire},   {441000003, 11, life},  {441000004, 13, poison}, {491000001, 13, steel},
    {411000103, 21, fire},   {421000108, 20, ice},   {431000102, 12, poison}, {462000011, 5, fire},
    {462000021, 35, ice},    {462000031, 36, storm}, {445000001, 37, fire},   {445000002, 24, ice},
    {445000003, 27, charm},  {445000004, 15, life},  {461000001, 11, life},   {461000002, 22, fire},
    {461000003, 4, steel},   {461000004, 24, charm}, {461000005, 31, storm},  {461000006, 9, ice},
    {461000007, 32, fire},   {446000001, 4, fire},   {447000001, 13, steel},  {447000002, 24, ice},
    {447000003, 11, life},   {447000011, 28, storm}, {448000001, 9, ice},     {448000002, 37, fire},
    {411000008, 20, fire},   {411000010, 31, storm}, {411000011, 21, steel},  {421000006, 23, storm},
    {421000009, 34, storm},  {421000010, 15, ice},   {431000003, 27, charm},  {431000008, 13, poison},
    {431000011, 15, fire},
};

// Items that the player can put on the slots for skills, by their ids.
struct Quick {
    int id, icon;
};
const Quick quick[] = {{210200001, 64}, {210200002, 65}, {210200003, 85}, {210200005, 87},
                       {210200010, 73}, {210200011, 75}, {210299012, 513}};

Picture framedItem(int icon) {
    Picture ground(80, 80, rgb(0x1A1613));
    return framedByRing(ground.draw(itemIcon(icon, 56), 12, 12), 84, 6);
}

Picture framedSkillIcon(const Skill& skill) { return framedByRing(skillIcon(skill.icon, 80, skill.colour), 84, 6); }

// Adds the icons of all skills and items to the skins, before main() begins.
const bool areAdded = [] {
    for (const Skill& skill : skills)
        Skins::all().push_back({"skill." + std::to_string(skill.id), [skill] { return framedSkillIcon(skill); }});
    for (const Quick& item : quick)
        Skins::all().push_back({"skill." + std::to_string(item.id), [item] { return framedItem(item.icon); }});
    return true;
}();

}  // namespace

#pragma once
#include "screens/widgets/TapAway.h"
#include "yungouhaoli_jiliUI.h"

#include <string>
#include <vector>

// A small window with a list of records, such as the players who have won a prize. It opens over the other windows:
//   session<XinYunGouHaoLiJiLuView>().setData("获奖记录", lines);
class XinYunGouHaoLiJiLuView : public TapAway<yungouhaoli_jiliUI> {
public:
    void setData(const std::string& title, const std::vector<std::string>& lines);
    // The text for a record: the player's name, and what he has done.
    static std::string lineOf(const std::string& name, const std::string& what);
};

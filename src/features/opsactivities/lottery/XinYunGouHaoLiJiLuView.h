#pragma once
#include "screens/widgets/TapAway.h"
#include "yungouhaoli_jiliUI.h"

#include <string>
#include <vector>

// Who got what, line by line, in a small window over the others: session<XinYunGouHaoLiJiLuView>().setData(...).
class XinYunGouHaoLiJiLuView : public TapAway<yungouhaoli_jiliUI> {
public:
    void setData(const std::string& title, const std::vector<std::string>& lines);
    static std::string lineOf(const std::string& name, const std::string& what);
};

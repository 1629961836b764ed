#include "world/map/SceneRule.h"

#include "base/lists.h"
#include "world/map/MapUtil.h"

bool SceneRule::operator()() const { return (*this)(MapUtil::here()); }

bool SceneRule::operator()(int32_t scene) const {
    return any(scenes_, [&](const Range& range) { return scene >= range.first && scene <= range.last; });
}

using Rule = const SceneRule;

Rule MapUtil::isBaseScene{{0, 19999}};
Rule MapUtil::isDuplicate{{20000, 29999}};
Rule MapUtil::isKuaFu{30600, 30602};  // played with people of other worlds
Rule MapUtil::isZhanChangIn{{30000, 30599}, 30601, {30603, 39999}};

// Where the tasks of the open world have to wait.
Rule MapUtil::isXianYou{{20000, 29999}, {30500, 30599}, {11600, 11699}, {17200, 17202}, {17100, 17104}, {12800, 12802},
                        {10900, 10904}, {11300, 11309}, {12300, 12305}, {13000, 13002}, {19700, 19706}, {19800, 19806},
                        {30800, 30804}, 11205,          11800,          {11900, 11901}, 12900,          13500,
                        19900,          30100,          30200,          30400,          {30600, 30601}, 30900,
                        31000,          34000,          35000,          42002,          340001};
Rule MapUtil::isRenwuDupScene{16001, 17003, 19002, 20701, 21201, 21801};
Rule MapUtil::isSingleDuplicate{20200, 20300, 20400, 20500, 20600, 20700, 21800};
Rule MapUtil::isFengMoMap{{20800, 20801}, {20900, 20901}};
Rule MapUtil::isMofang{{30500, 30599}};
Rule MapUtil::isLongcheng{13700, 36000};
Rule MapUtil::isLongchengZC{36000};
Rule MapUtil::isTeShuMap{10903, 10904};
Rule MapUtil::isShowkfBoss{{31300, 31600}};
Rule MapUtil::isAi1V1{{24400, 24899}};
Rule MapUtil::iswakuang{16002, 16003};
Rule MapUtil::isGuoZhan{{12500, 12509}};  // leagues fight there

Rule MapUtil::isDaojishi{30100, 30200, 30400, 30601, 34000, 35000, 340001};  // a countdown is shown
Rule MapUtil::notClickMap{30600, 30700, 31200};                              // has no buttons in the upper right corner
Rule MapUtil::isNotRemoveSc{35000};                                          // nothing is hidden for being far away

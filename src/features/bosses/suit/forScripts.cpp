// Components that only the windows of scripts use: rows of stars, and a level of the bosses' equipment.
#include "gamedata/Definitions.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Regxing.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "velm/Clip.h"
#include "yongzhetaozhuang_listUI.h"

namespace {

struct YongZheXingView : Regxing {
    YongZheXingView() : Regxing("png.comp.xingx_1", "png.comp.xingx_2", 35) {}
    double width() const override { return 189; }
    double height() const override { return 78; }
};
struct YongZheItemXingView : Regxing {
    YongZheItemXingView() : Regxing("png.yongzhezhilu.tz.yuan1", "png.yongzhezhilu.tz.yuan2", 15) {}
    double width() const override { return 150; }
    double height() const override { return 20; }
};

// The stars of a boss, which show how strong it has become, from 1 to 5.
class MonsterXingScript : public UIBase3D {
public:
    MonsterXingScript() {
        add<Image>("png.shenbinglu.xing1");
        level_.x(24);
    }
    void setlvlstr(int32_t stars) { level_.index(stars - 1); }

private:
    Clip& level_ = add<Clip>("png.zuoshang.clip_xing", 1, 5);
};

// A level of the equipment. The record is {id, lvl}; `lvl` is 0 if the player hasn't reached it.
class YongZheTaoZhuangItem : public yongzhetaozhuang_listUI {
public:
    void dataSource(const Value& level) override {
        if (level.isNull()) return;
        bool isReached = level.i("lvl") != 0;
        slot_.show(level.i("id"));
        lab_xzname.text(table("item")[level.i("id")].s("name"));
        clip_xz.gray(!isReached);
        img_biankuang.gray(!isReached);
        showIf(isReached, yilingqu);
    }

private:
    Basebox& slot_ = addOver<Basebox>(chengjiu_icon);
};

const Registered<YongZheXingView, YongZheItemXingView, MonsterXingScript, YongZheTaoZhuangItem> parts;
const OfferMember creatStar(
    "creatStar", [](Regxing& stars, int32_t count) { stars.show(0, count); }, 10);
const OfferMember setStarNum("setStarNum", [](Regxing& stars, int32_t lit) { stars.show(lit, stars.numChildren()); });
const OfferMember rowsOfStars[] = {
    {"setData",
     [](Regxing& stars, int lit, int reachable, int all, double pitch) {
         stars.JianJu(pitch);
         stars.show(lit, reachable, all);
         stars.width(all * pitch);
     },
     24},
    {"setSkin",
     [](Regxing& stars, std::string dark, std::string grey, std::string lit) { stars.skin(lit, dark, grey); }},
};
const Offer<&MonsterXingScript::setlvlstr> setlvlstr;

}  // namespace

#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "screens/widgets/attributes.h"
#include "shuxingUI.h"
#include "velm/OfferRow.h"
#include "yuanshen_shuxingUI.h"

namespace {

struct Line {
    std::string name, value;
};
struct BaoProView : shuxingUI {
    void dataSource(const Line& line) {
        lab_name1.text(line.name);
        lab_1.text(line.value);
    }
};

// How many spirits of each quality are worn, and what all of them give.
struct NewYuanShenShuXing : yuanshen_shuxingUI {
    NewYuanShenShuXing() { redrawOn({Events::r_yuanbagdata, Events::eqdata_update}, &NewYuanShenShuXing::count); }
    void dataSource(const Value&) override { count(); }
    void count() {
        Spirits::Worn worn = session<NewYuanShenGan>().wornSpirits();
        int32_t quality = 1;
        for (UILabel* label : {&lab_1, &lab_2, &lab_3, &lab_5, &lab_4}) {
            auto count = std::ranges::count_if(
                worn, [quality](const Spirit& piece) { return table("item")[piece.cid].i("color") == quality; });
            label->text(std::to_string(count));
            ++quality;
        }
        int32_t job = myself().faction;
        auto all = getNeedProArr(Spirits::property(worn, job), job);
        std::vector<Line> rows;
        for (int part : {0, job * 2, 8, 10, 15, 17, 31})
            rows.push_back({attributeName(part) + ":", getProNameValue(part, all)});
        list_shuxing.array<BaoProView>(rows);
    }
};

const Registered<NewYuanShenShuXing> newYuanShenShuXing;
const OfferRow<BaoProView> lineRow;

}  // namespace

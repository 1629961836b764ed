#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/widgets/attributes.h"
#include "shuxingUI.h"
#include "yuanshen_shuxingUI.h"

namespace {

struct BaoProView : shuxingUI {
    void dataSource(const Attribute& attribute) {
        lab_name1.text(attributeName(attribute.part) + ":");
        lab_1.text(attribute.value);
    }
    void dataSource(const Value& told) override {
        lab_name1.text(told.s("name")), lab_1.text(told.s("value"));
    }  // by a script
};

// How many spirits of each quality are worn, and what all of them give.
struct NewYuanShenShuXing : yuanshen_shuxingUI {
    void dataSource(const Value&) override {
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
        std::vector<Attribute> rows;
        for (int part : {0, job * 2, 8, 10, 15, 17, 31}) rows.push_back({part, getProNameValue(part, all)});
        list_shuxing.array<BaoProView>(rows);
    }
};

const Registered<NewYuanShenShuXing> newYuanShenShuXing;

}  // namespace

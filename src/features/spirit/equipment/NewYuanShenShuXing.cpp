#include "features/spirit/equipment/NewYuanShenGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Strength.h"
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

// The page with the number of worn spirits of each quality, and the sum of their attributes.
struct NewYuanShenShuXing : yuanshen_shuxingUI {
    NewYuanShenShuXing() { redrawOn({Events::r_yuanbagdata, Events::eqdata_update}, &NewYuanShenShuXing::count); }
    void dataSource(const Value&) override { count(); }
    void count() {
        Spirits::Worn worn = session<NewYuanShenGan>().wornSpirits();
        showQualities(worn);
        showSum(worn);
    }
    // Shows how many of the worn spirits have each quality, from the lowest quality on.
    void showQualities(const Spirits::Worn& worn) {
        int32_t quality = 1;
        for (UILabel* label : qualityCountLabel) {
            auto hasQuality = [quality](const Spirit& spirit) {
                return table("item")[spirit.cid].i("color") == quality;
            };
            label->text(std::to_string(std::ranges::count_if(worn, hasQuality)));
            ++quality;
        }
    }
    // Shows the sum of the attributes that matter for the player's class.
    void showSum(const Spirits::Worn& worn) {
        int32_t job = myself().faction;  // from 1 to 3
        // Each class has its own kind of attack, with two attributes: the lowest and the highest damage.
        int32_t attackOfClass = Strength::Attack + (job - 1) * 2;
        const int32_t shownAttributes[] = {Strength::Life,         attackOfClass,       Strength::Defence,
                                           Strength::MagicDefence, Strength::Toughness, Strength::Block,
                                           Strength::InnerForce};
        auto attributes = getNeedProArr(Spirits::property(worn, job), job);
        std::vector<Line> lines;
        for (int32_t attribute : shownAttributes)
            lines.push_back({attributeName(attribute) + ":", getProNameValue(attribute, attributes)});
        attributeList.array<BaoProView>(lines);
    }
};

const Registered<NewYuanShenShuXing> newYuanShenShuXing;
const OfferRow<BaoProView> lineRow;

}  // namespace

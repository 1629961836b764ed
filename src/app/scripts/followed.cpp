// What scripts tell windows and lists that follow the game's state by themselves. Nobody has to do anything then.
#include "base/text.h"
#include "script/Offer.h"

namespace {

struct Needless {
    std::string className;
    std::string_view names;
};
const Needless needless[] = {
    {"MSkill3D", "setHotkeyData zhenbaoshu UpzhengbaoHj"},
    {"MobileZhenBao3DView", "zhenbaoshu showTishi"},
    {"TaskDataManager",
     "upDateDup upDateFengMo upDateMeiRi addGuangHui addXuanShang addBoss addSkillTask addotherTask "
     "cheakAddOtherTask upDateVipTask updateStateByNpc upDateExit"},
    {"MobileTaskView",
     "isXian refreshText MyteamKinChange showTongtian yabiaorenwu isDartXian isDartXian1 isDartXian2 "
     "upGuaji isClearJihuo"},
    {"SkillView", "upskillexp upskillShiBais showJiGan showtupoGan uptupopan"},
    {"SkillDataMain", "mijiInit"},
    {"HookDataControl", "setTaskCid"},
    {"XinheroMange", "isheroZhaoHuan"},
    {"WorldDataMange", "addBosstimenus"},
    {"MountsControl", "upDateTishi"},
    {"YiChuControl", "upDateTishi"},
};

ScriptValue nothing(const ScriptArgs&) { return {}; }
const bool areOffered = [] {
    for (const auto& [className, names] : needless)
        for (std::string_view name : split(names, ' ')) OfferAs(className + "." + std::string(name), nothing);
    return true;
}();

}  // namespace

#include "base/text.h"
#include "screens/panels/UIopenManager.h"
#include "shourengumuUI.h"

namespace {

// How skills get better. Its buttons name the panels that they open, and their tabs.
struct Skill_TishiView : shourengumuUI {
    Skill_TishiView() {
        for (Button* button : {&btn_tongguo2, &btn_tongguo3})
            click(*button, [button] {
                std::vector<std::string_view> words = split(button->name, ',');
                int32_t tab = words.size() > 1 ? Value(words[1]).i() : 0;
                UIopenManager::Open({std::string(words[0]), tab});
            });
    }
};

const Registered<Skill_TishiView> skill_TishiView;

}  // namespace

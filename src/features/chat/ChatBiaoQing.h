#pragma once
#include "liaotian_jiaUI.h"
#include "velm/TextInput.h"

class TabPane;

// A panel beside the chat from which the player adds things to his message: faces (表情), items from his bag, and the
// equipment that he wears.
class ChatBiaoQing : public liaotian_jiaUI {
public:
    ChatBiaoQing();
    void setText(TextInput* input);  // the input into which a tap on a face writes its code
    void showFaces();

private:
    TabPane& tabs_;
};

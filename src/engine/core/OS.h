#pragma once

// On which phone system the game runs. Folders of assets, some texts, and the files that are loaded in advance depend
// on it. On a computer the game behaves as on an Android phone, or as on an iPhone if the launch parameters say so.
struct OS {
    static inline bool isAndroid = true, isIphone = false;
};

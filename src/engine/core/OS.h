#pragma once

// The phone system that the game behaves as on: it decides about folders of assets, some texts, and what is loaded in
// advance. The game's window behaves like an Android phone, unless the launch parameters ask for an iPhone.
struct OS {
    static inline bool isAndroid = true, isIphone = false;
};

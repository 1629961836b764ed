#pragma once
#include "base/owner.h"

class FileStreamUrlLoader;

// Loads what no screen can be drawn without: the pictures of the interface, its layout documents and the list of its
// pictures that are files of their own.
class UIAssetLoader : public Owner {
public:
    // `complete` is called once they can be used, `progress` with the bytes that came of the present file and how many
    // there will be. Without a file that is needed the player is asked to try again.
    void start(Callback complete, Callback progress = {});

private:
    void load();
    void loaded();

    std::shared_ptr<FileStreamUrlLoader> file_;
    size_t index_ = 0;
    Callback complete_, progress_;
};

#pragma once
#include "engine/io/FileStreamUrlLoader.h"

// Loads files without which the game can't go on, one after the other, and hands each to those who need it.
class FileSequence : public Owner {
public:
    struct File {
        std::string path;                           // below the resource root: "assets/ui_xml.dat"
        bool (*install)(const std::string& bytes);  // false when they are damaged
        bool isNeeded = true;                       // without it the player is asked to try again
    };
    explicit FileSequence(std::vector<File> files) : files_(std::move(files)) {}

    // `complete` is called once all can be used. `progress` takes the per cent that are done.
    void start(Callback complete, Callback progress = {});

private:
    void load();
    void came(size_t bytes, size_t total);
    void loaded();
    void next();

    std::vector<File> files_;
    size_t index_ = 0;
    int tries_ = 0;
    std::shared_ptr<FileStreamUrlLoader> loader_;
    Callback complete_, progress_;
};

#pragma once
#include "engine/io/FileStreamUrlLoader.h"

// Loads a list of files one after the other, at the start of the game. The player can't go on until all files that are
// needed have been loaded.
class FileSequence : public Owner {
public:
    struct File {
        std::string path;  // below the folder of the resources, such as "assets/ui_xml.dat"
        // Converts the bytes into the data of the game, on another thread. Returns null if the file is damaged.
        std::shared_ptr<void> (*read)(const std::string& bytes);
        // Gives this data to the game. Returns false if the file turns out to be damaged.
        bool (*install)(void* data);
        bool isNeeded = true;  // if the file can't be loaded, the player has to try again
    };
    // Describes a file by two functions with their real types. `read` returns an std::optional, and `install` gets the
    // value in it. `install` returns a bool as above, or nothing.
    template <auto read, auto install> static File file(std::string path, bool isNeeded = true) {
        using Data = typename decltype(read(std::string()))::value_type;
        auto readUntyped = [](const std::string& bytes) -> std::shared_ptr<void> {
            auto data = read(bytes);
            return data ? std::make_shared<Data>(*std::move(data)) : nullptr;
        };
        auto installUntyped = [](void* untyped) {
            auto& data = *static_cast<Data*>(untyped);
            if constexpr (std::is_void_v<decltype(install(std::move(data)))>) {
                install(std::move(data));
                return true;
            } else return install(std::move(data));
        };
        return {std::move(path), readUntyped, installUntyped, isNeeded};
    }
    explicit FileSequence(std::vector<File> files) : files_(std::move(files)) {}

    // Starts loading. `complete` is called when all files have been loaded, and `progress` gets a value from 0 to 100.
    void start(Callback complete, Callback progress = {});

private:
    void load();
    void showProgress(size_t bytes, size_t total);
    void loaded();
    void install(const std::shared_ptr<void>& data);
    void failed(const std::string& problem);
    void next();

    std::vector<File> files_;
    size_t index_ = 0;  // of the file that is being loaded
    int tries_ = 0;     // failed attempts to load this file
    std::shared_ptr<FileStreamUrlLoader> loader_;
    Callback complete_, progress_;
};

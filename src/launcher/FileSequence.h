#pragma once
#include "engine/io/FileStreamUrlLoader.h"

// Loads files without which the game can't go on, one after the other, and hands each to those who need it.
class FileSequence : public Owner {
public:
    struct File {
        std::string path;                                         // below the resource root: "assets/ui_xml.dat"
        std::shared_ptr<void> (*read)(const std::string& bytes);  // beside the game; null when they are damaged
        bool (*install)(void* made);                              // false for damage that only shows here
        bool isNeeded = true;                                     // without it the player is asked to try again
    };
    // `read` gives an optional, and `install` takes what is in it.
    template <auto read, auto install> static File file(std::string path, bool isNeeded = true) {
        using Made = typename decltype(read(std::string()))::value_type;
        return {std::move(path),
                [](const std::string& bytes) -> std::shared_ptr<void> {
                    auto made = read(bytes);
                    return made ? std::make_shared<Made>(*std::move(made)) : nullptr;
                },
                [](void* made) {
                    auto& whole = *static_cast<Made*>(made);
                    if constexpr (std::is_void_v<decltype(install(std::move(whole)))>) {
                        install(std::move(whole));
                        return true;
                    } else return install(std::move(whole));
                },
                isNeeded};
    }
    explicit FileSequence(std::vector<File> files) : files_(std::move(files)) {}

    // `complete` is called once all can be used. `progress` takes the per cent that are done.
    void start(Callback complete, Callback progress = {});

private:
    void load();
    void came(size_t bytes, size_t total);
    void loaded();
    void made(const std::shared_ptr<void>& made);
    void failed(const std::string& problem);
    void next();

    std::vector<File> files_;
    size_t index_ = 0;
    int tries_ = 0;
    std::shared_ptr<FileStreamUrlLoader> loader_;
    Callback complete_, progress_;
};

#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "engine/core/TextureSet.h"
#include "engine/io/OnCompFuns.h"

// What a file brought: its bytes, or what a parser made of them.
struct FileData {
    std::string bytes;
    Value object;
    Pixels pixels;
    std::string problem;   // why there is nothing, or what is wrong with what there is
    bool ok = false;       // whether it can be used
    bool missing = false;  // there is no such file, and there won't be one in a minute
};

struct FileRequest {
    // An address beginning "http://", a file that AIRUtils or Version gave, or a path in the package.
    std::string location;
    OnCompFuns::Step onCompFun = nullptr;  // what it goes through before it is kept on the device
    void (*parser)(FileData&) = nullptr;   // makes something of the bytes; clears `ok` when it can't
    bool saveAppDir = false;               // a file of the package is kept as well, ready for use
};

// Fetches a file from the device or from the network. Downloads are kept, so that they are on the device next time.
// Reading and parsing happen beside the game.
class FileStreamUrlLoader : public Owner {
public:
    FileStreamUrlLoader();
    ~FileStreamUrlLoader() override;

    // `complete` is called between frames, never before load() returns. `progress` takes the bytes that came and how
    // many there will be, 0 while that isn't known. Both fall silent when this loader ends.
    void load(FileRequest request, Callback complete, Callback progress = {});

    FileData data;  // when it is complete

    static inline bool IsCache = true;  // whether downloads are kept

private:
    struct Work;
    void downloaded(const struct HttpAnswer& answer);
    void finish(Work* work);

    std::unique_ptr<Work> work_;
    Callback complete_;
};

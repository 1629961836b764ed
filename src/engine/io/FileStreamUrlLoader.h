#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "engine/core/TextureSet.h"
#include "engine/io/OnCompFuns.h"

// The content of a loaded file: its bytes, or the object or pixels that a parser has made of them.
struct FileData {
    std::string bytes;
    Value object;
    Pixels pixels;
    std::string problem;   // an error message or a warning, for the log
    bool ok = false;       // whether the file was loaded and can be used
    bool missing = false;  // whether the file doesn't exist, so that it makes no sense to try again
};

struct FileRequest {
    // An address that begins with "http://", the path of a file from AIRUtils or Version, or a path in the package.
    std::string location;
    OnCompFuns::Step onCompFun = nullptr;  // converts the bytes before the file is stored on the device
    void (*parser)(FileData&) = nullptr;   // converts the bytes into an object or pixels; sets `ok` to false on failure
    bool saveAppDir = false;  // whether a file of the package is stored on the device in its converted form
};

// Loads a file from the device or from the network. Downloaded files are stored on the device, so that they don't have
// to be downloaded again. Reading and parsing happen on another thread.
class FileStreamUrlLoader : public Owner {
public:
    FileStreamUrlLoader();
    ~FileStreamUrlLoader() override;

    // `complete` is called between two frames, and never before load() returns. `progress` gets the number of bytes
    // that have arrived, and the size of the file or 0 if that isn't known. Neither is called after this loader has
    // ended.
    void load(FileRequest request, Callback complete, Callback progress = {});

    FileData data;  // filled before `complete` is called

    static inline bool IsCache = true;  // whether downloaded files are stored on the device

private:
    struct Work;
    void downloaded(const struct HttpAnswer& answer);
    void finish(Work* work);

    std::unique_ptr<Work> work_;
    Callback complete_;
};

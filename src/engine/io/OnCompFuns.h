#pragma once
#include <string>

// Functions that decompress a file after it was loaded and before it is stored on the device. A file that isn't
// compressed is returned unchanged, so these can also be used for a stored file.
struct OnCompFuns {
    using Step = std::string (*)(std::string);

    static std::string inflate(std::string bytes);
    // Decompresses an object file, see readOBJ(). Files that aren't compressed are recognised by their first bytes.
    static std::string inflateNotOBJ(std::string bytes);
    // Texture files on the server are compressed, and have a mark at their end. doAtf() decompresses, unDoAtf()
    // compresses.
    static std::string doAtf(std::string bytes);
    static std::string unDoAtf(std::string bytes);
};

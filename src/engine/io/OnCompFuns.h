#pragma once
#include <string>

// What a file goes through when it has arrived, before it is kept and parsed. Bytes that don't need it pass unchanged,
// so that a kept file may go through it again.
struct OnCompFuns {
    using Step = std::string (*)(std::string);

    static std::string inflate(std::string bytes);
    static std::string inflateNotOBJ(std::string bytes);
    // Textures travel deflated, with a mark at their end.
    static std::string doAtf(std::string bytes);
    static std::string unDoAtf(std::string bytes);
};

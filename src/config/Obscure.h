#pragma once
#include <cstdint>
#include <optional>
#include <string>

// A package may have its files stirred and renamed. This keeps curious players from its pictures; it protects nothing.

// Stirs the words of a file by rotating them: those at even places by one count, those at odd places by another.
struct Obscure {
    int key = 7, nkey = 13;

    // Bytes without the mark at their end were not stirred, and pass unchanged.
    std::string decode(std::string bytes) const;
    std::string encode(std::string bytes) const;
};

// How the package of one application is stirred, and how its files are called.
class ObscurePath {
public:
    explicit ObscurePath(std::string packname);

    // The file whose presence says that the package is stirred.
    std::string getKeyPath() const;
    std::string getPath(const std::string& path) const;

    Obscure ob;

private:
    std::string packname_;
    uint32_t crc_;
};

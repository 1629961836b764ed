#pragma once
#include <cstdint>
#include <optional>
#include <string>

// The files of an installed game may be scrambled and renamed, so that players can't simply open its pictures. This
// isn't real encryption.

// Scrambles the content of a file: the bits of each 32-bit word are rotated, by `key` bits in the words at even places
// and by `nkey` bits in those at odd places.
struct Obscure {
    int key = 7, nkey = 13;

    // Scrambled files end with a mark. A file without it is returned unchanged.
    std::string decode(std::string bytes) const;
    std::string encode(std::string bytes) const;
};

// How the files of one application are scrambled and renamed. Both depend on the application's id.
class ObscurePath {
public:
    explicit ObscurePath(std::string packname);

    // The name of a file that exists only if the package is scrambled.
    std::string getKeyPath() const;
    // The new name of a file in the package, with two folders: "3f2a1/91c4b/7d03e5".
    std::string getPath(const std::string& path) const;

    Obscure ob;

private:
    std::string packname_;
    uint32_t crc_;
};

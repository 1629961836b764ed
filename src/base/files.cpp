#include "base/files.h"

#include <fcntl.h>
#include <iconv.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <utility>

namespace fs = std::filesystem;

namespace {

// An open file, which the destructor closes. `handle` is negative when the file couldn't be opened.
class File {
public:
    File(const std::string& path, int flags) : handle(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~File() { close(); }
    File(const File&) = delete;
    File& operator=(const File&) = delete;
    bool close() { return handle < 0 || ::close(std::exchange(handle, -1)) == 0; }

    int handle;
};

bool writeAll(int handle, std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t wrote = ::write(handle, bytes.data(), bytes.size());
        if (wrote < 0) return false;
        bytes.remove_prefix(static_cast<size_t>(wrote));
    }
    return fsync(handle) == 0;
}

// Converts a UTF-8 text. The result is empty when the character set is unknown or lacks a character.
std::optional<std::string> encoded(std::string_view text, const char* charset) {
    iconv_t converter = iconv_open(charset, "utf-8");
    if (converter == iconv_t(-1)) return {};
    std::string from(text);
    size_t largest = 4 * text.size() + 4;  // a character has at most four bytes, and a byte-order mark may be added
    std::string to(largest, '\0');
    char* in = from.data();
    char* out = to.data();
    size_t inLeft = from.size(), outLeft = to.size();
    bool isComplete = iconv(converter, &in, &inLeft, &out, &outLeft) == 0;
    iconv_close(converter);
    if (!isComplete) return {};
    to.resize(to.size() - outLeft);
    return to;
}

}  // namespace

std::optional<std::string> safeJoin(const std::string& root, std::string_view relative) {
    bool hasForbidden = relative.find('\\') != relative.npos || relative.find('\0') != relative.npos;
    if (relative.empty() || hasForbidden) return {};
    std::string path = root;
    for (size_t from = 0; from <= relative.size();) {
        size_t to = std::min(relative.find('/', from), relative.size());
        std::string_view part = relative.substr(from, to - from);
        if (part.empty() || part == "." || part == "..") return {};
        path.append("/").append(part);
        std::error_code ignored;
        if (fs::is_symlink(path, ignored)) return {};
        from = to + 1;
    }
    return path;
}

bool isPlainName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." && std::ranges::all_of(name, [](unsigned char c) {
        return std::isalnum(c) || c == '_' || c == '-' || c == '.';
    });
}

std::optional<std::string> readFile(const std::string& path) {
    File file(path, O_RDONLY);
    struct stat about {};
    if (file.handle < 0 || fstat(file.handle, &about) || !S_ISREG(about.st_mode)) return {};
    std::string bytes(static_cast<size_t>(about.st_size), '\0');
    for (size_t at = 0; at < bytes.size();) {
        ssize_t got = ::read(file.handle, bytes.data() + at, bytes.size() - at);
        if (got <= 0) return {};
        at += static_cast<size_t>(got);
    }
    return bytes;
}

bool writeFile(const std::string& path, std::string_view bytes) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    std::string temporary = path + ".new";
    File file(temporary, O_WRONLY | O_CREAT | O_TRUNC);
    bool isWritten = file.handle >= 0 && writeAll(file.handle, bytes) && file.close();
    if (isWritten && std::rename(temporary.c_str(), path.c_str()) == 0) return true;
    ::unlink(temporary.c_str());
    return false;
}

bool fileExists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

bool removeTree(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return !error;
}

std::vector<std::string> listFolder(const std::string& path) {
    std::vector<std::string> names;
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(path, error)) names.push_back(entry.path().filename());
    std::ranges::sort(names);
    return names;
}

bool writeString(const std::string& path, std::string_view text, const char* charset) {
    auto bytes = encoded(text, charset);
    return bytes && writeFile(path, *bytes);
}

bool appendString(const std::string& path, std::string_view text, const char* charset) {
    auto bytes = encoded(text, charset);
    return bytes && appentByte(path, *bytes);
}

bool appentByte(const std::string& path, std::string_view bytes) {
    File file(path, O_WRONLY | O_CREAT | O_APPEND);
    return file.handle >= 0 && writeAll(file.handle, bytes) && file.close();
}

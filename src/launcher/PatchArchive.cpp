#include "launcher/PatchArchive.h"

#include "base/files.h"
#include "base/text.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <zip.h>

#include <cstdio>
#include <filesystem>
#include <memory>

namespace {

constexpr zip_uint64_t maxSize = 1u << 30;  // of all unpacked files together, in bytes

using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// The files are first unpacked into this folder, where their names are the numbers of the archive's entries. When all
// of them are there, the file `namesFile` is written with their real paths, and they are moved to these paths. If the
// game ends while they are being moved, finish() goes on at the next start.
std::string unpackedFolder(const std::string& folder) { return folder + "/unpacked"; }
std::string namesFile(const std::string& folder) { return unpackedFolder(folder) + "/names"; }

// Keeps other running games from changing this folder, as long as the returned pointer exists.
std::shared_ptr<void> lockFolder(const std::string& folder) {
    int file = ::open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    flock(file, LOCK_EX);
    return {nullptr, [file](void*) { ::close(file); }};
}

struct File {
    std::string path;  // "" for a folder
    zip_uint64_t size = 0;
};

// Lists the files of the archive, in the order of its entries. Returns "", or an error message if the archive contains
// a path outside of `folder` or too much data.
std::string listFiles(zip_t* zip, const std::string& folder, std::vector<File>& files) {
    zip_uint64_t total = 0;
    files.resize(static_cast<size_t>(std::max<zip_int64_t>(zip_get_num_entries(zip, 0), 0)));
    for (size_t i = 0; i < files.size(); ++i) {
        zip_stat_t entry;
        if (zip_stat_index(zip, i, ZIP_FL_ENC_RAW, &entry)) return zip_strerror(zip);
        std::string_view path = entry.name;
        bool isFolder = path.ends_with('/');
        if (isFolder) continue;
        bool isAllowed = safeJoin(folder, path) && path.find('\n') == path.npos;
        if (!isAllowed) return "it may not write to " + std::string(path);
        if (entry.size > maxSize - total) return "it unpacks to more than any patch of ours";
        total += entry.size;
        files[i] = {entry.name, entry.size};
    }
    return "";
}

// Unpacks one entry into `bytes`, which must have its size. Returns false if the entry is damaged.
bool read(zip_t* zip, size_t index, std::string& bytes) {
    zip_file_t* file = zip_fopen_index(zip, index, 0);
    if (!file) return false;
    auto size = static_cast<zip_int64_t>(bytes.size());
    bool isComplete = zip_fread(file, bytes.data(), bytes.size()) == size;
    // The library only compares the checksum when the end of the entry is read.
    char unused;
    bool isIntact = isComplete && zip_fread(file, &unused, 1) == 0;
    bool isClosed = zip_fclose(file) == 0;
    return isIntact && isClosed;
}

// Unpacks all files into unpackedFolder(). Returns "" or an error message.
std::string unpackFiles(zip_t* zip, const std::string& folder, const std::vector<File>& files) {
    std::string paths;
    for (size_t i = 0; i < files.size(); ++i) {
        const std::string& path = files[i].path;
        std::string bytes(files[i].size, '\0');
        bool isIntact = bytes.empty() || read(zip, i, bytes);
        if (!isIntact) return "what it has for " + path + " is damaged";
        bool isWritten = writeFile(unpackedFolder(folder) + "/" + std::to_string(i), bytes);
        if (!isWritten) return "no room for " + path;
        paths += path + "\n";
    }
    return writeFile(namesFile(folder), paths) ? "" : "no room for all of it";
}

// Moves an unpacked file to its real path. An empty file means that the file or folder at this path has to be deleted.
bool install(const std::string& from, const std::string& to) {
    std::error_code error;
    bool isEmpty = std::filesystem::file_size(from, error) == 0;
    if (isEmpty) return removeTree(to) && removeTree(from);
    std::filesystem::create_directories(std::filesystem::path(to).parent_path(), error);
    return std::rename(from.c_str(), to.c_str()) == 0;
}

// Installs all unpacked files. After an interruption some of them are already gone from the folder. Returns "" or an
// error message.
std::string installAll(const std::string& folder) {
    std::string problem, paths = readFile(namesFile(folder)).value_or("");
    size_t index = 0;
    for (std::string_view path : split(paths, '\n')) {
        std::string from = unpackedFolder(folder) + "/" + std::to_string(index);
        ++index;
        auto to = safeJoin(folder, path);
        bool isWaiting = to && fileExists(from);
        if (isWaiting && !install(from, *to)) problem = "couldn't write " + *to;
    }
    removeTree(unpackedFolder(folder));
    return problem;
}

}  // namespace

std::string PatchArchive::unpack(const std::string& archive, const std::string& folder) {
    int code = 0;
    Zip zip(zip_open(archive.c_str(), ZIP_RDONLY, &code), zip_discard);
    if (!zip) return "not a zip archive";
    auto lock = lockFolder(folder);
    std::vector<File> files;
    std::string problem = listFiles(zip.get(), folder, files);
    if (problem.empty()) problem = unpackFiles(zip.get(), folder, files);
    if (problem.empty()) return installAll(folder);
    removeTree(unpackedFolder(folder));
    return problem;
}

void PatchArchive::finish(const std::string& folder) {
    if (!fileExists(namesFile(folder))) return;
    auto lock = lockFolder(folder);
    installAll(folder);
}

// The library writes the archive into a buffer, whose bytes are then read.
std::string PatchArchive::write(const std::map<std::string, std::string>& files) {
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(target);
    zip_t* zip = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
    for (const auto& [path, bytes] : files)
        zip_file_add(zip, path.c_str(), zip_source_buffer(zip, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
    zip_close(zip);

    zip_stat_t buffer;
    zip_source_stat(target, &buffer);
    std::string archive(buffer.size, '\0');
    zip_source_open(target);
    zip_source_read(target, archive.data(), archive.size());
    zip_source_close(target);
    zip_source_free(target);
    return archive;
}

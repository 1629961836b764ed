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

constexpr zip_uint64_t largestPatch = 1u << 30;  // of all that an archive unpacks to

using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// What is unpacked lies here, by the numbers of the entries, until all of it is there. Their names come last: from then
// on nothing leads back.
std::string aside(const std::string& folder) { return folder + "/unpacked"; }
std::string namesFile(const std::string& folder) { return aside(folder) + "/names"; }

// Two games may play out of one folder.
std::shared_ptr<void> lock(const std::string& folder) {
    int file = ::open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    flock(file, LOCK_EX);
    return {nullptr, [file](void*) { ::close(file); }};
}

struct Entry {
    std::string name;
    zip_uint64_t size = 0;
};

// Where each entry goes, in their order; folders go nowhere. Checked as a whole, before anything is touched.
std::string place(zip_t* zip, const std::string& folder, std::vector<Entry>& entries) {
    zip_uint64_t total = 0;
    entries.resize(static_cast<size_t>(std::max<zip_int64_t>(zip_get_num_entries(zip, 0), 0)));
    for (size_t i = 0; i < entries.size(); ++i) {
        zip_stat_t about;
        if (zip_stat_index(zip, i, ZIP_FL_ENC_RAW, &about)) return zip_strerror(zip);
        std::string_view name = about.name;
        if (name.ends_with('/')) continue;
        if (!safeJoin(folder, name) || name.find('\n') != name.npos) return "it may not write to " + std::string(name);
        if (about.size > largestPatch - total) return "it unpacks to more than any patch of ours";
        total += about.size;
        entries[i] = {about.name, about.size};
    }
    return "";
}

// Reads to the end, because only there the checksum is compared.
bool read(zip_t* zip, size_t index, std::string& bytes) {
    zip_file_t* file = zip_fopen_index(zip, index, 0);
    if (!file) return false;
    char none;
    bool whole = zip_fread(file, bytes.data(), bytes.size()) == static_cast<zip_int64_t>(bytes.size()) &&
                 zip_fread(file, &none, 1) == 0;
    return zip_fclose(file) == 0 && whole;
}

std::string unpackAside(zip_t* zip, const std::string& folder, const std::vector<Entry>& entries) {
    std::string names;
    for (size_t i = 0; i < entries.size(); ++i) {
        std::string bytes(entries[i].size, '\0');
        if (!bytes.empty() && !read(zip, i, bytes)) return "what it has for " + entries[i].name + " is damaged";
        if (!writeFile(aside(folder) + "/" + std::to_string(i), bytes)) return "no room for " + entries[i].name;
        names += entries[i].name + "\n";
    }
    return writeFile(namesFile(folder), names) ? "" : "no room for all of it";
}

// What is done isn't aside any more.
bool put(const std::string& from, const std::string& to) {
    std::error_code error;
    if (!std::filesystem::file_size(from, error)) return removeTree(to) && removeTree(from);
    std::filesystem::create_directories(std::filesystem::path(to).parent_path(), error);
    return !std::rename(from.c_str(), to.c_str());
}

std::string putAll(const std::string& folder) {
    std::string problem, names = readFile(namesFile(folder)).value_or("");
    size_t i = 0;
    for (std::string_view name : split(names, '\n')) {
        std::string from = aside(folder) + "/" + std::to_string(i++);
        auto to = safeJoin(folder, name);
        if (to && fileExists(from) && !put(from, *to)) problem = "couldn't write " + *to;
    }
    removeTree(aside(folder));
    return problem;
}

}  // namespace

std::string PatchArchive::unpack(const std::string& archive, const std::string& folder) {
    int code = 0;
    Zip zip(zip_open(archive.c_str(), ZIP_RDONLY, &code), zip_discard);
    if (!zip) return "not a zip archive";
    auto alone = lock(folder);
    std::vector<Entry> entries;
    std::string problem = place(zip.get(), folder, entries);
    if (problem.empty()) problem = unpackAside(zip.get(), folder, entries);
    if (problem.empty()) return putAll(folder);
    removeTree(aside(folder));
    return problem;
}

void PatchArchive::finish(const std::string& folder) {
    if (!fileExists(namesFile(folder))) return;
    auto alone = lock(folder);
    putAll(folder);
}

std::string PatchArchive::write(const std::map<std::string, std::string>& files) {
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(target);
    zip_t* zip = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
    for (const auto& [path, bytes] : files)
        zip_file_add(zip, path.c_str(), zip_source_buffer(zip, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
    zip_close(zip);
    zip_stat_t about;
    zip_source_stat(target, &about);
    std::string archive(about.size, '\0');
    zip_source_open(target);
    zip_source_read(target, archive.data(), archive.size());
    zip_source_close(target);
    zip_source_free(target);
    return archive;
}

#include "launcher/PatchArchive.h"

#include "base/files.h"

#include <zip.h>

#include <memory>

namespace {

constexpr zip_uint64_t largestPatch = 1u << 30;  // of all that an archive unpacks to

using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

struct Entry {
    std::string file;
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
        auto file = safeJoin(folder, name);
        if (!file) return "it may not write to " + std::string(name);
        if (about.size > largestPatch || (total += about.size) > largestPatch)
            return "it unpacks to more than any patch of ours";
        entries[i] = {*file, about.size};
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

std::string check(zip_t* zip, size_t index, const Entry& entry) {
    std::string bytes(entry.size, '\0');
    return !entry.size || read(zip, index, bytes) ? "" : "what it has for " + entry.file + " is damaged";
}

std::string apply(zip_t* zip, size_t index, const Entry& entry) {
    if (entry.file.empty()) return "";
    if (!entry.size) return removeTree(entry.file), "";
    std::string bytes(entry.size, '\0');
    return read(zip, index, bytes) && writeFile(entry.file, bytes) ? "" : "couldn't write " + entry.file;
}

}  // namespace

std::string PatchArchive::unpack(const std::string& archive, const std::string& folder) {
    int code = 0;
    Zip zip(zip_open(archive.c_str(), ZIP_RDONLY, &code), zip_discard);
    if (!zip) return "not a zip archive";
    std::vector<Entry> entries;
    std::string problem = place(zip.get(), folder, entries);
    // All of it or nothing: tables of one version beside texts of another would be worse than the old ones.
    for (size_t i = 0; i < entries.size() && problem.empty(); ++i) problem = check(zip.get(), i, entries[i]);
    for (size_t i = 0; i < entries.size() && problem.empty(); ++i) problem = apply(zip.get(), i, entries[i]);
    return problem;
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

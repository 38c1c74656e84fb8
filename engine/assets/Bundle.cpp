/*
 * Reads and writes asset archives through libzip. Open lists the names once and keeps the archive
 * open, and a position in that list is the entry index that Read takes. Write needs no open
 * Bundle: it builds a whole new file and renames it into place.
 */
#include "engine/assets/Bundle.h"

#include <zip.h>

#include <filesystem>

#include "engine/base/Log.h"

namespace engine {

std::unique_ptr<Bundle> Bundle::Open(const std::string& file) {
    int code = 0;
    zip* archive = zip_open(file.c_str(), ZIP_RDONLY, &code);
    if (!archive) {
        // A missing file gives null quietly; only one that exists and cannot be opened is
        // reported.
        if (std::filesystem::exists(file)) Log::TellPlayer("the bundle " + file + " is damaged");
        return nullptr;
    }
    auto bundle = std::make_unique<Bundle>();
    bundle->archive = archive;
    bundle->file = file;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
        const char* name = zip_get_name(archive, i, 0);
        // A nameless entry still takes a place, or later positions would no longer match the
        // archive.
        bundle->names.push_back(name ? name : "");
    }
    return bundle;
}

Bundle::~Bundle() {
    if (archive) zip_discard(archive);
}

bool Bundle::Read(size_t position, std::string& bytes) const {
    zip_stat_t status;
    zip_file_t* entry = nullptr;
    if (zip_stat_index(archive, position, 0, &status) == 0 && status.size < (1u << 30))
        entry = zip_fopen_index(archive, position, 0);
    bool isRead = false;
    if (entry) {
        bytes.resize(status.size);
        char none;  // only a read that meets the end compares the checksum
        isRead = zip_fread(entry, bytes.data(), bytes.size()) == zip_int64_t(bytes.size()) &&
                 zip_fread(entry, &none, 1) == 0;
        // The close comes first in the condition, so that it also happens after a failed read.
        isRead = zip_fclose(entry) == 0 && isRead;
    }
    if (!isRead) Log::TellPlayer(names[position] + " in the bundle " + file + " is damaged");
    return isRead;
}

void Bundle::Write(const std::string& file, const std::vector<std::pair<std::string, std::string>>& entries) {
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    std::string temporary = file + ".new";
    int code = 0;
    zip* archive = zip_open(temporary.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
    if (!archive) throw Error("cannot write " + temporary);
    for (auto& [name, bytes] : entries) {
        // The source only borrows the bytes, and zip_close is what reads them, so entries must
        // stay unchanged until then.
        zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
        zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
        if (index < 0) throw Error("cannot add " + name + " to " + file);
        zip_set_file_compression(archive, index, ZIP_CM_DEFLATE, 1);
        zip_file_set_mtime(archive, index, 1'600'000'000, 0);  // the same content gives the same file
    }
    if (zip_close(archive) != 0) throw Error("cannot write " + temporary + ": " + zip_strerror(archive));
    // Reached only after a complete write, so a failure before it leaves the old file as it was.
    std::filesystem::rename(temporary, file);
}

}  // namespace engine

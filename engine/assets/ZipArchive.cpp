/*
 * Reads and writes zip archives through libzip. Both constructors open the archive and list its
 * file names once; afterwards Contains and Read look entries up under a mutex, because they share
 * one libzip handle. Read checks the directory's sizes before it allocates and the real length
 * while it unpacks. Pack works without an instance and builds a new archive in memory. Failures of
 * libzip are thrown as IoError with its own text.
 */
#include "engine/assets/ZipArchive.h"

#include <fmt/format.h>
#include <zip.h>

#include <algorithm>

#include "engine/core/Errors.h"

namespace Engine {

namespace {

// In bytes: 1 GiB unpacked.
constexpr uint64_t LargestEntry = uint64_t(1) << 30;
// Deflate can't shrink anything further than this.
constexpr uint64_t BestCompression = 1032;

// Pairs init and fini, so the error's text is freed on each way out, a throw included.
struct ErrorText {
    ErrorText() { zip_error_init(&error); }
    ~ErrorText() { zip_error_fini(&error); }
    operator zip_error_t*() { return &error; }
    std::string Text() { return zip_error_strerror(&error); }
    zip_error_t error;
};

struct CloseFile {
    void operator()(zip_file_t* file) const { zip_fclose(file); }
};

}  // namespace

ZipArchive::ZipArchive(const std::filesystem::path& file) {
    int code = 0;
    archive_.reset(zip_open(file.c_str(), ZIP_RDONLY, &code));
    if (!archive_) {
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        const std::string text = zip_error_strerror(&error);
        zip_error_fini(&error);
        throw IoError(fmt::format("{}: {}", file.string(), text));
    }
    size_ = std::filesystem::file_size(file);
    ListNames();
}

ZipArchive::ZipArchive(std::string bytes) : bytes_(std::move(bytes)), size_(bytes_.size()) {
    ErrorText error;
    // The 0 leaves the bytes with `bytes_`; libzip only points into them. `bytes_` is declared
    // before `archive_` and so outlives it.
    zip_source_t* source = zip_source_buffer_create(bytes_.data(), bytes_.size(), 0, error);
    archive_.reset(source ? zip_open_from_source(source, ZIP_RDONLY, error) : nullptr);
    if (!archive_) {
        // A successful open takes the source over; after a failed one it still has to be freed
        // here.
        if (source)
            zip_source_free(source);
        throw IoError(error.Text());
    }
    ListNames();
}

void ZipArchive::Close::operator()(zip* archive) const {
    // Closes without writing anything back.
    zip_discard(archive);
}

// Runs only in the constructors, before another thread can know the archive, hence no lock.
void ZipArchive::ListNames() {
    const zip_int64_t count = zip_get_num_entries(archive_.get(), 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        const char* name = zip_get_name(archive_.get(), i, 0);
        if (name && !std::string_view(name).ends_with('/'))
            names_.emplace_back(name);
    }
    if (names_.empty())
        throw IoError("no files in the archive");
}

bool ZipArchive::Contains(const std::string& name) const {
    const std::scoped_lock lock(mutex_);
    return zip_name_locate(archive_.get(), name.c_str(), 0) >= 0;
}

std::optional<std::string> ZipArchive::Read(const std::string& name) const {
    const std::scoped_lock lock(mutex_);
    const zip_int64_t index = zip_name_locate(archive_.get(), name.c_str(), 0);
    if (index < 0)
        return std::nullopt;
    zip_stat_t entry;
    if (zip_stat_index(archive_.get(), index, 0, &entry) != 0)
        throw IoError(fmt::format("{}: {}", name, zip_strerror(archive_.get())));
    // What the directory says may be wrong: memory is taken only for sizes that can be true.
    if (entry.size > LargestEntry || entry.comp_size > size_ ||
        entry.size > entry.comp_size * BestCompression)
        throw IoError(fmt::format("{}: impossible size {}", name, entry.size));

    // Declared after the lock, so the entry is closed while the mutex is still held.
    const std::unique_ptr<zip_file_t, CloseFile> file(zip_fopen_index(archive_.get(), index, 0));
    if (!file)
        throw IoError(fmt::format("{}: {}", name, zip_strerror(archive_.get())));
    std::string bytes(entry.size, '\0');
    size_t filled = 0;
    // The checksum is compared when the end is reached, hence the read of one byte more.
    while (true) {
        char end;
        const bool full = filled == bytes.size();
        const zip_int64_t count =
            full ? zip_fread(file.get(), &end, 1)
                 : zip_fread(file.get(), bytes.data() + filled, bytes.size() - filled);
        if (count < 0)
            throw IoError(fmt::format("{}: {}", name, zip_file_strerror(file.get())));
        // Zero bytes must come exactly when the buffer is full. Zero earlier means the entry is
        // too short, a byte afterwards that it is too long. With size 5, reads of 3, 2 and 0
        // succeed; an empty entry needs only the last.
        if (full != (count == 0))
            throw IoError(fmt::format("{}: not as long as its directory says", name));
        if (full)
            return bytes;
        filled += count;
    }
}

std::string ZipArchive::Pack(const std::map<std::string, std::string>& entries, bool compressed) {
    ErrorText error;
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, error);
    zip_t* archive = target ? zip_open_from_source(target, ZIP_TRUNCATE, error) : nullptr;
    if (!archive)
        throw IoError(error.Text());
    // zip_close gives up the archive's hold on the target; this second one keeps the packed bytes
    // readable until `guard` drops it.
    zip_source_keep(target);
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> guard(target, zip_source_free);

    for (const auto& [name, bytes] : entries) {
        // Not copied: the bytes are read in zip_close, so `entries` has to stay unchanged until
        // then.
        zip_source_t* source = zip_source_buffer(archive, bytes.data(), bytes.size(), 0);
        const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
        if (index < 0) {
            const std::string text = zip_strerror(archive);
            // The archive owns a source only after it was added successfully.
            zip_source_free(source);
            zip_discard(archive);
            throw IoError(fmt::format("{}: {}", name, text));
        }
        if (!compressed)
            zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
        // 1 January 1980, so that the time of packing leaves no trace.
        zip_file_set_dostime(archive, index, 0, (1 << 5) | 1, 0);
    }
    if (zip_close(archive) != 0) {
        const std::string text = zip_strerror(archive);
        // A failed close leaves the archive open.
        zip_discard(archive);
        throw IoError(text);
    }

    zip_stat_t packed;
    if (zip_source_open(target) != 0 || zip_source_stat(target, &packed) != 0)
        throw IoError(zip_error_strerror(zip_source_error(target)));
    std::string bytes(packed.size, '\0');
    const zip_int64_t count = zip_source_read(target, bytes.data(), bytes.size());
    zip_source_close(target);
    if (count != static_cast<zip_int64_t>(bytes.size()))
        throw IoError("the packed archive can't be read back");
    return bytes;
}

}  // namespace Engine

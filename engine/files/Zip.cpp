/*
 * Unpacks the first entry of a zip file to disk, and builds an archive in memory, both with
 * libzip. Unpacking goes piece by piece into a Replacement, so memory use does not grow with the
 * entry. The pointer types above the functions free libzip's objects on each way out, except where
 * libzip has taken one over.
 */
#include "engine/files/Zip.h"

#include <zip.h>

#include "engine/files/Failure.h"
#include "engine/files/Replacement.h"

namespace engine {

namespace {

constexpr std::size_t PieceSize = 64 * 1024;

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;
using Source = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;

std::string Reason(int code) {
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    // The text belongs to `error`, so it is copied before zip_error_fini.
    std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    return text;
}

}

bool UnzipFirst(const std::string& path, const std::string& target, std::string* error) {
    const auto fail = [&](std::string_view reason) {
        return Fail(error, Format("cannot unzip {0}: {1}", path, reason));
    };
    int code = 0;
    const Archive archive(zip_open(path.c_str(), ZIP_RDONLY, &code), &zip_discard);
    if (!archive)
        return fail(Reason(code));
    zip_stat_t stated;
    const Entry entry(zip_fopen_index(archive.get(), 0, 0), &zip_fclose);
    if (!entry || zip_stat_index(archive.get(), 0, 0, &stated) != 0 || !(stated.valid & ZIP_STAT_SIZE))
        return fail(zip_strerror(archive.get()));
    if (stated.size == 0)
        return fail("its first entry is empty");

    // Each return before Land leaves the target as it was.
    Replacement file(target, error);
    std::string piece(PieceSize, 0);
    zip_uint64_t length = 0;
    while (true) {
        const zip_int64_t read = zip_fread(entry.get(), piece.data(), piece.size());
        if (read < 0)
            return fail(zip_file_strerror(entry.get()));
        length += static_cast<zip_uint64_t>(read);
        // Checked before writing, so an entry longer than declared stops here. With 100000 bytes
        // declared, pieces of 65536 and 34464 pass, and the read of 0 after them lands the file; a
        // 0 after the first piece alone fails.
        if (length > stated.size || (read == 0 && length < stated.size))
            return fail("its first entry is not as long as declared");
        if (read == 0)
            return file.Land(true);
        // Write has already filled in the error.
        if (!file.Write(std::string_view(piece).substr(0, static_cast<std::size_t>(read))))
            return false;
    }
}

std::optional<std::string> MakeZip(const std::vector<ZipEntry>& entries, std::string* error) {
    const auto fail = [&](const char* reason) {
        Fail(error, Format("cannot make a zip archive: {0}", reason));
        return std::nullopt;
    };
    const Source content(zip_source_buffer_create(nullptr, 0, 0, nullptr), &zip_source_free);
    // The archive takes over one hold on what it writes to, and another stays here to read it afterwards.
    zip_source_keep(content.get());
    Archive archive(zip_open_from_source(content.get(), ZIP_TRUNCATE, nullptr), &zip_discard);
    if (!archive) {
        // A failed opening does not take its hold, so that one is given back here and `content`
        // drops the other.
        zip_source_free(content.get());
        return fail("no archive could be opened");
    }
    for (const ZipEntry& entry : entries) {
        // The bytes are not copied but read at zip_close, so the entries must stay unchanged until
        // then.
        zip_source_t* bytes = zip_source_buffer(archive.get(), entry.bytes.data(), entry.bytes.size(), 0);
        const zip_int64_t index = zip_file_add(archive.get(), entry.name.c_str(), bytes, ZIP_FL_ENC_UTF_8);
        if (index < 0) {
            // Adding takes the source over only when it succeeds.
            zip_source_free(bytes);
            return fail(zip_strerror(archive.get()));
        }
        // The same entries give the same bytes.
        zip_file_set_dostime(archive.get(), static_cast<zip_uint64_t>(index), 0, 1 << 5 | 1, 0);
    }
    if (zip_close(archive.get()) != 0)
        return fail(zip_strerror(archive.get()));
    // A successful zip_close has freed the archive already; after a failed one zip_discard still
    // has to.
    archive.release();

    zip_stat_t stated;
    if (zip_source_open(content.get()) != 0 || zip_source_stat(content.get(), &stated) != 0)
        return fail("it cannot be read back");
    std::string result(stated.size, 0);
    const zip_int64_t read = zip_source_read(content.get(), result.data(), result.size());
    zip_source_close(content.get());
    return read == static_cast<zip_int64_t>(result.size()) ? std::optional(std::move(result))
                                                           : fail("it cannot be read back");
}

}

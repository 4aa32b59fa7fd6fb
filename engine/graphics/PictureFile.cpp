// The picture file formats, read and written by libpng and libjpeg.
#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>
#include <png.h>

#include "engine/graphics/Picture.h"

namespace engine {

namespace {

// Returns the empty result, so that a decoder can note the reason and leave in one statement.
std::optional<Picture> Fail(std::string* error, std::string_view reason) {
    if (error)
        *error = reason;
    return std::nullopt;
}

std::optional<Picture> DecodePng(std::string_view bytes, std::string* error, std::uint32_t longestSide) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // Reads just the header, so the size can be checked before memory is taken for the pixels.
    // When a call fails, libpng frees what the image holds; the early return for a large picture
    // has to do it itself.
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
        return Fail(error, image.message);
    if (std::max(image.width, image.height) > longestSide) {
        png_image_free(&image);
        return Fail(error, "the picture is too large");
    }
    // Makes libpng convert whatever the file holds, grey or palette too, to the four bytes of a
    // Colour8.
    image.format = PNG_FORMAT_RGBA;
    Picture picture(static_cast<int>(image.width), static_cast<int>(image.height));
    // A negative row length fills the rows from the last one upwards.
    const auto row = -static_cast<png_int_32>(image.width * 4);
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), row, nullptr))
        return Fail(error, image.message);
    return picture;
}

// The library knows only the base, through the reader's err pointer. The handlers cast that
// pointer back to reach the jump target and the text, so err must point to one of these.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf back;
    char text[JMSG_LENGTH_MAX] = {};
    jpeg_progress_mgr progress{};
};

// The library expects its error handler not to return. This one keeps the message and jumps back
// to the setjmp in ReadJpeg.
void LeaveJpeg(j_common_ptr state) {
    auto& errors = *static_cast<JpegErrors*>(state->err);
    errors.format_message(state, errors.text);
    std::longjmp(errors.back, 1);
}

// The library only warns of a file that was cut off or damaged, and paints the rest grey.
void RefuseWarnings(j_common_ptr state, int level) {
    // Warnings have the level -1; 0 and above are trace messages, which are ignored.
    if (level < 0)
        LeaveJpeg(state);
}

// A progressive picture becomes sharp in some ten of them.
void RefuseManyScans(j_common_ptr state) {
    constexpr int MostScans = 64;
    // Called by the library as it works. Scans up to number 64 pass and the 65th ends the reading,
    // since each can cost a pass over the whole picture however few bytes it takes in the file.
    if (reinterpret_cast<j_decompress_ptr>(state)->input_scan_number <= MostScans)
        return;
    auto& errors = *static_cast<JpegErrors*>(state->err);
    std::snprintf(errors.text, sizeof(errors.text), "the picture is painted over and over");
    std::longjmp(errors.back, 1);
}

// Nothing in here may need a destructor: errors jump out of it.
bool ReadJpeg(jpeg_decompress_struct& reader, JpegErrors& errors, std::string_view bytes, std::uint32_t longestSide,
              Picture& picture, std::vector<std::uint8_t>& row) {
    // Gives 0 when first passed and 1 when a handler jumps back. It has to stand before the first
    // library call, as creating the reader can already fail.
    if (setjmp(errors.back))
        return false;
    jpeg_create_decompress(&reader);
    // Creating the reader clears its fields except for a few such as err, so the progress monitor
    // is attached after it.
    reader.progress = &errors.progress;
    jpeg_mem_src(&reader, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&reader, TRUE);
    // Checked on the header alone, before the pixels are allocated.
    if (std::max(reader.image_width, reader.image_height) > longestSide) {
        std::snprintf(errors.text, sizeof(errors.text), "the picture is too large");
        return false;
    }
    // Takes effect only between reading the header and starting. Grey pictures come out as RGB
    // too; colours that the library cannot convert end in its error handler.
    reader.out_color_space = JCS_RGB;
    jpeg_start_decompress(&reader);
    // The picture and the row belong to the caller, so a jump out of here skips no destructor of
    // theirs.
    picture = Picture(static_cast<int>(reader.output_width), static_cast<int>(reader.output_height));
    row.resize(reader.output_width * 3);
    while (reader.output_scanline < reader.output_height) {
        const int y = picture.height - 1 - static_cast<int>(reader.output_scanline);
        JSAMPROW rows[] = {row.data()};
        jpeg_read_scanlines(&reader, rows, 1);
        for (int x = 0; x < picture.width; ++x) {
            const std::uint8_t* const pixel = &row[static_cast<std::size_t>(x) * 3];
            picture.At(x, y) = {pixel[0], pixel[1], pixel[2], 255};
        }
    }
    jpeg_finish_decompress(&reader);
    return true;
}

std::optional<Picture> DecodeJpeg(std::string_view bytes, std::string* error, std::uint32_t longestSide) {
    JpegErrors errors;
    // Zeroed, so that destroying it does no harm even if creating it failed before it had any
    // memory.
    jpeg_decompress_struct reader{};
    // Fills in the standard handlers, so our own have to be put in after it.
    reader.err = jpeg_std_error(&errors);
    errors.error_exit = LeaveJpeg;
    errors.emit_message = RefuseWarnings;
    errors.progress.progress_monitor = RefuseManyScans;
    Picture picture;
    std::vector<std::uint8_t> row;
    const bool isRead = ReadJpeg(reader, errors, bytes, longestSide, picture, row);
    // Reached after success, refusal and error alike, which is why ReadJpeg leaves the cleaning up
    // to this function.
    jpeg_destroy_decompress(&reader);
    if (!isRead)
        return Fail(error, errors.text);
    return picture;
}

}

std::optional<Picture> DecodePicture(std::string_view bytes, std::string* error, int longestSide) {
    const auto longest = static_cast<std::uint32_t>(longestSide);
    // The first bytes only choose the decoder; the library then judges the rest.
    if (bytes.starts_with("\x89PNG"))
        return DecodePng(bytes, error, longest);
    if (bytes.starts_with("\xff\xd8"))
        return DecodeJpeg(bytes, error, longest);
    return Fail(error, "neither PNG nor JPEG");
}

std::string EncodePng(const Picture& picture) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.width);
    image.height = static_cast<png_uint_32>(picture.height);
    image.format = PNG_FORMAT_RGBA;
    // Negative as in DecodePng: the last row in memory is the top row of the file.
    const png_int_32 row = -picture.width * 4;
    // An upper bound for the file. Writing puts the true length into size, and the string is cut
    // to it afterwards; a failure gives an empty string.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.pixels.data(), row, nullptr))
        return {};
    bytes.resize(size);
    return bytes;
}

std::string EncodeJpeg(const Picture& picture, int quality) {
    // Has to be caught here, because the standard error handler used below ends the program
    // instead of returning.
    if (picture.IsEmpty() || std::max(picture.width, picture.height) > JPEG_MAX_DIMENSION)
        return {};
    jpeg_error_mgr errors;
    jpeg_compress_struct writer{};
    writer.err = jpeg_std_error(&errors);
    jpeg_create_compress(&writer);
    // Null and 0 tell the library to allocate the buffer itself and let it grow. Both variables
    // hold the final values only after jpeg_finish_compress.
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&writer, &bytes, &size);
    writer.image_width = static_cast<JDIMENSION>(picture.width);
    writer.image_height = static_cast<JDIMENSION>(picture.height);
    writer.input_components = 3;
    writer.in_color_space = JCS_RGB;
    // Reads the colour space, so that is set before; it also sets a quality of its own, so ours
    // comes after.
    jpeg_set_defaults(&writer);
    jpeg_set_quality(&writer, std::clamp(quality, 1, 100), TRUE);
    jpeg_start_compress(&writer, TRUE);
    std::vector<std::uint8_t> row(static_cast<std::size_t>(picture.width) * 3);
    for (int y = picture.height - 1; y >= 0; --y) {
        for (int x = 0; x < picture.width; ++x) {
            const Colour8 pixel = picture.At(x, y);
            std::uint8_t* const to = &row[static_cast<std::size_t>(x) * 3];
            to[0] = pixel.r, to[1] = pixel.g, to[2] = pixel.b;
        }
        JSAMPROW rows[] = {row.data()};
        jpeg_write_scanlines(&writer, rows, 1);
    }
    jpeg_finish_compress(&writer);
    std::string result(reinterpret_cast<const char*>(bytes), size);
    jpeg_destroy_compress(&writer);
    // Destroying the writer does not free this buffer. It goes after its bytes have been copied
    // into the result.
    std::free(bytes);
    return result;
}

}

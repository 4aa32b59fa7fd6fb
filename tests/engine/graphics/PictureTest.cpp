/*
 * Sends a small picture through the PNG and JPEG encoders and back, then feeds the decoder damaged
 * bytes, which must give no picture and a reason instead of a crash. The last tests go one step up
 * to textures: one made from bytes that are no picture, and one that is changed in part and
 * reports the rows that need uploading.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/graphics/Texture.h"

using namespace engine;

namespace {

// Red below, green above, half seen through on the right.
Picture Flag() {
    Picture flag(16, 8);
    for (int y = 0; y < flag.height; ++y) {
        for (int x = 0; x < flag.width; ++x)
            flag.At(x, y) = {static_cast<std::uint8_t>(y < 4 ? 255 : 0), static_cast<std::uint8_t>(y < 4 ? 0 : 255), 0,
                             static_cast<std::uint8_t>(x < 8 ? 255 : 128)};
    }
    return flag;
}

}

TEST(Picture, PngKeepsEveryPixel) {
    EXPECT_EQ(DecodePicture(EncodePng(Flag())), Flag());
}

TEST(Picture, JpegKeepsTheRightWayUpAndLosesAlpha) {
    const auto picture = DecodePicture(EncodeJpeg(Flag(), 100));
    ASSERT_TRUE(picture);
    // JPEG is lossy, so the colours are only nearly full. Red in row 1 and green in row 6 would
    // change places if the rows were turned over.
    EXPECT_GT(picture->At(3, 1).r, 240);
    EXPECT_GT(picture->At(3, 6).g, 240);
    // Alpha was 128 here; JPEG has no place for it.
    EXPECT_EQ(picture->At(12, 6).a, 255);
}

TEST(Picture, DamagedFilesGiveNoneAndAReason) {
    const std::string png = EncodePng(Flag()), jpeg = EncodeJpeg(Flag(), 90);
    std::string broken = png;
    // Flips some bits in the middle, leaving the length as it was.
    broken[broken.size() / 2] ^= 0x55;
    std::string huge = png;
    // Byte 16 is the highest of the width in a PNG header, after 8 bytes of signature, 4 of length
    // and 4 of type. The picture now claims to be over two billion pixels wide.
    huge[16] = 0x7f;
    for (const std::string& bytes :
         {std::string(), std::string("GIF89a"), png.substr(0, png.size() / 2), broken, huge, png.substr(0, 8),
          jpeg.substr(0, jpeg.size() / 2), jpeg.substr(0, 20), std::string("\xff\xd8")}) {
        std::string error;
        EXPECT_FALSE(DecodePicture(bytes, &error)) << bytes.size();
        EXPECT_FALSE(error.empty()) << bytes.size();
    }
}

TEST(Picture, AJpegThatIsPaintedOverAndOverIsRefused) {
    // Keeps what comes before the first start of scan, so that the test can add scans of its own.
    const std::string jpeg = EncodeJpeg(Picture(8, 8), 90), head = jpeg.substr(0, jpeg.find("\xff\xda"));
    // One grey block of one component.
    const auto scan = [](char component, char tables, char block) {
        // The lengths are given because the literals contain zero bytes, where a plain C string
        // would end. The 8 counts itself: 2 bytes of length, 1 of count, 2 for the component and 3
        // of parameters.
        return std::string("\xff\xda\0\x08\x01", 5) + component + tables + std::string("\0\x3f\0", 3) + block;
    };
    std::string scans = scan(1, 0, '\x2b') + scan(2, '\x11', '\x0f') + scan(3, '\x11', '\x0f');
    EXPECT_TRUE(DecodePicture(head + scans + "\xff\xd9"));
    for (int times = 0; times < 100; ++times)
        scans += scan(1, 0, '\x2b');
    // Each scan is well formed, as the decoding above shows; it is the hundred repeats that must
    // be refused.
    EXPECT_FALSE(DecodePicture(head + scans + "\xff\xd9"));
}

TEST(Picture, ATextureOutOfABrokenFileIsAbsent) {
    const LogCapture log;
    EXPECT_FALSE(Texture2D::FromFile("no picture", "face"));
    EXPECT_TRUE(log.Contains("\"face\""));
    EXPECT_EQ(Texture2D::FromFile(EncodePng(Flag()), "flag")->Width(), 16);
    // There is no fixture here, so the test ends the services itself.
    EndServices();
}

TEST(Picture, APartReplacesWhatItCoversAndIsCutOffAtTheEdges) {
    Texture2D texture(Picture(4, 4));
    // Takes the rows that are marked from the creation, so that only those of SetPart are seen
    // below.
    texture.TakeChangedRows();
    // Covers columns -1 to 1 and rows 3 to 5, of which columns 0 and 1 of row 3 lie inside.
    texture.SetPart(-1, 3, Picture(3, 3, {9, 9, 9, 9}));
    EXPECT_EQ(texture.Pixels().At(1, 3).r, 9);
    EXPECT_EQ(texture.Pixels().At(2, 3).r, 0);
    EXPECT_EQ(texture.Pixels().At(1, 2).r, 0);
    const auto rows = texture.TakeChangedRows();
    EXPECT_EQ(rows.from, 3);
    // The end is exclusive: 3 to 4 is one row.
    EXPECT_EQ(rows.to, 4);
    texture.SetPart(4, 0, Picture(1, 1));
    EXPECT_EQ(texture.TakeChangedRows().to, 0);
}

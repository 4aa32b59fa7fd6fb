/*
 * Compares checksums, Base64 and DES with known results, and checks that encoded data comes back
 * unchanged while malformed input gives nullopt.
 */
#include <gtest/gtest.h>

#include "engine/digest/Base64.h"
#include "engine/digest/Des.h"
#include "engine/digest/Digest.h"

using namespace engine;

TEST(Digest, IsTheSameInPiecesAndAtOnce) {
    EXPECT_EQ(Crc32Of("123456789"), 0xCBF43926u);
    EXPECT_EQ(Crc32Of(""), 0u);
    EXPECT_EQ(Md5Of("abc"), "900150983cd24fb0d6963f7d28e17f72");
    Crc32 crc;
    Md5 md5;
    // Asking for Text between the pieces must not disturb the running digest, or the last
    // comparison would fail.
    for (const char* piece : {"123", "", "456789"}) {
        crc.Add(piece);
        md5.Add(piece);
        md5.Text();
    }
    EXPECT_EQ(crc.Value(), 0xCBF43926u);
    EXPECT_EQ(md5.Text(), Md5Of("123456789"));
}

TEST(Base64, TakesOnlyWhatItWrites) {
    for (const auto& [bytes, text] : {std::pair<std::string, std::string>{"", ""}, {"a", "YQ=="}, {"ab", "YWI="}}) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    // YR== would give the same byte as YQ==, but its unused low bits aren't zero, so ToBase64
    // would never write it.
    for (const char* text : {"YQ", "YQ=", "YR==", "Y Q==", "YQ==\n\n\n\n", "YQ==YQ==", "Y-==", "===="})
        EXPECT_EQ(FromBase64(text), std::nullopt) << text;
}

TEST(Des, GivesBackTextsOfEveryLength) {
    const std::string key = "8bytekey";
    for (const std::string text : {"", "seven..", "eight...", "and a longer one"}) {
        const auto hidden = EncryptDes(text, key, key);
        ASSERT_TRUE(hidden);
        // Padding is added even to a full block: 7 bytes become 8, and 8 become 16.
        EXPECT_EQ(hidden->size(), text.size() / 8 * 8 + 8);
        EXPECT_EQ(DecryptDes(*hidden, key, key), text);
    }
    // A value that other programs agree on.
    EXPECT_EQ(ToBase64(*EncryptDes("password", "12345678", "12345678")), "FZl3HXdPsVgNOz1LjZ4rIB==");
    EXPECT_EQ(DecryptDes("not a multiple", key, key), std::nullopt);
    // The length is a multiple of 8 here, so it is the padding found after decryption that must be
    // refused.
    EXPECT_EQ(DecryptDes("sixteen bytes ..", key, key), std::nullopt);
    EXPECT_EQ(EncryptDes("text", "short", key), std::nullopt);
}

#include <gtest/gtest.h>

#include "engine/base/Address.h"

using namespace engine;

TEST(Address, OfTheWebHasAHostAndOneOfTwoSchemes) {
    for (const char* address : {"http://a", "HTTPS://a.b:80/c?d#e", "http://[::1]/"})
        EXPECT_TRUE(IsWebAddress(address)) << address;
    for (const char* address : {"", "http://", "http:///a", "http://?a", "file:///etc/passwd", "ftp://a",
                                "javascript:a", "a.b/c", " http://a", "http://a\nb"})
        EXPECT_FALSE(IsWebAddress(address)) << address;
}

TEST(Address, IsLoggedWithoutSecrets) {
    const struct {
        const char *address, *logged;
    } cases[] = {
        {"http://host/path?token=1#2", "http://host/path"},
        {"https://user:password@host:8080/a@b", "https://host:8080/a@b"},
        {"http://user:pass@word@host", "http://host"},
        {"DataAndroid/list", "DataAndroid/list"},
    };
    for (const auto& [address, logged] : cases)
        EXPECT_EQ(WithoutSecrets(address), logged);
}

TEST(Address, ComponentsComeBack) {
    EXPECT_EQ(EncodeComponent("a-Z_0.~ &=+%/玩\x7F{"), "a-Z_0.~%20%26%3D%2B%25%2F%E7%8E%A9%7F%7B");
    EXPECT_EQ(DecodeComponent("%20%26%e7%8E%A9%2"), " &玩%2");
    EXPECT_EQ(DecodeComponent("100%%zz+%"), "100%%zz+%");
    EXPECT_EQ(DecodeComponent("%41"), "A");
}

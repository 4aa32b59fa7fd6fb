#include <gtest/gtest.h>

#include "engine/base/Json.h"

using namespace engine;

TEST(Json, KeepsOrderAndKinds) {
    const std::string text = R"({"b":1,"a":[true,null,"é",0.5,-9007199254740993],"o":{}})";
    EXPECT_EQ(Json::Parse(text)->Dump(), text);
}

TEST(Json, TheLastOfSeveralMembersCountsHoweverManyThereAre) {
    EXPECT_EQ(Json::Parse(R"({"b":1,"a":2,"b":3,"c":4,"b":{"b":5,"b":6}})")->Dump(), R"({"b":{"b":6},"a":2,"c":4})");
    std::string text = "{";
    for (int i = 0; i < 200'000; ++i)
        text += "\"" + std::to_string(i) + "\":0,";
    EXPECT_EQ(Json::Parse(text + "\"0\":1}")->Size(), 200'000u);
}

TEST(Json, GapsReadAsFallbacks) {
    const auto json = Json::Parse(R"({"list":[1]})");
    EXPECT_EQ((*json)["none"]["deeper"][3].Text("x"), "x");
    EXPECT_EQ((*json)["list"][0].Integer(), 1);
    EXPECT_EQ((*json)["list"].Text("x"), "x");
}

TEST(Json, RefusesWhatIsBroken) {
    std::string error;
    for (const std::string& text :
         {std::string("{\"a\":}"), std::string("[1,2"), std::string(), std::string(100000, '[')}) {
        EXPECT_FALSE(Json::Parse(text, &error));
        EXPECT_FALSE(error.empty());
    }
    // Errors end up in the log.
    Json::Parse(R"({"password": "secret)", &error);
    EXPECT_EQ(error.find("secret"), std::string::npos) << error;
}

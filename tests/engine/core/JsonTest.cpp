#include "engine/core/Json.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"

using Engine::ParseJson;

TEST(Json, MayHaveAHundredLevels) {
    const auto nested = [](int levels) {
        return std::string(levels, '[') + "\"]]]]\\\"[[\"" + std::string(levels, ']');
    };
    EXPECT_EQ(ParseJson(nested(100)).dump(), nested(100));
    for (const int levels : {101, 100'000}) {
        try {
            ParseJson("{\n\"a\": " + nested(levels) + "}");
            FAIL() << levels;
        } catch (const Engine::FormatError& error) {
            EXPECT_STREQ(error.what(), "line 2, column 105: more than 100 levels");
        }
    }
    std::string pairs = "[";
    for (int i = 0; i < 1000; ++i)
        pairs += "[],{},";
    EXPECT_EQ(ParseJson(pairs + "0]").size(), 2001u) << "beside one another";
    EXPECT_EQ(ParseJson("/* [ \" */ 1 // \"", true), 1);
}

TEST(Json, MayHaveAMillionValues) {
    const std::string many(1'000'000 * 2 - 1, '0');
    std::string list = "[" + many + "]";
    for (size_t i = 2; i < many.size(); i += 2)
        list[i] = ',';
    EXPECT_EQ(ParseJson(list).size(), 1'000'000u);
    EXPECT_THROW(ParseJson("[" + list + ",0]"), Engine::FormatError);
}

TEST(Json, KeepsTheOrderOfAnyNumberOfMembers) {
    for (const int count : {3, 8, 9, 100'000}) {
        Json object;
        for (int i = count; i > 0; --i)
            object[std::to_string(i)] = i;
        object["2"] = "two";
        Json copy = object;
        Json moved = std::move(object);
        EXPECT_EQ(copy, moved);
        EXPECT_EQ(copy.size(), size_t(count));
        EXPECT_EQ(copy.begin().key(), std::to_string(count));
        EXPECT_EQ(copy.at("2"), "two");
        EXPECT_EQ(moved.at("1"), 1);
        EXPECT_EQ(copy.erase("2"), 1u);
        EXPECT_FALSE(copy.contains("2"));
        EXPECT_EQ(copy.erase("2"), 0u);
        EXPECT_EQ(copy.erase(copy.begin()).key(), std::to_string(count == 3 ? 1 : count - 1));
        EXPECT_EQ(ParseJson(moved.dump()), moved);
        copy.clear();
        copy["b"] = 1;
        EXPECT_EQ(copy.dump(), R"({"b":1})");
    }
}

#include "engine/core/json.h"

#include <gtest/gtest.h>

#include <random>

namespace {

std::string ErrorOf(std::string_view text) {
  try {
    json::Parse(text, "prizes.json");
  } catch (const core::Format& error) {
    return error.what();
  }
  return "";
}

std::string Repeat(std::string_view text, int times) {
  std::string all;
  while (times-- > 0) all += text;
  return all;
}

}  // namespace

TEST(Json, WritesBackWhatItRead) {
  for (const std::string text :
       {R"({"z":1,"a":20.0,"m":[true,null,"\u0001\"\\é😀"],"":{}})", "-9223372036854775808",
        "18446744073709551615", "1e+300", "[]", R"("x")", "0.1", "-0.5"})
    EXPECT_EQ(json::Write(json::Parse(text)), text);
  EXPECT_EQ(json::Write(json::Parse(R"({"a":[1,{}],"b":{"c":2}})"), 2),
            "{\n  \"a\": [\n    1,\n    {}\n  ],\n  \"b\": {\n    \"c\": 2\n  }\n}");
  EXPECT_EQ(json::Write(json::Array({0.1f, "cut \xC3", std::numeric_limits<double>::infinity()})),
            "[0.1,\"cut \uFFFD\",\"Infinity\"]");
}

TEST(Json, FindsKeysInSmallAndLargeObjects) {
  for (const int size : {3, 8, 9, 1000}) {
    json::Value object = json::Object();
    for (int i = 0; i < size; ++i) object.Set("key" + std::to_string(i), i);
    for (int i = 0; i < size; ++i) ASSERT_EQ(object["key" + std::to_string(i)].Int(), i);
    object.Set("key1", "changed");
    EXPECT_TRUE(object.Remove("key0"));
    EXPECT_FALSE(object.Contains("key0"));
    EXPECT_EQ(object.Members()[0].value.Text(), "changed");
    EXPECT_EQ(object.At("key2").Int(), 2);
    EXPECT_EQ(object.Size(), static_cast<size_t>(size - 1));
    EXPECT_THROW(object.At("key0"), core::OutOfRange);
  }
  EXPECT_TRUE(json::Parse("{}")["a"]["b"].IsNull());
  EXPECT_EQ(json::Write(json::Parse(R"({"a":1,"b":2,"a":3})")), R"({"a":3,"b":2})");
}

TEST(Json, AChangedCopyLeavesTheDocumentAsItWas) {
  const json::Value document = json::Parse(R"({"list":[1,2]})");
  json::Value copy = document;
  json::Value list = copy["list"];
  list.Add(list);
  copy.Set("list", list);
  EXPECT_EQ(json::Write(document), R"({"list":[1,2]})");
  EXPECT_EQ(json::Write(copy), R"({"list":[1,2,[1,2]]})");
}

TEST(Json, NamesTheDocumentInErrors) {
  EXPECT_EQ(ErrorOf("{\"a\":\n tru}").find("prizes.json: parse error at line 2, column 5"), 0u);
  for (const std::string_view text :
       {"", "{", "[1,]", "{\"a\"}", "1 2", "\"\xFF\"", "01", "[1e999]", "\"\\ud800\""})
    EXPECT_NE(ErrorOf(text), "") << text;
  EXPECT_EQ(ErrorOf(Repeat("[", 512) + Repeat("]", 512)), "");
  EXPECT_NE(ErrorOf(Repeat("[", 513) + Repeat("]", 513)), "");
  EXPECT_EQ(json::Parse("[5]")[0].Int(), 5);
  EXPECT_THROW(json::Parse("1").Text(), core::InvalidCast);
}

// Any input ends in a document or in a core::Format. Whatever was parsed can be written and parsed again.
TEST(Json, SurvivesMangledDocuments) {
  const std::string good =
      R"({"prizes":[{"id":-12,"kind":"gems","odds":0.25e-3,"tags":["a\n","\u00e9é"]},null,true],"big":18446744073709551615})";
  std::mt19937 random(7);
  int parsed = 0;
  for (int round = 0; round < 20000; ++round) {
    std::string text = good;
    for (int changes = 1 + random() % 4; changes > 0; --changes) {
      const size_t at = random() % text.size();
      switch (random() % 4) {
        case 0: text[at] = static_cast<char>(random()); break;
        case 1: text.erase(at, 1 + random() % 8); break;
        case 2: text.insert(at, text.substr(random() % text.size(), random() % 20)); break;
        case 3: text[at] = "{}[],:\"\\0-e."[random() % 12]; break;
      }
      if (text.empty()) text = " ";
    }
    try {
      const json::Value value = json::Parse(text);
      ASSERT_EQ(json::Parse(json::Write(value)), value) << text;
      ++parsed;
    } catch (const core::Format&) {
    }
  }
  EXPECT_GT(parsed, 100);
}

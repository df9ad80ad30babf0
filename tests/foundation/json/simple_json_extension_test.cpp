/*
 * Reads typed values, lists and maps out of one sample answer and pins down which mismatches are
 * converted, which throw and which are only logged. Single values are converted freely where that
 * is possible. List items must already have the wanted type.
 */
#include "foundation/json/simple_json_extension.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

using namespace foundation::SimpleJsonExtension;

namespace {
// "big" is above 2147483647, the largest int32, and "object" has its keys out of alphabetical
// order on purpose for the map test.
const json::Value kAnswer = json::Parse(R"({"half":2.5,"word":"x","none":null,"yes":"TRUE","big":3000000000,
                                            "list":[3,4],"mixed":[3,"a"],"object":{"b":2,"a":1}})");

template <class F>
std::string ErrorOf(F read) {
  try {
    read();
  } catch (const core::Error& error) {
    return error.what();
  }
  // Reached when nothing was thrown, so a missing error fails the comparison with the expected
  // message.
  return "";
}
}  // namespace

TEST(SimpleJsonExtension, ReadsOneValue) {
  EXPECT_EQ(Get<int32_t>(kAnswer, "half"), 2);
  EXPECT_EQ(Get<std::string>(kAnswer, "half"), "2.5");
  EXPECT_TRUE(Get<bool>(kAnswer, "yes"));
  // A missing member reads as an empty text, but as a number it is an error.
  EXPECT_EQ(Get<std::string>(kAnswer, "missing"), "");
  EXPECT_THROW(Get<int32_t>(kAnswer, "missing"), core::InvalidCast);
  EXPECT_THROW(Get<int32_t>(kAnswer, "big"), core::Overflow);
  EXPECT_THROW(Get<std::string>(kAnswer, "object"), core::InvalidCast);
  EXPECT_EQ(Get<json::Value>(kAnswer, "list").Size(), 2u);
  EXPECT_THROW(Get<json::Value>(kAnswer, "word"), core::InvalidCast);
  EXPECT_EQ(GetWithDefault<int32_t>(kAnswer, "missing", 7), 7);
  EXPECT_EQ(GetWithDefault<int32_t>(kAnswer, "none", 7), 7);
  EXPECT_THROW(GetWithDefault<int32_t>(kAnswer, "word", 7), core::Format);
  // The default covers a missing member, not a missing object around it.
  EXPECT_THROW(GetWithDefault<int32_t>(kAnswer["missing"], "word", 7), core::InvalidCast);
}

TEST(SimpleJsonExtension, ReadsListsWithoutConverting) {
  EXPECT_EQ(GetList<int64_t>(kAnswer, "list"), (std::vector<int64_t>{3, 4}));
  // Whole numbers in a list count as Int64, so even a 3, which would fit, is refused as Int32.
  EXPECT_EQ(ErrorOf([] { GetList<int32_t>(kAnswer, "list"); }), "Value 3 in list is not of type Int32!");
  EXPECT_EQ(ErrorOf([] { GetList<json::Value>(kAnswer, "list"); }),
            "Value 3 in list is not of type JsonObject!");
  EXPECT_EQ(ErrorOf([] { GetList<double>(kAnswer, "object"); }), "Object at key object is not a json array!");
  logging::Capture log;
  // ToList reports a wrong item by returning nothing and logging it, where GetList throws. The
  // good list after it adds no line to the log.
  EXPECT_EQ(ToList<int64_t>(kAnswer["mixed"]), std::nullopt);
  EXPECT_EQ(ToList<int64_t>(kAnswer["list"])->size(), 2u);
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(log.Contains(R"("0":"a","1":"Int64")"));
}

TEST(SimpleJsonExtension, ReadsMapsInTheirOrder) {
  const auto map = ToDictionary<int32_t>(kAnswer["object"]);
  EXPECT_EQ(map.AtIndex(0), std::pair(std::string("b"), 2));
  // Both members get the key 1, and the second is refused instead of replacing the first.
  EXPECT_THROW((ToDictionary<int, int32_t>(kAnswer["object"], [](const std::string&) { return 1; })),
               core::DuplicateKey);
}

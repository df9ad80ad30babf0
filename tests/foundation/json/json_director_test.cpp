/*
 * Checks how a document's outer values become texts, and that each director keeps one processor of
 * its own.
 */
#include "foundation/json/json_director.h"

#include <gtest/gtest.h>

using namespace foundation;

TEST(JsonProcessor, MembersOfADocumentBecomeTexts) {
  const json::Value document =
      json::Parse(R"({"n": 5, "b": true, "none": null, "o": {"n": 5}, "quoted \"key\"": "a \\ b"})");
  // Only the outer level is converted: 5 becomes "5", true "True" and null an empty text, while
  // the 5 inside "o" stays a number.
  EXPECT_EQ(json::Write(ToOrvJson(document)),
            R"({"n":"5","b":"True","none":"","o":{"n":5},"quoted \"key\"":"a \\ b"})");
  EXPECT_TRUE(ToOrvJson(json::Object()).IsNull());
  const json::Value array = json::Parse(R"([{"n": 5}, 5, null])");
  const std::vector<json::Value> converted = ToOrvJson(array.Items());
  ASSERT_EQ(converted.size(), 3u);
  EXPECT_EQ(converted[0]["n"].Text(), "5");
  // Items that are not objects become null but keep their place, so indexes still match the input.
  EXPECT_TRUE(converted[1].IsNull() && converted[2].IsNull());
}

TEST(JsonProcessor, EachDirectorHasItsOwnAndTheNullProcessorReadsNothing) {
  JsonDirector director, other;
  EXPECT_EQ(director.GetJsonProcessor(), director.GetJsonProcessor());
  EXPECT_NE(director.GetJsonProcessor(), other.GetJsonProcessor());
  const NullJsonProcessor none;
  EXPECT_EQ(none.SerializeObject(json::Value(5)), "{}");
  EXPECT_EQ(none.DeserializeObject<std::vector<int32_t>>("[5]").size(), 0u);
}

/*
 * Reads and writes one small record through several JSON layers that differ in how strict they
 * are. The parser refuses a record that lacks a required member, while GetValue and the director's
 * processor leave the default in place. Offer's Amount starts at 5, so a 5 in a result shows that
 * nothing was read into it. Empty documents come back as null pointers, which callers have to
 * expect.
 */
#include <gtest/gtest.h>

#include "foundation/json/json_director.h"
#include "foundation/json/orv_json_parser.h"
#include "foundation/json/simple_json_converter.h"

namespace {
struct Offer {
  int32_t Amount = 5;
  std::string Kind;
  std::optional<std::string> Note;
};
}  // namespace

FIELDS(Offer, {"Amount", &R::Amount}, {"Kind", &R::Kind, json::Renamed, "x"},
       {"Note", &R::Note, json::Optional})

using namespace foundation;

TEST(OrvJson, TheParserWantsEveryMemberThatIsNotOptional) {
  OrvJsonParser parser;
  // A null is accepted for the required "x" and gives an empty text, and Note may be missing
  // altogether.
  const Offer offer = parser.Deserialize<Offer>(R"({"Amount":1,"x":null})");
  EXPECT_EQ(offer.Amount, 1);
  // Amount is missing here, and its default of 5 does not excuse that.
  EXPECT_THROW(parser.Deserialize<Offer>(R"({"x":"a"})"), core::Format);
  EXPECT_EQ(parser.Serialize(offer), R"({"Amount":1,"x":"","Note":null})");
  EXPECT_EQ(parser.Serialize(std::shared_ptr<const Offer>()), "");
  // From here on names are written with a small first letter; "x" has one already.
  parser.Configure(true, false);
  EXPECT_EQ(parser.Serialize(offer), R"({"amount":1,"x":"","note":null})");
}

TEST(OrvJson, EmptyValuesHaveNoObject) {
  const IOrvJsonParser& parser = OrvJsonManager::Instance();
  for (const char* text : {"{}", "[]", "null", R"("")"})
    EXPECT_EQ(parser.DeserializeToJsonObject(text), nullptr);
  // Zero, false and a list holding a null are values, not emptiness.
  for (const char* text : {"0", "false", "[null]"}) EXPECT_NE(parser.DeserializeToJsonObject(text), nullptr);
}

TEST(OrvJson, ReadsMembers) {
  const OrvJson json = OrvJsonManager::Instance().DeserializeToJsonObject(
      R"({"offer":{"kind":"a","x":"b"},"none":null,"empty":{},"list":[{"a":1},{}],"number":"12"})");
  // The member's own name is found in spite of its small k, and it wins over "x", which holds "b".
  EXPECT_EQ(json->GetValue<Offer>("offer").Kind, "a");
  EXPECT_EQ(json->GetValue<Offer>("offer").Amount, 5);
  EXPECT_EQ(json->GetValue<int32_t>("number"), 12);
  EXPECT_THROW(json->GetValue<int32_t>("missing"), core::OutOfRange);
  EXPECT_EQ(json->GetValueWithDefault<int32_t>("missing", 3), 3);
  EXPECT_EQ(json->GetValueWithDefault<std::string>("none", "default"), "default");
  // A default helps when the member is missing, but a null that is present still can't become a
  // number. For a text, as above, the default is used.
  EXPECT_THROW(json->GetValueWithDefault<int32_t>("none", 3), core::InvalidCast);
  EXPECT_EQ(json->DeserializePartial("empty"), nullptr);
  // An object where an array is wanted gives an empty list, not an error.
  EXPECT_EQ(json->DeserializePartialArray("offer").size(), 0u);
  const auto list = json->DeserializePartialArray("list");
  ASSERT_EQ(list.size(), 2u);
  EXPECT_EQ(list[1], nullptr);
  EXPECT_EQ(json->KeyValuePairs().AtIndex(1).second, nullptr);
  EXPECT_THROW(json->DeserializePartial("number")->KeyValuePairs(), core::InvalidCast);
}

TEST(SimpleJsonConverter, TurnsOuterScalarsIntoTexts) {
  const json::Value answer = json::Parse(R"({"n":5,"b":true,"none":null,"o":{"n":5},"q\"":"\\"})");
  EXPECT_EQ(SimpleJsonConverter::ToOrvJson(answer)->JsonString(),
            R"({"n":"5","b":"True","none":"","o":{"n":5},"q\"":"\\"})");
  EXPECT_EQ(SimpleJsonConverter::ToOrvJson(json::Object()), nullptr);
  // The number and the null keep their places as null pointers, so the list still has three
  // entries.
  const auto list = SimpleJsonConverter::ToOrvJsonArray(json::Array({answer, 1, nullptr}));
  ASSERT_EQ(list.size(), 3u);
  EXPECT_TRUE(list[0] && !list[1] && !list[2]);
}

TEST(JsonDirector, HandsOutOneProcessor) {
  JsonDirector director;
  const auto processor = director.GetJsonProcessor();
  EXPECT_EQ(director.GetJsonProcessor(), processor);
  // Names must match in case here: "amount" is passed over without an error, and Amount keeps its
  // 5.
  EXPECT_EQ(processor->DeserializeObject<Offer>(R"({"amount":1,"x":"a"})").Amount, 5);
  EXPECT_EQ(processor->SerializeObject(processor->DeserializeObject("[1.0]")), "[1.0]");
  const NullJsonProcessor nothing;
  EXPECT_EQ(nothing.SerializeObject(Offer()), "{}");
  EXPECT_EQ(nothing.DeserializeObject<int32_t>("5"), 0);
  const auto object = director.NewIJsonObject();
  object->Add("a", 1);
  EXPECT_THROW(object->Add("a", 2), core::DuplicateKey);
  // The refused second Add has not replaced the first value.
  EXPECT_EQ(object->GetAt(0), json::Value(1));
}

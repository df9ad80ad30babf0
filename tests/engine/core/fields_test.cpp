#include "engine/core/fields.h"

#include <gtest/gtest.h>

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"
#include "engine/core/prize.h"

namespace {

template <class Error, class T>
std::string ErrorOf(std::string_view text, const json::Options& options = json::Lenient) {
  try {
    json::Read<T>(json::Parse(text), options, "prizes.json");
  } catch (const Error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

namespace shop {
ENUM(Rarity, uint8_t, Common, Rare)

struct Tagged {
  std::string Id;
  std::vector<bool> Flags;
};

struct Bag : Tagged {
  double Odds = 0.5;
  std::optional<std::string> Note;
  std::shared_ptr<const Bag> Inner;
  core::OrderedMap<std::string, int32_t> Prices;
  std::map<Rarity, std::vector<Prize>> Content;
  std::map<int32_t, json::Value> Levels;
};
}  // namespace shop

FIELDS(shop::Tagged, {"Id", &R::Id}, {"Flags", &R::Flags, json::Optional})
FIELDS(shop::Bag, {json::BaseFields<shop::Tagged>()}, {"Odds", &R::Odds}, {"Note", &R::Note, json::OmitNull},
       {"Inner", &R::Inner, json::Optional}, {"Prices", &R::Prices}, {"Content", &R::Content},
       {"Levels", &R::Levels})

TEST(Fields, ARecordComesBackAsWritten) {
  const std::string text =
      R"({"Id":"b1","Flags":[true,false],"Odds":20.0,"Note":"","Inner":{"Id":"b2","Flags":[],"Odds":0.5,"Inner":null,)"
      R"("Prices":{},"Content":{},"Levels":{}},"Prices":{"gems":5,"coins":100},)"
      R"("Content":{"Rare":[{"ItemId":7,"type":4}]},"Levels":{"-3":{"any":[1]}}})";
  const auto bag = json::Read<shop::Bag>(json::Parse(text), json::Strict);
  EXPECT_EQ(bag.Inner->Id, "b2");
  EXPECT_EQ(bag.Inner->Note, std::nullopt);
  EXPECT_EQ(bag.Prices.begin()->first, "gems");
  EXPECT_EQ(bag.Content.at(shop::Rarity::Rare).at(0).ItemId, 7);
  EXPECT_EQ(json::Write(json::From(bag)), text);
}

TEST(Fields, ReadersDifferInWhatTheyForgive) {
  const std::string text = R"({"itemid":1,"ITEMID":2,"Type":"gems","more":true})";
  EXPECT_EQ(json::Read<shop::Prize>(json::Parse(text), json::Strict).ItemId, 0);
  EXPECT_EQ(json::Read<shop::Prize>(json::Parse(text), json::Lenient).ItemId, 1);
  EXPECT_EQ(json::Read<shop::Prize>(json::Parse(R"({"itemid":1,"ItemId":2})")).ItemId, 2);
  EXPECT_EQ((ErrorOf<core::Format, std::map<std::string, std::vector<shop::Prize>>>(
                R"({"More":[{"type":1}]})", json::Complete)),
            "prizes.json/More/0: no member ItemId");
  const json::Options snake{.complete = true, .naming = json::Naming::Snake, .enumNames = true};
  EXPECT_EQ(json::Write(json::From(
                json::Read<shop::Prize>(json::Parse(R"({"item_id":3,"type":"Card"})"), snake), snake)),
            R"({"item_id":3,"type":"Card"})");
  EXPECT_EQ((ErrorOf<core::InvalidCast, shop::Prize>(R"({"item_id":{},"type":"Card"})", snake)),
            "prizes.json/item_id: object in place of integer");
  for (const auto& [name, camel, snakeName] :
       std::vector<std::array<std::string, 3>>{{"ID", "id", "i_d"},
                                               {"URLValue", "urlValue", "u_r_l_value"},
                                               {"accountId", "accountId", "account_id"}}) {
    EXPECT_EQ(json::Rename(name, json::Naming::LowerCamel), camel);
    EXPECT_EQ(json::Rename(name, json::Naming::Snake), snakeName);
  }
}

TEST(Fields, ConvertsScalars) {
  const auto read = []<class T>(T, const char* text) { return json::Read<T>(json::Parse(text)); };
  EXPECT_EQ(read(int32_t(), "2.5"), 2);
  EXPECT_EQ(read(int32_t(), "3.5"), 4);
  EXPECT_EQ(read(int16_t(), R"(" +12 ")"), 12);
  EXPECT_EQ(read(uint64_t(), "18446744073709551615"), UINT64_MAX);
  EXPECT_EQ(read(double(), R"("1,234.5e1")"), 12345);
  EXPECT_EQ(read(float(), "0.1"), 0.1f);
  EXPECT_EQ(read(bool(), R"(" TRUE")"), true);
  EXPECT_EQ(read(std::string(), "20.0"), "20");
  EXPECT_EQ(read(std::string(), "true"), "True");
  EXPECT_EQ(read(std::string(), "null"), "");
  for (const char* date :
       {R"("2024-02-29T23:59:58Z")", R"("2024-02-29T23:59:58.1250000Z")", R"("2024-02-29T23:59:58")"})
    EXPECT_EQ(json::Write(json::From(read(core::DateTime(), date))), date);
  EXPECT_NE((ErrorOf<core::Format, core::DateTime>(R"("soon")")), "");
  for (const char* text : {"1e10", "3000000000", R"("99999999999")", "1e300"})
    EXPECT_NE((ErrorOf<core::Overflow, int32_t>(text)), "") << text;
  for (const char* text : {R"("1.0")", R"("")", R"("+-1")", R"("1,000")", R"("x")"})
    EXPECT_NE((ErrorOf<core::Format, int32_t>(text)), "") << text;
  for (const char* text : {"null", "[]", "{}"})
    EXPECT_NE((ErrorOf<core::InvalidCast, int32_t>(text)), "") << text;
  EXPECT_NE((ErrorOf<core::Overflow, uint32_t>(R"("-1")")), "");
  EXPECT_NE((ErrorOf<core::Overflow, shop::Rarity>("256")), "");
  EXPECT_EQ((ErrorOf<core::Format, std::vector<shop::Rarity>>(R"(["rare","1","Epic"])")),
            "prizes.json/2: \"Epic\" is no member of the enumeration");
}

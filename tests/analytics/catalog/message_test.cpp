/*
 * Tests what the catalog's messages can be turned into and back: flat texts for events, bytes in
 * protobuf's encoding, and JSON text, along with equality, hashes and merging. Won, Impression and
 * Every build the samples that several tests share. One test compares the results with protobuf
 * itself, which reads the schemas at run time; it needs protoc and has to run in the repository's
 * root, because its paths are relative. Throughout, a field that is absent differs from one that
 * is present but empty.
 */
#include "analytics/catalog/message.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/message_differencer.h>

#include "analytics/catalog/content_impression.h"
#include "analytics/catalog/every_kind.h"
#include "analytics/catalog/loading_finished.h"
#include "analytics/catalog/login_screen_sign_in_clicked.h"
#include "analytics/catalog/lucky_can_machine_won.h"
#include "analytics/catalog/offer_displayed.h"
#include "analytics/catalog/pop_a_barrel_finished.h"
#include "analytics/catalog/purchase_info.h"
#include "analytics/catalog/store_content_updated.h"

namespace catalog {
namespace {

// Puts each entry on a line of its own, in the map's order, so that a whole message can be
// compared with one string.
std::string Flat(MessageRef message) {
  std::string text;
  for (const auto& [name, value] : ToStringMap(message)) text += name + " → " + value + "\n";
  return text;
}

// The second reward has no quantity, which shows whether absent fields are left out inside lists
// too.
LuckyCanMachineWon Won() {
  return {.player_info = PlayerInfo{.highest_unlocked_tour = 3, .player_league = "gold"},
          .entered_quantity = 2,
          .rewards_won = {{.quantity = 5, .item_id = "coins"}, {.item_id = "gems"}},
          .final_level_reached = true};
}

// Holds values that are easily lost or garbled: quotes within a text, an empty list entry,
// negative numbers, a map entry of 0, and metadata with null and nested objects.
ContentImpression Impression() {
  ContentImpression message{.impression_kind = ImpressionKind::POPUP,
                            .location = "Shop \"new\"",
                            .items = {"a", ""},
                            .price = -0.5,
                            .offer_display_value = 4.3f,
                            .currency_price = -7};
  message.currency_content.Add("SoftCurrency", 300);
  message.currency_content.Add("HardCurrency", 0);
  message.metadata = json::Parse(R"({"a":1,"b":[true,null,"x",{"c":-2.5}],"d":{}})");
  return message;
}

// Takes many of the numbers to the limits of their types. The bytes get an explicit length of 2,
// since their first byte is zero and would otherwise end the string. One of the times lies before
// 1970 and one is empty.
EveryKind Every() {
  EveryKind message{.int32_value = -1,
                    .uint32_value = UINT32_MAX,
                    .uint64_value = UINT64_MAX,
                    .sint32_value = INT32_MIN,
                    .sint64_value = -3,
                    .fixed32_value = UINT32_MAX,
                    .fixed64_value = 7,
                    .sfixed32_value = -8,
                    .sfixed64_value = INT64_MIN,
                    .bytes_value = std::string("\0\xFF", 2),
                    .time = Timestamp::Of(*core::DateTime::Parse("2024-05-01T10:00:00.25Z")),
                    .sint32_list = {0, -5, 300},
                    .fixed32_list = {1, UINT32_MAX},
                    .bytes_list = {"a", ""},
                    .times = {Timestamp::Of(*core::DateTime::Parse("1969-12-31T23:59:59.0000005Z")), {}}};
  message.numbers.Add("a", -1);
  message.contents.Add("b", "\x01");
  return message;
}

TEST(CatalogMessage, BecomesTheFlatTextsInWhichEventsTravel) {
  EXPECT_EQ(Flat(LoginScreenSignInClicked{.provider_type = ProviderType::GUEST}), "provider_type → GUEST\n");
  // An unset field gives no line at all, not a line with an empty value.
  EXPECT_EQ(Flat(LoginScreenSignInClicked{}), "");

  LoadingFinished loading{.total_time_ms = 1532.5, .post_load_time_ms = 120.25, .load_time_ms = 0.1};
  loading.loading_tasks_ms.Add("load_player", 80.5);
  loading.loading_tasks_ms.Add("load_shop", 12);
  loading.retry_delays_ms = {0, 250};
  EXPECT_EQ(Flat(loading),
            "total_time_ms → 1532.5\npost_load_time_ms → 120.25\n"
            "loading_tasks_ms → {\"load_player\":80.5,\"load_shop\":12}\n"
            "retry_delays_ms → [0,250]\nload_time_ms → 0.1\n");

  EXPECT_EQ(Flat(Won()),
            "player_info → {\"highest_unlocked_tour\":3,\"player_league\":\"gold\"}\nentered_quantity → 2\n"
            "rewards_won → [{\"quantity\":5,\"item_id\":\"coins\"},{\"item_id\":\"gems\"}]\n"
            "final_level_reached → true\n");
  // A nested message that is present but has no fields set still gets its line, unlike an absent
  // one.
  EXPECT_EQ(Flat(LuckyCanMachineWon{.player_info = PlayerInfo()}), "player_info → {}\n");
  // A float is written with the fewest digits that identify it as a float. Widened to a double
  // first, it would read 0.10000000149011612.
  EXPECT_EQ(Flat(PopABarrelFinished{.regular_time = 0.1f}), "regular_time → 0.1\n");
  EXPECT_EQ(Flat(OfferDisplayed{.metadata = json::Parse(R"({"segment":"a","n":[1,2.5]})")}),
            "metadata → {\"segment\":\"a\",\"n\":[1,2.5]}\n");

  const std::string flat = Flat(Every());
  // Checks a selection of the lines, wherever they stand. The bytes 00 FF become "AP8=" in Base64.
  // A fraction of 0.25 seconds gets three digits, one of 500 nanoseconds nine, and a whole second
  // none.
  for (const char* line :
       {"int32_value → -1\n", "uint64_value → 18446744073709551615\n", "sint32_value → -2147483648\n",
        "bytes_value → AP8=\n", "time → 2024-05-01T10:00:00.250Z\n", "sint32_list → [0,-5,300]\n",
        "bytes_list → [\"YQ==\",\"\"]\n",
        "times → [\"1969-12-31T23:59:59.000000500Z\",\"1970-01-01T00:00:00Z\"]\n", "numbers → {\"a\":-1}\n",
        "contents → {\"b\":\"AQ==\"}\n"})
    EXPECT_NE(flat.find(line), flat.npos) << line << flat;
  EXPECT_EQ(Flat(Envelope{.inner = EveryKind{.bytes_value = "a", .time = Timestamp()}}),
            "inner → {\"bytes_value\":\"YQ==\",\"time\":\"1970-01-01T00:00:00Z\"}\n");
}

// What the catalog writes is read with protobuf, and the other way round.
TEST(CatalogMessage, SpeaksTheSchemasEncoding) {
  namespace pb = google::protobuf;
  // protoc writes the descriptors of all schemas in both directories to its standard output, which
  // is read here through the pipe. pclose as the deleter closes it on every way out of the test.
  const std::unique_ptr<FILE, int (*)(FILE*)> compiler(
      popen("protoc -Isrc/analytics -Itests/analytics --include_imports -o/dev/stdout "
            "$(find src/analytics/catalog tests/analytics/catalog -name '*.proto')",
            "r"),
      pclose);
  pb::FileDescriptorSet files;
  ASSERT_TRUE(files.ParseFromFileDescriptor(fileno(compiler.get())));
  pb::DescriptorPool schemas;
  // A file can only be built when those it imports are in the pool already. protoc writes imports
  // before the files that use them, so the given order works.
  for (const auto& file : files.file()) ASSERT_TRUE(schemas.BuildFile(file));
  // Declared after the pool, so it is destroyed before the types it refers to. It owns the
  // prototypes, and must outlive the messages made from them.
  pb::DynamicMessageFactory factory;

  // Checks three ways for each message: protobuf reads the bytes written here, protobuf reads the
  // JSON text and gets the same message, and Read turns protobuf's own bytes back into the
  // original. A failed ASSERT leaves only this lambda, so the remaining messages are still
  // checked; the trace names the type concerned.
  const auto check = [&]<Message M>(const M& message) {
    SCOPED_TRACE(M::kType.fullName);
    const auto* type = schemas.FindMessageTypeByName(std::string(M::kType.fullName));
    ASSERT_TRUE(type);
    const std::unique_ptr<pb::Message> theirs(factory.GetPrototype(type)->New()), shown(theirs->New());
    ASSERT_TRUE(theirs->ParseFromString(Write(message)));
    ASSERT_TRUE(pb::util::JsonStringToMessage(ToText(message), shown.get()).ok()) << ToText(message);
    EXPECT_TRUE(pb::util::MessageDifferencer::Equals(*theirs, *shown)) << theirs->DebugString();
    EXPECT_TRUE(Read<M>(theirs->SerializeAsString()) == message);
  };
  check(Won());
  check(Impression());
  check(LoadingFinished{.retry_delays_ms = {-1, 300}});
  check(Every());
  // These messages have reserved field numbers.
  check(StoreContentUpdated{.product_ids = {"a", "b"}});
  check(PurchaseInfo{.product_id = "a",
                     .content = Content{.items = {{.item_id = "x", .amount = 1}}},
                     .currency_cost = WalletCurrency{.currency_type = "gems", .amount = 50}});
  // 0x1A is field number 3 with a length-delimited value (3 * 8 + 2), followed by the length 1 and
  // the letter "a".
  EXPECT_EQ(Write(StoreContentUpdated{.product_ids = {"a"}}), "\x1A\x01\x61");
}

TEST(CatalogMessage, KeepsWhatItDoesNotKnowAndMerges) {
  // Reads the bytes as a message with fewer fields, and back: unknown fields survive.
  const auto known = Read<OfferDisplayed>(Write(Impression()));
  EXPECT_FALSE(known.unknown_fields.empty());
  EXPECT_FALSE(known == OfferDisplayed());

  LuckyCanMachineWon merged{.player_info = PlayerInfo{.player_hard_currency = 9, .player_league = "old"},
                            .id = "kept"};
  // Fields set in the second message win and the others stay. This holds inside nested messages as
  // well: the league changes from "old" to "gold", while the 9 in hard currency remains.
  MergeFrom(merged, Won());
  EXPECT_EQ(merged.id, "kept");
  EXPECT_EQ(merged.player_info->player_hard_currency, 9);
  EXPECT_EQ(merged.player_info->player_league, "gold");
  EXPECT_EQ(merged.rewards_won.size(), 2u);

  // Equality depends on a field's presence and on a zero's sign, but not on the order of a map's keys.
  EXPECT_FALSE(LuckyCanMachineWon{} == LuckyCanMachineWon{.player_info = PlayerInfo()});
  // Field 1 with a length of 0: the bytes record that the message is present though it is empty.
  // The string needs its length, as the second byte is zero.
  EXPECT_EQ(Write(LuckyCanMachineWon{.player_info = PlayerInfo()}), std::string("\x0A\0", 2));
  ContentImpression first, second;
  first.currency_content = {{"a", 1}, {"b", 2}};
  second.currency_content = {{"b", 2}, {"a", 1}};
  EXPECT_TRUE(first == second);
  EXPECT_EQ(Hash(first), Hash(second));
  // The two texts differ in the order of keys on both levels, and in 20.0 against 20. None of this
  // may affect equality or the hash.
  first.metadata = json::Parse(R"({"a":20.0,"b":[{"c":1,"d":2.5}]})");
  second.metadata = json::Parse(R"({"b":[{"d":2.5,"c":1}],"a":20})");
  EXPECT_TRUE(first == second);
  EXPECT_EQ(Hash(first), Hash(second));
  EXPECT_TRUE(first == Read<ContentImpression>(Write(first)));
  // Only the nested "c" differs now, so the comparison has to reach into objects within lists.
  second.metadata = json::Parse(R"({"b":[{"d":2.5,"c":2}],"a":20})");
  EXPECT_FALSE(first == second);
  // Makes the metadata equal again, so that only the price can cause the difference.
  second.metadata = first.metadata;
  first.price = -0.0;
  EXPECT_FALSE(first == second);
  EXPECT_EQ(Write(first), Write(Read<ContentImpression>(Write(first))));
}

TEST(CatalogMessage, EqualMessagesShareAHashAndDifferentOnesRarelyDo) {
  // A set drops duplicates, so a size of six means that no two hashes coincide. The last two
  // messages differ only in whether an empty player_info is present.
  const std::set<size_t> hashes = {Hash(Won()),
                                   Hash(Impression()),
                                   Hash(Every()),
                                   Hash(LuckyCanMachineWon{.id = "a"}),
                                   Hash(LuckyCanMachineWon{.player_info = PlayerInfo()}),
                                   Hash(LuckyCanMachineWon())};
  EXPECT_EQ(hashes.size(), 6u);
  // The message read back is a new object with its lists and maps built anew, so the hash must
  // depend on the content alone.
  EXPECT_EQ(Hash(Read<ContentImpression>(Write(Impression()))), Hash(Impression()));
  EXPECT_EQ(Hash(Read<EveryKind>(Write(Every()))), Hash(Every()));
}

TEST(CatalogMessage, RefusesDamagedBytes) {
  const std::string whole = Write(Impression());
  int refused = 0;
  // Tries each shorter beginning of the bytes, from none at all to all but the last.
  for (size_t size = 0; size < whole.size(); ++size) {
    try {
      Read<ContentImpression>(std::string_view(whole).substr(0, size));
    } catch (const core::Error&) {
      // Only core::Error counts as a refusal; an exception of another type would escape and fail
      // the test.
      ++refused;
    }
  }
  // Not every cut can be noticed: one between two fields leaves a valid, shorter message, and no
  // bytes at all are an empty one. Hence the test asks for more than half.
  EXPECT_GT(refused, int(whole.size() / 2));
}

}  // namespace
}  // namespace catalog

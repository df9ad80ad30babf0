/*
 * Writes records to a binary format, reads them back, and checks the bytes and the handling of
 * damage. A BinaryClass describes how a record is named and how its members are stored, while the
 * FIELDS lists tie the same member names to the structs. Values pass through JSON on the way to
 * and from the bytes, so both descriptions have to agree on the names. The tests cover a file
 * round trip, one record byte by byte, and a large set of damaged inputs.
 */
#include "foundation/json/binary_records.h"

#include "engine/core/date_time.h"
#include "engine/core/engine_test.h"

namespace foundation {
namespace {

struct Part {
  std::string Name;
  int32_t Count = 0;
  bool IsNew = false;
};
struct Box {
  std::optional<Part> First;
  std::vector<Part> Parts, More;
  std::vector<std::string> Tags, Notes;
  std::map<std::string, Part> ByName;
  std::map<std::string, std::string> Words;
  core::DateTime Made;
};

// Has no member table, as its members are a text, a number and a boolean, whose kinds follow from
// their values.
constexpr BinaryClass kPart{"Shop.Part", "Shop"};
// Parts and More have the same C++ type, as do Tags and Notes, so only this table tells an array
// from a list.
constexpr BinaryClass::Member kBoxMembers[] = {{"First", BinaryClass::Record, &kPart},
                                               {"Parts", BinaryClass::Array, &kPart},
                                               {"More", BinaryClass::List, &kPart},
                                               {"Tags", BinaryClass::Array},
                                               {"Notes", BinaryClass::List},
                                               {"ByName", BinaryClass::Map, &kPart},
                                               {"Words", BinaryClass::Map},
                                               {"Made", BinaryClass::Date}};
constexpr BinaryClass kBox{"Shop.Box", "Shop", kBoxMembers};

}  // namespace
}  // namespace foundation

FIELDS(foundation::Part, {"Name", &R::Name}, {"Count", &R::Count}, {"IsNew", &R::IsNew})
FIELDS(foundation::Box, {"First", &R::First}, {"Parts", &R::Parts}, {"More", &R::More}, {"Tags", &R::Tags},
       {"Notes", &R::Notes}, {"ByName", &R::ByName}, {"Words", &R::Words}, {"Made", &R::Made})

namespace foundation {
namespace {

// Fills every member, with edge cases among them: a negative count, the largest int32, an empty
// text, and a text of 300 characters, whose length does not fit in one byte.
const Box kFull{.First = Part{"lid", -3, true},
                .Parts = {{"side", 4}, {std::string(300, 'x'), INT32_MAX}},
                .More = {{"label", 1, true}},
                .Tags = {"a", ""},
                .Notes = {"b"},
                .ByName = {{"lid", {"lid", 1}}, {"side", {"side", 4}}},
                .Words = {{"hello", "hallo"}},
                .Made = *core::DateTime::Parse("2026-05-01T12:00:00.1234567Z")};

struct BinaryRecordsTest : core::EngineTest {
  const std::filesystem::path path = core::Folders::Data() / "box.bin";
};

TEST_F(BinaryRecordsTest, ComeBackAsTheyWereWritten) {
  const FileManager<Box> file(path, kBox);
  EXPECT_FALSE(file.LoadFile());
  // The empty Box covers the absent First and the empty containers.
  for (const Box& box : {kFull, Box()}) {
    file.SaveFile(box);
    const auto read = file.LoadFile();
    ASSERT_TRUE(read);
    // Compared as JSON text because the structs have no equality operator.
    EXPECT_EQ(json::Write(json::From(*read)), json::Write(json::From(box)));
  }
  // The file now holds a Box, and asking for a Part gives no value instead of a half-filled one.
  EXPECT_FALSE(FileManager<Part>(path, kPart).LoadFile());
}

// Checks the bytes against the published format.
TEST_F(BinaryRecordsTest, LookAsOtherProgramsExpect) {
  using namespace std::literals;
  // The s suffix keeps the zero bytes, at which a plain literal would end. "Count" starts a new
  // literal because its C would otherwise be read as a digit of \x05. Numbers have their lowest
  // byte first, so 7 is 07 00 00 00.
  const std::string expected =
      "\0\x01\0\0\0\xFF\xFF\xFF\xFF\x01\0\0\0\0\0\0\0"  // header: object 1 is the root
      "\x0C\x02\0\0\0\x04Shop"                          // library 2
      "\x05\x01\0\0\0\x09Shop.Part\x03\0\0\0"           // object 1 has three members
      "\x04Name\x05"
      "Count\x05IsNew"
      "\x01\0\0\x08\x01"  // a text, and two plain values: a number, a boolean
      "\x02\0\0\0"
      "\x06\x03\0\0\0\x03lid"
      "\x07\0\0\0\x01"
      "\x0B"s;
  EXPECT_EQ(WriteBinaryRecord(json::From(Part{"lid", 7, true}), kPart), expected);
}

TEST_F(BinaryRecordsTest, DamagedFilesAreAnError) {
  const std::string file = WriteBinaryRecord(json::From(kFull), kBox);
  const auto read = [](const std::string& damaged) {
    try {
      json::Read<Box>(ReadBinaryRecord(damaged, kBox));
      // Only core::Error counts as a refusal; any other exception leaves the lambda and fails the
      // test.
      return true;
    } catch (const core::Error&) {
      return false;
    }
  };
  EXPECT_TRUE(read(file));
  for (size_t i = 0; i < file.size(); ++i) {
    // Each shorter piece must be refused, even the one that lacks just the last byte.
    EXPECT_FALSE(read(file.substr(0, i))) << i;
    // Flips the lowest bit, the highest bit, and then all bits of one byte, which disturbs
    // lengths, ids and record kinds alike.
    for (const int change : {1, 0x80, 0xFF}) {
      std::string damaged = file;
      damaged[i] = char(damaged[i] ^ change);
      read(damaged);  // any result is fine, as long as nothing crashes
    }
  }
}

}  // namespace
}  // namespace foundation

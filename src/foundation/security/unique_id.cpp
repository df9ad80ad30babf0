#include "foundation/security/unique_id.h"

#include "engine/core/date_time.h"
#include "engine/core/text.h"
#include "foundation/security/crypto.h"

namespace foundation {

namespace {

// Makes version 1 UUIDs. Waits until the clock has moved on, so that no two in this process have the same
// time.
class TimeGenerator {
 public:
  UniqueId::Bytes Next() {
    std::lock_guard lock(_mutex);
    core::DateTime now = core::DateTime::Now();
    if (now < _time) {
      SetSequence(static_cast<uint16_t>(_clockSeq + 1));
    } else {
      while (now == _time) {
        std::this_thread::yield();
        now = core::DateTime::Now();
      }
    }
    _time = now;

    const uint64_t ticks = static_cast<uint64_t>((now - GregorianReform).count());
    constexpr std::array<int, 8> Shifts{24, 16, 8, 0, 40, 32, 56, 48};  // low, middle and high part
    for (size_t i = 0; i < Shifts.size(); ++i) _bytes[i] = static_cast<uint8_t>(ticks >> Shifts[i]);
    return _bytes;
  }

  TimeGenerator() {
    FillRandom(std::span(_bytes).subspan(8));
    SetSequence(static_cast<uint16_t>(_bytes[8] << 8 | _bytes[9]));
    _bytes[10] |= 3;  // a random node in place of a network card's address
  }

 private:
  static constexpr core::DateTime GregorianReform{499'163'040'000'000'000};  // 1582-10-15

  void SetSequence(uint16_t sequence) {
    _clockSeq = sequence;
    _bytes[8] = static_cast<uint8_t>(sequence >> 8);
    _bytes[9] = static_cast<uint8_t>(sequence);
  }

  std::mutex _mutex;
  core::DateTime _time = core::DateTime::Now();
  uint16_t _clockSeq = 0;
  UniqueId::Bytes _bytes{};
};

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  const char lower = static_cast<char>(c | 0x20);
  return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

int Sign(std::strong_ordering order) { return order < 0 ? -1 : order > 0 ? 1 : 0; }

}  // namespace

UniqueId::UniqueId(std::span<const uint8_t> bytes) {
  if (bytes.size() < _bytes.size()) throw core::Argument("Array length should be at least 16");
  std::ranges::copy(bytes.first(_bytes.size()), _bytes.begin());
}

UniqueId::UniqueId(const Guid& guid)
    : UniqueId(guid.a, guid.b, guid.c, guid.d[0], guid.d[1], guid.d[2], guid.d[3], guid.d[4], guid.d[5],
               guid.d[6], guid.d[7]) {}

UniqueId UniqueId::Generate() {
  UniqueId id;
  FillRandom(id._bytes);
  return id.WithVersion(4);
}

UniqueId UniqueId::GenerateSequential() {
  static TimeGenerator generator;
  return UniqueId(generator.Next()).WithVersion(1);
}

UniqueId UniqueId::GenerateName(const UniqueId& namespaceId, std::string_view name) {
  std::string text(namespaceId._bytes.begin(), namespaceId._bytes.end());
  const auto digest = Sha1(text.append(name));
  return UniqueId(std::span<const uint8_t>(digest)).WithVersion(5);
}

UniqueId UniqueId::Parse(std::string_view text) {
  const auto first = std::ranges::find_if(text, [](char c) { return HexDigit(c) >= 0; });
  text.remove_prefix(first - text.begin());
  const bool hyphenated =
      text.size() >= 36 && text[8] == '-' && text[13] == '-' && text[18] == '-' && text[23] == '-';
  if (text.size() < 32) throw core::Format("Unrecognized format");
  UniqueId id;
  for (size_t i = 0, at = 0; i < id._bytes.size(); ++i, at += 2) {
    if (hyphenated && (i == 4 || i == 6 || i == 8 || i == 10)) ++at;
    const int high = HexDigit(text[at]), low = HexDigit(text[at + 1]);
    if (high < 0 || low < 0) throw core::Format("Not a hex character");
    id._bytes[i] = static_cast<uint8_t>(high << 4 | low);
  }
  return id;
}

bool UniqueId::TryParse(std::string_view text, UniqueId& id) {
  try {
    id = Parse(text);
    return true;
  } catch (const core::Format&) {
    id = Empty;
    return false;
  }
}

int UniqueId::Version() const { return _bytes[8] >> 6 == 2 ? _bytes[6] >> 4 : 0; }

UniqueId UniqueId::WithVersion(int version) const {
  UniqueId id = *this;
  id._bytes[6] = static_cast<uint8_t>(version << 4 | (_bytes[6] & 0x0F));
  id._bytes[8] = static_cast<uint8_t>(0x80 | (_bytes[8] & 0x3F));
  return id;
}

std::string UniqueId::ToString() const {
  std::string text;
  for (size_t i = 0; i < _bytes.size(); ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
    text += "0123456789abcdef"[_bytes[i] >> 4];
    text += "0123456789abcdef"[_bytes[i] & 15];
  }
  return text;
}

size_t UniqueId::GetBytes(std::span<uint8_t> data, size_t offset) const {
  if (offset > data.size() || data.size() - offset < _bytes.size())
    throw core::Argument("Array doesn't fit data");
  std::ranges::copy(_bytes, data.begin() + offset);
  return _bytes.size();
}

Guid UniqueId::ToGuid() const {
  Guid guid{Field(0, 4), static_cast<uint16_t>(Field(4, 2)), static_cast<uint16_t>(Field(6, 2))};
  std::copy(_bytes.begin() + 8, _bytes.end(), guid.d.begin());
  return guid;
}

int UniqueId::CompareTo(const UniqueId& other) const { return Sign(*this <=> other); }

int32_t UniqueId::GetHashCode() const {
  const uint32_t c = static_cast<uint32_t>(int32_t{C()});
  return static_cast<int32_t>(Field(0, 4) ^ (Field(4, 2) << 16 | c) ^ Field(8, 4) ^ Field(12, 4));
}

int UniqueId::SequentialComparer::Compare(const UniqueId& x, const UniqueId& y) {
  if (x.Version() != 1 || y.Version() != 1) throw core::Format("UniqueId's must be version 1");
  const auto time = [](const UniqueId& id) {
    return std::tuple(id.Field(6, 2), id.Field(4, 2), id.Field(0, 4), id.Field(8, 2));
  };
  return Sign(time(x) <=> time(y));
}

uint32_t UniqueId::Field(size_t first, size_t count) const {
  uint32_t value = 0;
  for (size_t i = first; i < first + count; ++i) value = value << 8 | _bytes[i];
  return value;
}

}  // namespace foundation

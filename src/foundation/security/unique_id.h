#pragma once

#include "engine/core/error.h"

namespace foundation {

// The fields of a UniqueId in the layout of Windows: the first three have their low byte first.
struct Guid {
  uint32_t a = 0;
  uint16_t b = 0, c = 0;
  std::array<uint8_t, 8> d{};
  friend bool operator==(const Guid&, const Guid&) = default;
};

// A universally unique identifier (RFC 4122): random, ordered by creation time, or derived from a name. All
// operations may be called from any thread.
class UniqueId {
 public:
  using Bytes = std::array<uint8_t, 16>;  // in network order

  constexpr UniqueId() = default;
  constexpr explicit UniqueId(const Bytes& bytes) : _bytes(bytes) {}
  explicit UniqueId(std::span<const uint8_t> bytes);  // the first 16; throws core::Argument if fewer
  constexpr UniqueId(uint32_t a, uint16_t b, uint16_t c, uint8_t d, uint8_t e, uint8_t f, uint8_t g,
                     uint8_t h, uint8_t i, uint8_t j, uint8_t k)
      : _bytes{static_cast<uint8_t>(a >> 24),
               static_cast<uint8_t>(a >> 16),
               static_cast<uint8_t>(a >> 8),
               static_cast<uint8_t>(a),
               static_cast<uint8_t>(b >> 8),
               static_cast<uint8_t>(b),
               static_cast<uint8_t>(c >> 8),
               static_cast<uint8_t>(c),
               d,
               e,
               f,
               g,
               h,
               i,
               j,
               k} {}
  explicit UniqueId(const Guid& guid);

  static const UniqueId Empty, NamespaceDNS, NamespaceURL, NamespaceOID, NamespaceX500;

  static UniqueId Generate();            // random, version 4
  static UniqueId GenerateSequential();  // by creation time, version 1; compare with SequentialComparer
  static UniqueId GenerateName(const UniqueId& namespaceId, std::string_view name);  // version 5

  // Parses 36 characters with hyphens or 32 digits, also in braces. Throws core::Format.
  static UniqueId Parse(std::string_view text);
  static bool TryParse(std::string_view text, UniqueId& id);  // on failure, `id` is Empty

  // The eleven fields. In version 1 these are the time, beginning with its low part, the clock sequence and
  // the node.
  int32_t A() const { return static_cast<int32_t>(Field(0, 4)); }
  int16_t B() const { return static_cast<int16_t>(Field(4, 2)); }
  int16_t C() const { return static_cast<int16_t>(Field(6, 2)); }
  uint8_t D() const { return _bytes[8]; }
  uint8_t E() const { return _bytes[9]; }
  uint8_t F() const { return _bytes[10]; }
  uint8_t G() const { return _bytes[11]; }
  uint8_t H() const { return _bytes[12]; }
  uint8_t I() const { return _bytes[13]; }
  uint8_t J() const { return _bytes[14]; }
  uint8_t K() const { return _bytes[15]; }
  int Version() const;  // 0 unless the variant is the standard's

  std::string ToString() const;  // lower case, with hyphens
  const Bytes& ToByteArray() const { return _bytes; }
  size_t GetBytes(std::span<uint8_t> data,
                  size_t offset) const;  // writes 16, or throws core::Argument
  Guid ToGuid() const;

  int CompareTo(const UniqueId& other) const;
  friend constexpr auto operator<=>(const UniqueId&, const UniqueId&) = default;
  int32_t GetHashCode() const;

  // Orders identifiers of version 1 by creation time. Throws core::Format for others.
  struct SequentialComparer {
    static int Compare(const UniqueId& x, const UniqueId& y);
    bool operator()(const UniqueId& x, const UniqueId& y) const { return Compare(x, y) < 0; }
  };

 private:
  uint32_t Field(size_t first, size_t count) const;
  UniqueId WithVersion(int version) const;

  Bytes _bytes{};
};

inline constexpr UniqueId UniqueId::Empty{};
inline constexpr UniqueId UniqueId::NamespaceDNS{0x6ba7b810, 0x9dad, 0x11d1, 0x80, 0xb4, 0,
                                                 0xc0,       0x4f,   0xd4,   0x30, 0xc8};
inline constexpr UniqueId UniqueId::NamespaceURL{0x6ba7b811, 0x9dad, 0x11d1, 0x80, 0xb4, 0,
                                                 0xc0,       0x4f,   0xd4,   0x30, 0xc8};
inline constexpr UniqueId UniqueId::NamespaceOID{0x6ba7b812, 0x9dad, 0x11d1, 0x80, 0xb4, 0,
                                                 0xc0,       0x4f,   0xd4,   0x30, 0xc8};
inline constexpr UniqueId UniqueId::NamespaceX500{0x6ba7b814, 0x9dad, 0x11d1, 0x80, 0xb4, 0,
                                                  0xc0,       0x4f,   0xd4,   0x30, 0xc8};

}  // namespace foundation

template <>
struct std::hash<foundation::UniqueId> {
  size_t operator()(const foundation::UniqueId& id) const { return static_cast<uint32_t>(id.GetHashCode()); }
};

/*
 * Turns frames into bytes and back, and compresses their bodies. A sender packs a body before
 * AppendTo; a receiver gathers bytes until Take finds a whole frame in them, then unpacks its
 * body. Numbers are written byte by byte, so the machine's own byte order doesn't matter.
 */
#include "net/tarrow/frame.h"

#include <zlib.h>

namespace net {

namespace {

constexpr size_t kLength = 4, kHead = 7;  // bytes; the head is the kind, the id and the route's length
constexpr char kPacked = 0x78;            // the first byte of zlib's data
constexpr size_t kWorthPacking = 1024;

template <class T>
void Append(std::string& out, T value) {
  for (size_t i = 0; i < sizeof value; ++i) out += static_cast<char>(value >> (8 * i));
}

template <class T>
T Read(const char* bytes) {
  T value = 0;
  // Goes through uint8_t, as a signed char of 0xFF would become -1 and set all the higher bits,
  // too.
  for (size_t i = 0; i < sizeof value; ++i)
    value |= static_cast<T>(static_cast<uint8_t>(bytes[i])) << (8 * i);
  return value;
}

}  // namespace

void Frame::AppendTo(std::string& out) const {
  // Checked before the first byte is added, so `out` is unchanged on a throw. The length leaves
  // out its own 4 bytes: a route of 3 and a body of 10 give 20, and 24 bytes in all.
  if (route.size() > UINT16_MAX || kHead + route.size() + body.size() > kLargest)
    throw core::Argument("too large to send: " + route.substr(0, 100));
  Append(out, static_cast<uint32_t>(kHead + route.size() + body.size()));
  out += static_cast<char>(kind);
  Append(out, id);
  Append(out, static_cast<uint16_t>(route.size()));
  out += route;
  out += body;
}

std::optional<Frame> Frame::Take(std::string& bytes, uint32_t largest) {
  if (bytes.size() < kLength) return {};
  const uint32_t size = Read<uint32_t>(bytes.data());
  // Checked as soon as the length is there, so that nobody waits for the rest of an impossible
  // frame.
  if (size < kHead || size > largest) throw core::Format("no frame");
  if (bytes.size() < kLength + size) return {};
  const char* head = bytes.data() + kLength;
  const uint16_t routeSize = Read<uint16_t>(head + 5);
  if (static_cast<uint8_t>(head[0]) > static_cast<uint8_t>(Kind::Kick) || kHead + routeSize > size)
    throw core::Format("no frame");
  Frame frame{static_cast<Kind>(head[0]),
              Read<uint32_t>(head + 1),
              {head + kHead, routeSize},
              {head + kHead + routeSize, size - kHead - routeSize}};
  bytes.erase(0, kLength + size);
  return frame;
}

void Frame::Pack() {
  if (body.size() <= kWorthPacking) return;
  uLongf size = compressBound(body.size());
  std::string packed(size, '\0');
  if (compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(body.data()),
                body.size(), Z_BEST_SPEED) != Z_OK)
    return;  // the receiver understands plain bodies, too
  packed.resize(size);
  body = std::move(packed);
}

void Frame::Unpack(uint32_t largest) {
  if (!body.starts_with(kPacked)) return;
  std::string unpacked;
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(body.data());
  stream.avail_in = static_cast<uInt>(body.size());
  int state = inflateInit(&stream);
  // Each round adds at most 32 KB, so data that unpacks to far more than `largest` is given up
  // soon after passing it. Data that is cut short ends the loop with Z_BUF_ERROR.
  while (state == Z_OK && unpacked.size() <= largest) {
    Bytef piece[1 << 15];
    stream.next_out = piece;
    stream.avail_out = sizeof piece;
    state = inflate(&stream, Z_NO_FLUSH);
    unpacked.append(reinterpret_cast<const char*>(piece), sizeof piece - stream.avail_out);
  }
  inflateEnd(&stream);
  if (state != Z_STREAM_END || unpacked.size() > largest) throw core::Format("a body that can't be unpacked");
  body = std::move(unpacked);
}

}  // namespace net

/*
 * Turns a GIF into full pictures with their display times, and hands other files to
 * Texture::Decode. GifReader walks the file once, moving _at forward: it reads the settings for
 * the next picture, unpacks its colour indices, paints them onto the canvas and copies the canvas
 * as a frame. The canvas carries over from picture to picture, so the order matters, and a reader
 * serves a single Read. Damage is thrown as core::Format, which Read passes on only if no frame is
 * finished.
 */
#include "engine/render/gif.h"

#include "engine/core/error.h"

namespace render {
namespace {

using Pixel = std::array<uint8_t, 4>;

// At four bytes per pixel this is 200 MB. A canvas of 1000 by 1000 pixels allows 50 frames, and
// later ones are left out.
constexpr size_t kMaxPixels = 50'000'000;  // of all pictures together

class GifReader {
 public:
  explicit GifReader(std::span<const std::byte> file) : _file(file) {}

  std::vector<AnimationFrame> Read(std::string_view name) {
    _at = 6;  // behind the file's signature
    _width = Word();
    _height = Word();
    const uint8_t flags = Byte();
    Skip(2);
    if (flags & 0x80) _colors = Colors(flags);
    if (_width * _height > kMaxPixels) throw core::Format("it is too large");
    _canvas.resize(_width * _height);
    std::vector<AnimationFrame> frames;
    try {
      while (ReadToNextPicture()) {
        if ((frames.size() + 1) * _canvas.size() > kMaxPixels) break;
        // Disposal 3 brings back the canvas as it was before this picture, so it must be copied
        // before ReadPicture paints.
        const std::vector<Pixel> before = _disposal == 3 ? _canvas : std::vector<Pixel>();
        const Area area = ReadPicture();
        frames.push_back({Copy(name), float(_delay) / 100});
        if (_disposal == 2) Clear(area);
        if (_disposal == 3) _canvas = before;
        // The settings are for one picture only. Without this reset they would also apply to a
        // following picture that brings none.
        _transparent = -1;
        _disposal = _delay = 0;
      }
    } catch (const core::Format&) {
      if (frames.empty()) throw;  // otherwise the pictures before the damage are shown
    }
    if (frames.empty()) throw core::Format("there are no pictures in it");
    return frames;
  }

 private:
  struct Area {
    size_t left, top, width, height;
  };

  uint8_t Byte() {
    if (_at >= _file.size()) throw core::Format("it ends too early");
    return std::to_integer<uint8_t>(_file[_at++]);
  }
  size_t Word() {
    // Read in a statement of its own, as the order of two Byte calls within one expression isn't
    // fixed. The bytes 0x2C, 0x01 give 300.
    const size_t low = Byte();
    return low | size_t{Byte()} << 8;
  }
  // This may go past the end of the file; the next Byte then throws.
  void Skip(size_t count) { _at += count; }
  void SkipBlocks() {
    while (const uint8_t length = Byte()) Skip(length);
  }

  std::vector<Pixel> Colors(uint8_t flags) {
    std::vector<Pixel> colors(size_t{2} << (flags & 7));
    for (Pixel& color : colors) {
      const uint8_t red = Byte(), green = Byte(), blue = Byte();
      color = {red, green, blue, 255};
    }
    return colors;
  }

  bool ReadToNextPicture() {
    constexpr uint8_t kPicture = 0x2C, kExtension = 0x21, kControl = 0xF9;
    for (;;) {
      const uint8_t kind = Byte();
      if (kind == kPicture) return true;
      if (kind != kExtension) return false;
      if (Byte() == kControl) {
        Skip(1);
        const uint8_t flags = Byte();
        // Flags of 0x09, for example, give disposal 2 and a transparent index.
        _disposal = flags >> 2 & 7;
        _delay = Word();
        const uint8_t transparent = Byte();
        _transparent = flags & 1 ? transparent : -1;
      }
      SkipBlocks();
    }
  }

  Area ReadPicture() {
    const size_t left = Word(), top = Word(), width = Word(), height = Word();
    const Area area{left, top, width, height};
    if (left + width > _width || top + height > _height)
      throw core::Format("a picture is larger than the file says");
    const uint8_t flags = Byte();
    const std::vector<Pixel> own = flags & 0x80 ? Colors(flags) : std::vector<Pixel>();
    const std::vector<Pixel>& colors = own.empty() ? _colors : own;
    // Unpacked in full before anything is painted, so a damaged picture leaves the canvas
    // unchanged.
    const std::vector<uint8_t> indices = Unpack(width * height);
    const bool isInterlaced = flags & 0x40;
    size_t row = 0;  // in the order of the file
    const auto take = [&](size_t first, size_t step) {
      for (size_t y = first; y < height; y += step, ++row)
        for (size_t x = 0; x < width; ++x) {
          const uint8_t index = indices[row * width + x];
          if (index != _transparent && index < colors.size())
            _canvas[(top + y) * _width + left + x] = colors[index];
        }
    };
    if (!isInterlaced) {
      take(0, 1);
    } else {
      // `row` keeps counting through all four passes. With a height of 10, the file's rows go to
      // 0, 8, 4, 2, 6, 1, 3, 5, 7 and 9.
      take(0, 8);
      take(4, 8);
      take(2, 4);
      take(1, 2);
    }
    return area;
  }

  // Unpacks `count` colour indices. Missing ones are 0.
  std::vector<uint8_t> Unpack(size_t count) {
    // A code stands for a run of indices, stored as its last index and the code of the run before
    // it. The first index and the length are kept too, so that finding them needs no walk along
    // the chain.
    struct Entry {
      uint16_t before;
      uint8_t last, first;
      uint16_t length;
    };
    constexpr size_t kMaxCodes = 4096;
    const uint8_t bits = Byte();
    if (bits < 1 || bits > 8) throw core::Format("its pictures are packed in an unknown way");
    const size_t clear = size_t{1} << bits, end = clear + 1;
    std::vector<Entry> entries(kMaxCodes);
    for (size_t i = 0; i < clear; ++i) entries[i] = {0, uint8_t(i), uint8_t(i), 1};

    std::vector<uint8_t> indices(count);
    size_t written = 0, used = end + 1, previous = kMaxCodes, block = 0;
    unsigned size = bits + 1u, held = 0;
    uint32_t buffer = 0;
    for (;;) {
      while (held < size) {
        // An empty block ends the data. It has just been read, so nothing is left to skip.
        if (block == 0 && (block = Byte()) == 0) return indices;
        buffer |= uint32_t{Byte()} << held;
        held += 8;
        --block;
      }
      const size_t code = buffer & ((1u << size) - 1);
      buffer >>= size;
      held -= size;
      if (code == end) break;
      if (code == clear) {
        size = bits + 1u;
        used = end + 1;
        previous = kMaxCodes;
        continue;
      }
      if (code > used || (code == used && previous == kMaxCodes)) throw core::Format("a picture is damaged");
      if (previous != kMaxCodes && used < kMaxCodes) {
        const Entry& start = entries[previous];
        // A code equal to `used` names the entry being made here: the previous run plus that run's
        // own first index. With 2 bits, the codes 1 and 6 after a clear give 1 and then 1, 1.
        const uint8_t next = entries[code == used ? previous : code].first;
        entries[used++] = {uint16_t(previous), next, start.first, uint16_t(start.length + 1)};
        // With 2 bits, codes start 3 bits wide and become 4 bits wide once entries 6 and 7 are
        // made and `used` is 8. A full table stays as it is until a clear.
        if (used == size_t{1} << size && size < 12) ++size;
      } else if (code >= used) {
        throw core::Format("a picture is damaged");
      }
      const size_t length = entries[code].length;
      size_t from = code;
      // The chain leads from the last index to the first, so the run is filled from its end.
      // Indices beyond `count` are dropped.
      for (size_t i = length; i-- > 0; from = entries[from].before)
        if (written + i < count) indices[written + i] = entries[from].last;
      written = std::min(written + length, count);
      previous = code;
    }
    Skip(block);
    SkipBlocks();
    return indices;
  }

  void Clear(const Area& area) {
    for (size_t y = area.top; y < area.top + area.height; ++y)
      std::fill_n(_canvas.begin() + ptrdiff_t(y * _width + area.left), area.width, Pixel{});
  }

  std::shared_ptr<Texture> Copy(std::string_view name) const {
    auto texture = std::make_shared<Texture>(int(_width), int(_height));
    texture->name = name;
    // The canvas has its top row first, the texture its bottom row.
    for (size_t y = 0; y < _height; ++y)
      std::memcpy(texture->Row(int(_height - 1 - y)).data(), &_canvas[y * _width], _width * sizeof(Pixel));
    texture->Changed();
    return texture;
  }

  const std::span<const std::byte> _file;
  size_t _at = 0, _width = 0, _height = 0;
  std::vector<Pixel> _colors, _canvas;  // rows from the top down
  int _transparent = -1;
  size_t _disposal = 0, _delay = 0;  // of the next picture
};

}  // namespace

std::vector<AnimationFrame> DecodeFrames(std::span<const std::byte> file, std::string_view name) {
  constexpr std::string_view kGif = "GIF8";
  if (file.size() < kGif.size() || std::memcmp(file.data(), kGif.data(), kGif.size()) != 0)
    return {{Texture::Decode(file, name), 0}};
  try {
    return GifReader(file).Read(name);
  } catch (const core::Error& error) {
    throw core::Format("no picture in " + std::string(name) + ": " + error.what());
  }
}

}  // namespace render

#pragma once

#include "engine/core/color.h"
#include "engine/core/object.h"

namespace render {

enum class Format : uint8_t { Rgba8, R8, Rgba16f, Rgba32f };
enum class Filter : uint8_t { Point, Bilinear, Smooth };  // Smooth: trilinear, with mipmaps
enum class Wrap : uint8_t { Clamp, Repeat };

constexpr int BytesPerPixel(Format format) {
  constexpr int bytes[] = {4, 1, 8, 16};
  return bytes[int(format)];
}

// What the graphics context keeps for a texture, a shader or a geometry. Made at its first draw.
class GpuResource {
 public:
  virtual ~GpuResource() = default;
};

// A picture in memory, drawn from a copy in the graphics context. Pixel (0, 0) is the lower left one, as (0,
// 0) is the lower left corner for shaders. Without a context it is still a picture in memory.
class Texture : public core::Object {
 public:
  static constexpr int LargestSide = 16384;
  Texture(int width, int height, Format format = Format::Rgba8);

  int Width() const { return _width; }
  int Height() const { return _height; }
  Format PixelFormat() const { return _format; }

  // Rows from the bottom up without gaps. Call Changed after writing.
  std::span<std::byte> Bytes();
  std::span<const std::byte> Bytes() const { return const_cast<Texture*>(this)->Bytes(); }
  std::span<std::byte> Row(int y);
  core::Color GetPixel(int x, int y) const;
  void SetPixel(int x, int y, core::Color color);
  void Changed() { Changed(0, _height); }
  // If only some rows have changed before the texture is first drawn, the graphics context doesn't get the
  // others, which may then show anything.
  void Changed(int firstRow, int rowCount);

  // Set the filter and the wrapping before the texture is first drawn.
  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Clamp;
  std::string name;

  // Reads PNG and JPEG files, which may come from strangers. Throws core::Format if the data is no picture,
  // or one whose width or height exceeds `largestSide`.
  static std::shared_ptr<Texture> Load(const std::filesystem::path& file);
  static std::shared_ptr<Texture> Decode(std::span<const std::byte> file, std::string_view name,
                                         int largestSide = LargestSide);
  void SavePng(const std::filesystem::path& file) const;

 protected:
  friend class Device;
  int _width, _height;
  Format _format;
  struct Free {
    void operator()(std::byte* pixels) const { std::free(pixels); }
  };
  std::unique_ptr<std::byte[], Free> _pixels;  // allocated at first use: most render targets never need them
  int _firstChanged = 0, _endChanged = 0;
  mutable std::shared_ptr<GpuResource> _copy;
};

// A texture that can be drawn into. With several samples a pixel the edges come out smooth.
class RenderTarget : public Texture {
 public:
  RenderTarget(int width, int height, Format format = Format::Rgba8, bool depth = true, int samples = 1)
      : Texture(width, height, format), _depth(depth), _samples(samples) {}

  bool HasDepth() const { return _depth; }
  int Samples() const { return _samples; }
  void SetSamples(int samples) {  // what was drawn is lost
    if (std::exchange(_samples, samples) != samples) _copy = nullptr;
  }

  // Copies the drawn picture into Bytes(), which stay black without a graphics context.
  void Read();

 private:
  friend class Device;
  bool _depth;
  int _samples;
};

}  // namespace render

#include "engine/render/texture.h"

#include <png.h>
#include <stb/stb_image_write.h>
#include <turbojpeg.h>

#include "engine/core/error.h"
#include "engine/render/device.h"

namespace render {
namespace {

std::shared_ptr<Texture> CreateFor(int width, int height, int largestSide) {
  if (std::max(width, height) > largestSide) throw core::Format("it is too large");
  return std::make_shared<Texture>(width, height);
}

// A damaged picture is shown as far as the library can read it.
std::shared_ptr<Texture> DecodeJpeg(std::span<const std::byte> file, int largestSide) {
  const std::unique_ptr<void, int (*)(void*)> reader(tjInitDecompress(), tjDestroy);
  const auto data = reinterpret_cast<const uint8_t*>(file.data());
  int width = 0, height = 0, sampling = 0, colors = 0;
  // The result is ignored, because the function also fails for samplings that are only unusual.
  tjDecompressHeader3(reader.get(), data, file.size(), &width, &height, &sampling, &colors);
  if (width == 0) throw core::Format(tjGetErrorStr2(reader.get()));
  auto texture = CreateFor(width, height, largestSide);
  const auto pixels = reinterpret_cast<uint8_t*>(texture->Bytes().data());
  const bool isForPrint = colors == TJCS_CMYK || colors == TJCS_YCCK;
  const int result = tjDecompress2(reader.get(), data, file.size(), pixels, width, 0, height,
                                   isForPrint ? TJPF_CMYK : TJPF_RGBA, TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS);
  if (result != 0 && tjGetErrorCode(reader.get()) == TJERR_FATAL)
    throw core::Format(tjGetErrorStr2(reader.get()));
  if (!isForPrint) return texture;
  for (uint8_t* pixel = pixels; pixel != pixels + texture->Bytes().size(); pixel += 4) {
    for (int i = 0; i < 3; ++i) pixel[i] = uint8_t(pixel[i] * pixel[3] / 255);  // what black lets through
    pixel[3] = 255;
  }
  return texture;
}

// Returns a PNG file with only the chunks that make its pixels. The library would read the others, too, and a
// stranger's texts may unpack to gigabytes.
std::string PixelsOnly(std::string_view file) {
  constexpr size_t signature = 8, around = 12;  // around a chunk's data: its length, type and checksum
  std::string kept(file.substr(0, signature));
  for (size_t at = signature; at + around <= file.size();) {
    const size_t length = png_get_uint_32(reinterpret_cast<const uint8_t*>(&file[at]));
    const std::string_view chunk = file.substr(at, around + length), type = chunk.substr(4, 4);
    if (type[0] <= 'Z' || type == "tRNS") kept += chunk;  // other lower-case chunks are optional
    at += chunk.size();
  }
  return kept;
}

std::shared_ptr<Texture> DecodePng(std::span<const std::byte> file, int largestSide) {
  const std::string data = PixelsOnly({reinterpret_cast<const char*>(file.data()), file.size()});
  png_image reader{};
  reader.version = PNG_IMAGE_VERSION;
  const std::unique_ptr<png_image, void (*)(png_image*)> owner(&reader, png_image_free);
  const auto check = [&](int isRead) {
    if (!isRead) throw core::Format(reader.message);
  };
  check(png_image_begin_read_from_memory(&reader, data.data(), data.size()));
  reader.format = PNG_FORMAT_RGBA;
  reader.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
  auto texture = CreateFor(int(reader.width), int(reader.height), largestSide);
  const int fromTheBottomUp = -4 * texture->Width();
  check(png_image_finish_read(&reader, nullptr, texture->Bytes().data(), fromTheBottomUp, nullptr));
  return texture;
}

}  // namespace

Texture::Texture(int width, int height, Format format) : _width(width), _height(height), _format(format) {
  if (width < 1 || height < 1 || width > LargestSide || height > LargestSide)
    throw core::Argument("a texture can't measure " + std::to_string(width) + " x " + std::to_string(height));
}

std::span<std::byte> Texture::Bytes() {
  const size_t size = size_t(_width) * _height * BytesPerPixel(_format);
  // Unlike a vector, calloc takes no time for the rows of a large texture that nobody writes.
  if (!_pixels) _pixels.reset(static_cast<std::byte*>(std::calloc(size, 1)));
  if (!_pixels) throw std::bad_alloc();
  return {_pixels.get(), size};
}

std::span<std::byte> Texture::Row(int y) {
  if (y < 0 || y >= _height) throw core::OutOfRange("the texture has no row " + std::to_string(y));
  const size_t length = size_t(_width) * BytesPerPixel(_format);
  return Bytes().subspan(y * length, length);
}

core::Color Texture::GetPixel(int x, int y) const {
  if (x < 0 || x >= _width) throw core::OutOfRange("the texture has no column " + std::to_string(x));
  const size_t bytes = size_t(BytesPerPixel(_format));
  const auto pixel = const_cast<Texture*>(this)->Row(y).subspan(size_t(x) * bytes, bytes);
  const auto at = [&](size_t i) { return std::to_integer<uint8_t>(pixel[i]); };
  switch (_format) {
    case Format::Rgba8: return core::Color::FromBytes(at(0), at(1), at(2), at(3));
    case Format::R8: return core::Color::FromBytes(at(0), 0, 0);
    case Format::Rgba32f: {
      std::array<float, 4> f;
      std::memcpy(f.data(), pixel.data(), sizeof f);
      return {f[0], f[1], f[2], f[3]};
    }
    case Format::Rgba16f: break;
  }
  throw core::InvalidOperation("pixels of half floats can't be read one by one");
}

void Texture::SetPixel(int x, int y, core::Color color) {
  if (x < 0 || x >= _width) throw core::OutOfRange("the texture has no column " + std::to_string(x));
  const size_t bytes = size_t(BytesPerPixel(_format));
  const auto pixel = Row(y).subspan(size_t(x) * bytes, bytes);
  if (_format == Format::Rgba16f)
    throw core::InvalidOperation("pixels of half floats can't be written one by one");
  if (_format == Format::Rgba32f)
    std::memcpy(pixel.data(), &color, sizeof color);
  else
    std::memcpy(pixel.data(), color.Bytes().data(), bytes);
  _copy ? Changed(y, 1) : Changed();
}

void Texture::Changed(int firstRow, int rowCount) {
  const int first = std::max(0, firstRow), end = std::min(_height, firstRow + rowCount);
  if (first >= end) return;
  const bool clean = _firstChanged == _endChanged;
  _firstChanged = clean ? first : std::min(_firstChanged, first);
  _endChanged = clean ? end : std::max(_endChanged, end);
}

std::shared_ptr<Texture> Texture::Load(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw core::Format("can't read the picture " + file.string());
  const std::string data{std::istreambuf_iterator<char>(in), {}};
  return Decode(std::as_bytes(std::span(data)), file.string());
}

std::shared_ptr<Texture> Texture::Decode(std::span<const std::byte> file, std::string_view name,
                                         int largestSide) {
  const bool isJpeg = file.size() > 1 && file[0] == std::byte{0xFF} && file[1] == std::byte{0xD8};
  try {
    auto texture = isJpeg ? DecodeJpeg(file, largestSide) : DecodePng(file, largestSide);
    texture->name = name;
    texture->Changed();
    return texture;
  } catch (const core::Error& error) {
    throw core::Format("no picture in " + std::string(name) + ": " + error.what());
  }
}

void Texture::SavePng(const std::filesystem::path& file) const {
  if (_format != Format::Rgba8 && _format != Format::R8)
    throw core::InvalidOperation("only textures of bytes can be saved as PNG");
  const int channels = BytesPerPixel(_format), row = _width * channels;
  const auto last = reinterpret_cast<const char*>(Bytes().data()) + size_t(_height - 1) * row;
  std::string data;
  const auto append = [](void* to, void* bytes, int size) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), size);
  };
  stbi_write_png_to_func(append, &data, _width, _height, channels, last, -row);
  std::ofstream out(file, std::ios::binary);
  out.write(data.data(), std::streamsize(data.size()));
  if (!out.flush()) throw core::InvalidOperation("can't write " + file.string());
}

void RenderTarget::Read() {
  if (Device* device = Device::Current()) device->Read(*this);
}

}  // namespace render

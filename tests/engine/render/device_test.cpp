#include "engine/render/device.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/files.h"

namespace render {
namespace {

struct Vertex {
  float x, y;
  std::array<uint8_t, 4> color;
};

const Shader& Flat() {
  static const Shader shader("Flat", {{Input::Float2, "place"}, {Input::Color, "color"}},
                             {{Input::Float2, "offset"}}, {"picture"}, R"(
layout(std140) uniform Object { vec4 tint; };
VARYING vec4 shade;
#ifdef VERTEX
void main() {
  shade = color;
  gl_Position = vec4(place + offset, 0.0, 1.0);
}
#else
void main() { result = shade * tint * texture(picture, vec2(0.25)); }
#endif
)");
  return shader;
}

std::array<int, 4> PixelAt(RenderTarget& target, int x, int y) {
  const auto pixel = target.Row(y).subspan(size_t(x) * 4, 4);
  return {int(pixel[0]), int(pixel[1]), int(pixel[2]), int(pixel[3])};
}

class DeviceTest : public ::testing::Test {
 protected:
  Device device{{.title = "test"}};
};

// Two instances of the lower left quarter, the second moved to the upper right.
TEST_F(DeviceTest, DrawsInstancesTexturesAndConstants) {
  for (int samples : {1, 4}) {
    RenderTarget target(64, 64, Format::Rgba8, true, samples);
    Texture texture(2, 2);
    std::ranges::fill(texture.Bytes(), std::byte{255});
    texture.SetPixel(1, 1, core::Color::White);  // the graphics context gets the other row, too
    const std::array<uint8_t, 4> red{255, 0, 0, 255};
    const std::vector<Vertex> quad{{-1, -1, red}, {-1, 0, red}, {0, -1, red}, {0, 0, red}};
    const std::vector<std::array<float, 2>> offsets{{0, 0}, {1, 1}};
    const std::array<float, 4> half{0.5f, 0.5f, 0.5f, 0.5f};
    DrawList list;
    list.Into(target, {.color = {{0, 0, 1, 1}}});
    list.Add({.shader = &Flat(),
              .count = 4,
              .strip = true,
              .vertices = list.Stream(std::span(quad)),
              .instances = list.Stream(std::span(offsets)),
              .instanceCount = 2,
              .blend = Blend::Over,
              .constants = {Slice(), list.Constants(half)},
              .textures = {&texture}});
    device.Submit(list);
    target.Read();
    EXPECT_EQ(PixelAt(target, 10, 10), (std::array{128, 0, 127, 255})) << samples;
    EXPECT_EQ(PixelAt(target, 50, 50), (std::array{128, 0, 127, 255})) << samples;
    EXPECT_EQ(PixelAt(target, 10, 50), (std::array{0, 0, 255, 255})) << samples;

    std::ranges::fill(texture.Row(0), std::byte{0});
    texture.Changed(0, 1);
    device.Submit(list);
    target.Read();
    EXPECT_EQ(PixelAt(target, 10, 10), (std::array{0, 0, 255, 255})) << samples;
  }
  EXPECT_EQ(device.PipelineCount(), 2);
}

TEST_F(DeviceTest, NamesTheShaderThatDoesNotCompile) {
  const Shader broken("Broken", {}, {}, {}, "nonsense");
  RenderTarget target(4, 4);
  DrawList list;
  list.Into(target, {});
  list.Add({.shader = &broken, .count = 3});
  try {
    device.Submit(list);
    FAIL();
  } catch (const core::InvalidOperation& error) {
    EXPECT_NE(std::string(error.what()).find("Broken"), std::string::npos);
  }
}

TEST(Device, PicturesOutliveTheContextAndAreDrawnByTheNext) {
  RenderTarget target(4, 4);
  for (int i = 0; i < 2; ++i) {
    Device device({.title = "test"});
    DrawList list;
    list.Into(target, {.color = {{0, float(i), 0, 1}}});
    device.Submit(list);
    target.Read();
    EXPECT_EQ(PixelAt(target, 1, 1)[1], i * 255);
  }
  EXPECT_EQ(Device::Current(), nullptr);
}

TEST(Texture, KeepsItsPixelsInPngFiles) {
  Texture texture(3, 2);
  for (size_t i = 0; i < texture.Bytes().size(); ++i)
    texture.Bytes()[i] = std::byte(i % 4 == 3 ? 255 : i * 7);
  const auto file = std::filesystem::temp_directory_path() / "rudara-texture-test.png";
  texture.SavePng(file);
  const auto loaded = Texture::Load(file);
  std::filesystem::remove(file);
  ASSERT_EQ(loaded->Width(), 3);
  ASSERT_EQ(loaded->Height(), 2);
  EXPECT_TRUE(std::ranges::equal(loaded->Bytes(), texture.Bytes()));
  EXPECT_THROW(Texture::Decode(loaded->Bytes(), "noise"), core::Format);
}

// Players choose pictures that others load, and the library has faults in some of its other formats.
TEST(Texture, IsOnlyReadFromPngAndJpeg) {
  EXPECT_EQ(Texture::Load("content/pictures/loading_screen.jpg")->name,
            "content/pictures/loading_screen.jpg");
  const std::string others[] = {"P6 2048 2048 65535\n",
                                {"GIF89a\1\0\1\0\x80\0\0\xFF\0\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2D\1\0;", 35}};
  for (const std::string& file : others)
    EXPECT_THROW(Texture::Decode(std::as_bytes(std::span(file)), "stranger.png"), core::Format) << file;
}

// Decoding the rest of a file could take any amount of time and memory, and a gamma would change the colours.
TEST(Texture, OnlyThePixelsOfPngFilesCount) {
  using namespace std::string_literals;
  const std::string picture = *core::ReadFile("content/notifications/free_bag.png");
  const std::string gamma = "\0\0\0\4gAMA\0\1\x86\xA0\x31\xE8\x96\x5F"s;  // 1, with its checksum
  constexpr size_t behindTheHeader = 33;
  const std::string other = picture.substr(0, behindTheHeader) + gamma + picture.substr(behindTheHeader);
  const auto decode = [](const std::string& file) {
    return Texture::Decode(std::as_bytes(std::span(file)), "stranger.png");
  };
  EXPECT_TRUE(std::ranges::equal(decode(other)->Bytes(), decode(picture)->Bytes()));
}

TEST(Texture, JpegsMayBeMadeForPrint) {
  using namespace std::string_literals;
  // 8 x 8 pixels, whose cyan, magenta, yellow and black let 192, 64, 128 and 192 of 255 parts of light through.
  // Cyan has four times as many rows as the others.
  const std::string file =
      "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, 64) +
      "\xFF\xEE\0\x0E"
      "Adobe\0d\0\0\0\0\0"s +
      "\xFF\xC0\0\x14\x08\0\x08\0\x08\4\1\x14\0\2\x11\0\3\x11\0\4\x11\0"s +
      "\xFF\xDA\0\x0E\4\1\0\2\0\3\0\4\0\0\x3F\0\xB1\x45\x14\x55\x7A\x2A\xC5\x7F\xFF\xD9"s;
  EXPECT_EQ(Texture::Decode(std::as_bytes(std::span(file)), "print.jpg")->GetPixel(3, 3),
            core::Color::FromBytes(144, 48, 96));
}

TEST(Texture, DamagedJpegsOfStrangersDoNoHarm) {
  using namespace std::string_literals;
  // A grey picture of 8 x 16 pixels, light above and dark below.
  const std::string start = "\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, 64) +
                            "\xFF\xC0\0\x0B\x08\0\x10\0\x08\1\1\x11\0"s,
                    end = "\xFF\xDA\0\x08\1\1\0\0\x3F\0\xB1\x59\xF5\xFF\xD9"s,
                    tooManyCodes = "\xFF\xC4\x10\3\0"s + std::string(16 + 4080, '\xFF');
  const auto decode = [](const std::string& file) {
    return Texture::Decode(std::as_bytes(std::span(file)), "stranger.jpg");
  };
  EXPECT_THROW(decode(start + tooManyCodes + end), core::Format);
  EXPECT_THROW(decode(start.substr(0, 2)), core::Format);
  for (const size_t lost : {0, 2}) {  // without a table of codes, the usual one counts
    const auto picture = decode(start + end.substr(0, end.size() - lost));
    ASSERT_EQ(picture->Height(), 16);
    EXPECT_EQ(picture->GetPixel(3, 15), core::Color::FromBytes(192, 192, 192));
    EXPECT_EQ(picture->GetPixel(3, 0), core::Color::FromBytes(64, 64, 64));
  }
}

TEST(Device, OpensNoWindowThatNobodyCouldSee) {
  for (const char* display : {"DISPLAY", "WAYLAND_DISPLAY"})
    if (std::getenv(display)) GTEST_SKIP() << "there is a display";
  EXPECT_THROW(Device({.title = "test", .onScreen = true}), core::InvalidOperation);
  EXPECT_FALSE(Device::Current());
}

}  // namespace
}  // namespace render

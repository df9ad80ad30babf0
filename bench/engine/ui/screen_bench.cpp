#include <benchmark/benchmark.h>

#include "engine/core/frame.h"
#include "engine/ui/image.h"
#include "engine/ui/sheet.h"
#include "engine/ui/text.h"

namespace ui {
namespace {

constexpr float NoLimit = std::numeric_limits<float>::infinity();

void LayText(benchmark::State& state) {
  const std::string text =
      "You beat <b>31 players</b> and climbed to the <color=#1779E8>gold league</color>!";
  for (auto _ : state)
    benchmark::DoNotOptimize(TextLayout({text}, {.wrap = TextStyle::Wrap::Early}, {500, NoLimit}).Size());
}
BENCHMARK(LayText);

// A distance field is made once for each letter.
void DrawNewLetters(benchmark::State& state) {
  render::Device device({.title = "bench"});
  char32_t character = 0x4E00;
  for (auto _ : state) {
    state.PauseTiming();
    const auto& shaped = Font::Bold().Shape(std::u32string(1, character++), Font::Direction::LeftToRight);
    state.ResumeTiming();
    benchmark::DoNotOptimize(shaped.front().glyph->Field());
  }
}
BENCHMARK(DrawNewLetters)->Iterations(500);

// The overlay of a match: 80 widgets, half of them texts. Recording it, without the driver's share.
void RecordHud(benchmark::State& state) {
  render::Device device({.title = "bench"});
  core::Frame::Reset();
  Sheet sheet;
  for (int i = 0; i < 40; ++i) {
    const core::Vector2 place{float(i % 5) * 200 - 400, float(i / 5) * 200 - 800};
    Image& image = Sheet::Put<Image>(sheet.root, place, {180, 80});
    image.surface = Surface({core::Color::White, core::Color::Black}, 20).Border(4).Gloss(0.2f);
    Text& text = Sheet::Put<Text>(image.GetTransform(), {}, {180, 80});
    text.SetText("Score 125");
    text.look.outline = 4;
  }
  render::RenderTarget picture(16, 32, render::Format::Rgba8, false);
  sheet.DrawLayer(picture);
  sheet.DrawLayer(picture);
  for (auto _ : state) sheet.DrawLayer(picture);
  core::Frame::Reset();
}
BENCHMARK(RecordHud)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ui

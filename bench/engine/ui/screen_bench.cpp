/*
 * Times processor work of the user interface: laying out marked-up text, making a glyph's field,
 * painting a vector icon and recording a canvas full of widgets. Each benchmark prepares its
 * fixture ahead of the timed part, and most hand a result to DoNotOptimize so that the work can't
 * be dropped. The glyph and canvas benchmarks create a render::Device first and keep it alive for
 * the whole run.
 */
#include <benchmark/benchmark.h>

#include "../core/allocations.h"
#include "engine/core/frame.h"
#include "engine/ui/bar.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drawing.h"
#include "engine/ui/image.h"
#include "engine/ui/painter.h"
#include "engine/ui/text.h"

namespace ui {
namespace {

constexpr float NoLimit = std::numeric_limits<float>::infinity();

void LayText(benchmark::State& state) {
  const std::string text =
      "You beat <b>31 players</b> and climbed to the <color=#1779E8>gold league</color>!";
  // The layout is a temporary, so each iteration builds a new one from the text and can't reuse
  // the lines of the last.
  for (auto _ : state)
    benchmark::DoNotOptimize(TextLayout({text}, {.wrap = TextStyle::Wrap::Early}, {500, NoLimit}).Size());
}
BENCHMARK(LayText);

// A distance field is made once for each letter.
void DrawNewLetters(benchmark::State& state) {
  render::Device device({.title = "bench"});
  // Moves on by one in each iteration, so that no letter comes twice in a run and each call to
  // Field() meets a new glyph.
  char32_t character = 0x4E00;
  for (auto _ : state) {
    // Shaping stays out of the time, which leaves only the call to Field().
    state.PauseTiming();
    const auto& shaped = Font::Bold().Shape(std::u32string(1, character++), Font::Direction::LeftToRight);
    state.ResumeTiming();
    benchmark::DoNotOptimize(shaped.front().glyph->Field());
  }
}
// The fixed count also bounds the characters: 500 iterations use 0x4E00 to 0x4FF3.
BENCHMARK(DrawNewLetters)->Iterations(500);

// An icon is painted when it is first shown in a size.
void PaintIcon(benchmark::State& state) {
  const Path path = Path().Circle({0, 0}, 46);
  for (auto _ : state) {
    Drawing drawing(200, 200, {-50, -50, 100, 100});
    drawing.PaintAndLine(path, {core::Color::White, core::Color::Black}, 5, core::Color::White);
    benchmark::DoNotOptimize(drawing.Pixels().data());
  }
}
BENCHMARK(PaintIcon)->Unit(benchmark::kMicrosecond);

// Records the overlay of a match: 80 widgets, half of them texts. Without the driver's share.
void RecordHud(benchmark::State& state) {
  render::Device device({.title = "bench"});
  core::Frame::Reset();
  Canvas& canvas = Canvas::Create("hud");
  for (int i = 0; i < 40; ++i) {
    RectTransform& rect = RectTransform::Create("image", &canvas.GetTransform());
    // Five columns and eight rows, by integer division: i = 7 is column 2 in row 1, at (0, -600).
    rect.SetOffset({float(i % 5) * 200 - 400, float(i / 5) * 200 - 800});
    rect.SetSize({180, 80});
    Image& image = rect.GetObject().Add<Image>();
    image.surface = Surface({core::Color::White, core::Color::Black}, 20).Border(4).Gloss(0.2f);
    RectTransform& inner = RectTransform::Create("text", &rect);
    inner.Fill();
    Text& text = inner.GetObject().Add<Text>();
    text.SetText("Score 125");
    text.look.outline = 4;
  }
  render::RenderTarget picture(16, 32, render::Format::Rgba8, false);
  // Whatever the first two draws set up stays out of both the time and the count of allocations.
  canvas.DrawLayer(picture);
  canvas.DrawLayer(picture);
  const int64_t before = Allocations();
  for (auto _ : state) canvas.DrawLayer(picture);
  state.counters["allocations"] =
      benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
  core::Frame::Reset();
}
BENCHMARK(RecordHud)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ui

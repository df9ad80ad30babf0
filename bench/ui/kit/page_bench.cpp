/*
 * Measures a page of generated news in two ways: parsing and laying it out anew in each iteration,
 * and repainting one laid-out page at a moving scroll offset. The second benchmark also reports
 * the average number of allocations per frame, taken as the difference of a running count around
 * the measured loop.
 */
#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/frame.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painter.h"
#include "platform/pages/html_document.h"
#include "ui/kit/page_painter.h"

namespace ui {
namespace {

std::string PageOf(int words) {
  std::string html = "<html><body>";
  for (int i = 0; i < words; i += 40) {
    // Each block has a heading and 39 words, 40 in all, hence the step of the loop: 2000 words
    // give 50 blocks.
    html += "<div style='padding: 8px; background-color: #ffffff'><h2>News</h2><p>";
    for (int word = 0; word < 39; ++word) html += "word" + std::to_string(word * i % 97) + " ";
    html += "</p></div>";
  }
  return html + "</body></html>";
}

// From the text that was received to a page that can be drawn.
void LayOutPage(benchmark::State& state) {
  const std::string html = PageOf(2000);
  for (auto _ : state) {
    platform::HtmlDocument page({1045, 2000});
    page.SetHtml(html);
    benchmark::DoNotOptimize(page.PerformLayout(1045, PagePainter()));
  }
}
BENCHMARK(LayOutPage)->Unit(benchmark::kMillisecond);

// Draws the visible part while the player scrolls.
void ScrollPage(benchmark::State& state) {
  render::Device device({.title = "bench"});
  platform::HtmlDocument page({1045, 2000});
  page.SetHtml(PageOf(2000));
  const float height = page.PerformLayout(1045, PagePainter()).y;
  render::RenderTarget picture(16, 32, render::Format::Rgba8, false);
  Painter painter;
  float at = 0;
  const auto draw = [&] {
    at = at > height ? 0 : at + 20;
    painter.Begin(picture, {0, -2000, 1045, 2000});
    painter.SetTransform({});
    painter.PushClip({0, -2000, 1045, 2000});
    PagePainter graphics(&painter, {0, at});
    page.PerformPaint(graphics);
    painter.PopClip();
    painter.End();
  };
  // One pass over the full height comes before the count is read, so that what is allocated only
  // when a part is first drawn stays out of the result.
  for (float i = 0; i < height; i += 20) draw();
  const int64_t before = Allocations();
  for (auto _ : state) draw();
  state.counters["allocations"] =
      benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ScrollPage);

}  // namespace
}  // namespace ui

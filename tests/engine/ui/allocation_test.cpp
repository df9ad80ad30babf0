/*
 * Counts calls of operator new to prove that repeated work takes no memory. The operators below
 * replace the global ones for the whole program they are linked into. Each test first runs its
 * work uncounted, or expects a count above zero, so that buffers can grow, and then demands that
 * the count stays still.
 */
#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/club_screens.h"
#include "engine/ui/painter.h"
#include "engine/ui/text_layout.h"

// One counter for each thread, so work on other threads doesn't disturb a measurement. It only
// grows; the tests compare two readings.
static thread_local size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// Used by the graphics driver.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  // Not counted, and returns null on failure instead of throwing.
  return std::malloc(size);
}
// Memory from the operators above comes from malloc, so both forms of delete must hand it to free.
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace ui {
namespace {

TEST(Allocations, DrawingTheSameAgainTakesNoMemory) {
  render::Device device({.title = "test"});
  render::RenderTarget picture(200, 200, render::Format::Rgba8, false);
  Painter painter;
  // The text and the panel are made outside of the measured frame, so laying out the text doesn't
  // count.
  const TextLayout text({"Names and <b>numbers</b> 125"}, {.wrap = TextStyle::Wrap::Early}, {180, 180});
  const Surface panel =
      Surface({core::Color::White, core::Color::Black}, 20).Border(4).Shadow(10, 5).Gloss(0.2f);
  const auto frame = [&] {
    const size_t before = allocations;
    painter.Begin(picture, {0, 0, 200, 200}, core::Color::Black);
    for (int i = 0; i < 40; ++i) {
      painter.SetTransform(core::Matrix4x4::Translate({float(i), 0, 0}));
      painter.PushAlpha(0.9f);
      painter.PushClip({10, 10, 150, 150});
      painter.Draw(core::Rect{0, 0, 100, 100}, panel);
      painter.Draw(text, {100, 100}, {.outline = 4});
      painter.PopClip();
      painter.PopAlpha();
    }
    painter.End();
    return allocations - before;
  };
  // The first frame must take memory, which also proves that the counter works. The second is a
  // further warm-up, and the third is the one that counts.
  EXPECT_GT(frame(), 0u);
  frame();
  EXPECT_EQ(frame(), 0u);
}

TEST(Allocations, HandlersOfNewOwnersTakeThePlacesOfThoseThatAreGone) {
  struct Home : core::Object {
    void OnShop() {}
  };
  core::Event<> event;
  const auto open = [&](int times) {
    const size_t before = allocations;
    // Each owner dies at the end of its pass and leaves a dead handler behind. If the event didn't
    // reuse such places, a thousand more would make its list grow.
    for (int i = 0; i < times; ++i) {
      Home home;
      event.Add<&Home::OnShop>(&home);
    }
    return allocations - before;
  };
  open(10);
  EXPECT_EQ(open(1000), 0u);
}

struct ScreenAllocations : core::EngineTest {};

TEST_F(ScreenAllocations, AnIdleOrScrollingScreenTakesNoMemory) {
  struct Rows : clubs::SearchView {
    // Leaves out the names that SearchView writes into its rows, because building those strings
    // would take memory.
    ListCell* GetCellView(RecyclingList& from, int, int) override { return &from.Take(*original); }
  };
  render::Device device({.title = "test"});
  render::RenderTarget picture(100, 200, render::Format::Rgba8, false);
  Canvas& canvas = Canvas::Create("SearchView");
  const Rows& view = canvas.GetObject().Add<Rows>();
  const auto frames = [&] {
    const size_t before = allocations;
    for (int i = 0; i < 60; ++i) {
      core::Frame::Step();
      canvas.DrawLayer(picture);
    }
    return allocations - before;
  };
  // Adding the view has already run its Awake, so the list exists here.
  view.list->SetVelocity({0, 20'000});
  frames();
  const int row = view.list->FirstVisible();
  EXPECT_EQ(frames(), 0u);
  // Proves that the list was still moving, and cells changed their rows, during the measured 60
  // frames.
  EXPECT_GT(view.list->FirstVisible(), row + 5);
  view.list->Stop();
  EXPECT_EQ(frames(), 0u);
}

}  // namespace
}  // namespace ui

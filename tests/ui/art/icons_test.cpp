/*
 * Draws the icons into small pictures to see that they are neither empty nor cut off, then checks
 * how Sprites resolves names and gives up unused sprites. ProvideIcons has to run before a sprite
 * is looked up by name. The last test clicks a copied switch to see that the copy is independent
 * of its source.
 */
#include "ui/art/icons.h"

#include <gtest/gtest.h>

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/art/icon.h"
#include "ui/theme/widgets.h"

namespace ui::art {
namespace {

// How much of a drawing is covered, in all and along its left, right and upper edges, where nothing may be
// cut off.
struct Coverage {
  float all = 0, edges = 0;
};
Coverage CoverageOf(core::Vector2 size, const std::function<void(Drawing&)>& paint) {
  constexpr int Side = 64;
  // The view is centred on the origin, so the icon's own size fills the 64 by 64 pixels whatever
  // its proportions.
  Drawing drawing(Side, Side, {-size.x / 2, -size.y / 2, size.x, size.y});
  paint(drawing);
  Coverage coverage;
  for (int y = 0; y < Side; ++y)
    for (int x = 0; x < Side; ++x) {
      const float alpha = float(drawing.Pixels()[size_t(y * Side + x)][3]) / 255;
      coverage.all += alpha / (Side * Side);
      // The lower edge is left out. A corner counts once, so a full border gives 190 / 192, just
      // under 1.
      if (x == 0 || x == Side - 1 || y == 0) coverage.edges += alpha / (3 * Side);
    }
  return coverage;
}

TEST(Icons, AreNeitherBlankNorCutOff) {
  const auto check = [](const char* name, core::Vector2 size, const std::function<void(Drawing&)>& paint) {
    const Coverage coverage = CoverageOf(size, paint);
    // One percent of 4096 pixels is about 41 opaque ones.
    EXPECT_GT(coverage.all, 0.01f) << name;
    const bool isWhole = std::string_view(name) == "golden_wedge";  // fills its whole part of a wheel
    // A few pixels may touch: 0.08 of 192 is about 15 opaque ones.
    EXPECT_TRUE(coverage.edges < 0.08f || isWhole) << name << " touches its edges: " << coverage.edges;
  };
  for (const auto& icons :
       {MatchIcons, PrizeIcons, LeagueIcons, SignIcons, EmojiIcons, EffectIcons, EventIcons, FlagIcons})
    for (const Icon& icon : icons) check(icon.name, icon.size, icon.paint);
  for (const Sign& sign : Signs)
    check(sign.name, {100, 100}, [&](Drawing& d) { d.Line(sign.path, sign.width, core::Color::White); });
  for (const auto& shapes : {GearShapes, BadgeShapes, PortraitShapes})
    for (const Shape& shape : shapes)
      for (uint32_t kind = 0; kind < 12; ++kind)
        check(shape.name, {100, 100}, [&](Drawing& d) { shape.paint(d, shape.tone, kind); });
}

TEST(Icons, EveryNameShowsSomething) {
  ProvideIcons();
  for (const char* name : {"coin", "gold_bag", "red_summer_bag", "ClubBadge12", "3dTicketSeason",
                           "energy drink", "", "7", "_", "Ж"})
    EXPECT_TRUE(Sprites::Find(name)) << name;
  // Several names may share one sprite, and numbers work as names too.
  EXPECT_EQ(Sprites::Find("bag"), Sprites::Find("silver_bag"));
  EXPECT_EQ(Sprites::Find("big_coin"), Sprites::Find("coin"));
  EXPECT_EQ(Sprites::Find(15), Sprites::Find("gem"));
}

TEST(Icons, UnusedIconsAreReleasedWhenMemoryIsShort) {
  ProvideIcons();
  const auto shown = Sprites::Find("gem");
  // Held weakly, so only Sprites itself keeps this one alive, whereas shown holds a strong
  // reference to the gem.
  const std::weak_ptr<Sprite> unused = Sprites::Find("lost_coin");
  ASSERT_EQ(unused.lock(), Sprites::Find("coin"));
  core::Application::LowMemory();
  EXPECT_TRUE(unused.expired());
  EXPECT_EQ(Sprites::Find("gem"), shown);
  // A released sprite is made again when it is next asked for.
  EXPECT_TRUE(Sprites::Find("lost_coin"));
}

struct WidgetsTest : core::EngineTest {};

TEST_F(WidgetsTest, CopiedSwitchMovesItsOwnKnob) {
  Canvas& canvas = Canvas::Create("screen");
  Toggle& first = theme::CreateSwitch(canvas);
  // The copy's mark must refer to the knob inside the copy. If it still pointed at the original's,
  // the click would move the wrong knob.
  Toggle& copy = *core::Instantiate(first.GetObject(), &canvas.GetTransform()).Get<Toggle>();
  // Moved along y alone, so both knobs start at the same x and one value of on serves for both.
  // The name is what the driver clicks.
  theme::Place(copy, {0, 300}, {164, 76}).GetObject().name = "copy";
  Driver t;
  t.Step(0.1);
  const auto knob = [](const Toggle& toggle) { return toggle.mark->GetRect().WorldRect().Center().x; };
  const float on = knob(copy);
  t.Click("copy");
  EXPECT_FALSE(copy.IsOn());
  EXPECT_LT(knob(copy), on - 40);
  EXPECT_FLOAT_EQ(knob(first), on);
}

}  // namespace
}  // namespace ui::art

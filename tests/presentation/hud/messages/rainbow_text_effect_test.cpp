#include "presentation/hud/messages/rainbow_text_effect.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/theme/widgets.h"

namespace presentation {
namespace {

struct RainbowTextEffectTest : core::EngineTest {
  // Returns the number of letters of each colour.
  std::map<std::string, int> Colors() {
    std::array<ui::Quad, 5> letters;
    std::map<std::string, int> count;
    for (uint32_t i = 0; i < letters.size(); ++i) {
      letters[i].character = i;
      letters[i].colors.fill(core::Color::White);
    }
    effect.ModifyMesh(letters);
    for (const ui::Quad& letter : letters) ++count[letter.colors[0].Hex()];
    return count;
  }
  ui::Canvas& canvas = ui::Canvas::Create("Screen");
  RainbowTextEffect& effect = ui::theme::CreateText(canvas, "SERVE").GetObject().Add<RainbowTextEffect>();
};

TEST_F(RainbowTextEffectTest, LettersStopOnTheBrightestColorAfterARound) {
  const std::string first = "50DCEBFF", brightest = "F5F5FFFF";
  for (const int framesPerSecond : {120, 60, 20, 15}) {
    SCOPED_TRACE(framesPerSecond);
    effect.ResetEffect();
    EXPECT_EQ(Colors()[first], 5);
    effect.PlayEffect();
    core::Frame::Step(1.0 / framesPerSecond, framesPerSecond / 3);
    EXPECT_EQ(Colors().size(), 5u);  // all letters are changing their colour
    int stopped = 0;
    for (int i = 0; i < framesPerSecond * 3 / 5; ++i) {
      core::Frame::Step(1.0 / framesPerSecond);
      const int now = Colors()[brightest];
      EXPECT_LE(stopped, now);
      stopped = now;
    }
    EXPECT_EQ(stopped, 5);
  }
}

}  // namespace
}  // namespace presentation

#include "ui/kit/short_lived_message_view.h"

#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/text.h"

namespace ui {
namespace {

struct ShortLivedMessageTest : core::EngineTest {
  std::vector<std::string> ended;

  void Say(const std::string& text, float height = 0.3f) {
    ShortLivedMessageView::Create(text, height).Setup(text, [this, text] { ended.push_back(text); });
  }
  // What the player can read, by how visible it is.
  std::map<std::string, float> Shown() const {
    std::map<std::string, float> shown;
    for (const auto* message : core::Scene::FindAll<ShortLivedMessageView>())
      for (const Text* text : message->GetObject().GetAllInChildren<Text>())
        shown[text->GetText()] = message->GetObject().Get<Group>()->alpha;
    return shown;
  }
};

TEST_F(ShortLivedMessageTest, TheNewestHidesThoseThatItWouldCoverUntilTheirTimeIsOver) {
  Say("far away", 0.8f);
  Say("first");
  core::Frame::Step(0.05, 10);
  for (const char* next : {"second", "third", "third"}) {
    Say(next, 0.32f);
    EXPECT_EQ(Shown(), (std::map<std::string, float>{{"far away", 1}, {next, 1}})) << "nothing blinks";
    core::Frame::Step(0.05, 4);
  }
  EXPECT_TRUE(ended.empty());
  core::Frame::Step(0.05, 60);
  EXPECT_EQ(ended, (std::vector<std::string>{"far away", "first", "second", "third", "third"}));
}

}  // namespace
}  // namespace ui

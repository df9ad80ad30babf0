#include "ui/screens/account/email_login_popup.h"

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace ui {
namespace {

struct AskForEmailTest : core::EngineTest {
  AskForEmailTest() { art::ProvideIcons(); }
  Driver t;
  const std::shared_ptr<SceneWireframe> wireframe = core::Make<SceneWireframe>(
      std::make_shared<BasicViewControllerFactory>(), std::make_shared<foundation::TaskBarrierFactory>());
};

TEST_F(AskForEmailTest, AnswersAfterTheDecision) {
  auto answer = AskForEmail(wireframe);
  t.Click("Field");
  t.Type(" ana@x.org ");
  t.Click("Login");
  t.Until([&] { return answer.IsEnded(); });
  EXPECT_EQ(answer.Get(), "ana@x.org");

  for (const char* button : {"Cancel", "Close"}) {
    answer = AskForEmail(wireframe);
    t.Click(button);
    t.Until([&] { return answer.IsEnded(); });
    EXPECT_EQ(answer.Get(), std::nullopt);
  }

  answer = AskForEmail(wireframe);
  t.Step(1);
  wireframe->Destroy();  // as when the game starts over
  t.Step();
  EXPECT_EQ(answer.Get(), std::nullopt);
  EXPECT_FALSE(t.Shown("EmailLoginPopupView"));
}

}  // namespace
}  // namespace ui

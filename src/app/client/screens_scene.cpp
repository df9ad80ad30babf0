/*
 * Plays a list of screens in an endless round on one ground. The constructor looks up each name
 * and shows the first screen before it adds the step for each frame, and that step presents the
 * next screen once the ground has none left.
 */
#include "app/client/screens_scene.h"

#include "app/client/sample_ground.h"
#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "ui/screens/sample_services.h"

namespace app {

static const ui::ListedScreen& FindScreen(std::string_view name) {
  for (const ui::ScreenFolder* folder : ui::ScreenFolders())
    for (const ui::ListedScreen& screen : folder->Screens)
      if (screen.Name == name) return screen;
  throw core::Argument("there is no screen " + std::string(name));
}

ScreensScene::ScreensScene(const json::Value& fields) {
  for (const json::Value& name : fields.At("screens").Items()) _screens.push_back(&FindScreen(name.Text()));
  // Show indexes this list and Update divides by its size, so an empty one has to stop here.
  if (_screens.empty()) throw core::Argument("the scene names no screens");
  _services = ui::SampleServices(fields.At("player").Text());
  _ground = CreateSampleGround(false);
  Show();
  _step = core::Frame::Add(core::Phase::Update, "screens scene", [this] { Update(); });
}

ScreensScene::~ScreensScene() { _ground->DismissPresentedViewController(true); }

void ScreensScene::Show() { _ground->PresentViewController(_screens[_shown]->Make(_services)); }

void ScreensScene::Update() {
  if (!_ground->Presenting()) {
    // With three screens the index goes 0, 1, 2 and then back to 0.
    _shown = (_shown + 1) % _screens.size();
    Show();
  } else if (input::Input::WasPressed(input::Key::Space)) {
    _ground->DismissPresentedViewController(true);
    Show();
  }
}

}  // namespace app

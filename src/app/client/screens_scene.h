#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "ui/screens/screen_list.h"

namespace app {

// Shows the screens that a scene's file lists, in a sample player's session. When one ends, the next follows,
// and after the last the first again. The space key restarts the current one.
class ScreensScene : public core::Object {
 public:
  explicit ScreensScene(const json::Value& fields);
  ~ScreensScene() override;

 private:
  void Update();
  void Show();

  std::vector<const ui::ListedScreen*> _screens;
  std::shared_ptr<ui::ClientServices> _services;
  std::shared_ptr<ui::ViewController> _ground;
  size_t _shown = 0;
  core::Connection _step;
};

}  // namespace app

/*
 * Prepares a process for showing sample screens apart from the player's own data. The constructor
 * moves the data folder to a new temporary one, writes the device's logins there and reloads the
 * preferences. The destructor deletes whatever folder is the data folder by then, so nothing may
 * call SetData in between.
 */
#include "app/client/sample_ground.h"

#include <unistd.h>

#include "engine/core/error.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/preferences.h"
#include "engine/ui/canvas.h"
#include "ui/theme/widgets.h"

namespace app {

std::filesystem::path ShotsFolder() {
  return std::filesystem::temp_directory_path() / ("rudara-shots-" + std::to_string(getuid()));
}

SamplePlayersData::SamplePlayersData() {
  // mkdtemp replaces the six X's in this very string, so `folder` holds the real name afterwards.
  // It doesn't create parents, so the parent folder has to exist first.
  std::string folder = ShotsFolder() / "data-XXXXXX";
  std::filesystem::create_directories(std::filesystem::path(folder).parent_path());
  if (!mkdtemp(folder.data())) throw core::InvalidOperation("can't write to " + folder);
  core::Folders::SetData(folder);
  // Screens offer the logins that this device has. Nobody is signed in from the start.
  core::ReplaceFile(core::Folders::Data() / "device-accounts.json", R"({"Facebook": {"id": "f-1"},
      "GooglePlayGames": {"id": "g-1", "next": "cancel"}, "SignInWithGoogle": {"id": "s-1"}})");
  core::Preferences::Reload();
}

SamplePlayersData::~SamplePlayersData() {
  core::Preferences::Reload();  // drops unsaved changes: the folder is deleted next
  std::filesystem::remove_all(core::Folders::Data());
}

std::shared_ptr<ui::ViewController> CreateSampleGround(bool isClear) {
  constexpr float overMatch = 5;
  ui::Canvas& canvas = ui::Canvas::Create("Ground", overMatch);
  if (!isClear) ui::theme::CreateBackground(canvas);
  const auto ground =
      core::Make<ui::ViewControllerImplementation<ui::CanvasView>>(canvas.GetObject().Add<ui::CanvasView>());
  ground->PresentImplementation();
  return ground;
}

}  // namespace app

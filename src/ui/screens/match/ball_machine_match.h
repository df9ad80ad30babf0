#pragma once

#include "match/assembly/client/client_match.h"
#include "ui/framework/client_services.h"

namespace assets {
class DownloadPause;
}
namespace modes {
class BallMachinePresentation;
}
namespace presentation {
class GameplayBasicViewController;
}

namespace ui {

class ISceneWireframe;

// A match against a ball machine, with the screen that shows it. The match begins when its screen is
// presented, and ends with it. Practice and minigames add targets to its entities, and views of their own to
// its screen.
struct BallMachineMatch {
  std::shared_ptr<match::ClientMatch> Match;
  std::shared_ptr<modes::BallMachinePresentation> Presentation;
  std::shared_ptr<presentation::GameplayBasicViewController> Screen;

  // `settings` come from match::BallMachineSettings. `wireframe` is the one that shows the screen. Without a
  // `presentation`, the usual one is created.
  static BallMachineMatch Build(match::ClientMatch::Settings settings, const Services& services,
                                std::shared_ptr<ISceneWireframe> wireframe,
                                std::shared_ptr<modes::BallMachinePresentation> presentation = nullptr);
};

}  // namespace ui

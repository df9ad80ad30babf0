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

// A match against a ball machine with the screen that shows it. It runs from the moment that its screen is presented,
// and ends with it. Practice and minigames add to its entities what is to be hit, and to its screen their own views.
struct BallMachineMatch {
  std::shared_ptr<match::ClientMatch> Match;
  std::shared_ptr<modes::BallMachinePresentation> Presentation;
  std::shared_ptr<presentation::GameplayBasicViewController> Screen;

  // Settings are made with match::BallMachineSettings. Without a presentation it gets the usual one. The wireframe is
  // the one that shows the screen.
  static BallMachineMatch Build(match::ClientMatch::Settings settings, const Services& services,
                                std::shared_ptr<ISceneWireframe> wireframe,
                                std::shared_ptr<modes::BallMachinePresentation> presentation = nullptr);
};

}  // namespace ui

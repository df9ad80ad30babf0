#pragma once

#include "engine/core/event.h"
#include "match/assembly/client/end_match_controller.h"
#include "ui/framework/client_services.h"

namespace presentation {
class GameplayViewController;
}

namespace ui {

struct MatchSearch;

// The screen at the end of a match, of any kind. Create it with core::Make.
class IEndMatchScreen : public match::IEndMatchController,
                        public std::enable_shared_from_this<IEndMatchScreen> {
 public:
  core::Event<const MatchSearch&> Rematch;  // a rematch was found; this match isn't shown any longer

  // Presents the screen over the match's own. `frame` holds the services of the match's frame.
  virtual void Show(const Services& frame, std::shared_ptr<presentation::GameplayViewController> match) = 0;
};

}  // namespace ui

#pragma once

#include "engine/core/event.h"
#include "match/assembly/client/end_match_controller.h"
#include "ui/framework/client_services.h"

namespace presentation {
class GameplayViewController;
}

namespace ui {

struct MatchSearch;

// The screen of a match's end, of whatever kind. Make it with core::Make.
class IEndMatchScreen : public match::IEndMatchController,
                        public std::enable_shared_from_this<IEndMatchScreen> {
 public:
  core::Event<const MatchSearch&> Rematch;  // has been found; nothing more is shown of this match

  // Over the match's own screen. `frame` has the services of the match's frame.
  virtual void Show(const Services& frame, std::shared_ptr<presentation::GameplayViewController> match) = 0;
};

}  // namespace ui

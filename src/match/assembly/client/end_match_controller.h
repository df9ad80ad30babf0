#pragma once

#include "engine/core/ordered_map.h"

namespace match {

struct EndMatchPlayerResult;

// The screen that shows how a match ended.
class IEndMatchController {
 public:
  virtual ~IEndMatchController() = default;

  // Called before the match. `unloadGameplay` destroys the match under the screen; `exit` is for when the
  // player is done with the result. Both may be called at any time from then on.
  virtual void SetupActions(std::function<void()> unloadGameplay, std::function<void()> exit) = 0;

  virtual void SetupResults(const core::OrderedMap<std::string, EndMatchPlayerResult>& byPublicId) = 0;
  virtual void ShowTapToContinue() = 0;
  virtual bool VictoryAnimationCompleted() const = 0;

  virtual void ShowEmoji(int32_t gameId, const std::string& emojiId) = 0;
  virtual void ShowSpeech(int32_t gameId, const std::string& speechId) = 0;
};

}  // namespace match

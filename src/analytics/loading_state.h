#pragma once

#include "engine/core/event.h"

namespace analytics {

struct DeviceAnalyticsGameState {
  bool IsLoading = false;
};

// Whether anything of the game still loads: whoever begins also says when he is done.
class AnalyticsLoadingState {
 public:
  DeviceAnalyticsGameState GameState;      // the last one reported
  core::Event<> GameStateUpdatedCallback;  // the first has begun, or the last is done

  void UpdateGameState(DeviceAnalyticsGameState state) {
    GameState = state;
    _loadingReferencesCounter += state.IsLoading ? 1 : -1;
    if (_loadingReferencesCounter == (state.IsLoading ? 1 : 0)) GameStateUpdatedCallback();
  }

 private:
  int32_t _loadingReferencesCounter = 0;
};

}  // namespace analytics

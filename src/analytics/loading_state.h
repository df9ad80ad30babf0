#pragma once

#include "engine/core/event.h"

namespace analytics {

struct DeviceAnalyticsGameState {
  bool IsLoading = false;
};

// Whether any part of the game is still loading. Each part reports its start and its end.
class AnalyticsLoadingState {
 public:
  DeviceAnalyticsGameState GameState;      // the last one reported
  core::Event<> GameStateUpdatedCallback;  // the first part has begun, or the last has ended

  void UpdateGameState(DeviceAnalyticsGameState state) {
    GameState = state;
    _loadingReferencesCounter += state.IsLoading ? 1 : -1;
    if (_loadingReferencesCounter == (state.IsLoading ? 1 : 0)) GameStateUpdatedCallback();
  }

 private:
  int32_t _loadingReferencesCounter = 0;
};

}  // namespace analytics

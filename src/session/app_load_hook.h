#pragma once

#include "engine/core/event.h"

namespace analytics {
class RudaraAnalytics;
}

namespace session {

struct LoadedSession;

// Lives as long as the process. It is called when a session is completely loaded, and when it ends. If a
// session fails to load, only OnAppDispose is called.
class IAppLoadHook {
 public:
  virtual ~IAppLoadHook() = default;
  virtual void OnLoaded(const LoadedSession& session,
                        const std::shared_ptr<analytics::RudaraAnalytics>& analytics) = 0;
  virtual void OnAppDispose() = 0;
};

// Reports cards that the player hasn't had before.
class InventoryAnalyticsLoadHook final : public IAppLoadHook {
 public:
  void OnLoaded(const LoadedSession& session,
                const std::shared_ptr<analytics::RudaraAnalytics>& analytics) override;
  void OnAppDispose() override { _unlocked.Disconnect(); }

 private:
  core::Connection _unlocked;
};

}  // namespace session

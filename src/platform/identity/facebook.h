#pragma once

#include "engine/core/object.h"
#include "platform/api/i_platform_logger.h"
#include "platform/identity/facebook_sdk.h"

namespace platform {

// Owns the SDK and starts it once, however often Init is called. Main thread.
class Facebook final : public core::Object {
 public:
  explicit Facebook(std::shared_ptr<IPlatformLogger> logger,
                    std::shared_ptr<IFacebookSdk> sdk = MakeFacebookSdk());

  // Either callback may be null. Each Init that finds the SDK ready calls all `onInitComplete` given so far.
  void Init(std::function<void()> onInitComplete, std::function<void(bool isGameShown)> onHideGame = nullptr);

  IFacebookSdk& Sdk() const { return *_sdk; }

  // Whether the player agrees to be tracked. Stored on the device, false until they are asked.
  static bool LoginTrackingConsent();
  static void SetLoginTrackingConsent(bool isGranted);

 private:
  enum class InitState : uint8_t { Uninitialized, InitCalled, InitFinished };

  void OnInitComplete();

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IFacebookSdk> _sdk;
  std::vector<std::function<void()>> _initCompleted;
  std::vector<std::function<void(bool)>> _gameHidden;
  InitState _initState = InitState::Uninitialized;
};

}  // namespace platform

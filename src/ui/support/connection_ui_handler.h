#pragma once

#include "configuration/client_config.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "ui/framework/scene_wireframe.h"

namespace ui {
class GenericPopupViewController;
}

namespace support {

// Tells the player that a connection failed, in one popup for all requesters. Its button retries for all of
// them, after a wait that grows each time. The retries of a requester are forgotten once it has finished
// loading. The popup is destroyed with this object.
class ConnectionUIHandler : public core::Object {
 public:
  using Configuration = std::shared_ptr<const configuration::IClientConfigProvider>;
  explicit ConnectionUIHandler(std::shared_ptr<ui::ISceneWireframe> sceneWireframe,
                               Configuration configuration = configuration::DefaultClientConfig());
  ~ConnectionUIHandler() override { DismissConnectionErrorPopup(); }

  using Callback = std::function<void()>;
  void PresentServerError(const std::string& requesterId, Callback retry);
  void PresentAssetBundleError(const std::string& requesterId, Callback retry);
  void PresentConnectionError(const std::string& requesterId, Callback retry);
  void PresentDisconnectedError(const std::string& requesterId, Callback leave);
  // Retries without a popup, but after the same wait.
  void RetrySilently(const std::string& requesterId, Callback retry);

  bool IsAsking() const { return _popupVc != nullptr; }  // the popup is open

  void CancelConnectionError(const std::string& requesterId);
  void DismissConnectionErrorPopup();

  // Call when everything is loaded. After another failure, the first retry then comes at once.
  static void ForgetWaits() { _backoffCount = 0; }

  // Totals of the whole process, for reports on how long loading took.
  static std::vector<int32_t> GetAndResetRetryBackoff();  // milliseconds, the oldest first
  static bool WasConnectionInterrupted() { return _errorRetryCount > 0; }

 private:
  struct Error;
  void Present(const Error& error, const std::string& requesterId, Callback callback);
  core::Task<> CallErrorCallbacks();
  void CallAll();

  const std::shared_ptr<ui::ISceneWireframe> _sceneWireframe;
  const Configuration _configuration;
  core::OrderedMap<std::string, std::vector<Callback>> _errorCallbacks;  // by requester
  std::shared_ptr<ui::GenericPopupViewController> _popupVc;
  int32_t _supportAttempts = 0;  // popups since a requester last succeeded

  static inline std::vector<int32_t> _retryDelays;
  static inline int32_t _errorRetryCount = 0, _backoffCount = 0;
};

}  // namespace support

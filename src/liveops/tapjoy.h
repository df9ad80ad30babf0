#pragma once

#include "engine/core/ref.h"
#include "liveops/api/offerwall.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Replaces the offer wall's library, which only phones have: each wall is a clip, and FakeAdsSettings decides
// its outcome.
struct Tapjoy {
  static inline core::Event<> ConnectSucceeded;
  static inline core::Event<int32_t, const std::string&> ConnectFailed, ConnectWarned;  // code and message

  // The first argument is the placement.
  static inline core::Event<const std::string&> ContentReady, ContentShown, ContentDismissed;
  static inline core::Event<const std::string&, bool> RequestSucceeded;  // false: there is no content
  static inline core::Event<const std::string&, const std::string&> RequestFailed;  // placement and reason

  static void Connect(const std::string& userId);
  static bool IsConnected() { return _isConnected; }
  static void RequestContent(const std::string& placement);
  static void ShowContent(const std::string& placement);

 private:
  static inline bool _isConnected = false;
};

// Connects the player with the offer wall. While the wall is open, the music stops and the session is kept.
class TapjoyController final : public core::Object {
 public:
  explicit TapjoyController(const ui::Services& services);
  void Init(const std::string& firstInstallId) const;

 private:
  void OnConnectFailed(int32_t code, const std::string& message);
  void OnConnectWarned(int32_t code, const std::string& message);
  void OnContentShown(const std::string& placement);
  void OnContentDismissed(const std::string& placement);

  const ui::Services _services;
};

class OfferwallPlacement final : public IOfferwallPlacement, public core::Object {
 public:
  explicit OfferwallPlacement(std::string name);

  void Init() override;
  bool IsReady() const override { return _isReady; }
  void ShowContent() override;

 private:
  void RequestContent();
  void OnRequestSucceeded(const std::string& placement, bool hasContent);
  void OnRequestFailed(const std::string& placement, const std::string& error);
  void OnReady(const std::string& placement);
  void OnDismissed(const std::string& placement);

  const std::string _name;
  bool _isReady = false;
};

}  // namespace liveops

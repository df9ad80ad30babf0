#pragma once

#include "engine/core/cancel.h"
#include "engine/core/event.h"
#include "engine/http/http_client.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/rule_set.h"
#include "platform/popups/popup_service.h"

namespace platform {

// Asks a service for its rules, again and again until it answers.
class RulesApi final : public core::Object {
 public:
  using Ask = std::function<core::Task<http::Response>()>;

  // The game's own service, which tells players apart. Null without a token, as there is no service then.
  static Ask ServiceOfGame(const std::string& address, const std::string& apiToken,
                           const std::string& bundleId, const std::string& playerId);

  // The platform's service, which tells games apart. `parameters` is called for each request and returns what
  // else the service must know.
  static Ask ServiceOfPlatform(std::shared_ptr<IPlatformNetworking> networking, std::string address,
                               std::shared_ptr<const Identification> identification,
                               std::function<NameValues()> parameters = nullptr);

  explicit RulesApi(Ask ask) : _ask(std::move(ask)) {}

  core::Event<const ApiConfig&> OnRules;
  core::Event<const ApiError&> OnFailure;

  // No-op during a download. After a refusal, rules are never requested again.
  void GetRules();

  void Pause();   // the current request goes on, but no new one is sent
  void Resume();  // a request that was held back follows in a second

 private:
  core::Task<> Download();

  const Ask _ask;
  bool _isDownloading = false;
  double _wait = 0;                                // seconds until the next attempt
  core::CancelSource _nextAttempt;                 // a pause cancels it
  std::optional<core::CompletionSource<>> _pause;  // completes when the pause ends
};

}  // namespace platform

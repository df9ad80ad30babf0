#pragma once

#include "engine/core/cancel.h"
#include "engine/core/event.h"
#include "engine/http/http_client.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/rule_set.h"
#include "platform/popups/popup_service.h"

namespace platform {

// Asks a service for its rules, as often as it takes.
class RulesApi final : public core::Object {
 public:
  using Ask = std::function<core::Task<http::Response>()>;

  // The game's service, which tells players apart. Null without a token: then there is none.
  static Ask ServiceOfGame(const std::string& address, const std::string& apiToken,
                           const std::string& bundleId, const std::string& playerId);

  // The platform's, which tells games apart.
  // `parameters` are asked for each time: what else the service is to know.
  static Ask ServiceOfPlatform(std::shared_ptr<IPlatformNetworking> networking, std::string address,
                               std::shared_ptr<const Identification> identification,
                               std::function<NameValues()> parameters = nullptr);

  explicit RulesApi(Ask ask) : _ask(std::move(ask)) {}

  core::Event<const ApiConfig&> OnRules;
  core::Event<const ApiError&> OnFailure;

  // Unless they are on their way. Once refused, they are never asked for again.
  void GetRules();

  void Pause();   // after the request that is on its way there is none
  void Resume();  // what was held back follows in a second

 private:
  core::Task<> Download();

  const Ask _ask;
  bool _isDownloading = false;
  double _wait = 0;                                // seconds until the next attempt
  core::CancelSource _nextAttempt;                 // a pause cancels it
  std::optional<core::CompletionSource<>> _pause;  // until it ends
};

}  // namespace platform

#pragma once

#include "engine/core/event.h"
#include "engine/http/http_client.h"
#include "platform/popups/popup_service.h"
#include "platform/rules/rule_set.h"

namespace platform {

// Asks a service for its rules, as often as it takes.
class RulesApi final : public core::Object {
 public:
  using Ask = std::function<core::Task<http::Response>()>;

  // The game's service, which tells players apart. Null without a token: then there is none.
  static Ask ServiceOfGame(const std::string& address, const std::string& apiToken,
                           const std::string& bundleId, const std::string& playerId);

  explicit RulesApi(Ask ask) : _ask(std::move(ask)) {}

  core::Event<const ApiConfig&> OnRules;
  core::Event<const ApiError&> OnFailure;

  // Unless they are on their way. Once refused, they are never asked for again.
  void GetRules();

 private:
  core::Task<> Download();

  const Ask _ask;
  bool _isDownloading = false;
};

}  // namespace platform

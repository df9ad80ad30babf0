#pragma once

#include "metagame/matches/match_handler_base.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"

namespace ui {

class IEndMatchScreen;
struct ShownMatch;

// What online matches of one kind have of their own.
struct MatchKind {
  std::string_view Type;  // that stands for its whole group
  std::shared_ptr<match::IMatchRewardHandler> (*CreateRewards)(metagame::MatchRewardServices services);
  std::shared_ptr<IEndMatchScreen> (*CreateEndScreen)(const Services& services, const ShownMatch& match);
  HubPlace Place;  // where players start such matches, and are afterwards
  bool EndsWithAd = true;

  static const MatchKind& Of(
      std::string_view matchType);  // core::InvalidOperation for what isn't played online
};

}  // namespace ui

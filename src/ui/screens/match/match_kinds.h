#pragma once

#include "metagame/matches/match_handler_base.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"

namespace ui {

class IEndMatchScreen;
struct ShownMatch;

// What differs between kinds of online matches.
struct MatchKind {
  std::string_view Type;  // as GetNormalizedMatchType returns it, for a group of similar types
  std::shared_ptr<match::IMatchRewardHandler> (*CreateRewards)(metagame::MatchRewardServices services);
  std::shared_ptr<IEndMatchScreen> (*CreateEndScreen)(const Services& services, const ShownMatch& match);
  HubPlace Place;  // where players start such matches, and return to
  bool EndsWithAd = true;

  static const MatchKind& Of(
      std::string_view matchType);  // throws core::InvalidOperation for types that aren't played online
};

}  // namespace ui

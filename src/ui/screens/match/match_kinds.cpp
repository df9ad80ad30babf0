/*
 * Looks up what sets one kind of online match apart: its rewards, its end screen, its place in the
 * hub and whether an ad may follow. The table holds plain function pointers, so rewards and
 * screens are created only when a caller invokes them.
 */
#include "ui/screens/match/match_kinds.h"

#include "engine/core/error.h"
#include "match/model/match_type.h"
#include "metagame/matches/match_reward_handlers.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/events/blitz_end_match.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/match/shown_match.h"

namespace ui {

namespace {

// Gives each handler type the same signature, so that its instance fits the table's function
// pointer.
template <class Handler>
std::shared_ptr<match::IMatchRewardHandler> Create(metagame::MatchRewardServices services) {
  return std::make_shared<Handler>(std::move(services));
}

// Does the same for end screens, which get the ended match in the form that EndedMatch::Of makes
// of it.
template <class Controller>
std::shared_ptr<IEndMatchScreen> End(const Services& services, const ShownMatch& match) {
  return core::Make<Controller>(services, EndedMatch::Of(match));
}

}  // namespace

// The reference leads into a static table, so callers may keep it for as long as they like.
const MatchKind& MatchKind::Of(std::string_view matchType) {
  namespace Type = match::MatchType;
  using namespace metagame;
  using Event = configuration::MetagameEventType;
  static constexpr HubPlace home{MainHubTab::MainMenu};
  // Entries that don't mention ads end with one by default; only matches between friends turn that
  // off.
  static constexpr MatchKind kinds[] = {
      {Type::MatchTypeNormal, Create<TourMatchRewardHandler>, End<EndMatchViewController>, home},
      {Type::MatchTypeTournament,
       Create<TournamentMatchRewardHandler>,
       End<TournamentEndMatchViewController>,
       {MainHubTab::Events, Event::Tournament}},
      {Type::MatchTypeBlitz,
       Create<BlitzMatchRewardHandler>,
       End<BlitzEndMatchViewController>,
       {MainHubTab::Events, Event::Blitz}},
      {Type::MatchTypeClubSlam,
       Create<ClubSlamMatchRewardHandler>,
       End<ClubSlamEndMatchViewController>,
       {MainHubTab::Social}},
      {Type::MatchTypeBossMode,
       Create<NoRewardsMatchRewardHandler>,
       End<BossModeEndMatchViewController>,
       {MainHubTab::Events, Event::BossMode}},
      {Type::MatchTypeFriend, Create<NoRewardsMatchRewardHandler>, End<FriendsEndMatchViewController>, home,
       /*EndsWithAd=*/false},
      {Type::MatchTypePartyMatch, Create<NoRewardsMatchRewardHandler>, End<PartyMatchEndMatchViewController>,
       home},
  };
  // The type is normalized first, so that similar types find their group's entry.
  const auto* const kind =
      std::ranges::find(kinds, Type::GetNormalizedMatchType(matchType), &MatchKind::Type);
  if (kind == std::end(kinds))
    throw core::InvalidOperation("Invalid match type to play online: " + std::string(matchType) + ".");
  return *kind;
}

}  // namespace ui

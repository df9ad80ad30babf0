#include "ui/screens/match/match_kinds.h"

#include "engine/core/error.h"
#include "match/model/match_type.h"
#include "metagame/matches/match_reward_handlers.h"
#include "ui/screens/match/result_screen.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

namespace {

template <class Handler>
std::shared_ptr<match::IMatchRewardHandler> Create(metagame::MatchRewardServices services) {
  return std::make_shared<Handler>(std::move(services));
}

std::shared_ptr<IEndMatchScreen> ShowResult(const Services& services, const ShownMatch& match) {
  return core::Make<ResultScreen>(match, services->MetagameAudio);
}

void GoToMainMenu(const Services& services) {
  services->MetagameAudio->SetMusicStateIfNeeded(MusicState::MainMenu);
}

}  // namespace

const MatchKind& MatchKind::Of(std::string_view matchType) {
  namespace Type = match::MatchType;
  using namespace metagame;
  static constexpr MatchKind kinds[] = {
      {Type::MatchTypeNormal, Create<TourMatchRewardHandler>, ShowResult, GoToMainMenu},
      {Type::MatchTypeTournament, Create<TournamentMatchRewardHandler>, ShowResult, GoToMainMenu},
      {Type::MatchTypeBlitz, Create<BlitzMatchRewardHandler>, ShowResult, GoToMainMenu},
      {Type::MatchTypeClubSlam, Create<ClubSlamMatchRewardHandler>, ShowResult, GoToMainMenu},
      {Type::MatchTypeFriend, Create<NoRewardsMatchRewardHandler>, ShowResult, GoToMainMenu},
      {Type::MatchTypePartyMatch, Create<NoRewardsMatchRewardHandler>, ShowResult, GoToMainMenu},
  };
  const auto* const kind =
      std::ranges::find(kinds, Type::GetNormalizedMatchType(matchType), &MatchKind::Type);
  if (kind == std::end(kinds))
    throw core::InvalidOperation("Invalid match type to play online: " + std::string(matchType) + ".");
  return *kind;
}

}  // namespace ui

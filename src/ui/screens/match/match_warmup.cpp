#include "ui/screens/match/match_warmup.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "match/assembly/data/match_data.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/model/match_type.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_signature_moves_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/practice/ball_machine.h"
#include "modes/tutorial/score_markers.h"
#include "presentation/aim/ground_target_visual.h"
#include "presentation/assembly/match_art.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/movement_visuals.h"
#include "presentation/warmup/match_warmup.h"

namespace ui {

using presentation::GameplayAssetsFactory;
using presentation::MatchShaderWarmupResult;
using presentation::MatchWarmupRequest;
using presentation::WarmupTarget;

namespace {

using Targets = std::vector<WarmupTarget>;
using Report = std::function<void(int64_t milliseconds, const MatchShaderWarmupResult&)>;

// Runs the requests one after the other, then `others`, all within `budgetMs`. No limit if that is below 1.
core::Task<> Run(Services services, std::vector<MatchWarmupRequest> requests, Targets others,
                 int32_t budgetMs, core::CancelToken token, Report report) {
  const auto budget = std::make_shared<core::CancelSource>(std::span(&token, 1));
  if (budgetMs >= 1) core::RealDelay(budgetMs / 1000.0).Then([budget](const auto&) { budget->Cancel(); });
  const auto warmup = services->MatchArt->Warmup;
  for (size_t i = 0; i < requests.size() + (others.empty() ? 0 : 1); ++i) {
    const double begin = core::Time::Real();
    const core::Task<MatchShaderWarmupResult> run = i < requests.size()
                                                        ? warmup->WarmupAsync(requests[i], budget->Token())
                                                        : warmup->WarmupTargetsAsync(others, budget->Token());
    const MatchShaderWarmupResult result = co_await run;
    report(int64_t((core::Time::Real() - begin) * 1000), result);
  }
}

bool HasWarmup(const Services& services, std::string_view matchType) {
  using namespace match::MatchType;
  return services->Configuration->RemoteConfiguration().ShaderWarmupConfiguration.Enabled &&
         std::ranges::count(std::array{MatchTypeNormal, MatchTypeTournament, MatchTypeClubSlam,
                                       MatchTypeFriend, MatchTypeBlitz, MatchTypePartyMatch},
                            GetNormalizedMatchType(matchType)) > 0;
}

MatchWarmupRequest LoadoutOf(const Services& services, const match::PlayerGameplayProfile& player) {
  return {.SignatureMove = services->Configs->SignatureMovesConfig->GetSignatureMoveType(
              player.SignatureMove.SignatureMoveId),
          .HasEnergyDrinks = !player.Boosters.empty()};
}

// Returns the loadouts of both players, the local player's first.
std::array<MatchWarmupRequest, 2> LoadoutsOf(const Services& services, const match::MatchData& match,
                                             const std::string& publicId) {
  std::array loadouts{LoadoutOf(services, match.P1), LoadoutOf(services, match.P2)};
  if (match.P1.PlayerId != publicId) std::swap(loadouts[0], loadouts[1]);
  loadouts[0].IncludeHud = true;
  return loadouts;
}

Report ReportAs(const Services& services, const match::MatchData& match, std::string_view pass) {
  return
      [services, type = match.MatchType, pass](int64_t milliseconds, const MatchShaderWarmupResult& result) {
        if (services)
          services->Analytics->MatchmakingShaderWarmup(milliseconds, result.VariantCount, result.Completed,
                                                       result.BundleSkipped, type, pass);
      };
}

}  // namespace

void WarmUpFoundMatch(const Services& services, const match::MatchData& match, const std::string& publicId,
                      const std::vector<std::string>& strings, const core::CancelToken& token) {
  if (!HasWarmup(services, match.MatchType)) return;
  const auto loadouts = LoadoutsOf(services, match, publicId);
  std::vector<MatchWarmupRequest> requests(loadouts.begin(), loadouts.end());
  for (const std::string& string : strings)
    if (!string.empty()) requests.push_back({.StringId = string});
  Run(services, std::move(requests), {}, 0, token, ReportAs(services, match, "matchmaking")).Forget();
}

void WarmUpMatchStart(const Services& services, const match::MatchData& match, const std::string& publicId) {
  if (!HasWarmup(services, match.MatchType)) return;
  auto loadouts = LoadoutsOf(services, match, publicId);
  const bool isFirst = match.P1.PlayerId == publicId;
  loadouts[0].StringId = match::StringOf(isFirst ? match.P1 : match.P2);
  loadouts[1].StringId = match::StringOf(isFirst ? match.P2 : match.P1);
  Run(services, {loadouts.begin(), loadouts.end()}, {},
      services->Configuration->RemoteConfiguration().ShaderWarmupConfiguration.WarmupTimeBudgetMs, {},
      ReportAs(services, match, "cover"))
      .Forget();
}

void WarmUpLesson(const Services& services, const core::CancelToken& token) {
  const auto& settings = services->Configuration->RemoteConfiguration().TutorialShaderWarmupConfiguration;
  if (!settings.Enabled) return;
  const auto below = [](auto make) {
    return [make](core::Transform& parent) {
      make(GameplayAssetsFactory()).GetTransform().SetParent(&parent, false);
    };
  };
  using Assets = GameplayAssetsFactory;
  Targets scene{
      {"GroundTarget", below([](const Assets& assets) -> auto& { return assets.CreateGroundTarget(); })},
      {"BallMachine", below([](const Assets&) -> auto& { return modes::BallMachine::Create(); })},
      {"MovementLineVisual",
       below([](const Assets& assets) -> auto& { return assets.CreateVisualInputPosition(); })},
      {"BallVisual", below([](const Assets& assets) -> auto& { return assets.CreateBallVisual(); })},
      {"ScoreMarkerGroup", [](core::Transform& parent) { modes::ScoreMarkersView::Create(parent); }, true}};
  Run(services,
      {{.StringId = std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID), .IncludeHud = true}},
      std::move(scene), settings.WarmupTimeBudgetMs, token,
      [services, budget = settings.WarmupTimeBudgetMs](int64_t milliseconds,
                                                       const MatchShaderWarmupResult& result) {
        if (services && services->Analytics)
          services->Analytics->TutorialShaderWarmup(milliseconds, result.VariantCount, result.Completed,
                                                    result.BundleSkipped, budget);
      })
      .Forget();
}

}  // namespace ui

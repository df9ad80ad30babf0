/*
 * Registers the match log as a listed screen and fills it with made-up entries. SampleMatches
 * derives five log entries from one won match, built on the player's active deck and the current
 * time. MakeLog places the log view in a tab of the profile hub and keeps the hub inactive. The
 * entries are only built when the screen is shown.
 */
#include "engine/core/date_time.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "foundation/time/clock.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/match_log/match_log_view.h"
#include "ui/screens/match_log/sample_matches.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/screen_list.h"

namespace ui {

std::vector<metagame::BattleLogEntry> SampleMatches(const Services& services) {
  metagame::BattleLogPlayer robin{.Name = "Robin", .Trophies = 412, .CoinsReward = 300, .TrophiesReward = 24};
  for (const auto& [type, card] : services->Caches->PlayerInventoryCache->ActiveDeck().Items)
    robin.Deck.push_back({card->ItemId, card->Level});
  // Copied before the club and the boosters are set below, so the opponent has neither. The deck
  // and both rewards stay the same as Robin's.
  metagame::BattleLogPlayer other = robin;
  other.Name = "player4711";
  // Changes only the id of the first card, which keeps its level. This needs an active deck with
  // at least one card.
  other.Deck.front().Id = "a1127ba0-4f79-4043-a161-1a28bedfd336";
  robin.Club = {.Name = "Net Gains", .Badge = "badge-5-2"};
  robin.Boosters = {{std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId), 4, 2}};
  other.Trophies = 398;
  // Three hours, or 10800 seconds, before now, so the matches look equally recent whenever the
  // list is built.
  const core::DateTime played = core::DateTime::FromUnixSeconds(services->Clock->Now() - 3 * 3600);
  const metagame::BattleLogEntry won{.MatchReplayUrl = "replay",
                                     .CreatedAt = played.Format("O"),
                                     .TourNumber = 2,
                                     .Victory = true,
                                     .PlayerTeamScore = 7,
                                     .OpponentTeamScore = 5,
                                     .Player = robin,
                                     .Opponent = other};
  // Turns the 7:5 win into a 5:7 defeat by forfeit. Only the player's rewards change: no coins,
  // and 18 trophies lost instead of 24 won.
  metagame::BattleLogEntry lost = won;
  lost.Victory = false;
  lost.IsForfeit = true;
  lost.Player.CoinsReward = 0;
  lost.Player.TrophiesReward = -18;
  std::swap(lost.PlayerTeamScore, lost.OpponentTeamScore);
  metagame::BattleLogEntry giant = won;
  giant.MatchReplayUrl.clear();
  giant.IsBossMode = true;
  giant.Opponent.Name = "Bruno";
  metagame::BattleLogEntry leftAlone = won;
  leftAlone.IsForfeit = true;
  // Starts from the defeat, so the cup match is also a 5:7 forfeit that costs 18 trophies.
  metagame::BattleLogEntry cup = lost;
  cup.TournamentId = "cup";
  cup.TournamentCustomization = {"viewsassetbundle", "ClayTournamentAssets"};
  return {won, giant, lost, leftAlone, cup};
}

namespace {

ViewController::Pointer MakeLog(const Services& services) {
  const core::Ref<ProfileHubView> hub = &ProfileHubView::Create();
  hub->Canvas().depth = 10;
  hub->GetObject().SetActive(false);
  for (const char* tab : {"profile_label", "match_history"}) hub->AddTab(Localizer::Localize(tab));
  hub->SelectTab(int32_t(ProfileTab::Matches));
  const core::Ref<MatchLogView> view = &MatchLogView::Create();
  view->GetTransform().SetParent(&hub->GetTabObject().GetTransform(), false);
  // The lambdas run after this function has returned, so they hold their own copies of the
  // services and the references.
  return ShownBy(
      [=] {
        hub->GetObject().SetActive(true);
        view->Setup(services, SampleMatches(services));
      },
      [hub] { hub->GetObject().Destroy(); });
}

constexpr ListedScreen kScreens[] = {{"MatchLogView", MakeLog}};

}  // namespace

constinit const ScreenFolder MatchLogScreens{"match_log", kScreens};

}  // namespace ui

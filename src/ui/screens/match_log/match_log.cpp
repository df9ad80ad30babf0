#include "ui/screens/match_log/match_log.h"

#include "configuration/runtime_configuration.h"
#include "foundation/values/string_extensions.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/social_share.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/lineup/compare_player_popup.h"
#include "ui/screens/lineup/upgrade_card.h"

namespace ui {

using metagame::BattleLogEntry;

MatchLogViewController::MatchLogViewController(const Services& services,
                                               std::shared_ptr<IWalletViewController> wallet)
    : ScreenViewController(MatchLogView::Create()), _services(services), _wallet(std::move(wallet)) {
  MatchLogView& view = TView();
  view.RetryClicked.Add<&MatchLogViewController::Load>(this);
  view.ReplayClicked.Add<&MatchLogViewController::ReplayClicked>(this);
  view.ShareClicked.Add<&MatchLogViewController::ShareClicked>(this);
  view.CompareClicked.Add<&MatchLogViewController::CompareClicked>(this);
  view.CardClicked.Add<&MatchLogViewController::CardClicked>(this);
}

void MatchLogViewController::Present() {
  if (!std::exchange(_loaded, true)) Load();
}

void MatchLogViewController::Load() {
  TView().ShowLoading();
  metagame::MetagameBattleLogClient(_services->ClientQueue, _services->Caches->BattleLogCache)
      .GetBattleLogs()
      .Then(this, [this](const core::Task<std::vector<BattleLogEntry>>& history) {
        if (history.HasFailed()) return TView().ShowConnectionError();
        if (!history.IsCancelled()) TView().Setup(_services, history.Get());
      });
}

// The replay takes the whole screen, and leads home.
void MatchLogViewController::ReplayClicked(const BattleLogEntry& entry) {
  const auto requests = _services->ExternalRequestHandler->ReplayRequestHandler;
  const std::string url = entry.MatchReplayUrl, player = _services->Caches->PlayerCache->PublicId();
  SelfDismiss();
  requests->RequestReplay(url, player, nullptr, metagame::PostReplayScreen::MainMenu);
}

void MatchLogViewController::ShareClicked(const BattleLogEntry& entry) {
  _services->SocialShare->ShareReplay(entry.MatchReplayUrl);
}

void MatchLogViewController::CompareClicked(const BattleLogEntry& entry) {
  const bool hasMoves = _services->Configuration->RemoteConfiguration().SignatureMovesConfiguration.Enabled;
  const auto describe = [&](const metagame::BattleLogPlayer& player) {
    ComparedPlayer compared{.Name = player.Name,
                            .VipTier = player.VipTier,
                            .Trophies = player.Trophies,
                            .IsGrandTour = player.IsOnGrandTour,
                            .Deck = BuildDeckFromBattleLogDeck(_services, player.Deck)};
    const auto drink =
        std::ranges::find_if(player.Boosters, [](const auto& b) { return b.AmountConsumed > 0; });
    if (drink != player.Boosters.end()) compared.BoosterId = drink->Id;
    if (hasMoves && !foundation::IsMissingId(player.SignatureMove.Id))
      compared.SignatureMoveLevel = player.SignatureMove.Level + 1;
    return compared;
  };
  PresentViewController(CreateComparePlayerViewController(
      _services, {.Player = describe(entry.Player),
                  .Opponent = describe(entry.Opponent),
                  .HasWon = entry.Victory,
                  .Score = {{entry.PlayerTeamScore, entry.OpponentTeamScore}},
                  .HasTournamentCap = entry.IsTournament()}));
}

// Cards as they were played; of strings the player can buy more.
void MatchLogViewController::CardClicked(const metagame::PlayerItemInfo& card) {
  const metagame::ItemConfig& config = _services->Configs->ItemsConfig->GetItemConfig(card.ItemId);
  if (config.MetagameInfo.Type == metagame::ItemType::STRING)
    PresentViewController(CreateConsumableInfoViewController(
        _services, _wallet, {.ItemId = card.ItemId, .Location = "PlayerProfile"}));
  else
    PresentViewController(CreateCardInfoViewController(CardOf(_services, card), config.GetDisplayMaxLevel()));
}

std::shared_ptr<MatchLogViewController> CreateMatchLogViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<MatchLogViewController>(services, std::move(wallet));
}

}  // namespace ui

#include "ui/screens/match_log/match_log.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/values/string_extensions.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/club_parser.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/i_social_share.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_cache.h"
#include "metagame/social/metagame_friends_client.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/energy_drink_info.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/compare_player_popup.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/profile/profile_hub.h"

namespace ui {

using metagame::BattleLogEntry;

// Bots can't answer a friend request. The device only remembers the matches after which the player sent one
// to a bot.
static constexpr std::string_view kBotFriendInvites = "bot_friend_invites";

static bool HasInvitedBot(const std::string& matchId) {
  const std::string saved = core::Preferences::GetText(kBotFriendInvites);
  const auto matches = core::Split(saved, ',');
  return std::ranges::find(matches, matchId) != matches.end();
}

static void AddBotFriendInvite(const std::string& matchId) {
  constexpr size_t most = 20;
  const std::string saved = core::Preferences::GetText(kBotFriendInvites);
  std::vector<std::string_view> matches = core::Split(saved, ',');
  if (saved.empty()) matches.clear();
  matches.push_back(matchId);
  core::Preferences::SetText(kBotFriendInvites,
                             core::Join(std::span(matches).last(std::min(matches.size(), most)), ","));
  core::Preferences::Save();
}

MatchLogViewController::MatchLogViewController(const Services& services,
                                               std::shared_ptr<IWalletViewController> wallet)
    : TabBarItemViewController(MatchLogView::Create()), _services(services), _wallet(std::move(wallet)) {
  MatchLogView& view = TView();
  view.RetryClicked.Add<&MatchLogViewController::Load>(this);
  view.ReplayClicked.Add<&MatchLogViewController::ReplayClicked>(this);
  view.ShareClicked.Add<&MatchLogViewController::ShareClicked>(this);
  view.CompareClicked.Add<&MatchLogViewController::CompareClicked>(this);
  view.OpponentClicked.Add<&MatchLogViewController::OpponentClicked>(this);
  view.CardClicked.Add<&MatchLogViewController::CardClicked>(this);
  view.DrinkClicked.Add<&MatchLogViewController::DrinkClicked>(this);
}

void MatchLogViewController::Present() {
  if (!std::exchange(_loaded, true)) Load();
}

void MatchLogViewController::Load() {
  TView().ShowLoading();
  metagame::MetagameBattleLogClient(_services->ClientQueue, _services->Caches->BattleLogCache)
      .GetBattleLogs(_closed.Token())
      .Then(this, [this](const core::Task<std::vector<BattleLogEntry>>& history) {
        if (history.HasFailed()) return TView().ShowConnectionError();
        _loaded = history.HasSucceeded();
        if (!_loaded) return;
        TView().Setup(_services, history.Get());
        TView().TransitionEnter();
      });
}

// The replay takes the whole screen, and leads home afterwards. If it can't be loaded, the player returns
// here.
void MatchLogViewController::ReplayClicked(const BattleLogEntry& entry) {
  const auto requests = _services->ExternalRequestHandler->ReplayRequestHandler;
  const std::string url = entry.MatchReplayUrl, player = _services->Caches->PlayerCache->PublicId();
  RootViewController->SelfDismiss();
  const auto comeBack = [services = _services] {
    if (const auto home = services ? services->Wireframe->CurrentNonLoadingViewController() : nullptr)
      home->PresentOnTop(CreateProfilePopupHubViewController(services, ProfileTab::Matches));
  };
  requests->RequestReplay(url, player, comeBack, metagame::PostReplayScreen::MainMenu);
}

void MatchLogViewController::ShareClicked(const BattleLogEntry& entry) {
  _services->SocialShare->ShareReplay(entry.MatchReplayUrl);
}

static ComparedPlayer DescribeSide(const Services& services, const metagame::BattleLogPlayer& player) {
  match::PlayerGameplayProfile profile{
      .Name = player.Name,
      .EquippedItems = ItemsOfBattleLogDeck(player.Deck),
      .SignatureMove = {foundation::IsMissingId(player.SignatureMove.Id) ? "" : player.SignatureMove.Id,
                        player.SignatureMove.Level},
      .VIPTier = player.VipTier};
  std::vector<match::EndMatchConsumedBoosters> boosters;
  for (const metagame::BattleLogBooster& booster : player.Boosters)
    boosters.push_back({booster.Id, booster.AmountAvailable, booster.AmountConsumed});
  return DescribePlayer(services, profile, boosters, player.Trophies);
}

// Opponents played by the machine have no id: the back end finds them by the match.
static ProfileOptions ProfileOfOpponent(const BattleLogEntry& entry) {
  return {.PlayerId = foundation::IsMissingId(entry.Opponent.Id) ? std::string(foundation::kEmptyUuid)
                                                                 : entry.Opponent.Id,
          .Match = {entry.Player.Id, entry.MatchId, entry.CreatedAt}};
}

void MatchLogViewController::CompareClicked(const BattleLogEntry& entry) {
  PlayerComparison comparison{.Player = DescribeSide(_services, entry.Player),
                              .Opponent = DescribeSide(_services, entry.Opponent),
                              .HasWon = entry.Victory,
                              .Score = {{entry.PlayerTeamScore, entry.OpponentTeamScore}},
                              .HasTournamentCap = entry.IsTournament()};
  if (entry.IsBossMode) comparison.Player.Trophies = comparison.Opponent.Trophies = std::nullopt;
  comparison.Player.PictureUrl = _services->Caches->PlayerCache->ProviderUserPicUrl();
  const auto popup = CreateComparePlayerViewController(_services, comparison);
  RootViewController->PresentViewController(popup);
  if (entry.IsBossMode) return;  // giants have no profile
  // The log has no picture of the opponent, so it is taken from their profile.
  const ProfileOptions asked = ProfileOfOpponent(entry);
  CreateProfileClient(_services)
      .GetPlayerProfile(asked.PlayerId, asked.Match)
      .Then(&popup->TView(), [services = _services, view = &popup->TView(),
                              opponent = comparison.Opponent](const auto& profile) mutable {
        if (!profile.HasSucceeded()) return;
        opponent.PictureUrl = profile.Get().ProviderUserPicURL;
        view->ShowOpponentsPicture(services, opponent);
      });
}

void MatchLogViewController::OpponentClicked(const BattleLogEntry& entry, const core::Transform& name) {
  std::vector<TooltipView::Choice> choices{
      {"match_history_see_profile", [this, entry] { OpenProfile(entry); }}};
  if (ShouldDisplayAddFriend(entry))
    choices.push_back({"match_history_add_friend", [this, entry] {
                         if (foundation::IsMissingId(entry.Opponent.Id)) return AddBot(entry.MatchId);
                         AddFriend(entry).Forget();
                       }});
  if (ShouldDisplayInviteToClub(entry))
    choices.push_back(
        {"match_history_invite_to_club", [this, id = entry.Opponent.Id] { InviteToClub(id).Forget(); }});
  if (choices.size() == 1)
    OpenProfile(entry);
  else
    TView().OpenTooltip(name, choices);
}

void MatchLogViewController::OpenProfile(const BattleLogEntry& entry) {
  RootViewController->PresentViewController(
      CreateProfilePopupHubViewController(_services, ProfileOfOpponent(entry)));
}

bool MatchLogViewController::ShouldDisplayAddFriend(const BattleLogEntry& entry) const {
  const std::string& id = entry.Opponent.Id;
  if (foundation::IsMissingId(id)) return !HasInvitedBot(entry.MatchId);
  const metagame::MetagameFriendsCache& friends = *_services->Caches->FriendsCache;
  return !friends.IsFriend(id) && !friends.HasSendRequest(id);
}

bool MatchLogViewController::ShouldDisplayInviteToClub(const BattleLogEntry& entry) const {
  const metagame::MetagameClubCache& club = *_services->Caches->ClubCache;
  return _services->Configuration->RemoteConfiguration().ClubInvitationConfiguration.Enabled &&
         club.IsClubOwner() && club.ClubSummary() &&
         club.ClubSummary()->MemberCount < _services->Configs->ClubsConfig->Capacity && !entry.Opponent.Club;
}

void MatchLogViewController::AddBot(const std::string& matchId) {
  AddBotFriendInvite(matchId);
  ShowToast(_services, "social_friend_request_sent");
}

core::Task<> MatchLogViewController::AddFriend(BattleLogEntry entry) {
  const char* said = "social_friend_request_sent";
  try {
    co_await _services->Clients->Friends->CreateFriendRequest(entry.Opponent.Id);
    _services->Analytics->FriendRequestSentThroughMatchLog(entry.Opponent.Id, entry.Opponent.Name,
                                                           entry.Opponent.Trophies, entry.PlayerTeamScore,
                                                           entry.OpponentTeamScore, entry.Player.TourId);
  } catch (const net::MetagameClientResponseException& error) {
    said = metagame::MetagameFriendsClient::ErrorTextKey(error);
  }
  ShowToast(_services, said);
}

core::Task<> MatchLogViewController::InviteToClub(std::string playerId) {
  std::string said = "club_invite_sent";
  try {
    co_await _services->Clients->Club->InvitePlayer(playerId);
  } catch (const net::MetagameClientResponseException& error) {
    said = metagame::ClubsErrorCodeParser::InviteCodeToLocalizationKey(error.Code());
  }
  ShowToast(_services, said);
}

// Shows a card as it was played. For strings, the player can buy more.
void MatchLogViewController::CardClicked(const metagame::PlayerItemInfo& card) {
  const metagame::ItemConfig& config = _services->Configs->ItemsConfig->GetItemConfig(card.ItemId);
  if (config.MetagameInfo.Type == metagame::ItemType::STRING)
    RootViewController->PresentViewController(CreateConsumableInfoViewController(
        _services, _wallet, {.ItemId = card.ItemId, .Location = "PlayerProfile"}));
  else
    RootViewController->PresentViewController(
        CreateCardInfoViewController(_services, MakeCardInfo(_services, card), config));
}

void MatchLogViewController::DrinkClicked() {
  ShowEnergyDrinkInfo(*RootViewController, _services, _wallet, "PlayerProfile");
}

std::shared_ptr<MatchLogViewController> CreateMatchLogViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<MatchLogViewController>(services, std::move(wallet));
}

}  // namespace ui

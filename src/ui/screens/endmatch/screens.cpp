#include "engine/core/scene.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "presentation/endmatch/end_match_camera.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_bubble.h"
#include "presentation/hud/expressions/expression_handler.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view.h"
#include "presentation/hud/expressions/speech_bubble.h"
#include "presentation/hud/gameplay_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/tournament/sample_tournaments.h"

namespace ui {

namespace {

using match::EndMatchPlayerResult;

constexpr const char *kOpponentsCharacter = "a1127ba0-4f79-4043-a161-1a28bedfd336",
                     *kGiantsCharacter = "769722e0-5795-4a8e-8ae3-0ef6a259a185";

// Describes a sample match. If a real match is in the background, hides its controls.
EndedMatch DescribeMatch(const Services& services) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  EndedMatch ended{.TourId = "Tour2"};
  ended.Player.Id = 1;
  ended.Player.PlayerId = caches.PlayerCache->PublicId();
  ended.Player.Name = "Maya";
  ended.Player.EquippedSkin = "Maya";
  ended.Player.EquippedItems = caches.PlayerInventoryCache->ActiveDeck().EquippedItems();
  ended.Player.EquippedPlayerTitle = caches.PlayerTitlesCache->EquippedTitle();
  ended.Player.Trophies = 188;
  ended.Player.Club = match::ClubNameAndBadge{"Wandering Smashers", "badge-5-2", ""};
  ended.Opponent.Id = 2;
  ended.Opponent.PlayerId = "tarek";
  ended.Opponent.Trophies = 207;
  ended.Opponent.Name = "MOHAMMAD";
  ended.Opponent.EquippedSkin = "Tarek";
  ended.Opponent.EquippedPlayerTitle = ended.Player.EquippedPlayerTitle;
  ended.Opponent.EquippedItems = {{.Id = kOpponentsCharacter, .Type = match::ItemType::CHARACTER}};
  ended.Camera = core::Scene::FindFirst<presentation::EndMatchCamera>();
  if (auto* hud = core::Scene::FindFirst<presentation::GameplayView>()) hud->SetActiveStateTo(false);
  if (auto* chat = core::Scene::FindFirst<presentation::GameplayEmojiPanelView>())
    chat->SetActiveStateTo(false);
  return ended;
}

// A match on a tour, after which the player is offered a video.
struct OnTour final : EndMatchViewController {
  using EndMatchViewController::EndMatchViewController;
  bool AdsEnabled() const override { return false; }  // or another video might be offered at random
  Tracks AnimationTracks() const override {
    Tracks tracks = EndMatchViewController::AnimationTracks();
    tracks.emplace_back(HasWon() ? DuplicateRewardAdsButton : RecoveryFeeAdsButton);
    return tracks;
  }
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override {
    EndMatchViewController::SetupResultsView(player, opponent, bag);
    TView().SetupEndMatchAdButtons(
        Localizer::Localize(HasWon() ? "end_match_ad_button_winner" : "end_match_ad_button_loser"), 400);
  }
};

template <class Kind>
struct OpponentGaveUp final : Kind {
  using Kind::Kind;
  using typename Kind::Result;
  bool AdsEnabled() const override { return false; }
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override {
    Result gone = opponent;
    gone.Forfeited = true;
    Kind::SetupResultsView(player, gone, bag);
    using presentation::EmojiBubble, presentation::SpeechBubble;
    this->TView().SetupExpressionHandler(
        gone.PlayerId,
        std::make_shared<presentation::ExpressionHandler>(nullptr, nullptr, EmojiBubble::Create(),
                                                          SpeechBubble::Create(), /*isMuted=*/false),
        false);
  }
};

struct WithCoinsPiggyBank final : EndMatchViewController {
  using EndMatchViewController::EndMatchViewController;
  Tracks AnimationTracks() const override {
    Tracks tracks = EndMatchViewController::AnimationTracks();
    tracks.emplace_back(CoinsPiggyBankAnimation);
    return tracks;
  }
  void SetupResultsView(const Result& player, const Result& opponent, const EndMatchBag& bag) override {
    EndMatchViewController::SetupResultsView(player, opponent, bag);
    EndMatchCoinsPiggyBankView::Create(TView().Track(CoinsPiggyBankAnimation), 2340, 120);
    TView().EnableCurrencySavingAnimation();
  }
};

// The opponent has just asked for a rematch.
struct OfFriends final : FriendsEndMatchViewController {
  using FriendsEndMatchViewController::FriendsEndMatchViewController;
  void Present() override {
    FriendsEndMatchViewController::Present();
    TView().ShowMessageBalloon(true, Localizer::Localize("end_match_rematch_request"));
  }
};

template <class Controller, bool IsWon, int32_t Coins = 400>
ViewController::Pointer MakeEndMatch(const Services& services) {
  EndedMatch match = DescribeMatch(services);
  if (std::derived_from<Controller, TournamentEndMatchViewController>)
    EnterTournament(services, {.Hour = SampleTournament::FinalStarts, .Look = "ClayTournamentAssets"});
  if constexpr (std::same_as<Controller, BossModeEndMatchViewController>) {
    match.Opponent.Name = Localizer::Localize("character_bruno_name").Text;
    match.Opponent.EquippedSkin.clear();
    match.Opponent.Club = match::ClubNameAndBadge();
    match.Opponent.EquippedPlayerTitle = {};
    match.Opponent.EquippedItems.front().Id = kGiantsCharacter;
  }
  EndMatchPlayerResult player{.PublicId = match.Player.PlayerId, .PlayerName = match.Player.Name, .Score = 3};
  EndMatchPlayerResult opponent{
      .PublicId = match.Opponent.PlayerId, .PlayerName = match.Opponent.Name, .Score = 5};
  player.LeaguePoints = 12;
  player.SlamPointsDelta = 30;
  if (IsWon) {
    std::swap(player.Score, opponent.Score);
    player.Prize.BagType = "silver";
    player.Prize.TourId = match.TourId;
    player.HasWinStreak = true;
  }
  (IsWon ? player : opponent).SoftCurrencyDelta = Coins;
  player.TrophiesDelta = IsWon ? 30 : -26;
  opponent.TrophiesDelta = -player.TrophiesDelta;
  player.Trophies = match.Player.Trophies + player.TrophiesDelta;
  opponent.Trophies = match.Opponent.Trophies + opponent.TrophiesDelta;
  const auto screen = core::Make<Controller>(services, std::move(match));
  screen->SetupActions(nullptr, nullptr);
  static_cast<match::IEndMatchController&>(*screen).SetupResults(
      {{player.PublicId, player}, {opponent.PublicId, opponent}});
  if (std::same_as<Controller, BossModeEndMatchViewController>) return screen;  // no chat with giants
  auto& chat = presentation::GameplayEmojiPanelView::Create();
  chat.SetContent({}, {}, {}, {}, nullptr, /*isMute=*/false, nullptr);
  chat.DisplayEmojiPanelView();
  screen->TView().SetupChat(chat);
  screen->TView().Own(
      screen->TView().Ending.Add([chat = core::Ref<presentation::GameplayEmojiPanelView>(&chat)] {
        if (chat) chat->Destroy();
      }));
  return screen;
}

// The match fills the champion badge.
ViewController::Pointer MakeWithChampionBadge(const Services& services) {
  services->Caches->ChampionBadgeCache->UpdateCache(
      json::Object({{"championBadge", json::Parse(R"({"hardCurrency": 180, "level": 3, "tourID": "Tour2",
          "refuseCount": 0, "usedLastChance": false, "expiresAt": "1970-01-01T00:00:00Z"})")}}));
  services->Caches->TutorialCache->SetTutorialStep(
      metagame::TutorialExtensions::GetTutorialId(metagame::Tutorials::ChampionBadgeTutorial), 1);
  return MakeEndMatch<EndMatchViewController, true>(services);
}

constexpr float kSeconds = 8;  // until the celebration is over

constexpr ListedScreen kScreens[] = {
    {"EndMatchView", MakeEndMatch<OnTour, true>, kSeconds},
    {"EndMatchViewLost", MakeEndMatch<OnTour, false>, kSeconds},
    {"EndMatchGaveUp", MakeEndMatch<OpponentGaveUp<EndMatchViewController>, true>, 4.1f},
    {"EndMatchChampionBadgeView", MakeWithChampionBadge, 5.4f},
    {"EndMatchCoinsPiggyBankView", MakeEndMatch<WithCoinsPiggyBank, true>, 5.4f},
    {"TournamentEndMatchView", MakeEndMatch<OpponentGaveUp<TournamentEndMatchViewController>, true, 0>,
     kSeconds},
    {"ClubSlamEndMatchView", MakeEndMatch<ClubSlamEndMatchViewController, true, 100>, kSeconds},
    {"EndReplayMatchView", MakeEndMatch<EndReplayMatchViewController, false>, kSeconds},
    {"FriendsEndMatchView", MakeEndMatch<OfFriends, true>, kSeconds},
    {"BossModeEndMatchView", MakeEndMatch<BossModeEndMatchViewController, true, 0>, kSeconds},
};

}  // namespace

constinit const ScreenFolder EndMatchScreens{"endmatch", kScreens, true};

}  // namespace ui

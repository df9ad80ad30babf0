#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "engine/core/vector.h"

namespace match {
struct BallScoreComponent;
struct EndMatchPlayerResult;
struct FootballMatchFinishedParameters;
struct PlayerGameplayProfile;
struct ScoreVariables;
class NewRudaraBallTrajectory;
}  // namespace match

namespace metagame {
enum class ItemRarity : int32_t;
struct BagItemPrize;
struct PlayerItemInfo;
struct RewardBase;
}  // namespace metagame

// Groups of parameters for the methods of RudaraAnalytics. Their references and string views need to stay
// valid only during the call.
namespace analytics {

using TextMap = core::OrderedMap<std::string, std::string>;
using TaskTimes = core::OrderedMap<std::string, core::DateTime>;
using Pings = core::OrderedMap<std::string, double>;     // milliseconds by region
using Amounts = core::OrderedMap<std::string, int64_t>;  // by id
using Rewards = std::vector<std::shared_ptr<metagame::RewardBase>>;

// The name of an enumerator, as events report it. Can also be made from any string.
class EnumName : public std::string_view {
 public:
  template <core::NamedEnum E>
  EnumName(E value) : std::string_view(core::Name(value)) {}
  template <std::convertible_to<std::string_view> Text>
  EnumName(const Text& name) : std::string_view(name) {}
};

// ---- Matches

struct FinishedMatch {
  const match::PlayerGameplayProfile &Player, &Opponent;
  const match::EndMatchPlayerResult &PlayerResult, &OpponentResult;
  const match::FootballMatchFinishedParameters* Football = nullptr;  // null: the goals are unknown
  std::string_view PointWinners, SignatureMoveStates;                // JSON, by rally
};

struct Stroke {
  const match::ScoreVariables& ScoreVariables;
  const match::BallScoreComponent& BallScore;
  const match::NewRudaraBallTrajectory& Trajectory;
  float SwipeNormalizedSpeed = 0, SwipeLength = 0;
  core::Vector3 SwipeDirection, TargetPosition, LandPosition, OpponentPosition, PlayerPosition;
  bool LandsInbounds = false;
  int32_t PlayerPoints = 0, OpponentPoints = 0;
};

struct TutorialStroke {
  const match::ScoreVariables& ScoreVariables;
  const match::NewRudaraBallTrajectory& Trajectory;
  bool IsServe = false, LandsInbounds = false;
  core::Vector3 OpponentPosition, PlayerPosition;
  int32_t PlayerPoints = 0, OpponentPoints = 0;
  float Sensitivity = 0, SwipeAngle = 0, SwipeDuration = 0;
};

struct TrainingBall {
  float Speed = 0, SpeedOut = 0, Distance = 0, Height = 0, RelativeHeight = 0;
  core::Vector3 PlayerPosition, LandingPosition;
  bool LandedInbounds = false;
  int32_t Points = 0;
};

// The balls of one step or round of the practice.
struct PracticeStatistics {
  int32_t BallsHit = 0, InCourtMisses = 0, SideCourtMisses = 0, OutCourtMisses = 0, SwipeMisses = 0;
  float NormalizedSwipeSpeed = 0;
  int32_t TotalStrokes = 0;
};

// What a power-up did to an attribute.
struct AffectedStat {
  std::string_view StatName;
  float StatBefore = 0, StatDelta = 0;
  float StatAfter() const { return StatBefore + StatDelta; }
};

struct MinigameEntry {
  std::string_view MinigameType;
  EnumName EntryType = "Undefined";
  std::string_view Sku;
  int32_t Gems = 0, Coins = 0;
  std::string_view MatchId, EventId;
  int32_t MatchCount = 0;
};

// One bullseye match: `Regular` is about the balls before the first continue, `Continues` about those of each
// continue. A continue's score includes the earlier balls.
struct BullseyeChallenge {
  struct Progress {
    int32_t Score = 0, BallsUsed = 0, Gems = 0;
  };
  std::string_view MatchId, EventId, EntryType;
  int32_t MatchCount = 0, PremiumRounds = 0, ContinueCount = 0;
  Progress Regular;
  std::vector<Progress> Continues;
};

struct BossModeMatchStartedData {
  std::vector<std::string> Variants;
  std::string InstanceId;
  int32_t Stage = 0;
  bool IsReplayingLastStage = false;
  std::string MatchId;
};

struct BossModeMatchFinishedData {
  std::vector<std::string> Variants;
  std::string InstanceId;
  int32_t Stage = 0;
  std::string MatchId;
  bool IsForfeit = false;
  bool AppWasKilled = false;  // the program was killed during the match; reported at the next start
  std::vector<int32_t> GiantTargetHits;
  json::Value PlayerStatsModifiers, BossStatsModifiers;  // by attribute; null when unknown
  std::string BossSignatureMoveId;
  int32_t BossSignatureMoveLevel = 0;
  json::Value PlayerStats, BossInitialStats;  // by attribute; null when unknown
};

// Builds the parameters of the events BossModeMatchStarted and BossModeMatchFinished, also for the back end.
struct BossModeMatchAnalyticsParameters {
  static json::Value Started(const BossModeMatchStartedData& match);
  static json::Value Finished(const BossModeMatchFinishedData& match);
};

// ---- Start-up and accounts

struct AssetBundleDownload {
  std::string_view Name, Url;
  int32_t StatusCode = 0;
  uint64_t DownloadedBytes = 0;
  float Progress = 0;  // 0 to 1
  double Milliseconds = 0;
  bool IsBackground = false, IsEssential = false;
  EnumName LoadIntent = "Undefined";
};

struct StartupMethod {
  std::string_view SessionId, ClassName, MethodName;
  bool IsRestarting = false;
  std::optional<int64_t> StartingAtMilliseconds;
};

// An account that the player could recover. Its token must not get into events.
struct RecoveryAccount {
  std::string_view PublicId, Name;
  int32_t Trophies = 0;
};

ENUM(AccountDeleteEventSteps, int32_t, DeleteAccountButtonClickedOnProfilePage,
     DeleteAccountFirstConfirmationPopUpShown, DeleteAccountFirstConfirmationButtonClicked,
     DeleteAccountFirstConfirmationPopUpClosed, DeleteAccountSecondPopUpShown,
     DeleteAccountSecondConfirmationButtonClicked, DeleteAccountSecondConfirmationPopUpClosed)

// ---- Bags, offers and cards

struct OpenedBag {
  std::string_view TourId;
  int32_t Gems = 0, Coins = 0;
  const std::vector<metagame::BagItemPrize>&Cards, &NewCards;  // all of them, and those new to the player
};

// A bag that is opened early for gems.
struct BagToOpenNow {
  std::string_view BagType, Tour;
  int64_t SecondsRemaining = 0, InitialSeconds = 0;
  int32_t Gems = 0;
  bool IsAnyOtherBagBeingOpened = false;
};

// An offer of coins to a player who has just lost twice.
struct DoubleDefeatOffer {
  std::string_view Tour;
  int32_t EntryFee = 0, Coins = 0, Price = 0;
};

// An offer of several packs, for events about its button and its popup.
struct OfferSummary {
  std::string_view Id, TemplateId, Name;
  EnumName ContentType = "Default", Kind = "RollingOffer";
  int32_t PurchaseLimit = 0, PurchaseNumber = 0;
  int64_t SecondsRemaining = 0;
  const json::Value* Segmentation = nullptr;  // null: none
};

struct PurchaseExtraParams {
  std::string_view PurchaseSource, PackId, PackType, ImpressionKind;
};

struct ProPassPopup {
  bool IsRevamped = false, IsResized = false, IsWeeklyPurchase = false;
};

struct DeckCopy {
  const std::vector<metagame::PlayerItemInfo>&PlayerItems, &ItemsToCopy;
  std::string_view PlayerSkin, OpponentSkin, OpponentId;
  int32_t ToIndex = 0;
  bool IsSuccessful = false;
};

// One visit to the recommended decks.
struct DeckRecommendationAnalyticsContext {
  std::string SessionId, Source, CharacterId;
};

struct DeckRecommendationApplyDetails {
  DeckRecommendationAnalyticsContext Context;
  int32_t PowerBefore = 0, RecommendedPower = 0, PowerAfter = 0, MissingUpgrades = 0;
  bool ConfirmedWithoutUpgrades = false;
  double SecondsSinceOpen = 0;
  int32_t TabsSeen = 0;
};

struct DeckRecommendationTabStats {
  std::string Tab;
  int32_t TabIndex = 0, Power = 0;
  bool IsCurrentDeck = false;
  int32_t MissingUpgrades = 0, MissingUpgradeCoins = 0;
};

struct DeckRecommendationVisit {
  std::vector<std::string> TabsSeen;
  std::string LastTab;                    // empty: none was seen
  std::optional<std::string> AppliedTab;  // nullopt: none was applied
  double Seconds = 0;
  int32_t Upgrades = 0, CardTaps = 0;
};

// ---- Clubs and friends

struct ClubSearch {
  std::string_view Input, Language, ClubType;
  bool OnlyFriendsClubs = false;
  int32_t ResultCount = 0;
};

// A club's place after a cycle of its league.
struct ClubLeagueStanding {
  std::string_view ClubId, Division, PreviousDivision;
  int32_t Rank = 0;
  int64_t Earnings = 0;
  bool IsInLeague = false, Promoted = false, Demoted = false;
};

struct FriendMatchInvitation {
  std::string_view SenderId;
  bool IsFacebookFriend = false;
  std::string_view MatchId, TourId;
  int32_t LevelCap = 0;
  bool AllowAllStrings = false;
};

// ---- Progression and events

struct ChampionBadge {
  int32_t Level = 0;
  std::string_view ABTestGroup, TourId;
};

// A wheel of prizes that turns once a day, or for a price.
struct Wheel {
  std::string_view SeasonId, WheelId, SegmentId;
  bool IsFree = false, IsAfterMatch = false;  // IsAfterMatch: the player comes from a match
  EnumName Currency = "Unspecified";          // "Soft", "Hard", "Cash"
  std::string_view Sku, SkuPrice;             // as the store writes it
  double Price = 0;
  int32_t JackpotSlots = 0;
};

struct WheelPrize {
  std::string_view Id;
  int32_t Quantity = 0;
  std::string_view Category;
};

ENUM(WildcardCapNudgeOrigin, int32_t, Ceremony, Lineup, Champions)
ENUM(WildcardCapNudgeSkipReason, int32_t, UnsupportedRarity, WildcardsSpent)
ENUM(WildcardCapTutorialAbandonReason, int32_t, LeftTab, ClosedGrid, ClosedCardInfo, WrongCard, TrayHidden,
     CellMissing)

// A reminder of wildcards that will soon reach their limit.
struct WildcardCapNudge {
  metagame::ItemRarity Rarity{};
  WildcardCapNudgeOrigin Origin = WildcardCapNudgeOrigin::Ceremony;
  std::string_view RunId;
};

struct WelcomeBackGifts {
  std::string_view ChampionId;
  int32_t ChampionQuantity = 0;
  bool IsChampionUpgrade = false;
  std::string_view WildcardId;
  int32_t WildcardQuantity = 0;
  std::span<const metagame::BagItemPrize> Rewards;
};

struct MainHubWidget {
  std::string_view Name;
  int64_t PlayerMaxTour = 0;
  std::string_view State, NotificationBadge;
  int64_t OrderRank = 0;
  std::string_view Text;
  float ProgressBar = 0;
};

}  // namespace analytics

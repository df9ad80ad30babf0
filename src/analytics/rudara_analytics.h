#pragma once

#include "analytics/analytics_memory.h"
#include "analytics/event_records.h"
#include "analytics/serve_fingerprint.h"
#include "engine/core/event.h"

namespace catalog {
enum class ImpressionKind : int32_t;
class MessageRef;
}  // namespace catalog

namespace configuration {
class IRuntimeConfiguration;
}

namespace foundation {
class FacebookAnalytics;
class IClock;
}  // namespace foundation

namespace match {
enum class BoosterType : int32_t;
enum class Team : int32_t;
struct MatchData;
struct SavedStrokeInputComponent;
}  // namespace match

namespace metagame {
enum class ClubSlamCourt : int32_t;
enum class ProductKind : int32_t;
enum class QuestType : int32_t;
struct BoosterInfo;
struct DrawGachaPrizeResult;
struct GachaInstance;
struct IAPProduct;
struct MetagameBagPrize;
struct MinigameFinishedMatch;
struct MinigameInstance;
struct Offer;
struct PackReward;
struct PartyMatchInfo;
struct PlayerTournament;
struct PurchasePackData;
struct Quest;
struct Reward;
struct RewardBase;
struct TourConfig;
struct TowerOfFortuneCurrency;
struct TowerOfFortuneReward;
class TowerOfFortuneProvider;
struct Tournament;
struct TournamentBracket;
struct TournamentLeague;
struct TournamentPlayerEntry;
}  // namespace metagame

namespace net {
struct NetworkError;
}

namespace platform {
class IAnalytics;
class PlatformSingular;
}  // namespace platform

namespace analytics {

class AnalyticsLoadingState;
class DeviceAnalyticsInfo;
class SingularMilestoneTracker;
struct ClubSlamFacts;
struct PlayerCollection;
struct PlayerFacts;
struct PurchaseAnalyticsDTO;
struct SeasonFacts;
struct ShopFacts;

struct EventInfo {
  std::string Name;             // for events with a schema: the full name, with its package
  json::Value Parameters;       // an object
  bool HasLongNumbers = false;  // true: whole numbers in Parameters have 64 bits; false: 32 bits
};

struct AnalyticsServices {
  std::shared_ptr<platform::IAnalytics> Module;  // null: nothing is reported, and the rest isn't needed
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const foundation::IClock> Clock;
  std::function<PlayerFacts()> Player;  // null without an account
  // The following may be null. The first four return long lists that only a few events need, see
  // player_collection.h.
  std::function<PlayerCollection()> Collection;
  std::function<ShopFacts()> Shop;
  std::function<SeasonFacts()> Season;
  std::function<ClubSlamFacts()> ClubSlam;
  std::shared_ptr<AnalyticsLoadingState> LoadingState;
  std::shared_ptr<const DeviceAnalyticsInfo> Device;
  std::shared_ptr<foundation::FacebookAnalytics> Facebook;  // is told about purchases
};

// The object through which the game reports what players do and how well it runs:
//
//   analytics->ClubMemberPromoted(clubId, playerId);
//
// Its methods cost nothing if nothing is reported, and their errors never reach the callers. Main thread
// only.
class RudaraAnalytics final : public core::Object {
 public:
  explicit RudaraAnalytics(AnalyticsServices services = {});
  ~RudaraAnalytics() override;

  // `singular` tells advertisers about the progress of players who came through their ads. If it is null,
  // nothing is sent to advertisers.
  void SetSingular(std::shared_ptr<platform::PlatformSingular> singular) { _singular = std::move(singular); }

  // Raised for each event that is reported, with parameters as typed JSON values.
  static inline core::Event<const EventInfo&> OnEventSubmit;

  bool AllowAnalyticsObservabilityLogs = false;  // every event gets its line in the log

  // During a match, events are recorded and sent later, so that they don't slow down frames. Events with a
  // schema are sent at once.
  void StartRecording() { _isRecording = true; }
  void StopRecording() { _isRecording = false; }
  void SendRecordedEvents();  // call after StopRecording

  // One method for each event. Each file's methods are defined in the .cpp beside it.
#include "analytics/events/ab_tests.inc"
#include "analytics/events/accounts.inc"
#include "analytics/events/attribution.inc"
#include "analytics/events/bags.inc"
#include "analytics/events/club_slam.inc"
#include "analytics/events/clubs.inc"
#include "analytics/events/decks.inc"
#include "analytics/events/device.inc"
#include "analytics/events/friends.inc"
#include "analytics/events/gameplay.inc"
#include "analytics/events/loading.inc"
#include "analytics/events/matches.inc"
#include "analytics/events/matchmaking.inc"
#include "analytics/events/minigames.inc"
#include "analytics/events/navigation.inc"
#include "analytics/events/offers.inc"
#include "analytics/events/popups.inc"
#include "analytics/events/progression.inc"
#include "analytics/events/replays.inc"
#include "analytics/events/special_modes.inc"
#include "analytics/events/store.inc"
#include "analytics/events/strings.inc"
#include "analytics/events/tournaments.inc"
#include "analytics/events/tutorial.inc"
#include "analytics/events/videos.inc"

 private:
  // `parameters` is a function that is only called if the event is wanted. It may have a parameter of type
  // `const PlayerFacts&`.
  template <class Build>
  void Log(std::string_view event, const Build& parameters, bool forceLog = false);
  void Log(std::string_view event);
  template <class Build>
  void Send(const Build& message);

  using BuildParameters = json::Value (*)(const void* build, const RudaraAnalytics& self);
  void LogBuilt(std::string_view event, BuildParameters build, const void* parameters, bool forceLog);
  void LogEvent(EventInfo event, bool forceLog = false);
  void SendEvent(catalog::MessageRef message);
  void SendAttributionEvent(std::string_view name);
  void LogWithPlayerId(std::string_view event);  // the player's id is its only parameter

  void StartMemory(int32_t tourNumber, std::string_view matchType, std::string_view matchId,
                   std::string_view region, std::string_view playerGameId, std::string_view opponentPublicId);
  json::Value StoredText(std::string_view name) const;  // from _stringMemory
  std::string Region(const PlayerFacts& player) const;  // where the match is played
  void StartTimer(std::string_view timestamp);
  int64_t MillisecondsSince(std::string_view timestamp) const;  // 0: the timer isn't running
  float SecondsSince(std::string_view timestamp) const;
  PlayerFacts Player() const;
  PlayerFacts PlayerOrNobody() const;  // for use outside of events, where errors would reach callers

  PlayerCollection Collection() const;
  ShopFacts Shop() const;
  SeasonFacts Season() const;
  SeasonFacts SeasonOrNone() const;  // for use outside of events
  ClubSlamFacts ClubSlam() const;

  // Matches.
  using ModeKeys = std::function<json::Value(const PlayerFacts&)>;
  json::Value MatchKeys(std::string_view matchId, const match::PlayerGameplayProfile& player,
                        const match::PlayerGameplayProfile& opponent, const PlayerFacts& facts) const;
  json::Value ResultKeys(const FinishedMatch& match, const PlayerFacts& player) const;
  void ReportResult(const FinishedMatch& match, bool isWinner, bool isForfeit, const ModeKeys& modeKeys);
  void SendGameplayStats(const match::PlayerGameplayProfile& player,
                         const match::PlayerGameplayProfile& opponent);
  void LogStroke(const Stroke& stroke, bool isService, bool isSecondService);
  void SendPowerUpStats(const match::EndMatchPlayerResult& result);
  void EvaluateMilestones();

  // Changes of what the player owns.
  // `awaited` is the part of `gained` that isn't in the player's collection yet.
  void SendCardVariation(std::string_view kind, std::string_view location,
                         std::span<const metagame::BagItemPrize> gained,
                         std::span<const metagame::BagItemPrize> awaited = {});
  void SendRewardVariation(std::string_view event, std::string_view location, std::string_view kind,
                           const std::string& gained);
  void SendOpenedBag(std::string_view event, std::string_view bagType, const OpenedBag& bag,
                     int32_t totalBagsOpened, const json::Value& more = {});
  // Passes the current player's id to `count`.
  int32_t CountBags(int32_t (*count)(std::string_view playerId)) const;

  void SendImpression(const metagame::PurchasePackData& pack, std::string_view location,
                      metagame::ProductKind productKind, catalog::ImpressionKind kind,
                      std::string_view impressionId, const metagame::Offer* offer = nullptr);
  json::Value OfferKeys(const metagame::Offer& offer, std::string_view location, catalog::ImpressionKind kind,
                        const PlayerFacts& player) const;
  void SendRevenue(const metagame::IAPProduct& product, float price, std::string_view transactionId);
  void SendPiggyBank(std::string_view event, std::string_view type, std::string_view location,
                     std::optional<std::pair<int32_t, int32_t>> percentageAndCost,
                     const json::Value& more = {});
  void SubscriptionUsePerk(std::string_view location, std::string_view perk,
                           const std::function<std::string()>& bonus);
  void SendQuests(metagame::QuestType type, const std::vector<metagame::Quest>& quests);
  void LogWheel(std::string_view event, int64_t cooldownTime, const Wheel& wheel, bool withPrice,
                const json::Value& more = {});
  json::Value TournamentMatchmakingKeys(const metagame::PlayerTournament& tournament, bool isTryAgain,
                                        const PlayerFacts& player) const;
  json::Value PartyMatchmakingKeys(const metagame::PartyMatchInfo& party, const PlayerFacts& player) const;
  json::Value ClubSlamKeys(const PlayerFacts& player) const;
  json::Value ClubSlamCourtKeys(metagame::ClubSlamCourt court) const;

  void LogDeviceMemoryLow();
  json::Value ConnectionKeys(const PlayerFacts& player) const;
  json::Value StrokeKeys(const PlayerFacts& player) const;
  json::Value MatchmakingKeys(int32_t tourNumber, const PlayerFacts& player) const;

  const AnalyticsServices _services;
  std::shared_ptr<platform::PlatformSingular> _singular;
  std::unique_ptr<SingularMilestoneTracker> _singularMilestones;  // null before the session starts
  bool _isRecording = false;
  std::vector<EventInfo> _recorded;

  AnalyticsMemory<int32_t> _intMemory;
  AnalyticsMemory<int64_t> _longMemory;
  AnalyticsMemory<float> _floatMemory;
  AnalyticsMemory<bool> _boolMemory;
  AnalyticsMemory<std::optional<std::string>> _stringMemory;
  std::vector<ServeStrokeInputAnalyticsDTO> _matchServeStrokeInputs;
};

}  // namespace analytics

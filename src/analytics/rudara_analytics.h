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
  std::string Name;        // of typed events the full one, with its package
  json::Value Parameters;  // an object
};

struct AnalyticsServices {
  std::shared_ptr<platform::IAnalytics> Module;  // null: nothing is reported, and the rest isn't needed
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const foundation::IClock> Clock;
  std::function<PlayerFacts()> Player;  // null without an account
  // May be null. What a few events list at length (player_collection.h):
  std::function<PlayerCollection()> Collection;
  std::function<ShopFacts()> Shop;
  std::function<SeasonFacts()> Season;
  std::function<ClubSlamFacts()> ClubSlam;
  std::shared_ptr<AnalyticsLoadingState> LoadingState;
  std::shared_ptr<const DeviceAnalyticsInfo> Device;
  std::shared_ptr<foundation::FacebookAnalytics> Facebook;  // hears of purchases
};

// The one object through which the game reports what players do and how it does itself:
//
//   analytics->ClubMemberPromoted(clubId, playerId);
//
// Operations cost nothing where nothing is reported, and no error of theirs reaches their callers. Main thread.
class RudaraAnalytics final : public core::Object {
 public:
  explicit RudaraAnalytics(AnalyticsServices services = {});
  ~RudaraAnalytics() override;

  // Who learns what players whom advertisements won are worth. Null: nobody.
  void SetSingular(std::shared_ptr<platform::PlatformSingular> singular) { _singular = std::move(singular); }

  // Everything that is reported, as it goes out. The parameters keep their kinds.
  static inline core::Event<const EventInfo&> OnEventSubmit;

  bool AllowAnalyticsObservabilityLogs = false;  // every event gets its line in the log

  // While a match is played its events are kept back, so that sending them costs no frame. Typed ones are not.
  void StartRecording() { _isRecording = true; }
  void StopRecording() { _isRecording = false; }
  void SendRecordedEvents();  // once recording has stopped

  // Matches: what later events of the match will carry, its start and its end.
  // What is remembered of the match that begins. An empty region keeps the last one.
  void SetMatchMemory(int32_t tourNumber, std::string_view matchId, std::string_view region,
                      std::string_view playerGameId, std::string_view opponentPublicId);
  void SetFriendMatchMemory(int32_t tourNumber, std::string_view matchId, std::string_view region,
                            std::string_view playerGameId, std::string_view opponentPublicId);
  void SetFriendMatchMemory(std::string_view tourId, int32_t tourNumber, std::string_view matchId,
                            std::string_view region, std::string_view playerGameId,
                            std::string_view opponentPublicId);
  void SetClubSlamMatchMemory(std::string_view matchId, std::string_view region,
                              std::string_view playerGameId, std::string_view opponentPublicId);
  void SetPartyMatchMemory(std::string_view matchId, std::string_view region, std::string_view playerGameId,
                           std::string_view opponentPublicId);
  void SetTournamentMatchMemory(std::string_view matchId, std::string_view region,
                                std::string_view playerGameId, std::string_view opponentPublicId,
                                bool isTryAgain);
  void SetBullseyeMatchMemory(std::string_view matchId, std::string_view region,
                              std::string_view playerGameId);
  void SetBossModeMatchMemory(std::string_view matchId, std::string_view region,
                              std::string_view playerGameId, std::string_view opponentPublicId);
  void SetLocalPlayerStaminaMemory(float initialStamina, float currentStamina);
  void SetOpponentStaminaMemory(float initialStamina, float currentStamina);
  void SetLocalPlayerSignatureMoveTriggerMemory(bool triggered);
  void SetOpponentSignatureMoveTriggerMemory(bool triggered);
  void SetOnboardMemory(int32_t stage);
  void SetOnboardingStartMemory();
  void SetPracticeMemory(int32_t elapsedTime, int32_t totalPoints, int32_t ballsWithPoints,
                         int32_t ballsWithoutPoints);
  void ResetPracticeMemory();
  void ResetMatchMemory();
  void MatchCancelled();
  void StartMatchEvent(int32_t tourNumber, std::string_view matchId,
                       const match::PlayerGameplayProfile& player,
                       const match::PlayerGameplayProfile& opponent);
  void StartFriendMatchEvent(std::string_view tourId, std::string_view matchId,
                             const match::PlayerGameplayProfile& player,
                             const match::PlayerGameplayProfile& opponent);
  void WonMatch(const FinishedMatch& match);
  void LostMatch(const FinishedMatch& match);
  void CurrencyReSyncEvent(const match::EndMatchPlayerResult& result, bool wonMatch);
  // A power-up used in a match; then one bought or given.
  void PowerUpVar(std::string_view boosterId, int32_t totalBefore, int32_t delta,
                  const AffectedStat& affectedStat, std::string_view source, int32_t playerScore,
                  int32_t opponentScore);
  void PowerUpVar(const metagame::BoosterInfo& booster, std::string_view source, std::string_view skuCode,
                  int32_t delta);

  // In matches.
  void HitBallEvent(const Stroke& stroke);
  void ServeBallEvent(const Stroke& stroke, int32_t serveCount);
  // Kept for the event that ends the match.
  void CaptureServeFingerprint(const ServeStrokeInputAnalyticsDTO& serve);
  void TapToMoveEvent(const core::Vector3& currentPosition, const core::Vector3& targetPosition,
                      std::span<const core::Vector3> opponentPositions);
  void PointHappenedEvent(match::Team winnerTeam, match::Team playerTeam, bool winnerPoint,
                          int32_t playerPoints, int32_t opponentPoints, int32_t ballScore,
                          int32_t rallyLength);
  void LateStrokeEvent(const match::SavedStrokeInputComponent& stroke, int32_t strokeTick,
                       int32_t missStrokeTick);
  void NoStrokeEvent(int32_t strokeTick, int32_t missStrokeTick);
  void PlayerStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t playerId,
                                std::string_view message);
  void BallStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t ownerId,
                              std::string_view message);
  void OpponentStatsViewedEvent(float holdDurationSeconds);
  void SetTimeScaleMonitoringResults(float expected, float min, float max);
  void UserMinimizedMatch();
  void UserReconnectedToMatch();
  void UserDisconnectedFromMatch();
  void SendEmoji(std::string_view location, std::string_view emojiName, int32_t playerScore,
                 int32_t opponentScore);
  void GameplayLatency(std::span<const int16_t> samples, int32_t periodMilliseconds);
  void HighLatencyIndicator(int16_t latency, int32_t player);
  void ReceivePositionWaitTime(std::span<const int32_t> milliseconds);
  void GameplayFramerate(std::span<const float> samples);
  void FramerateHistogram(std::string_view source, int32_t min, int32_t max, int32_t bucketSize,
                          std::string_view histogram);
  void MissedStroke(float fpsAverage, bool validTrajectory, bool isVolley);
  void ReportMoreThanTwoPlayersInMatch(const match::MatchData& match, int32_t playersCount);

  // Tours, matchmaking and leagues.
  void PressedPlayOnMainMenu();
  void PressedEnterTour(const metagame::TourConfig& tour);
  void PressedEnterTour(int32_t entryFee, int32_t tourNumber, int32_t trophiesGainIfWin);
  void EnteredMatchmaking(int32_t tourNumber);
  void FoundMatch(int32_t tourNumber, int32_t opponentTrophies, float maxTTL, bool againstBot,
                  int32_t matchQuality);
  void PressedCancelMatchmaking(int32_t tourNumber);
  void MinimizedMatchmaking(int32_t tourNumber);
  void EnteredMatchFromMatchmaking(int32_t tourNumber, std::string_view matchId, int32_t opponentTrophies,
                                   bool opponentIsBot, int32_t matchQuality, int32_t opponentElo,
                                   int32_t opponentSigma);
  void MatchmakingError(std::string_view error, int32_t tourNumber);
  void GameInitialized(int64_t startTime);
  void TourUnlocked(int32_t tourNumber, int32_t trophiesRequired, int32_t totalTrophies);
  void TourLocked(int32_t tourNumber, int32_t trophiesRequired, int32_t totalTrophies);
  void TourRelocked(std::string_view tour);
  void RelockedTourUnlocked(std::string_view tour);
  void ClickedRematch(std::string_view tourId, bool wonMatch, int32_t playerPoints, int32_t opponentPoints);
  void ClickedFindNewMatch(std::string_view tourId, bool wonMatch);
  void ShowLeagueStandingWithPrize(int32_t playersInLeague, std::string_view oldLeagueType,
                                   std::string_view oldLeagueId, bool advanced, std::string_view bagType);
  void ShowLeagueStandingWithoutPrize(int32_t playersInLeague, std::string_view oldLeagueType,
                                      std::string_view oldLeagueId, bool advanced);
  void RankingChangeAfterMatch(int32_t oldRanking, int32_t newRanking);
  // The attributes as JSON.
  void LogMatchmakingErrorAttributes(const json::Value& playerAttributes,
                                     const json::Value& opponentAttributes);
  void SendLeaguePopupTabClicked(std::string_view tabName);

  // Start-up and loading.
  // Times by name; "total_time", "loading_time", "pre_load_total_time" and "post_load_total_time" frame the others.
  static void TrackTaskStart(std::string_view taskName);
  static void TrackTaskFinish(std::string_view taskName);
  void LoadingFinished(bool isOnboarding, std::span<const int32_t> retryDelays);
  void ApplicationQuitDuringLoading();
  void ConfigTasksFinished(const TaskTimes& starts, const TaskTimes& finishes);
  void ShaderQualityWarmUp(std::string_view qualityLevel, int64_t elapsedMilliseconds);
  void ShaderVariantCollectionWarmUp(std::string_view qualityLevel, std::string_view shader,
                                     int64_t elapsedMilliseconds);
  void MatchmakingShaderWarmup(int64_t elapsedMilliseconds, int32_t variantCount, bool completed,
                               bool bundleSkipped, std::string_view matchType, std::string_view pass);
  void TutorialShaderWarmup(int64_t elapsedMilliseconds, int32_t variantCount, bool completed,
                            bool bundleSkipped, int32_t budgetMs);
  // How smoothly the device draws between start and stop, sent when the match is over.
  void StartMarker(const std::string& marker);
  void StopMarker(const std::string& marker);
  void SendTechnicalPerformanceTrackingData(const TextMap& additionalMetadata);
  void SendLiveopsModulesStartupComplete(const std::vector<std::string>& modules);
  void StartRemoteCharactersDownload(const std::vector<std::string>& bundleNames);
  void FinishRemoteCharactersDownload();
  void FailRemoteCharactersDownload(const std::vector<std::string>& bundleNames);
  void DownloadedBytesInBackgroundDuringGameplayTutorial(bool areDownloadsComplete, uint64_t bytes);
  void DownloadedBytesInBackgroundDuringWholeTutorial(bool areDownloadsComplete, uint64_t bytes);
  void UpdateLoadingState(bool isLoading);
  void RemoteConfigDownloaded();
  void OpenViewDuration(std::string_view source, float milliseconds);
  void FailedToLoadAssetBundle();
  void AssetBundleDownloaded(const AssetBundleDownload& download);
  void AssetBundleDownloadError(const AssetBundleDownload& download, std::string_view error);
  void ReclassifiedQualitySettings(int32_t initialQuality, int32_t newQuality);
  void SetSessionMetadata(const TextMap& metadata);
  void LogStartupLoadingEnded(std::string_view sessionId, bool isRestarting, int64_t endingAtMilliseconds);
  void LogStartupMethodStart(const StartupMethod& method);
  void LogStartupMethodEnd(const StartupMethod& method, std::optional<int64_t> endingAtMilliseconds,
                           int64_t duration);
  void DownloadLanguageTimeoutError(int32_t timeoutNumber, int64_t timeSpent);
  void DownloadLanguageUnexpectedError(int64_t timeSpent);

  // The device.
  void LogDeviceBattery(std::string_view context);
  void LogDeviceSettings();
  void LogGameplayStartDeviceMemory();
  void LogDeviceMemory(std::string_view context, std::string_view subcontext);

  // Connection, login and accounts.
  void MetagameRequestSuccessDuration(std::string_view route, float seconds);
  void MetagameRequestFailureDuration(std::string_view route, float seconds, const json::Value& metadata);
  void AttemptToConnectToMetagame();
  void ConnectedToMetagame();
  void ReconnectedToMetagame();
  void DisconnectedFromMetagame(const net::NetworkError* error);
  void FailedToConnectToMetagame(const net::NetworkError* error);
  void KickedFromMetagame();
  void MaintenanceBreak();
  void Banned();
  void Unauthorized();
  void ServerError(std::string_view errorCode);
  void RouteError(std::string_view route, std::string_view error, std::string_view code);
  void RouteUnrecoverableError(std::string_view route, std::string_view error, std::string_view code);
  void PingsByRegion(const Pings& pings);
  void FailedToPingRooms();
  void FailedToPingRooms(std::string_view reason, int32_t hosts, int32_t hostsPinged, int32_t hostsTimedOut,
                         std::string_view error);
  void ConnectionDropped(std::string_view location);
  void ConnectionStabilized(std::string_view location, float dropDurationSeconds);
  void LoginSucceeded(bool newAccount);
  void LoginFailed(bool newAccount);
  void LoginRequestDataSucceeded();
  // Errors by the names of the tasks that failed.
  void LoginRequestDataFailed(const TextMap& failedTasks);
  void AccountProviderLoginSuccess(std::string_view provider, std::string_view providerUserId);
  void AccountProviderLoginFailed(std::string_view provider, std::string_view providerUserId, bool canLogin,
                                  bool isEnabled, std::string_view error);
  void AccountProviderLogout(std::string_view provider, std::string_view providerUserId);
  void AccountProviderGetPlayerSuccess(std::string_view provider, std::string_view providerUserId,
                                       const RecoveryAccount& account);
  void AccountProviderGetPlayerConflict(std::string_view provider, std::string_view providerUserId,
                                        const RecoveryAccount& account);
  void AccountProviderGetPlayerMultipleAccounts(std::string_view provider, std::string_view providerUserId,
                                                const RecoveryAccount& first, const RecoveryAccount& second);
  void AccountProviderGetPlayerFailed(std::string_view provider, std::string_view providerUserId,
                                      std::string_view error);
  void AccountProviderNewLink(std::string_view provider, std::string_view providerUserId);
  void AccountProviderNewLinkBlocked(std::string_view provider, std::string_view providerUserId);
  void SyncWithFacebook(std::string_view location, bool successful, bool newLink);
  void AccountDelete(AccountDeleteEventSteps step);
  void RecoverBackupSuccess();
  void RecoverBackupError(std::string_view error);
  void LoginScreenShow(bool hasShown);
  void LoginScreenBackClicked();
  void LoginScreenSignInClicked(EnumName providerType);
  void AskedToUpdateVersion(bool isOptional);
  void ClosedUpdateVersionPopup();

  // Advertising: how the player was won, and what he is worth.
  void StartSession();
  void AppOpened();

  // The shop, currencies and trades.
  // Purchases with gems or coins, and why they failed. More parameters come after the event's own.
  void BuyUpgrade(std::string_view itemId, int32_t coins, int32_t gems, std::string_view location,
                  const json::Value& more = {});
  void CancelBuyUpgrade(std::string_view itemId, int32_t coins, int32_t gems, std::string_view reason,
                        std::string_view location, const json::Value& more = {});
  void BuyCard(std::string_view itemId, int32_t gems, std::string_view location, bool isNewCard,
               int32_t quantity);
  void CancelBuyCard(std::string_view itemId, int32_t gems, std::string_view reason,
                     std::string_view location);
  void BuyConsumable(std::string_view itemId, int32_t amount, int32_t gems, std::string_view location,
                     bool isNewCard);
  void CancelBuyConsumable(std::string_view itemId, int32_t gems, std::string_view reason,
                           std::string_view location);
  void BuyBag(std::string_view itemId, int32_t gems, std::string_view location);
  void CancelBuyBag(std::string_view itemId, int32_t gems, std::string_view reason,
                    std::string_view location);
  void BuyBagForcedOpen(std::string_view itemId, int32_t gems, std::string_view location);
  void CancelBuyBagForcedOpen(std::string_view itemId, int32_t gems, std::string_view reason,
                              std::string_view location);
  void BuyCoins(std::string_view itemId, int32_t gems, std::string_view location);
  void CancelBuyCoins(std::string_view itemId, int32_t gems, std::string_view reason,
                      std::string_view location);
  void BuyGems(std::string_view itemId, std::string_view location);
  void CancelBuyBooster(std::string_view boosterId, int32_t gems, std::string_view reason,
                        std::string_view location);
  void GiftCardVar(std::string_view itemId, int32_t amount);
  void ClaimFreeGift(int32_t coins, int32_t gems, std::string_view itemId, std::string_view chestKey);
  void StoreContents();
  void EnteredStore(std::string_view location);
  void OpenBuyCardsToolTip(std::string_view location);
  // Changes of balances, once they have happened.
  void CoinsVariation(int64_t delta, std::string_view kind, const json::Value& more = {});
  void GemsVariation(int32_t delta, std::string_view kind, const json::Value& more = {});
  void TrophiesVariation(int32_t balanceAfter, int32_t delta);
  // Before the tokens are taken or given.
  void LogTokenVariation(int32_t delta, std::string_view tokenKind, int32_t balanceBefore);
  void ConvertedGemsToCoins(int32_t coins, int32_t missingCoins, int32_t gemsCost, std::string_view location);
  void CoinsPiggyBankCurrencyReceived(std::string_view tourId, int32_t currencyBefore, int32_t currencyAfter,
                                      float fillMultiplier, std::string_view location);
  void MaxedCardTradeAvailablePopupSeen();
  void MaxedCardTradeAvailablePopupClosed();
  void MaxedCardTradeAvailablePopupGoToStoreClicked();
  void MaxedCardTradeOpenConfirmationPopupSeen();
  void MaxedCardTradeOpenConfirmationPopupClosed();
  void MaxedCardTradeOpenConfirmationPopupTrade(bool success, std::string_view reason,
                                                bool paidWithWildcards);
  void MaxedCardTradeOpenConfirmationPopupTradeClicked();
  void MaxedCardTradeInfoPopupSeen();
  void RefreshMaxedCardTradePopupSeen();
  void RefreshMaxedCardTradeClicked(bool success, int32_t gems, std::string_view reason);
  void MaxedCardTradeConfirmation(bool success, std::string_view reason);
  void StringTradeAvailablePopupSeen();
  void StringTradeAvailablePopupClosed();
  void StringTradeAvailablePopupGoToStoreClicked();
  void StringTradeOpenConfirmationPopupSeen();
  void StringTradeOpenConfirmationPopupClosed();
  void StringTradeOpenConfirmationPopupTrade(bool success, std::string_view reason);
  void StringTradeOpenConfirmationPopupTradeClicked();
  void StringTradeInfoPopupSeen();
  void RefreshStringTradePopupSeen();
  void RefreshStringTradeClicked(bool success, int32_t gems, std::string_view reason);
  void StringTradeConfirmation(bool success, std::string_view reason);
  // The back end's code, also of a success.
  void RedeemCode(std::string_view code, std::string_view statusCode);
  void PurchasedOfferWithCurrency(const metagame::PackReward& reward, EnumName productKind, int32_t gems,
                                  int32_t coins);
  void PurchaseCardsWithGemsShow(std::string_view publicPlayerID);

  // Bags, cards and rewards.
  void OpenFreeBag(const OpenedBag& bag);
  void OpenVictoryBag(const OpenedBag& bag);
  void OpenBag(const OpenedBag& bag, std::string_view bagType, int64_t secondsRemaining,
               int64_t initialSeconds, bool queuedOpen);
  void IncrementVictoryBag(int32_t tour, int32_t remainingVictories);
  void BuyOpenBagNow(const BagToOpenNow& bag);
  void CancelBuyOpenBagNow(const BagToOpenNow& bag, std::string_view reason);
  void NewBag(std::string_view bagType, std::string_view tour);
  void StartOpeningBag(std::string_view bagType, std::string_view tour);
  void AddBagToQueue(std::string_view bagType, std::string_view tour);
  void BagSpeedUp(std::string_view bagType, std::string_view tour, int64_t secondsRemaining,
                  int32_t speedUpMinutes, int32_t chestVideosRemaining, int32_t dailyVideosRemaining);
  void BagSpeedUpNoVideo(std::string_view bagType, std::string_view tour, int64_t secondsRemaining);
  void ShowSpeedUpButton(std::string_view placement);
  void BagSlotsAreFull();
  void IncrementOpenedMatchBagCount(bool gemsPaid);
  void OpenPendingBag(const metagame::MetagameBagPrize& prize, std::string_view analyticsPrefix);
  void OpenPendingBag(const std::vector<std::shared_ptr<metagame::Reward>>& rewards,
                      std::string_view analyticsPrefix);
  void UpgradeCard(std::string_view itemId, int32_t coins, int32_t gems);
  void CancelUpgradeCard(std::string_view itemId, int32_t coins, int32_t gems, std::string_view reason);
  void SendCardVar(std::string_view itemId, int32_t amount, std::string_view kind);
  void ConsumedItem(std::string_view itemId, std::string_view location);
  void ConsumeBooster(std::string_view boosterId, std::string_view location);
  void ReceivedRewards(const metagame::PackReward& reward, std::string_view offerKind);
  void UnlockedItemEvent(std::string_view itemId);
  void AllPlayerCards();
  void UserInventory();

  // Offers and purchases.
  // Shown: the answer is the id of the impression, for the purchase that may follow.
  std::string ShownOffer(const metagame::Offer& offer, std::string_view location,
                         catalog::ImpressionKind impressionKind);
  void ShownOffer(const metagame::Offer& offer, std::string_view location,
                  catalog::ImpressionKind impressionKind, std::string_view impressionId);
  std::string ShownOfferButton(const metagame::Offer& offer, std::string_view location);
  std::string ShownOfferButton(const OfferSummary& offer, std::string_view location);
  void ClickedOffer(const metagame::Offer& offer, std::string_view location,
                    catalog::ImpressionKind impressionKind);
  void ClickedOfferButton(const metagame::Offer& offer, std::string_view location,
                          catalog::ImpressionKind impressionKind);
  void ClickedOfferButton(const OfferSummary& offer, std::string_view location,
                          catalog::ImpressionKind impressionKind);
  void ClosedOffer(const metagame::Offer& offer, std::string_view location,
                   catalog::ImpressionKind impressionKind);
  void PurchasedOfferWithIap(const metagame::Offer& offer, std::string_view transactionId,
                             std::string_view location, catalog::ImpressionKind impressionKind);
  void ContextualOfferCreated(const metagame::Offer& offer, int32_t actionId, std::string_view location,
                              catalog::ImpressionKind impressionKind);
  void OpenOfferBagRewards(const metagame::Offer& offer, const metagame::MetagameBagPrize& prize,
                           std::string_view location, catalog::ImpressionKind impressionKind);
  void RollingOfferPopupShown(const OfferSummary& offer, std::string_view location);
  void RollingOfferPopupClosed(const OfferSummary& offer, std::string_view location);
  std::string RollingOfferMilestoneAvailable(const metagame::Offer& milestone, std::string_view location);
  void RollingOfferMilestonePurchaseRequest(std::string_view instanceID, std::string_view milestoneID,
                                            int32_t milestoneNumber);
  void RollingOfferMilestonePurchaseSuccess(std::string_view instanceID, std::string_view milestoneID,
                                            int32_t milestoneNumber, std::string_view transactionID);
  void PurchaseCompleted(const metagame::IAPProduct& product, float actualPrice,
                         std::string_view transactionId);
  void PurchaseCompletedButProductsNotLoadedProperly(std::string_view sku);
  void ContentPurchaseResponse(std::string_view sku, std::string_view transactionId);
  void SendIapSdkNotInitializedYet(std::string_view sku, std::string_view location,
                                   const PurchaseExtraParams* more);
  void ClaimPendingOrder(std::string_view transactionId, const metagame::PackReward& reward);
  void ClaimPendingOrder(std::string_view transactionId,
                         const std::vector<std::shared_ptr<metagame::Reward>>& rewards);
  void ClaimPendingOrderFailed(std::string_view transactionId, std::string_view error);
  void DoubleDefeatOfferBannerShow(const DoubleDefeatOffer& offer);
  void DoubleDefeatOfferBannerClick(const DoubleDefeatOffer& offer);
  void DoubleDefeatOfferPopUpShow(const DoubleDefeatOffer& offer);
  void DoubleDefeatOfferPopUpClickSuccess(const DoubleDefeatOffer& offer);
  void DoubleDefeatOfferPopUpClickFail(const DoubleDefeatOffer& offer, std::string_view reason);
  void CurrencyOfferPopUpShow(std::string_view currencyOffered, int32_t currency, std::string_view location,
                              const std::vector<std::string>& offeredSkus);
  void CurrencyOfferPopUpClick(std::string_view currencyOffered, int32_t currency, std::string_view location,
                               const std::vector<std::string>& offeredSkus, std::string_view clickedSku);
  void PiggyBankShow(std::string_view type, std::string_view location);
  void PiggyBankClick(std::string_view type, std::string_view location, bool successful,
                      std::string_view reason);
  void PiggyBankClickSuccess(std::string_view type, std::string_view location);
  void PiggyBankClickSuccess(std::string_view type, std::string_view location, int32_t percentageFull,
                             int32_t costToOpen);
  void PiggyBankBuy(std::string_view type, std::string_view location);
  void PiggyBankBuy(std::string_view type, std::string_view location, int32_t percentageFull,
                    int32_t costToOpen);
  void IncrementPiggyBank();
  void OpenPiggyBank(std::string_view location, const std::vector<metagame::BagItemPrize>& rewards,
                     int64_t coinsBefore, int32_t gemsBefore, int32_t costToOpen, int32_t percentageFull,
                     int64_t remainingTimeToExpire);
  std::string SubscriptionPopupShow(const metagame::PurchasePackData* pack, std::string_view location,
                                    std::string_view eventSource, EnumName popupKind, bool isAutoShow,
                                    const ProPassPopup* popup);
  void SubscriptionPopupClose(std::string_view location, EnumName popupKind, bool isAutoShow);
  void SubscriptionUseFreeEntryPerk(std::string_view location, std::string_view tourId);
  void SubscriptionUseBagRerollPerk(std::string_view location, std::string_view oldCardId,
                                    std::string_view newCardId);
  void SubscriptionUseQuestRerollPerk(std::string_view location, const metagame::Quest& oldQuest,
                                      const metagame::Quest& newQuest);
  void SubscriptionUsePremiumQuestPerk(std::string_view location, const metagame::Quest& premiumQuest);
  void BlackFridayPopupShown();
  void BlackFridayPopupClickedExit();
  void BlackFridayPopupClickedGoToExternalStoreButton();
  // What is shown or sold, and where. The answer is the impression's id, which the record keeps, too.
  std::string ContentImpressionShown(PurchaseAnalyticsDTO& purchase);
  void ContentPurchaseClicked(PurchaseAnalyticsDTO& purchase);
  void ContentPurchased(PurchaseAnalyticsDTO& purchase);

  // Club slam.
  void ClubSlamPopupSeen();
  void ClubSlamPopupLetsGo();
  void ClubSlamPopupClosed();
  void ClubSlamOnboarding(std::string_view step);
  void EnteredClubSlamTab();
  void RefreshedClubSlam();
  void ClubSlamRewardClick();
  void CollectedClubSlamRewards(std::string_view bagType, std::string_view tourId,
                                const metagame::MetagameBagPrize& prize);
  void ClubSlamStatsTabSelected(std::string_view tabType);
  void CreatedClubSlamDeck(std::string_view location);
  void SelectedClubSlamCharacter(int32_t deckIndex);
  void EnteredClubSlamMatchmakingQueue(metagame::ClubSlamCourt court, bool success);
  void MinimizedClubSlamMatchmaking();
  void StartClubSlamMatch(metagame::ClubSlamCourt court, std::string_view matchId,
                          const match::PlayerGameplayProfile& player,
                          const match::PlayerGameplayProfile& opponent);
  void FoundMatchOnClubSlamMatchmaking(std::string_view matchId, int32_t opponentTrophies, float maxTTL,
                                       bool opponentIsBot, metagame::ClubSlamCourt court);
  void EnteredClubSlamMatch(std::string_view matchId, int32_t opponentTrophies, bool opponentIsBot,
                            metagame::ClubSlamCourt court, bool playerIsDoubleSPBoosted);
  void ClubSlamMatchmakingError(std::string_view error, std::string_view tourId);
  void PressedCancelClubSlamMatchmaking(std::string_view tourId);
  void ClubSlamWonMatch(metagame::ClubSlamCourt court, const FinishedMatch& match);
  void ClubSlamLostMatch(metagame::ClubSlamCourt court, const FinishedMatch& match);

  // Clubs.
  void ClubCompetitionAnnouncementPopupShown();
  void ClubCompetitionEventPopupShown();
  void ShowClubLeagueStandingWithPrize(const ClubLeagueStanding& standing, std::string_view bagType);
  void ShowClubLeagueStandingWithoutPrize(const ClubLeagueStanding& standing);
  void SocialTabSelected(std::string_view tabType, std::string_view clubId);
  void ClubCreated(std::string_view clubId);
  void ClubUpdated(std::string_view clubId);
  // Nobody may have shared it.
  void ClubInfoOpened(std::string_view clubId, std::string_view location, std::string_view sharedBy);
  void ClubApplicationSent(std::string_view clubId, bool wroteCustomMessage);
  void ClubApplicationAccepted(std::string_view clubId);
  void ClubApplicationDenied(std::string_view clubId);
  void ClubJoined(std::string_view clubId, std::string_view clubCode, std::string_view clubName,
                  int32_t memberCount, std::string_view leagueDivision, int32_t leagueRank);
  void ClubInvitationPopupShown(std::string_view inviteeId, std::string_view clubId);
  void ClubDeepLinkOpened(std::string_view clubId, std::string_view sharedByPlayerId,
                          std::string_view openedByPlayerId, EnumName result);
  void ClubShareClicked(std::string_view clubId, std::string_view sharedByPlayerId, EnumName role);
  void ClubMemberKicked(std::string_view clubId);
  void ClubMemberPromoted(std::string_view clubId, std::string_view promotedPlayerId);
  void ClubMemberDemoted(std::string_view clubId, std::string_view demotedPlayerId);
  void ClubMemberLeft(std::string_view clubId, bool wasOwner, bool clanDeleted);
  void ClubChatMessageSent(std::string_view clubId, std::string_view messageType);
  void ClubAddMemberAsFriend(std::string_view clubId);
  void ClubSearchRequest(const ClubSearch& search);
  void ClubLeagueTabSelected(std::string_view tabType, std::string_view clubId);
  void CheerUpRequestSent(std::string_view clubId, std::string_view bagTourId, std::string_view bagType);
  void CheerUpRequestsPopupOpened(std::string_view clubId);
  void CheerUpSent(std::string_view clubId, std::string_view bagTourId, std::string_view bagType);
  void CheerUpSentToAll(std::string_view clubId, int32_t softCurrencyEarned);
  void ClubMemberMuted(std::string_view clubId, std::string_view mutedPlayerId);
  void ClubMemberUnmuted(std::string_view clubId, std::string_view unmutedPlayerId);

  // Friends and their matches.
  void EnteredFriendMatchCreatePopup(std::string_view opponentId, bool isFacebookFriend);
  void FriendMatchInvitationSent(int32_t levelCap, bool allStrings, std::string_view tourId,
                                 bool isFacebookFriend);
  void FriendMatchInvitationReceived(const FriendMatchInvitation& invitation);
  void FriendMatchInvitationAccepted(const FriendMatchInvitation& invitation);
  void FriendMatchInvitationRejected(const FriendMatchInvitation& invitation);
  void FriendMatchInvitationCancelled(const FriendMatchInvitation& invitation);
  void FriendMatchInvitationMute(const FriendMatchInvitation& invitation);
  void EnteredMatchFromFriendlyMatchRequest(int32_t tourNumber, std::string_view matchId,
                                            int32_t opponentTrophies);
  void FriendMatchmakingError(std::string_view error);
  void EnteredFriendsTab(int32_t totalFriendCount, bool facebookConnected, std::string_view facebookId);
  void GeneratedFriendInviteLink(std::string_view link);
  void EnteredFriendRequestsPopup(int32_t requestCount);
  void AcceptFriendRequest(std::string_view friendPublicId, bool isFacebookFriend);
  void AcceptAllFriendRequests();
  void RejectFriendRequest(std::string_view friendPublicId, bool isFacebookFriend);
  void RejectAllFriendRequests();
  void FriendRemoved(std::string_view friendPublicId);
  void FriendRequestSentThroughMatchLog(std::string_view opponentId, std::string_view opponentName,
                                        int32_t opponentTrophies, int32_t playerPoints,
                                        int32_t opponentPoints, std::string_view tourId);

  // Tournaments.
  void AccessedTournamentByMainView(EnumName eventType);
  void AccessedTournamentByEventsView(EnumName eventType);
  void ClickedTournamentRules(const metagame::Tournament& tournament);
  void ClickedTournamentDeck(const metagame::PlayerTournament& tournament);
  void ClickedTournamentReward(const metagame::Tournament& tournament, int32_t rewardRank,
                               std::string_view location);
  void ClickedTournamentLeague(const metagame::Tournament& tournament,
                               const metagame::TournamentLeague& league, bool canEnroll);
  void ClickedTournamentPrizes(const metagame::PlayerTournament& tournament);
  void ClickedTournamentRanking(const metagame::PlayerTournament& tournament);
  void ClickedTournamentPlayer(const metagame::PlayerTournament& tournament,
                               const metagame::TournamentPlayerEntry& entry);
  void ClickedEnterTournament(const metagame::Tournament& tournament,
                              const metagame::TournamentLeague& league);
  void CancelEnterTournament(const metagame::Tournament& tournament, const metagame::TournamentLeague& league,
                             std::string_view reason);
  void EnteredTournament(const metagame::Tournament& tournament, const metagame::TournamentLeague& league,
                         int32_t coins, int32_t gems);
  void TournamentEventPopupSeen(const metagame::Tournament& tournament,
                                const metagame::TournamentLeague& league);
  void TournamentEventPopupLetsGo(const metagame::Tournament& tournament,
                                  const metagame::TournamentLeague& league);
  void TournamentEventPopupClosed(const metagame::Tournament& tournament,
                                  const metagame::TournamentLeague& league);
  void CollectedTournamentRewards(const metagame::PlayerTournament& tournament,
                                  const metagame::TournamentBracket& bracket,
                                  const metagame::MetagameBagPrize& prize);
  void SeenTournamentRoundResult(const metagame::PlayerTournament& tournament,
                                 const metagame::TournamentBracket& bracket, bool disqualified);
  void TutorialTournamentFinalScreen();
  void RefreshedTournament(int32_t matchCount, EnumName round, bool qualifying, int64_t remainingTime);
  void PressedEnterTournamentMatch(const metagame::PlayerTournament& tournament, bool isTryAgain);
  void EnteredTournamentMatchmaking(const metagame::PlayerTournament& tournament, bool isTryAgain);
  void PressedCancelTournamentMatchmaking(const metagame::PlayerTournament& tournament, bool isTryAgain);
  void MinimizedTournamentMatchmaking(const metagame::PlayerTournament& tournament, bool isTryAgain);
  void FoundMatchOnTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                         std::string_view matchId, int32_t opponentTrophies, float maxTTL,
                                         bool opponentIsBot, bool isTryAgain);
  void EnteredMatchFromTournamentMatchmaking(const metagame::PlayerTournament& tournament,
                                             std::string_view matchId, int32_t opponentTrophies,
                                             bool opponentIsBot, bool isTryAgain);
  void TournamentMatchmakingError(const metagame::PlayerTournament& tournament, bool isTryAgain,
                                  std::string_view error);
  void StartTournamentMatchEvent(const metagame::PlayerTournament& tournament, std::string_view matchId,
                                 const match::PlayerGameplayProfile& player,
                                 const match::PlayerGameplayProfile& opponent, bool isTryAgain);
  void WonTournamentMatch(const metagame::PlayerTournament& tournament, const FinishedMatch& match,
                          bool isTryAgain);
  void LostTournamentMatch(const metagame::PlayerTournament& tournament, const FinishedMatch& match,
                           bool isTryAgain);
  void TournamentTryAgainButtonClicked(const metagame::PlayerTournament& tournament);
  void TournamentTryAgainAfterMatchPopupSeen(const metagame::PlayerTournament& tournament, int32_t gems);
  void TournamentTryAgainAccepted(const metagame::PlayerTournament& tournament, bool isAfterMatch,
                                  int32_t gems);
  void TournamentTryAgainRejected(const metagame::PlayerTournament& tournament, int32_t gems);

  // Party matches, bullseye and boss mode.
  void RequestedEnterPartyMatch(const metagame::PartyMatchInfo& party);
  void EnteredPartyMatchMatchmaking(const metagame::PartyMatchInfo& party);
  void PartyMatchMatchmakingError(const metagame::PartyMatchInfo& party, std::string_view error);
  void MinimizedPartyMatchMatchmaking(const metagame::PartyMatchInfo& party);
  void PressedCancelPartyMatchMatchmaking(const metagame::PartyMatchInfo& party);
  void FoundMatchOnPartyMatchMatchmaking(const metagame::PartyMatchInfo& party, std::string_view matchId,
                                         int32_t opponentTrophies, float maxTtl);
  void EnteredMatchFromPartyMatchMatchmaking(const metagame::PartyMatchInfo& party, std::string_view matchId,
                                             int32_t opponentTrophies);
  void StartPartyMatchEvent(const metagame::PartyMatchInfo& party, std::string_view matchId,
                            const match::PlayerGameplayProfile& player,
                            const match::PlayerGameplayProfile& opponent);
  std::string BullseyeTicketImpressionEvent(const metagame::PurchasePackData& pack);
  void ClickedBullseyeButtonEvent(std::string_view eventId, int32_t matchCount);
  void BullseyeFindMatchBeingCalledMoreThanOnce(std::string_view flow);
  void StartBullseyeMatchEvent(std::string_view eventId, std::string_view matchId, int32_t matchCount,
                               int32_t trophies);
  void FinishBullseyeMatchEvent(std::string_view eventId, std::string_view matchId, int32_t matchCount,
                                int32_t score, int32_t prize, int32_t trophies);
  // An entry that is neither free nor paid is a core::Argument.
  void StartMinigameMatch(const MinigameEntry& entry);
  void BullseyeChallengeFinished(const BullseyeChallenge& challenge, const metagame::MetagameBagPrize& prize,
                                 int32_t bagsEarned, bool playerDisconnected);
  void BullseyeChallengeCancelled(const BullseyeChallenge& challenge);
  void BossModeMatchStarted(const BossModeMatchStartedData& match);
  void BossModeMatchFinished(const BossModeMatchFinishedData& match);

  // Training camp, free kick, pop-a-barrel and the lucky can machine.
  void TrainingCampEnter();
  void TrainingCampInterruptedOnExit(int64_t elapsedTime, int32_t totalPoints, int32_t ballsWithPoints,
                                     int32_t ballsWithoutPoints);
  void TrainingCampInterruptedOnApplicationPause();
  void TrainingCampEnd(int64_t elapsedTime, int32_t totalPoints, int32_t ballsWithPoints,
                       int32_t ballsWithoutPoints);
  void TrainingCampHitBall(const TrainingBall& ball);
  void SendBuyFreeKickPassPopupShown(std::string_view instanceId, std::string_view sku);
  void SendBuyFreeKickPassPopupClosed(std::string_view instanceId, std::string_view sku);
  // What became of each ball; empty: not played.
  void SendFreeKickTutorialFinished(bool isForcedTutorial, bool wasSkipped,
                                    const std::vector<std::string>& ballOutcomes);
  void PressedEnterPopABarrel(const metagame::MinigameInstance& event);
  void PressedStartPopABarrel(const metagame::MinigameInstance& event);
  void PopABarrelFinished(const metagame::MinigameInstance& event,
                          const metagame::MinigameFinishedMatch& match, int32_t consumedEnergyDrink);
  void PopABarrelMilestoneClaimed(const metagame::MinigameInstance& event, const Rewards& rewards);
  void LuckyCanMachineEntered(metagame::TowerOfFortuneProvider& machine,
                              const metagame::TowerOfFortuneCurrency& entryCost, int32_t entryCount);
  void LuckyCanMachineLeveledUp(metagame::TowerOfFortuneProvider& machine);
  void LuckyCanMachineCardClicked(metagame::TowerOfFortuneProvider& machine,
                                  const metagame::TowerOfFortuneReward& reward,
                                  const std::vector<metagame::TowerOfFortuneReward>& allRewards,
                                  bool isFirstTry);
  void LuckyCanMachineContinued(metagame::TowerOfFortuneProvider& machine,
                                const metagame::TowerOfFortuneCurrency& continueCost, int32_t continuesCount);
  void LuckyCanMachineWon(metagame::TowerOfFortuneProvider& machine, int32_t reachedLevel,
                          const Amounts& wonRewards);
  void LuckyCanMachineLost(metagame::TowerOfFortuneProvider& machine, int32_t reachedLevel,
                           const Amounts& lostRewards);
  void LuckyCanMachinePopupSeen(metagame::TowerOfFortuneProvider& machine);
  void LuckyCanMachineRetryLimitExceeded(std::string_view route, std::string_view errorCode,
                                         std::string_view errorMessage);
  void LuckyCanMachineEntryWithAds(metagame::TowerOfFortuneProvider& machine);

  // Tutorials.
  void OnboardingV2_StartTutorial();
  void OnboardingV2_DismissCoachIntroduction();
  void OnboardingV2_Gameplay_DismissCoachPopup();
  void OnboardingV2_Gameplay_StrongShotStart();
  void OnboardingV2_Gameplay_CoachDifficultShotsPopup();
  void OnboardingV2_Gameplay_DifficultShotsStart();
  void OnboardingV2_Gameplay_CoachMovementPopup();
  void OnboardingV2_Gameplay_MovementTutorialStart();
  void OnboardingV2_Gameplay_CoachTwoPointsPopup();
  void OnboardingV2_Gameplay_TwoPointsStart();
  void OnboardingV2_Gameplay_TwoPointsEnd();
  void OnboardingV2_Metagame_BagCoachPopup();
  void OnboardingV2_Metagame_BagStartOpen();
  void OnboardingV2_Metagame_BagForceOpen();
  void OnboardingV2_Metagame_ItemTabClick();
  void OnboardingV2_Metagame_ItemMenuClick();
  void OnboardingV2_Metagame_ItemClick();
  void OnboardingV2_Match_CoachPopup();
  void OnboardingV2_Match_Start();
  void OnboardingV2_Metagame_DismissFinalCoachPopup();
  void OnboardingV2_Metagame_NameRegistration();
  void OnboardingV2_Gameplay_PlayerFailedToMoveAfterStrongShot();
  void TutorialWelcomeScreen();
  void TutorialLetsHitBallsScreen();
  void TutorialStartTrainingMatch();
  void TutorialHitStrongShotsScreen();
  void TutorialError1Screen();
  void TutorialError2Screen();
  void TutorialHitHardShotsScreen();
  void TutorialTapScreen();
  void TutorialWinScreen();
  void GameplayTutorialCompletedInSingleSession(bool isSingleSession);
  void WholeTutorialCompletedInSingleSession(bool isSingleSession);
  void TutorialCompleted();
  void LogOnboardingStagePerformance(std::string_view step, int32_t minFps, int32_t maxFps, int32_t avgFps);
  void LogSkippedOnboardingTutorial();
  void TutorialHitBall(const TutorialStroke& stroke);
  void TutorialPointHappenedEvent(match::Team winnerTeam, match::Team playerTeam, bool winnerPoint,
                                  int32_t playerPoints, int32_t opponentPoints, int32_t ballScore);
  void TutorialStartMatch(int32_t tourNumber, std::string_view matchId,
                          const match::PlayerGameplayProfile& player,
                          const match::PlayerGameplayProfile& opponent);
  void TutorialWonMatch(int32_t opponentScore, int32_t softCurrencyDelta);
  void TutorialLostMatch(int32_t playerScore, int32_t softCurrencyDelta);
  void TutorialPointsRoundChanged(int32_t round, const PracticeStatistics& balls);
  void TutorialStepChanged(int64_t elapsedTime, int32_t tutorialStep, const PracticeStatistics& balls);
  void TutorialNewBag(std::string_view bagType, std::string_view tour);
  void TutorialOpenBag(const OpenedBag& bag, std::string_view bagType, int64_t secondsRemaining,
                       int64_t initialSeconds);
  void TutorialBuyOpenBagNow(const BagToOpenNow& bag);
  void TutorialUpgradeRacket(std::string_view itemId, int32_t coins, int32_t gems);
  void TutorialEquippedCard(std::string_view itemId);
  void TutorialChangeName(std::string_view newNick);

  // Quests, passes, wheels and what else players climb.
  void QuestsShow(metagame::QuestType type);
  void QuestsProgress(const metagame::Quest& quest, int32_t previousScore);
  void QuestCompletion(const metagame::Quest& quest);
  void QuestsClaimReward(const metagame::Quest& quest);
  void ShowQuests();
  void QuestNavigationClicked(const metagame::Quest& quest, std::string_view destinationCategory,
                              std::string_view destinationTarget);
  void PointsBagNavigationClicked(int32_t points, int32_t pointsToUnlock,
                                  std::string_view destinationCategory, std::string_view destinationTarget);
  void BattlePassProgress(EnumName pointsSource, int32_t previousPoints, int32_t deltaPoints,
                          int32_t currentPoints, bool milestoneCompleted);
  void EnteredBattlePassScreen();
  void ClickedBattlePassTab(std::string_view tab);
  void BattlePassClaimPrize(const metagame::PackReward& claimedReward);
  void ChampionBadgeReceived(const ChampionBadge& badge, std::string_view location);
  void ChampionBadgeGemsReceived(const ChampionBadge& badge, int32_t gemsBefore, int32_t gemsAfter,
                                 int32_t deltaGemsIntended, int32_t deltaGemsFulfilled,
                                 std::string_view location);
  void ChampionBadgeHalfMilestoneReached(const ChampionBadge& badge, std::string_view location);
  void ChampionBadgeFilled(const ChampionBadge& badge, std::string_view location);
  std::string ChampionBadgePopupOpened(const metagame::PurchasePackData* pack, const ChampionBadge& badge,
                                       std::string_view location);
  void ChampionBadgeLastChanceSeen(const ChampionBadge& badge);
  void ChampionBadgeLastChanceLost(const ChampionBadge& badge);
  void EnterGachaMainScreenEvent(const metagame::GachaInstance& academy, bool isTicketsButtonEnabled);
  void GachaTicketsButtonClickedEvent(const metagame::GachaInstance& academy, bool ticketsPurchaseEnabled);
  void GachaTicketsBundlePopUpSeenEvent(const metagame::GachaInstance& academy);
  void PlayGachaButtonClickedEvent(const metagame::GachaInstance& academy);
  void GachaFinishedEvent(const metagame::GachaInstance& academy, const metagame::DrawGachaPrizeResult& draw,
                          int32_t rowsLocked, int32_t ticketsBefore, int32_t signatureMoveLevelBefore);
  void SignatureMoveLevelVar(std::string_view academyId, const metagame::PackReward& claimedReward);
  void WheelStartScreenEntered(int64_t cooldownTime, const Wheel& wheel);
  void WheelSkipped(int64_t cooldownTime, const Wheel& wheel, bool isTicketDiscarded);
  void WheelSpinFinished(int64_t cooldownTime, const Wheel& wheel, bool isJackpot, const WheelPrize& prize);
  void PremiumWheelPopUpShow(int64_t cooldownTime, const Wheel& wheel);
  void WheelPremiumWheelPopUpClosed(int64_t cooldownTime, const Wheel& wheel);
  void WheelError(int64_t cooldownTime, const Wheel& wheel, std::string_view errorType);
  void WheelLeaveToMainHubAfterPremium(int64_t cooldownTime, const Wheel& wheel);
  void WildcardCapNudgeShown(const WildcardCapNudge& nudge, std::string_view boosterId, int32_t walletAmount,
                             int32_t cap, std::string_view targetItemId);
  void WildcardCapNudgeCtaClicked(const WildcardCapNudge& nudge, std::string_view targetItemId);
  void WildcardCapNudgeDismissed(const WildcardCapNudge& nudge);
  void WildcardCapNudgeDeferred(metagame::ItemRarity rarity, std::string_view boosterId, int32_t walletAmount,
                                int32_t cap, int32_t ownedCardsOfRarity);
  void WildcardCapNudgeSkipped(WildcardCapNudgeSkipReason reason, metagame::ItemRarity rarity,
                               std::string_view boosterId, int32_t walletAmount, int32_t cap,
                               int32_t ownedCardsOfRarity);
  void WildcardCapTutorialStepReached(const WildcardCapNudge& nudge, std::string_view step,
                                      std::string_view targetItemId);
  void WildcardCapTutorialCompleted(const WildcardCapNudge& nudge, std::string_view targetItemId,
                                    int32_t stepsSeen);
  void WildcardCapTutorialAbandoned(const WildcardCapNudge& nudge, std::string_view step,
                                    WildcardCapTutorialAbandonReason reason);
  void WildcardPopupSeen(match::BoosterType boosterType);
  void SendStarChampionSelectionScreen(std::string_view highestUnlockedTour,
                                       std::string_view grandTourSeasonId);
  void SendApplyStarChampionSelection(std::string_view priorStarChampionId,
                                      std::string_view newStarChampionId,
                                      std::string_view highestUnlockedTour,
                                      std::string_view grandTourSeasonId);
  void SendClickedOnChampionMainHub(std::string_view currentCharacterID);
  void SendClickedChampionTab(std::string_view currentCharacterID);
  void SendClickedSelectChampionTab(std::string_view currentCharacterID, std::string_view targetCharacterID);
  void SendClickedEquipmentChampionTab(std::string_view currentCharacterID,
                                       std::string_view targetCharacterID);
  void SendClickedSelectInsideChampion(std::string_view currentCharacterID,
                                       std::string_view targetCharacterID);
  void SendClickedBackInsideChampion(std::string_view currentCharacterID, std::string_view targetCharacterID);
  void SendWelcomeBackPopupShown(const WelcomeBackGifts& gifts);
  void SendWelcomeBackPopupClosed(const WelcomeBackGifts& gifts);

  // Screens, ads, strings and links.
  void AdRewardedPlacementCreationStart(std::string_view placement);
  void AdRewardedPlacementCreationSuccess(std::string_view placement);
  void AdButtonImpression(std::string_view source, std::string_view context);
  void AdPrizesUpdateFailed(std::string_view source, std::string_view code, std::string_view message);
  void AdsViewingError(std::string_view context, std::string_view code, std::string_view error);
  void InGameAdImpression(std::string_view provider, std::string_view placement);
  void InGameAdEmpty(std::string_view provider, std::string_view placement);
  void SendRewardedVideoAdUnavailable();
  void SendOfferwallShow(std::string_view publicPlayerID, std::string_view placementName);
  void SendOfferwallDismiss(std::string_view publicPlayerID, std::string_view placementName);
  void ClickedGetFreeCoins();
  void ClickedGetFreeStrings();
  void ClickedGetWidgetFreeReward();
  void SendWidgetFreeRewardBannerShow(std::string_view location, std::string_view lootType,
                                      std::string_view lootId, int32_t lootQuantity);
  void SendWidgetFreeRewardBannerClick(std::string_view location, std::string_view lootType,
                                       std::string_view lootId, int32_t lootQuantity);
  void SendMatchmakingStringEquipped(std::string_view equippedStringId, std::string_view previousStringId,
                                     bool hasStringFilter, std::string_view location);
  void SendNoStringsPopUpShow(std::string_view location, std::string_view ranOutId,
                              std::string_view recommendedId);
  void SendNoStringsPopUpClose(std::string_view location, std::string_view ranOutId,
                               std::string_view recommendedId);
  void SendNoStringsPopUpClick(std::string_view location, int32_t gems, std::string_view purchasedId,
                               int32_t purchasedPackQuantity, std::string_view ranOutId,
                               std::string_view recommendedId);
  void SendFreeStringsBannerShow(std::string_view location, std::string_view itemId, int32_t itemQuantity);
  void SendFreeStringsBannerClick(std::string_view location, std::string_view itemId, int32_t itemQuantity);
  void SendNylonStringsThreshold();
  void SendTotalStringsThreshold();
  void SendPlayerHasNoStrings();
  void PriorityPopUpShown(std::string_view name, EnumName trigger, bool isForced);
  void PopUpInteraction(std::string_view name, std::string_view action);
  void ShowRatingPopUp(std::string_view location, int32_t victories);
  void ClickedRatingPopUp(bool pressedYes);
  void SendBackButtonQuit();
  void SendWhatsNewNotificationButtonShown(std::string_view newsPath);
  void SendWhatsNewNotificationButtonPressed(std::string_view newsPath);
  void ClickedHome(std::string_view location);
  void ClickedSocial(std::string_view location);
  // The time is that to sign up for the next tournament, while players can.
  void ClickedEvents(std::string_view location, bool hasAvailableTournament, bool hasSignedTournament,
                     std::optional<int64_t> secondsRemaining);
  void ClickedDeck(std::string_view location, int32_t deckPower);
  void ClickedInbox(std::string_view location);
  void ClickedNews(std::string_view path);
  void ClickedClaim(std::string_view path);
  void EnteredInboxPopup(int32_t unreadCount);
  void ClickedDialogs(std::string_view location, std::string_view prizeKind, int32_t prizePosition);
  void ClickedCenterMainMenu();
  void ClickedEnterBattleLog();
  void ClickedCloseBattleLog();
  void PressedMainHubWidget(const MainHubWidget& widget);
  void ReplaySaw(std::string_view replayId);
  void ReplayShared(std::string_view replayId, std::string_view channel);
  void ReplayEnded(int32_t amountOfWrongRallies, bool hasFinished, std::string_view matchId,
                   std::string_view matchType);
  void OpenedPromotionalDeepLink(std::string_view url);
  void SendDeepLinkNavigationExecuted(std::string_view category, std::string_view target);
  void SendDeepLinkNavigationFailed(std::string_view category, std::string_view target,
                                    std::string_view errorType, std::string_view errorMessage);
  void SendAchievementUnlocked(std::string_view achievementID, std::string_view platform);
  void SendGameStatsReported(const TextMap& stats);

  // Cards, decks and their recommendation.
  void ShowCompareCardInfo(std::string_view itemId, std::string_view currentItemId);
  void ShowCardInfo(std::string_view itemId);
  void EquippedNewCard(std::string_view itemId, std::string_view oldItemId, std::string_view location,
                       bool isAutomatic, int32_t deckIndex);
  void EquippedNewSkin(std::string_view skinId, std::string_view location);
  void ClickedSkinExtraButton(std::string_view skinId);
  void SendApplyDeckRecommendation(std::string_view recommendation,
                                   const std::vector<metagame::PlayerItemInfo>& recommendedItems,
                                   std::string_view characterId, int32_t characterDeckIndex,
                                   int32_t deckIndex, const std::vector<std::string>& copiedItems,
                                   const DeckRecommendationApplyDetails* details);
  void SendDeckCopy(const DeckCopy& copy);
  void DeckRecommendationOpened(const DeckRecommendationAnalyticsContext& context, int32_t deckIndex,
                                int32_t currentDeckPower, bool lineupBadgeSeen,
                                std::span<const DeckRecommendationTabStats> tabs);
  void DeckRecommendationTabViewed(const DeckRecommendationAnalyticsContext& context,
                                   const DeckRecommendationTabStats& tab);
  void DeckRecommendationCardTapped(const DeckRecommendationAnalyticsContext& context, std::string_view tab,
                                    std::string_view cardId, bool canUpgrade, bool inCurrentDeck);
  void DeckRecommendationCardEquipped(const DeckRecommendationAnalyticsContext& context, std::string_view tab,
                                      std::string_view cardId);
  void DeckRecommendationMissingUpgradesAnswered(const DeckRecommendationAnalyticsContext& context,
                                                 std::string_view tab, int32_t missingUpgrades, bool applied);
  void DeckRecommendationClosed(const DeckRecommendationAnalyticsContext& context,
                                const DeckRecommendationVisit& visit);

  // Local A/B tests.
  void InitializeTest(std::string_view abTestName, uint32_t group);

 private:
  // The parameters are asked for only when somebody wants the event, with the player's facts if they take any.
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
  void LogStep(std::string_view event);  // with who takes it

  void StartMemory(int32_t tourNumber, std::string_view matchType, std::string_view matchId,
                   std::string_view region, std::string_view playerGameId, std::string_view opponentPublicId);
  json::Value Remembered(std::string_view name) const;  // a text of the match
  std::string Region(const PlayerFacts& player) const;  // where the match is played
  void StartTimer(std::string_view timestamp);
  int64_t MillisecondsSince(std::string_view timestamp) const;
  float SecondsSince(std::string_view timestamp) const;  // 0: it was never started
  PlayerFacts Player() const;
  PlayerFacts PlayerOrNobody() const;  // outside of events, where errors would reach the callers

  PlayerCollection Collection() const;
  ShopFacts Shop() const;
  SeasonFacts Season() const;
  SeasonFacts SeasonOrNone() const;  // outside of events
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

  // What the player has more or less of.
  void SendCardVariation(std::string_view kind, std::string_view location,
                         std::span<const metagame::BagItemPrize> gained);
  void SendRewardVariation(std::string_view event, std::string_view location, std::string_view kind,
                           const std::string& gained);
  void SendOpenedBag(std::string_view event, std::string_view bagType, const OpenedBag& bag,
                     int32_t totalBagsOpened, const json::Value& more = {});
  int32_t CountBags(int32_t (*count)(std::string_view playerId)) const;  // of this player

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

#include "analytics/reporting.h"
#include "engine/core/application.h"
#include "engine/device/battery.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/device/current_device.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/model/score_variables.h"
#include "match/model/team.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "metagame/model/rewards/player_bags.h"

namespace analytics {

static json::Value PracticeKeys(const PracticeStatistics& balls) {
  return json::Object({{"BallsHit", balls.BallsHit},
                       {"InCourtMisses", balls.InCourtMisses},
                       {"SideCourtMisses", balls.SideCourtMisses},
                       {"OutCourtMisses", balls.OutCourtMisses},
                       {"SwipeMisses", balls.SwipeMisses},
                       {"NormalizedSwipeSpeed", balls.NormalizedSwipeSpeed},
                       {"TotalStrokes", balls.TotalStrokes}});
}

void RudaraAnalytics::OnboardingV2_StartTutorial() { LogWithPlayerId("OnboardingV2_StartTutorial"); }

void RudaraAnalytics::OnboardingV2_DismissCoachIntroduction() {
  LogWithPlayerId("OnboardingV2_DismissCoachIntroduction");
}

void RudaraAnalytics::OnboardingV2_Gameplay_DismissCoachPopup() {
  LogWithPlayerId("OnboardingV2_Gameplay_DismissCoachPopup");
}

void RudaraAnalytics::OnboardingV2_Gameplay_StrongShotStart() {
  LogWithPlayerId("OnboardingV2_Gameplay_StrongShotStart");
}

void RudaraAnalytics::OnboardingV2_Gameplay_CoachDifficultShotsPopup() {
  LogWithPlayerId("OnboardingV2_Gameplay_CoachDifficultShotsPopup");
}

void RudaraAnalytics::OnboardingV2_Gameplay_DifficultShotsStart() {
  LogWithPlayerId("OnboardingV2_Gameplay_DifficultShotsStart");
}

void RudaraAnalytics::OnboardingV2_Gameplay_CoachMovementPopup() {
  LogWithPlayerId("OnboardingV2_Gameplay_CoachMovementPopup");
}

void RudaraAnalytics::OnboardingV2_Gameplay_MovementTutorialStart() {
  LogWithPlayerId("OnboardingV2_Gameplay_MovementTutorialStart");
}

void RudaraAnalytics::OnboardingV2_Gameplay_CoachTwoPointsPopup() {
  LogWithPlayerId("OnboardingV2_Gameplay_CoachTwoPointsPopup");
}

void RudaraAnalytics::OnboardingV2_Gameplay_TwoPointsStart() {
  LogWithPlayerId("OnboardingV2_Gameplay_TwoPointsStart");
}

void RudaraAnalytics::OnboardingV2_Gameplay_TwoPointsEnd() {
  LogWithPlayerId("OnboardingV2_Gameplay_TwoPointsEnd");
}

void RudaraAnalytics::OnboardingV2_Metagame_BagCoachPopup() {
  LogWithPlayerId("OnboardingV2_Metagame_BagCoachPopup");
}

void RudaraAnalytics::OnboardingV2_Metagame_BagStartOpen() {
  LogWithPlayerId("OnboardingV2_Metagame_BagStartOpen");
}

void RudaraAnalytics::OnboardingV2_Metagame_BagForceOpen() {
  LogWithPlayerId("OnboardingV2_Metagame_BagForceOpen");
}

void RudaraAnalytics::OnboardingV2_Metagame_ItemTabClick() {
  LogWithPlayerId("OnboardingV2_Metagame_ItemTabClick");
}

void RudaraAnalytics::OnboardingV2_Metagame_ItemMenuClick() {
  LogWithPlayerId("OnboardingV2_Metagame_ItemMenuClick");
}

void RudaraAnalytics::OnboardingV2_Metagame_ItemClick() {
  LogWithPlayerId("OnboardingV2_Metagame_ItemClick");
}

void RudaraAnalytics::OnboardingV2_Match_CoachPopup() { LogWithPlayerId("OnboardingV2_Match_CoachPopup"); }

void RudaraAnalytics::OnboardingV2_Match_Start() { LogWithPlayerId("OnboardingV2_Match_Start"); }

void RudaraAnalytics::OnboardingV2_Metagame_DismissFinalCoachPopup() {
  Log("OnboardingV2_Metgame_DismissFinalCoachPopup", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId}});
  });
}

void RudaraAnalytics::OnboardingV2_Metagame_NameRegistration() {
  LogWithPlayerId("OnboardingV2_Metagame_NameRegistration");
}

void RudaraAnalytics::OnboardingV2_Gameplay_PlayerFailedToMoveAfterStrongShot() {
  LogWithPlayerId("OnboardingV2_Gameplay_PlayerFailedToMoveAfterStrongShot");
}

void RudaraAnalytics::TutorialWelcomeScreen() { LogWithPlayerId("TutorialWelcomeScreen"); }

void RudaraAnalytics::TutorialLetsHitBallsScreen() { LogWithPlayerId("TutorialLetsHitBallsScreen"); }

void RudaraAnalytics::TutorialStartTrainingMatch() { LogWithPlayerId("TutorialStartTrainingMatch"); }

void RudaraAnalytics::TutorialHitStrongShotsScreen() { LogWithPlayerId("TutorialHitStrongShotsScreen"); }

void RudaraAnalytics::TutorialError1Screen() { LogWithPlayerId("TutorialError1Screen"); }

void RudaraAnalytics::TutorialError2Screen() { LogWithPlayerId("TutorialError2Screen"); }

void RudaraAnalytics::TutorialHitHardShotsScreen() { LogWithPlayerId("TutorialHitHardShotsScreen"); }

void RudaraAnalytics::TutorialTapScreen() { LogWithPlayerId("TutorialTapScreen"); }

void RudaraAnalytics::TutorialWinScreen() { LogWithPlayerId("TutorialWinScreen"); }

void RudaraAnalytics::GameplayTutorialCompletedInSingleSession(bool isSingleSession) {
  _boolMemory.Set("isOnboardingInSingleSession", isSingleSession);
  Log("GameplayTutorialCompleted", [&] { return json::Object({{"SingleSession", isSingleSession}}); });
}

void RudaraAnalytics::WholeTutorialCompletedInSingleSession(bool isSingleSession) {
  Log("TutorialCompleted", [&] { return json::Object({{"SingleSession", isSingleSession}}); });
  SendAttributionEvent("TutorialCompleted");
}

void RudaraAnalytics::TutorialCompleted() {
  Log("TutorialCompleted", [&] {
    return json::Object({{"Duration", Now() - _floatMemory.Get("onboardingStart")}});
  });
  SendAttributionEvent("TutorialCompleted");
  // The lessons on the court set this. If they ended in an earlier session, it is missing and reads as false.
  WholeTutorialCompletedInSingleSession(_boolMemory.Get("isOnboardingInSingleSession"));
}

void RudaraAnalytics::LogOnboardingStagePerformance(std::string_view step, int32_t minFps, int32_t maxFps,
                                                    int32_t avgFps) {
  Log("OnboardingPerformance", [&] {
    const device::Battery battery = device::ReadBattery();
    return json::Object({{"Stage", _intMemory.Get("tutorialStage")},
                         {"Step", step},
                         {"OS", foundation::CurrentDevice().systemVersion},
                         {"Quality", foundation::QualityWrapper::Level()},
                         {"BatteryLevel", battery.level},
                         {"BatteryStatus", battery.status},
                         {"MinFPS", minFps},
                         {"MaxFPS", maxFps},
                         {"AvgFPS", avgFps}});
  });
}

void RudaraAnalytics::LogSkippedOnboardingTutorial() {
  Log("SkippedOnboardingTutorial", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId}});
  });
}

void RudaraAnalytics::TutorialHitBall(const TutorialStroke& stroke) {
  Log("TutorialHitBall", [&](const PlayerFacts& player) {
    const auto& trajectory = stroke.Trajectory;
    return json::Object(
        {{"IsService", stroke.IsServe},
         {"PlayerId", player.PublicId},
         {"BallSpeed", stroke.ScoreVariables.BallSpeedAtStrokePosition},
         {"BallSpeedOut", Stringfy(trajectory.VelocityAtTime(0))},
         {"Distance", stroke.ScoreVariables.StrokeDistance},
         {"BallHeight", stroke.ScoreVariables.BallHeight},
         {"BallRelativeHeight", stroke.ScoreVariables.BallRelativeHeight},
         {"TutorialStage", _intMemory.Get("tutorialStage")},
         {"PlayerPosition", Stringfy(stroke.PlayerPosition)},
         {"OpponentPosition", Stringfy(stroke.OpponentPosition)},
         {"BallLandingPosition", Stringfy(trajectory.PositionAtTime(trajectory.TimeTillNthBounce(1)))},
         {"BallLandedInbounds", stroke.LandsInbounds},
         {"PlayerPoints", stroke.PlayerPoints},
         {"OpponentPoints", stroke.OpponentPoints},
         {"SensitivitySetting", stroke.Sensitivity},
         {"SwipeAngle", stroke.SwipeAngle},
         {"SwipeDuration", stroke.SwipeDuration}});
  });
}

void RudaraAnalytics::TutorialPointHappenedEvent(match::Team winnerTeam, match::Team playerTeam,
                                                 bool winnerPoint, int32_t playerPoints,
                                                 int32_t opponentPoints, int32_t ballScore) {
  Log(winnerTeam == playerTeam ? "TutorialWonPoint" : "TutorialLostPoint", [&](const PlayerFacts& player) {
    return json::Object({{"PointType", winnerPoint},
                         {"PlayerId", player.PublicId},
                         {"TutorialStage", _intMemory.Get("tutorialStage")},
                         {"PlayerPoints", playerPoints},
                         {"OpponentPoints", opponentPoints},
                         {"Score", ballScore}});
  });
}

void RudaraAnalytics::TutorialStartMatch(int32_t tourNumber, std::string_view matchId,
                                         const match::PlayerGameplayProfile& player,
                                         const match::PlayerGameplayProfile& opponent) {
  Log("TutorialStartMatch", [&](const PlayerFacts& facts) {
    json::Value keys = MatchKeys(matchId, player, opponent, facts);
    for (const char* known : {"MatchType", "PlayerBoosters", "PlayerPowerUps", "OpponentBoosters", "PlayerMu",
                              "PlayerSigma", "OpponentMu", "OpponentSigma", "BotSkill", "Region"})
      keys.Remove(known);  // these are the same in every tutorial
    keys.Set("Tour", tourNumber);
    return keys;
  });
  SendGameplayStats(player, opponent);
}

void RudaraAnalytics::TutorialWonMatch(int32_t opponentScore, int32_t softCurrencyDelta) {
  Log("TutorialWonMatch", [&](const PlayerFacts& player) {
    return json::Object({{"OpponentScore", opponentScore},
                         {"OpponentAbandoned", false},
                         {"MatchId", StoredText("matchId")},
                         {"MatchType", StoredText("matchType")},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", player.HighestTour},
                         {"ElapsedTime", Now() - _floatMemory.Get("startTimestamp")}});
  });
  CoinsVariation(softCurrencyDelta, "MatchWon");
}

void RudaraAnalytics::TutorialLostMatch(int32_t playerScore, int32_t softCurrencyDelta) {
  Log("TutorialLostMatch", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerScore", playerScore},
                         {"MatchId", StoredText("matchId")},
                         {"MatchType", StoredText("matchType")},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", player.HighestTour},
                         {"ElapsedTime", Now() - _floatMemory.Get("startTimestamp")}});
  });
  CoinsVariation(softCurrencyDelta, "MatchLost");
}

void RudaraAnalytics::TutorialPointsRoundChanged(int32_t round, const PracticeStatistics& balls) {
  Log("TutorialPointsRoundChanged", [&] {
    return Merge({json::Object({{"Round", round}}), PracticeKeys(balls)});
  });
}

void RudaraAnalytics::TutorialStepChanged(int64_t elapsedTime, int32_t tutorialStep,
                                          const PracticeStatistics& balls) {
  Log("TutorialStepChanged", [&] {
    return Merge(
        {json::Object({{"ElapsedTime", elapsedTime}, {"TutorialStep", tutorialStep}}), PracticeKeys(balls)});
  });
}

void RudaraAnalytics::TutorialNewBag(std::string_view bagType, std::string_view tour) {
  Log("TutorialNewBag", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType}, {"Tour", tour}, {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::TutorialOpenBag(const OpenedBag& bag, std::string_view bagType,
                                      int64_t secondsRemaining, int64_t initialSeconds) {
  Log("TutorialOpenBag", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"PlayerId", player.PublicId},
                         {"AcquiredHard", bag.Gems},
                         {"AcquiredSoft", bag.Coins},
                         {"PlayerHardNew", player.Gems + bag.Gems},
                         {"PlayerSoftNew", player.Coins + bag.Coins},
                         {"PlayerCardsNew", StringfyInventory(AddCards(Collection(), bag.Cards))},
                         {"AcquiredCards", StringfyCards(bag.Cards)},
                         {"UnlockedCards", StringfyCards(bag.NewCards)},
                         {"SecondsRemaining", secondsRemaining},
                         {"InitialSeconds", initialSeconds}});
  });
}

void RudaraAnalytics::TutorialBuyOpenBagNow(const BagToOpenNow& bag) {
  Log("TutorialBuyOpenBagNow", [&](const PlayerFacts& player) {
    return json::Object(
        {{"SecondsRemaining", bag.SecondsRemaining},
         {"InitialSeconds", bag.InitialSeconds},
         {"PlayerCurrencyOld", player.Gems + bag.Gems},
         {"PlayerCurrencyNew", player.Gems},
         {"Price", bag.Gems},
         {"Currency", "hard"},
         {"BagType", bag.BagType},
         {"Tour", bag.Tour},
         {"HighestUnlockedTour", player.HighestTour},
         {"HasAnyOtherBagBeingOpened", bag.IsAnyOtherBagBeingOpened},
         {"TotalBagsOpened", metagame::PlayerTotalBagsOpen::GetMatchBagsOpened(player.PublicId)},
         {"Successful", true}});
  });
}

void RudaraAnalytics::TutorialUpgradeRacket(std::string_view itemId, int32_t coins, int32_t gems) {
  Log("TutorialUpgradeRacket", [&](const PlayerFacts& player) {
    const int32_t level = Collection().Card(itemId).Level;
    return json::Object({{"CardLevelOld", level - 1},
                         {"CardLevelNew", level},
                         {"PlayerSoftCurrencyNew", player.Coins},
                         {"PlayerSoftCurrencyOld", player.Coins + coins},
                         {"PlayerHardCurrencyNew", player.Gems},
                         {"PlayerHardCurrencyOld", player.Gems + gems},
                         {"CardName", itemId},
                         {"Successful", true},
                         {"SoftCurrencyPrice", coins},
                         {"HardCurrencyPrice", gems}});
  });
}

void RudaraAnalytics::TutorialEquippedCard(std::string_view itemId) {
  Log("TutorialEquippedCard", [&] {
    const PlayerCollection owned = Collection();
    const metagame::PlayerItemInfo card = owned.Card(itemId);
    return json::Object({{"EquippedCardName", itemId},
                         {"EquippedCardQuantity", card.CopiesOwned},
                         {"EquippedCardLevel", card.Level},
                         {"PlayerDeck", StringfyDeck(owned.Deck, owned)},
                         {"PlayerSkin", FormatEmptyId(owned.DeckSkin)}});
  });
}

void RudaraAnalytics::TutorialChangeName(std::string_view newNick) {
  Log("TutorialChangeName", [&] { return json::Object({{"NewNick", newNick}}); });
}

}  // namespace analytics

#pragma once

namespace match {

// What distinguishes one local match from another. Client and server both read it where they must agree. In
// guided matches, the client's match has it as a service.
struct OnboardLocalMatchConfiguration {
  bool IsShortMatch = false;
  std::optional<int32_t> PlayerOverrideBallScore;  // replaces the score of every ball that the player meets
  int32_t PointsToWinGame = 5;
  std::optional<std::string> FixedServerId;  // who serves first; none or empty: drawn from the seed
  bool ShowStrokeTypeIndicators = false;
  bool UseCoach = false;
  bool ShowCountdownTimer = true;
  float ExtraFreezeTime = 0;  // seconds that the score tutorial waits for the player's first stroke

  std::string BotName() const { return UseCoach ? "coach" : "opponent"; }
};

struct OnboardLocalServerMatchConfiguration : OnboardLocalMatchConfiguration {
  bool BotSkipScore = false;  // the bot's points don't count
  bool PlayerRetryServeIndefinitely = false;

  static OnboardLocalServerMatchConfiguration GetShortMatchConfig();
  static OnboardLocalServerMatchConfiguration GetFullMatchConfig(const std::string& playerId);
  static OnboardLocalServerMatchConfiguration GetLocalMatchConfig(const std::string& playerId,
                                                                  std::string_view tourId);
  static OnboardLocalServerMatchConfiguration GetFakeMatchConfig();
};

}  // namespace match

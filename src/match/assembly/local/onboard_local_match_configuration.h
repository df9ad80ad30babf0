#pragma once

namespace match {

// What makes one local match differ from another. Where both sides must agree, both read it. The client's
// match has it as a service when it is a guided one.
struct OnboardLocalMatchConfiguration {
  bool IsShortMatch = false;
  std::optional<int32_t> PlayerOverrideBallScore;  // every ball is this good for the player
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

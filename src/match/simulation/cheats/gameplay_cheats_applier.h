#pragma once

namespace configuration {
class IRuntimeConfiguration;
}

namespace match {

struct GameplayFeaturesCheatMessage;

// Tells a new match's server which cheats the developer at this client has set. Shipped builds have none.
class GameplayCheatsApplier {
 public:
  using Send = std::function<void(const GameplayFeaturesCheatMessage&)>;

  explicit GameplayCheatsApplier(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _configuration(std::move(configuration)) {}

  void ApplyCheats(const std::string& accessToken, const std::string& matchId, const std::string& senderId,
                   const Send& send) const;

 private:
  std::string GetStatsOverrideInfo() const;

  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
};

}  // namespace match

#pragma once

#include "match/model/stroke_type.h"

namespace match {
class GameEntity;
class GameplayAttributes;
struct BallAdjustedScoreComponent;
struct BallScoreComponent;
struct RandomPolarInputTypeComponent;
struct GameplayRemoteConfig;
}  // namespace match

// What the debug HUD writes. A text is empty when there is nothing to say.
namespace devtools {

std::string AppendString(const std::string& appendee, const std::string& old);  // on a line above the old one

std::string GetRemoteConfigText(const match::GameplayRemoteConfig& config);
std::string GetSwipeText(float milliseconds, float normalizedSpeedPercent);
std::string GetAdjustedScore(const match::BallScoreComponent& score,
                             const match::BallAdjustedScoreComponent& adjusted);
std::string GetBallScore(const match::BallScoreComponent& score);
std::string GetStrokeError(const match::RandomPolarInputTypeComponent& lastStroke);

// `incoming` is the ball that comes to the player, or null.
std::string GetSignatureMoveText(const match::GameEntity& player, const match::GameEntity* incoming);
std::string GetCharacterSkillText(const match::GameEntity& player);
std::string GetBossStatsText(const match::GameEntity& player);

}  // namespace devtools

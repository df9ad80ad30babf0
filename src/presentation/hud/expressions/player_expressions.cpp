/*
 * Keeps a handler and a set of places for each player's public id, and passes emojis, speech and
 * muting on to the handlers. Score changes and the victory animation move all bubbles at once by
 * swapping position calculators. Add has to come before anything is shown for a player, because
 * `at` throws for an unknown id.
 */
#include "presentation/hud/expressions/player_expressions.h"

#include "presentation/hud/expressions/expression_handler.h"

namespace presentation {

void PlayerExpressions::Add(int32_t publicId, std::shared_ptr<ExpressionHandler> handler, Places places) {
  // Has to come first: the next line moves both arguments away.
  handler->SetPositionCalculator(places.Gameplay);
  _players[publicId] = {std::move(handler), std::move(places)};
}

void PlayerExpressions::ShowEmoji(int32_t publicId, std::string_view emojiId) {
  _players.at(publicId).handler->SetupEmojiBubble(emojiId);
}
void PlayerExpressions::ShowSpeech(int32_t publicId, std::string_view messageId) {
  _players.at(publicId).handler->SetupSpeechBubble(messageId);
}

void PlayerExpressions::ChangeMuteStatus() {
  for (auto& [id, player] : _players) player.handler->ChangeMuteStatus();
}
bool PlayerExpressions::IsMuted() const {
  // One muted handler is enough; without players the answer is false.
  return std::ranges::any_of(_players, [](const auto& entry) { return entry.second.handler->IsMuted(); });
}

void PlayerExpressions::OnScoreChange(bool shows) {
  // After the victory animation has begun, the end of a score change leads back to `Victory`, not
  // `Gameplay`.
  Move(shows ? &Places::ScoreChange : _isPlayingVictoryAnimation ? &Places::Victory : &Places::Gameplay);
}

void PlayerExpressions::OnVictoryAnimation() {
  _isPlayingVictoryAnimation = true;
  Move(&Places::Victory);
}

void PlayerExpressions::Move(Place Places::*to) {
  for (auto& [id, player] : _players) player.handler->SetPositionCalculator(player.places.*to);
}

}  // namespace presentation

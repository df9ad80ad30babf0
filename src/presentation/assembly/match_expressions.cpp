/*
 * Connects emojis and speech bubbles to a match. Both players get a handler for their bubbles and
 * three calculators that place these during play, at a score change and after victory. That part
 * runs for replays too, while the panel for sending is left out where there is nobody to answer.
 * An emoji chosen on the panel becomes an input of the match instead of being shown directly.
 * Character visuals must exist before CreateExpressions is called, because the calculators follow
 * them.
 */
#include "presentation/assembly/match_expressions.h"

#include "configuration/app_preferences.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/local/onboard_local_match_configuration.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/match_type.h"
#include "match/simulation/config/physics_attributes.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/hud/expressions/bubble_position_calculator.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_assets_factory.h"
#include "presentation/hud/expressions/emoji_bubble.h"
#include "presentation/hud/expressions/expression_handler.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view_controller.h"
#include "presentation/hud/expressions/speech_bubble.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/hud/scores/score_change_view.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

using match::GameEntity;

namespace {

// The emoji art that both handlers and the panel share, so that they work from one collection.
// `collection` must stay declared before `factory`: members are initialized in order of
// declaration, and the factory is built from the collection.
struct Assets {
  std::shared_ptr<const EmojiAssetsCollection> collection = EmojiAssetsCollection::Standard();
  std::shared_ptr<const EmojiAssetsFactory> factory = std::make_shared<EmojiAssetsFactory>(collection);
};

// Makes the bubbles of one player and hangs them under the screen. The handler starts with the
// stored mute setting, so a chat muted in an earlier match stays muted.
std::shared_ptr<ExpressionHandler> CreateExpressionHandler(const Assets& assets, GameplayView& screen) {
  auto handler = std::make_shared<ExpressionHandler>(assets.collection, assets.factory, EmojiBubble::Create(),
                                                     SpeechBubble::Create(),
                                                     configuration::RudaraAppPreferences().GetChatMuted());
  handler->SetParent(screen.GetTransform());
  return handler;
}

// Builds the three places for one player's bubbles. The template arguments pick the calculators
// for the local player or the opponent, which take the same setup and differ in type. The player
// must already have a character visual.
template <class OverCharacter, class BesidePlate>
PlayerExpressions::Places PlacesOf(const GameEntity& player, float height, render::Camera& camera,
                                   render::Camera& victoryCamera, ui::RectTransform& plate) {
  const CharacterGameplayVisual& character = *player.characterVisual().Visual;
  auto gameplay = std::make_shared<OverCharacter>();
  gameplay->Setup(camera, character.GetTransform(), height);
  auto scoreChange = std::make_shared<BesidePlate>();
  scoreChange->Setup(plate);
  auto victory = std::make_shared<VictoryBubblePositionCalculator>();
  // After victory another camera films the scene, and the bubble follows the head joint instead of
  // the character's root.
  victory->Setup(victoryCamera, character.HeadJoint(), height);
  return {std::move(gameplay), std::move(scoreChange), std::move(victory)};
}

}  // namespace

void CreateExpressions(GameplayViewController& screen, GameplayCamera& camera, render::Camera& victoryCamera,
                       match::MatchBuildContext& context, GameEntity& player, GameEntity& opponent) {
  const Assets assets;
  GameplayView& view = screen.TView();
  // The panel's callbacks below keep this reference, so the view must live as long as the panel
  // does.
  PlayerExpressions& expressions = view.Expressions;
  // Handlers are stored under the player's id, the same id that an emoji input carries. Both are
  // added before the early returns, so bubbles can appear in matches without a panel.
  expressions.Add(player.player().Id, CreateExpressionHandler(assets, view),
                  PlacesOf<GameplayPlayerBubblePositionCalculator, RectPlayerBubblePositionCalculator>(
                      player, context.LocalPlayer.AttributesWrapper.Physics->Height, camera.Camera(),
                      victoryCamera, view.ScoreChangeView().PlayerRectTransform()));
  expressions.Add(opponent.player().Id, CreateExpressionHandler(assets, view),
                  PlacesOf<GameplayOpponentBubblePositionCalculator, RectOpponentBubblePositionCalculator>(
                      opponent, context.Opponent.AttributesWrapper.Physics->Height, camera.Camera(),
                      victoryCamera, view.ScoreChangeView().OpponentRectTransform()));

  if (context.IsReplay) return;
  if (context.Match.MatchType == match::MatchType::MatchTypeBossMode ||
      context.Build.Services.Find<match::OnboardLocalMatchConfiguration>())
    return;  // nobody would answer
  const auto panel = core::Make<GameplayEmojiPanelViewController>(assets.collection, assets.factory,
                                                                  GameplayEmojiPanelView::Create());
  // The callback copies neither the player nor the contexts. It tests `match` first, since both
  // references are of use just while the match exists.
  const auto send = [&expressions, &player, &contexts = context.Build.Contexts,
                     match = core::Ref<GameplayCamera>(&camera)](const std::string& emojiId) {
    if (!match) return;
    // Someone who has muted the chat sends nothing. They get a short message on their own screen,
    // which is made in the game context and not as an input.
    if (expressions.IsMuted()) {
      GameEntity& hint = contexts.game.CreateEntity();
      hint.AddGameplayShortLivedMessageRequest(ui::Localizer::Localize("emoji_muted_message").Text);
      hint.AddFixedTimer(1);
    } else {
      // As with other inputs, the emoji is meant for the next tick: chosen at tick 50, it is
      // stamped 51.
      contexts.input.CreateEntity().AddEmojiInput(player.clock().Tick + 1, player.player().Id, emojiId);
    }
  };
  // Flips the running state and the stored preference together. If one were left out, they would
  // disagree from then on, because both are toggled and not set to a value.
  const auto mute = [&expressions] {
    expressions.ChangeMuteStatus();
    configuration::RudaraAppPreferences().ToggleChat();
  };
  // The panel reads the same preference as the handlers, so its mute button starts out in
  // agreement with them.
  panel->Setup(send, mute, configuration::RudaraAppPreferences().GetChatMuted());
  screen.AttachViewController(panel, ui::RelativeViewPlacement::Above);
}

}  // namespace presentation

/*
 * Builds all that is seen and heard of a match, wraps it in entities of the game context and
 * offers some of it as services. The methods depend on each other's results. The court comes
 * first, as the score, referee and arena animations hang under its show object. Camera and
 * characters must precede the screen, the audio objects must precede crowd, umpire and ball
 * visual, and the ball visual must precede its physics and the net. Objects made for one match go
 * into a destruction pool that DestroyGameplayObjects empties, while the arena itself belongs to
 * MatchArt and stays.
 */
#include "presentation/assembly/match_presentation.h"

#include "assets/characters/look.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "assets/procedural/football_goal.h"
#include "configuration/app_preferences.h"
#include "configuration/runtime_configuration.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/sphere_body.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "engine/ui/canvas.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/data/match_data.h"
#include "match/assembly/local/onboard_local_match_configuration.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/match_type.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "metagame/caches/i_trophy_road_cache.h"
#include "metagame/caches/view_navigation_cache.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/aim/net_visual.h"
#include "presentation/assembly/match_art.h"
#include "presentation/assembly/match_controls.h"
#include "presentation/assembly/match_expressions.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/audio/gameplay_sound.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_shade.h"
#include "presentation/ball/ball_speed_visual.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/boards/in_game_court_ads_handler.h"
#include "presentation/camera/camera_impulse_source.h"
#include "presentation/camera/change_camera_anchor_system.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/characters/character_gameplay_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_non_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/characters/low_stamina_visual.h"
#include "presentation/characters/smoke_run_visual.h"
#include "presentation/devtools/animation_tracker_view.h"
#include "presentation/devtools/debug_hud_view.h"
#include "presentation/devtools/power_dump_debug_visual.h"
#include "presentation/devtools/reach_debug_draw.h"
#include "presentation/effects/arena.h"
#include "presentation/effects/arena_animation_visual.h"
#include "presentation/effects/arena_show.h"
#include "presentation/effects/audience_manager.h"
#include "presentation/effects/court_lines_visual.h"
#include "presentation/effects/line_referee_visual.h"
#include "presentation/effects/score_visual.h"
#include "presentation/effects/signature_move_court_highlight_area.h"
#include "presentation/endmatch/end_match_camera.h"
#include "presentation/endmatch/end_match_character_camera.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/bad_connection_popup_view.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/hud/messages/referee_message_view.h"
#include "presentation/hud/messages/string_skill_indicator_view.h"
#include "presentation/hud/messages/stroke_type_indicator_view.h"
#include "presentation/hud/scores/equipment_view.h"
#include "presentation/hud/scores/score_change_view.h"
#include "presentation/hud/tutorial_progress_view.h"
#include "presentation/input/court_view.h"
#include "presentation/input/gamepad_move_stick.h"
#include "presentation/input/gesture_recognizer.h"
#include "presentation/shown_champion.h"
#include "ui/cards/build_deck.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

using core::SceneObject;
using match::CameraMode;
using match::GameEntity;
using match::MatchBuildContext;
using match::PlayerGameplayProfile;

// Finds a built-in look for a player in three steps: the equipped skin if it is a known name, then
// the first character item with a known look, then a fixed name. A local player with an unknown
// skin and no known character becomes "Maya", an opponent "Tarek".
std::string LookNameOf(const PlayerGameplayProfile& profile, bool isLocal) {
  const std::vector<std::string> names = assets::Look::Names();
  if (std::ranges::find(names, profile.EquippedSkin) != names.end()) return profile.EquippedSkin;
  for (const match::PlayerItem& item : profile.EquippedItems)
    if (item.Type == match::ItemType::CHARACTER)
      if (std::string name = assets::Look::NameOfCharacter(item.Id); !name.empty()) return name;
  return isLocal ? "Maya" : "Tarek";  // for players without items
}

// Lists the ids of all equipped items in their order, the character item included.
static std::vector<std::string> WornBy(const PlayerGameplayProfile& profile) {
  std::vector<std::string> worn;
  for (const match::PlayerItem& item : profile.EquippedItems) worn.push_back(item.Id);
  return worn;
}

// Returns null for players who appear as a built-in character without a card, such as the coach.
static std::shared_ptr<const assets::CharacterItemAsset> CardOf(const PlayerGameplayProfile& profile,
                                                                const assets::ItemAssetsFactory& items) {
  // The skin is tested first, so a built-in look wins over any character item that the player has
  // equipped as well.
  return assets::Look::Find(profile.EquippedSkin)
             ? nullptr
             : items.GetVisualItemAssets(WornBy(profile), profile.EquippedSkin).Character;
}

// Starts from the built-in look, so that every field has a value, and then lets the character's
// card replace picture, rarity and background.
ShownChampion ChampionOf(const PlayerGameplayProfile& profile, bool isLocal,
                         const assets::ItemAssetsFactory& items) {
  ShownChampion champion = ShownChampion::OfLook(LookNameOf(profile, isLocal));
  const auto card = CardOf(profile, items);
  if (!card) return champion;
  // A card without an end game picture keeps the one of the built-in look.
  if (!card->EndGameSpriteAssetName.empty()) champion.Picture = card->EndGameSpriteAssetName;
  champion.IsLegendary = card->IsLegendary;
  // Legendary characters get the gold ground, and the card's own color is then ignored.
  champion.Ground = card->IsLegendary ? ui::theme::Tone::Gold.Fill() : ui::Fill::Of(card->Color);
  return champion;
}

namespace {

// Matches without a tour borrow the practice tour, so lookups of art have an id to work with. The
// result may point into the context and must not outlive it.
std::string_view TourOf(const MatchBuildContext& context) {
  return context.Match.TourId.empty() ? "TourPractice" : std::string_view(context.Match.TourId);
}

// Returns the player's character with everything they wear. A character without art in the bundles is
// replaced by one that the program knows by name.
assets::Look LookOf(const PlayerGameplayProfile& profile, bool isLocal,
                    const assets::ItemAssetsFactory& items) {
  const std::vector<std::string> worn = WornBy(profile);
  const bool hasCharacter = CardOf(profile, items) != nullptr;
  // The two ways differ in what they dress: GetLook receives the list of worn items, while a named
  // look knows nothing of them and has to put them on in the loop below.
  assets::Look look = hasCharacter ? items.GetLook(worn, profile.EquippedSkin)
                                   : assets::Look::Named(LookNameOf(profile, isLocal));
  if (!hasCharacter)
    for (const std::string& item : worn) look.Wear(item);
  // Set last, so the profile's physics decide whatever the look came with. Otherwise the character
  // could hit with the other hand than the simulation assumes.
  look.LeftHanded = profile.AttributesWrapper.Physics->LeftHanded;  // as in the simulation
  return look;
}

// Turns the arena during a replay so that it is seen from the end of a chosen player.
class ReplayArenaFlipper final : public IReplayArenaFlipper {
 public:
  // The ends are looked up once, here, and stored by player id. The flipper therefore needs
  // neither the context nor the rules later on.
  ReplayArenaFlipper(SceneObject& arena, const MatchBuildContext& context)
      : _arena(&arena),
        _ends{{context.LocalPlayer.Id, context.Rules.GetHalfCourtSide(context.LocalPlayer.Team)},
              {context.Opponent.Id, context.Rules.GetHalfCourtSide(context.Opponent.Team)}} {}
  void FlipForPlayer(int32_t playerId) override {
    // The arena may be gone by the time someone flips, hence the check. An id other than the two
    // players' makes `at` throw.
    if (_arena) TurnArena(*_arena, _ends.at(playerId));
  }

 private:
  const core::Ref<SceneObject> _arena;
  const std::map<int32_t, match::HalfCourtSide> _ends;
};

// Where the match and operators allow it, the player's own choice decides. Until they make one, only
// beginners see stroke types.
bool ShowsStrokeTypes(const MatchBuildContext& context) {
  // The tests run from strongest to weakest: a guided match can forbid the indicators, then
  // operators can, then the player's stored choice counts, and the tour is the last resort.
  const auto guided = context.Build.Services.Find<match::OnboardLocalMatchConfiguration>();
  if (guided && !guided->ShowStrokeTypeIndicators) return false;
  const auto& remote = context.Build.Config->Configuration.RemoteConfiguration();
  if (!remote.EnableStrokeTypeIndicator) return false;
  if (const auto choice = configuration::RudaraAppPreferences().GetStrokeTypeIndicatorEnabled())
    return *choice;
  // The highest trophies ever reached count, not the present ones, so losing does not bring the
  // indicators back. With a limit of 4, players whose best tour is 3 see them by default and those
  // at tour 4 do not.
  return context.Configs.TourConfig->GetHighestTourFromTrophies(context.LocalPlayer.MaxTrophies, true)
             .TourNumber < remote.DisableDefaultStrokeTypeIndicatorAtTour;
}

// Shows the player's string. If there are several, the last one counts.
void AddString(GameplayEquipmentView& equipment, const PlayerGameplayProfile& player,
               const metagame::MetagameConfigCollection& configs, const assets::ItemAssetRepository& assets) {
  const auto& items = *configs.ItemsConfig;
  const metagame::ItemConfig* string = nullptr;
  // Items unknown to the config are skipped before their config is requested. The loop does not
  // stop at the first string, which is why a later one replaces it.
  for (const match::PlayerItem& item : player.EquippedItems)
    if (items.HasItem(item.Id) && items.GetItemConfig(item.Id).IsString())
      string = &items.GetItemConfig(item.Id);
  // Without a string, or without art for it, the view stays as it is.
  if (!string || !assets.Is<assets::StringsItemAsset>(string->Id)) return;
  const auto gains = metagame::ItemAttributeHelper::GetConsumableAttributesValue(
      *string, *player.AttributesWrapper.Physics, *configs.AttributesConfig);
  std::vector<GameplayEquipmentView::Gain> shown;
  // Gains and RelevantAttributes are matched by index, so the two must keep the same order.
  // Attributes that the string does not raise are left out.
  for (size_t i = 0; i < gains.size(); ++i)
    if (gains[i] > 0)
      shown.emplace_back(ui::AttributeIdentifier(metagame::ItemAttributeHelper::RelevantAttributes[i])
                             .GetAttributeIconName(),
                         int32_t(gains[i]));
  equipment.Add(EquipmentLook::OfString(*assets.GetAssetById<assets::StringsItemAsset>(string->Id)), shown);
}

// True if the player has an energy drink and may use it in this match.
bool HasEnergyDrink(const PlayerGameplayProfile& player, const MatchBuildContext& context) {
  // The amount at the start counts, not what is left: a player who began with 1 drink and has
  // consumed it still has one here. This differs from the button, which looks at the remaining
  // amount.
  const bool hasOne = std::ranges::any_of(player.Boosters, [&](const match::PlayerBooster& booster) {
    return booster.InitialAmount > 0 &&
           context.Configs.BoostersConfig->GetEnergyDrinkConfig(booster.BoosterId);
  });
  return hasOne && AreEnergyDrinksAllowed(context);
}

// Fills the equipment of both players and prepares the comparison of their stats that appears
// while the view is held.
void ShowEquipment(GameplayScoresView& scores, const MatchBuildContext& context,
                   const assets::ItemAssetsFactory& assets, float slowdownFactor) {
  const metagame::MetagameConfigCollection& configs = context.Configs;
  const metagame::Deck::Configuration configuration(context.Build.Config,
                                                    &context.Build.Config->Configuration);
  const auto statsOf = [&](const PlayerGameplayProfile& player) {
    return ui::GetMatchAttributes(player, configs, configuration);
  };
  for (const PlayerGameplayProfile* player : {&context.LocalPlayer, &context.Opponent}) {
    // The side is told by address, so the loop has to run over the context's own profiles and not
    // over copies.
    GameplayEquipmentView& equipment = scores.EquipmentOf(player == &context.LocalPlayer);
    AddString(equipment, *player, configs, assets.Items());
    const auto drink = EquipmentLook::OfEnergyDrink(player->Boosters, *configs.BoostersConfig, assets);
    // Drinks need an amount and the permission of the match. A string, in contrast, is shown
    // without such a test.
    if (drink.Amount > 0 && AreEnergyDrinksAllowed(context)) equipment.Add(drink);
  }
  scores.SetupOpponentStatsOnHold(statsOf(context.LocalPlayer), statsOf(context.Opponent), slowdownFactor,
                                  [analytics = context.Build.Services.Get<match::IGameplayAnalytics>()](
                                      float seconds) { analytics->OpponentStatsViewedEvent(seconds); });
}

}  // namespace

MatchPresentation::MatchPresentation(std::shared_ptr<GameplayAssetsFactory> assets,
                                     std::shared_ptr<MatchArt> art)
    : _assets(std::move(assets)), _art(std::move(art)) {}

const assets::ItemAssetsFactory& MatchPresentation::Items() const { return *_art->Items; }

// Indicators and popups are placed in the view of the screen, so CreateGameplayViewController must
// have run before this is used.
ui::CanvasView& MatchPresentation::Overlay() const { return _screen->TView(); }

// The player whose team serves first begins with the serving camera. CreateCamera and
// SetupInitialGameplayCameraState both ask here, so entity and camera start in the same mode.
CameraMode MatchPresentation::FirstCameraMode(const MatchBuildContext& context) const {
  return context.LocalPlayer.Team == context.Rules.GetFirstServerTeam() ? CameraMode::ServingCamera
                                                                        : CameraMode::RallyCamera;
}

// Notes an object for destruction at the end of the match and hands it back, so that calls can be
// wrapped around its creation.
SceneObject& MatchPresentation::Pool(SceneObject& object) {
  _destructionPool.push_back(&object);
  return object;
}

void MatchPresentation::DestroyGameplayObjects() {
  // The list is emptied before anything is destroyed, so a second call finds nothing left to do.
  // Entries can be null by then, for example when an object went down together with its parent.
  for (const auto& object : std::exchange(_destructionPool, {}))
    if (object) object->Destroy();
}

void MatchPresentation::CreateClientMatchObjects(MatchBuildContext& context) {
  // The ground is created before the early return because replays and scripted matches need it
  // too.
  Pool(_assets->CreatePhysicalGround());
  // In replays nobody plays, so a gamepad drives the cursor. In other matches a script may swipe instead of
  // the player.
  if (context.IsReplay || context.Build.Services.Find<match::ISwipeSource>()) return;
  // Nothing has provided a swipe source at this point, so the player's gestures become the source.
  auto& recognizer = Pool(SceneObject::Create("GestureRecognizer").Add<GestureRecognizer>());
  // The scene object owns the recognizer and outlives the match's systems.
  const std::shared_ptr<GestureRecognizer> source(&recognizer, [](auto*) {});
  context.Build.Services.Provide<match::ISwipeSource>(source);
  // This pointer shares the ownership record of `source` but points at a member of it. The
  // recognizer thus serves as two services without a second object.
  context.Build.Services.Provide(std::shared_ptr<InputThrottle>(source, &source->InputThrottle));
  recognizer.SetSwipeParameters(context.Build.Services.Find<match::SwipeTimeGameplayParameters>());
  context.Build.Services.Provide<match::IMoveStick>(std::make_shared<GamepadMoveStick>());
}

// Adds a goal at either end, on the lines of the football rules.
static void AddGoals(const match::RudaraCourtProperties& court, core::Transform& parent) {
  // The y axis of the court's rectangle runs along the world's z axis, which is why its limits end
  // up in the third coordinate below.
  const core::Vector2 size{court.FootballGoalSize(), court.FootballGoalHeight()};
  const core::Rect limits = court.CourtLimitsRect();
  core::Transform& far = assets::CreateFootballGoal(size, &parent).GetTransform();
  // With limits from -12 to 12 and an offset of 0.5, the far goal stands at z 11 and the near one
  // at z -12.
  far.SetLocalPosition({0, 0, limits.YMax() - 2 * court.FootballGoalOffset()});
  core::Transform& near = assets::CreateFootballGoal(size, &parent).GetTransform();
  near.SetLocalPosition({0, 0, limits.YMin()});
  // Both goals are built alike, so one is turned by half a circle to face the other way.
  near.SetLocalRotation(core::Quaternion::AngleAxis(180, core::Vector3::Up));
}

// Chooses the boards along the court. Code that builds a match with a ball machine knows its exact kind, and
// chooses again.
static void ShowCourtAds(const MatchBuildContext& context) {
  // Guided matches use the boards for tutorials. Others go by tour, and those without one get the
  // boards of the practice tour.
  const auto& ads = context.Build.Config->Configuration.RemoteConfiguration().InGameAdsConfiguration;
  InGameCourtAdsHandler::Choose(
      context.Build.Services.Find<match::OnboardLocalMatchConfiguration>()
          ? ads.GetConfigurationFor(configuration::InGameAdsConfiguration::GameMode::Tutorial)
          : ads.GetTourConfiguration(TourOf(context)));
}

// Loads the arena, brings it into its starting state and attaches what belongs to this match
// alone. It sets `_arena` and `_show`, on which most later methods for the court rely.
void MatchPresentation::CreateCourtVisualEntities(MatchBuildContext& context) {
  // CourtLook replaces the arena's art and nothing else. Sounds, team colors and boards are still
  // looked up by the tour of the match.
  const auto look =
      _art->Tours->GetArenaAssetsById(CourtLook.empty() ? TourOf(context) : std::string_view(CourtLook));
  const match::TerrainType terrain = context.Build.Config->Terrain->Type;
  // Arena() is read after Load, so that the reference below is to the arena for this look and
  // terrain.
  _art->Arenas.Load(look, terrain);
  _arena = &_art->Arenas.Arena();
  ShowCourtAds(context);
  // The arena is not destroyed with the match, so traces of an earlier one have to be cleared
  // before it is shown again.
  ResetVisuals(*_arena, false);
  TurnArena(*_arena, context.Rules.GetHalfCourtSide(context.LocalPlayer.Team));
  // Collects the additions to the arena under one object. As this is pooled, destroying it takes
  // the goals and visuals below it away and leaves the arena standing.
  _show = &Pool(SceneObject::Create("Show", &_arena->GetTransform()));
  if (context.IsReplay) {
    // Kept as a member as well as a service. It is created after the arena was turned for the
    // local player, which is the view that a replay starts with.
    _flipper = std::make_shared<ReplayArenaFlipper>(*_arena, context);
    context.Build.Services.Provide(_flipper);
  }
  if (context.Match.FootballGameplay) AddGoals(*context.Build.Config->Court, _show->GetTransform());
  match::GameContext& game = context.Build.Contexts.game;
  game.CreateEntity().AddCourtLinesVisual(_arena->Get<CourtLinesVisual>());
  game.CreateEntity().AddOfficialReviewVisual(
      &Pool(_assets->CreateReviewCameraView(SurfaceOf(*look, terrain))));
}

void MatchPresentation::CreateScoreVisualEntities(MatchBuildContext& context) {
  // Hangs under the show object, so it disappears with the match and needs no entry of its own in
  // the pool.
  context.Build.Contexts.game.CreateEntity().AddScoreVisual(&ScoreVisual::Create(_show->GetTransform()));
}

void MatchPresentation::CreateArenaAnimationVisualEntities(MatchBuildContext& context) {
  auto& visual = _show->Add<ArenaAnimationVisual>();
  // Without a known team the visual gets team 0, but the show below then receives an empty list of
  // colors. That list is what tells the two cases apart.
  visual.SetLocalPlayerTeam(LocalPlayerTeam.value_or(0));
  const auto tour = _art->Tours->GetTourAssetsById(TourOf(context));
  ArenaShow::Create(visual, LocalPlayerTeam ? tour->TeamColors : std::vector<core::Color>());
  context.Build.Contexts.game.CreateEntity().AddArenaAnimationVisual(&visual);
}

void MatchPresentation::CreateLineRefereeVisualEntities(MatchBuildContext& context) {
  context.Build.Contexts.game.CreateEntity().AddLineRefereeVisual(&LineRefereeVisual::Create(*_show));
}

void MatchPresentation::CreateCamera(MatchBuildContext& context) {
  // The camera is pooled, so it goes when the match objects are destroyed. Callbacks of buttons
  // and emojis use exactly this as the sign that the match is over.
  GameplayCamera& camera = Pool(_assets->CreateCamera());
  camera.SetInterestPointsFactory(_assets->CreateInterestPointsFactory());
  camera.SetAttributes(context.Build.Config->Configuration);
  _camera = &camera;
  _endCamera = &Pool(EndMatchCamera::Create());
  // The court view works through this camera, so whoever uses the service depends on the camera
  // being there.
  context.Build.Services.Provide<match::ICourtView>(std::make_shared<CourtView>(camera));

  const PlayerGameplayProfile& player = context.LocalPlayer;
  GameEntity& entity = context.Build.Contexts.game.CreateEntity();
  // The start position comes from the profile, since this method is given no player entity. The
  // entity begins with the point opposite that position, the position itself and the first mode.
  entity.AddGameplayCamera(false, &camera, context.Rules.GetOpposingTPosition(player.P0_w), player.P0_w,
                           FirstCameraMode(context));
  entity.AddCameraImpulseSource(&Pool(_assets->CreateImpulseSource()));
}

// Creates the character of one player, places it and links it to the player's entity. Pass a
// profile from the context itself and not a copy, because the local player is recognized by
// address.
void MatchPresentation::CreateCharacterVisual(MatchBuildContext& context,
                                              const PlayerGameplayProfile& profile, GameEntity& player) {
  // The metadata pointer shares ownership of the whole gameplay config, so the config stays alive
  // as long as the character holds it.
  auto& visual = Pool(CharacterGameplayVisual::Create(
      LookOf(profile, &profile == &context.LocalPlayer, *_art->Items), profile.Id,
      std::shared_ptr<const match::AnimationMetadata>(context.Build.Config,
                                                      &context.Build.Config->AnimationMetadata)));
  core::Transform& place = visual.GetTransform();
  place.SetPosition(profile.P0_w);
  // Turns the character towards the net at z 0. A start at z -12 gives the direction (0, 0, 12),
  // and the sign in AddCharacterVisual becomes 1 to match. A start at z 0 would leave no direction
  // to look in.
  place.SetRotation(core::Quaternion::LookRotation({0, 0, -profile.P0_w.z}));
  // The effects are attached to anyone who may drink in this match, the opponent included.
  if (HasEnergyDrink(profile, context)) _assets->AddEnergyDrinkEffects(visual);
  player.AddCharacterVisual(&visual, 1, core::Vector2{0, core::Sign(-profile.P0_w.z)});
  player.AddRootTransform(&place);
  player.AddCharacterIK(visual.GetObject().Get<CharacterGameplayNonDominantHandIK>(),
                        visual.GetObject().Get<CharacterGameplayDominantHandIK>());
  // A drawing aid for development. It reads the gameplay attributes, so the entity must have them
  // by now if it is switched on.
  if (context.Build.Config->Configuration.ReachGizmos())
    visual.GetObject().Add<devtools::ReachDebugDraw>().SetGameplayAttributes(
        player.gameplayAttributes().CharacterAttributes);
}

// Builds the screen and whatever sits on it. Both cameras and both characters have to exist, as
// the expressions and the animation tracker reach for them.
void MatchPresentation::CreateGameplayViewController(MatchBuildContext& context, GameEntity& player,
                                                     GameEntity& opponent) {
  const core::Services& services = context.Build.Services;
  // Analytics are required, while the navigation cache is searched for with Find and may be
  // missing.
  _screen = core::Make<GameplayViewController>(services.Get<match::IGameplayAnalytics>(),
                                               services.Find<metagame::IMetagameViewNavigationCache>());
  match::GameContext& game = context.Build.Contexts.game;
  game.CreateEntity().AddGameplayViewController(_screen);
  game.CreateEntity().AddStaminaVisual(&_screen->GetStaminaView());
  game.CreateEntity().AddGameplayAssetsFactory(_assets);
  CreateExpressions(*_screen, *_camera, _endCamera->VictoryCamera(), context, player, opponent);
  CreateMatchControls(*_screen, *_camera, context, player);

  // Pooled although it is moved under the screen, so that it is destroyed with the match objects.
  RefereeMessageView& umpire = Pool(_assets->CreateRefereeMessageView());
  umpire.GetTransform().SetParent(&_screen->TView().GetTransform(), false);
  game.CreateEntity().AddRefereeMessageViewVisual(&umpire);

  const auto guided = services.Find<match::OnboardLocalMatchConfiguration>();
  if (guided && guided->IsShortMatch) {
    // Only the player's own points count, so there is no score.
    _screen->TView().ScoresView().GetObject().SetActive(false);
    auto& progress = GameplayTutorialProgressView::Create(_screen->TView().GetTransform());
    // The localizer fills placeholders, so "{0}" is passed as its own replacement. A text such as
    // "Win {0} points" comes out unchanged, and the number can be filled in later.
    const auto withHole = [](std::string_view key) { return ui::Localizer::Localize(key, {"{0}"}).Text; };
    progress.GoalSetup(context.Match.PointsToWinGame, withHole("tutorial_progress_short_match_label_single"),
                       withHole("tutorial_progress_short_match_label_multi"));
    game.CreateEntity().AddGameplayTutorialProgressVisual(&progress);
  } else {
    // The screen serves as the visual for messages and scores. Short guided matches add neither
    // component, so systems that look for them find none there.
    game.CreateEntity().AddGameplayMessageVisual(_screen.get());
    game.CreateEntity().AddGameplayScoresVisual(_screen.get());
  }
  // The debug display appears if either the chosen text flags or the configuration ask for it.
  if (devtools::DebugHUDView::EnabledText != devtools::EnabledTextFlags::None ||
      context.Build.Config->Configuration.ShowErrorDebugger())
    game.CreateEntity().AddDebugHud(&devtools::DebugHUDView::Create(_screen->TView().GetTransform()));
  if (context.Build.Config->Configuration.ShowAnimationTracker())
    devtools::AnimationTrackerView::Create(_screen->TView().GetTransform(),
                                           player.characterVisual().Visual->Animator());
  if (context.Build.Config->Configuration.ShowPowerDumpDebug())
    context.Build.Services.Provide(devtools::PowerDumpDebugVisual::Create(_screen->TView().GetTransform()));
}

// Creates the signs above the players' heads. Stroke types depend on ShowsStrokeTypes, while the
// signs for strings are created in any case.
void MatchPresentation::CreateStrokeTypeIndicators(MatchBuildContext& context, GameEntity& player,
                                                   GameEntity& opponent) {
  // Both are shifted left by the same 50. The local player's sign is raised by 350 and the
  // opponent's by 150.
  constexpr core::Vector3 overPlayer{-50, 350, 0}, overOpponent{-50, 150, 0};
  const int16_t playerId = context.LocalPlayer.Id, opponentId = context.Opponent.Id;
  if (ShowsStrokeTypes(context)) {
    // The flags on the players and the views are set together, so no player is marked without a
    // view to show the type.
    player.isStrokeTypeIndicator(true);
    opponent.isStrokeTypeIndicator(true);
    CreateStrokeTypeIndicator(context, playerId, overPlayer);
    CreateStrokeTypeIndicator(context, opponentId, overOpponent);
  }
  CreateStringTypeIndicator(context, playerId, overPlayer);
  CreateStringTypeIndicator(context, opponentId, overOpponent);
}

// Makes the view for one player and an entity that ties it to the player's id. Follow adds the
// component for its place.
void MatchPresentation::CreateStrokeTypeIndicator(MatchBuildContext& context, int16_t playerId,
                                                  core::Vector3 offset) {
  StrokeTypeIndicatorView& view = Pool(_assets->CreateStrokeTypeIndicatorView());
  view.isOpponent = playerId != context.LocalPlayer.Id;
  GameEntity& indicator = context.Build.Contexts.game.CreateEntity();
  indicator.AddStrokeTypeIndicatorView(&view, playerId);
  Follow(indicator, playerId, offset, view.GetObject());
}

void MatchPresentation::CreateStringTypeIndicator(MatchBuildContext& context, int16_t playerId,
                                                  core::Vector3 offset) {
  StringSkillIndicatorView& view = Pool(_assets->CreateStringSkillIndicatorView());
  view.isOpponent = playerId != context.LocalPlayer.Id;
  GameEntity& indicator = context.Build.Contexts.game.CreateEntity();
  indicator.AddStringSkillIndicatorView(&view, playerId);
  Follow(indicator, playerId, offset, view.GetObject());
}

// Moves the view under the rectangle of the overlay's canvas and tells the entity to follow the
// player there. The same rectangle goes into the component, so parent and reference frame agree.
void MatchPresentation::Follow(GameEntity& indicator, int16_t playerId, core::Vector3 offset,
                               SceneObject& view) {
  ui::RectTransform& screen = Overlay().Canvas().GetRect();
  view.GetTransform().SetParent(&screen, false);
  indicator.AddFollowPlayer(playerId, offset, &view, &screen, false);
}

void MatchPresentation::SetupGameplayScoreView(MatchBuildContext& context) {
  // Not every match has a trophy road. Without one the test below stops early and nobody counts as
  // being on the grand tour.
  const auto trophyRoad = context.Build.Services.Find<metagame::ITrophyRoadCache>();
  const auto shown = [&](const PlayerGameplayProfile& profile) {
    return GameplayScoresView::Player{
        .Name = profile.Name,
        .Champion = ChampionOf(profile, &profile == &context.LocalPlayer, *_art->Items),
        .Trophies = profile.Trophies,
        .IsOnGrandTour = trophyRoad && trophyRoad->IsCharacterTrophiesOnGrandTour(profile.Trophies),
        .Club = profile.Club};
  };
  const match::GameplayConfig& config = *context.Build.Config;
  _screen->TView().Setup(shown(context.LocalPlayer), shown(context.Opponent),
                         config.IntermissionParameters.IntermissionDuration);
  // The score change view needs the gameplay camera, so CreateCamera must come before this method.
  _screen->TView().ScoreChangeView().SetGameplayCamera(_camera->Camera());
  GameplayScoresView& scores = _screen->TView().ScoresView();
  // An empty LocalPlayerTeam compares unequal to 1, so colors are swapped for the second team and
  // not for an unknown one. Both views get the same answer to keep their colors consistent.
  const bool isSecondTeam = LocalPlayerTeam == 1;
  scores.SwapPlayersColors(isSecondTeam);
  _screen->TView().ScoreChangeView().SwapPlayersColors(isSecondTeam);
  ShowEquipment(scores, context, *_art->Items, SlowdownFactor);
  const std::string& type = context.Match.MatchType;
  const auto& matchmaking = config.Configuration.RemoteConfiguration().MatchmakingConfiguration;
  // Any one of these conditions is enough to hide the trophies. They were filled in by Setup
  // above, so hiding has to follow it.
  if (type == match::MatchType::MatchTypeBossMode || match::MatchType::IsBlitzMatch(type) ||
      match::MatchType::IsTournamentMatch(type) || matchmaking.IsTrueSkillEnabled(context.Match.TourId))
    scores.HideTrophies();
}

// Gives one player sweat, hit effects and running smoke, all on a single entity that carries the
// player's id.
void MatchPresentation::CreateVisualEffects(MatchBuildContext& context, const GameEntity& player) {
  const CharacterGameplayVisual& visual = *player.characterVisual().Visual;
  SceneObject& sweat = Pool(_assets->CreateLowStamina());
  // Sweat hangs on the head joint and so moves with the animation, not just with the player's
  // position.
  sweat.GetTransform().SetParent(&visual.HeadJoint(), false);
  // The strong hit's name comes from the character, so players can have different splashes for the
  // same strength.
  const auto splash = [&](match::StrokeType strength) {
    return &Pool(_assets->CreateHitsplashEffect(strength, visual.GetStrongHitName(player.isLocal())));
  };
  const auto tour = _art->Tours->GetTourAssetsById(TourOf(context));
  const auto smokes = [&](size_t toe) {
    return CourtTerrainSmokes::Create(tour->RunSmokes, *visual.Toes()[toe]);
  };
  using enum match::StrokeType;
  // Arguments go by position: the splashes run from the strongest to the weakest, and the smoke of
  // toe 1 comes before that of toe 0.
  context.Build.Contexts.game.CreateEntity().AddGameEffectsVisual(
      player.player().Id, sweat.Get<LowStaminaVisual>(), splash(SuperStrong), splash(Strong), splash(Medium),
      splash(Weak), smokes(1), smokes(0));
}

// Points the camera at the opening scene. Both players need a root transform and the local player
// a position.
void MatchPresentation::SetupInitialGameplayCameraState(MatchBuildContext& context, GameEntity& player,
                                                        GameEntity& opponent) {
  const match::Team team = context.LocalPlayer.Team;
  const core::Vector3 position = player.position().Position;
  _camera->Setup(match::CourtSide::DeuceCourt, context.Rules.GetHalfCourtSide(team));
  _camera->SetPlayerTransform(*player.rootTransform().Transform);
  _camera->SetOpponentTransform(*opponent.rootTransform().Transform);
  _camera->SetMode(FirstCameraMode(context));
  _camera->SetLookAt(context.Rules.GetOpposingTPosition(position));
  _camera->SetFollow(position);
  // Comes after all settings, so that the first picture already uses them.
  _camera->UpdateCamera();
  // An opponent without a visible character cannot celebrate, so the end cameras are then left
  // out.
  if (opponent.hasCharacterVisual()) SetupEndCamera(context, player, opponent);
}

// Whoever wins celebrates towards the audience behind the local player.
void MatchPresentation::SetupEndCamera(const MatchBuildContext& context, const GameEntity& player,
                                       const GameEntity& opponent) {
  // A player at z -12 faces the positive direction, so the audience behind them lies towards (0,
  // 0, -1).
  const core::Vector3 audience{0, 0, core::Sign(player.position().Position.z)};
  // Both characters get a camera in advance, because the winner is not yet known. The victory
  // camera is chosen by what that player wears.
  for (const auto& [one, profile] :
       {std::pair(&player, &context.LocalPlayer), std::pair(&opponent, &context.Opponent)})
    EndMatchCharacterCamera::Create(*one->characterVisual().Visual, audience,
                                    _art->Items->GetVictoryCamera(WornBy(*profile), profile->EquippedSkin));
  _endCamera->Setup(*player.characterVisual().Visual, *opponent.characterVisual().Visual, *_camera,
                    _arena.Get());
}

void MatchPresentation::CreateSignatureMoveCourt(MatchBuildContext& context) {
  SignatureMoveCourtHighlightArea& area = Pool(_assets->CreateSignatureMoveCourtHighlights());
  // The tint is taken from the arena of the match's tour, even if CourtLook has put another arena
  // on display.
  area.ApplyFirstLayerTintIntensity(
      _art->Tours->GetArenaAssetsById(TourOf(context))->SignatureMoveIndicatorTintIntensity);
  context.Build.Contexts.game.CreateEntity().AddSignatureMoveCourtHighlight(&area);
}

// Prepares the sounds and fills `_sounds`, which SetupAudienceAudio, SetupUmpireVOGroup and
// CreateBallVisual use without a check.
void MatchPresentation::CreateGameplayAudioObjects(MatchBuildContext& context) {
  const match::ArenaSize arena = _art->Tours->GetTourAssetsById(TourOf(context))->ArenaSize;
  const configuration::SoundConfiguration& config =
      context.Build.Config->Configuration.RemoteConfiguration().SoundConfiguration;
  const auto sounds = std::make_shared<GameplayAudioObjects>(GameplayAudioObjects{
      .ambianceAudioPlayer =
          ArenaAmbienceAudioCollection(arena, _art->Tours->GetCrowdSoundsById(TourOf(context))),
      .umpireGender = match::UmpireOf(config, context.Match.MatchType, context.Match.TourId),
      .footballAudioPlayer =
          context.Match.FootballGameplay ? std::optional(FootballAudioCollection()) : std::nullopt});
  _sounds = sounds;
  context.Build.Services.Provide(sounds);
  context.Build.Contexts.game.CreateEntity().AddArenaProperties(arena);
  // Sound is heard from where the gameplay camera stands, which means that the camera must exist
  // first.
  audio::SoundEngine::Get().listener = &_camera->Camera().GetTransform();

  // Subscribes to characters that exist at this moment, so call this after they are created. The
  // connections are kept in a member, and the callback holds its own share of the sounds.
  for (const GameEntity& player : context.Build.Contexts.game.GetGroup(match::GameMatcher::CharacterVisual))
    _drinkSoundConnections.push_back(
        player.characterVisual().Visual->EnergyDrinkEvent.Add([sounds](SceneObject& source, bool begins) {
          const GameplayAudioCollection& gameplay = sounds->gameplayAudioPlayer;
          begins ? gameplay.PlayEnergyDrinkEffectStarts(&source)
                 : gameplay.PlayEnergyDrinkEffectEnds(&source);
        }));
}

// Starts the crowd on an object of its own. That object is pooled, so the source of the sound goes
// away with the match.
void MatchPresentation::SetupAudienceAudio(MatchBuildContext&) {
  SceneObject& crowd = Pool(SceneObject::Create("CrowdAmbiance"));
  _sounds->ambianceAudioPlayer.PlayArenaAmbience(crowd);
  _sounds->ambianceAudioPlayer.PlayCrowdLoops(crowd);
  // The football sounds are present just in football matches, as decided in
  // CreateGameplayAudioObjects.
  if (_sounds->footballAudioPlayer) _sounds->footballAudioPlayer->PlayCrowdIdle(&crowd);
}

void MatchPresentation::SetupUmpireVOGroup(MatchBuildContext& context) {
  SceneObject& umpire = Pool(SceneObject::Create("UmpireVO"));
  context.Build.Contexts.game.CreateEntity().AddUmpire(&umpire);
  // Sets the voice for this one object, using the choice made when the audio objects were created.
  _sounds->gameplayVoAudioPlayer.SetUmpireGender(&umpire, _sounds->umpireGender);
}

void MatchPresentation::CreateBallVisual(MatchBuildContext& context, GameEntity& ball) {
  auto& visual = *Pool(_assets->CreateBallVisual()).Get<BallVisual>();
  // The player who serves first has the ball, even before the match begins.
  using G = match::GameMatcher;
  // Looks for characters with a team, so the players' visuals must be complete. If none belongs to
  // the team that serves first, the ball stays where it was created.
  for (const GameEntity& player : context.Build.Contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Team)))
    if (player.team().Team == context.Rules.GetFirstServerTeam())
      visual.GetTransform().SetPosition(player.characterVisual().Visual->GetBallSlotOnHand());
  ball.AddBallSpeedVisual(&Pool(_assets->CreateBallSpeedVisual()));
  // Records the position that the loop has just set, so this line must stay below it.
  ball.AddBallVisual(&visual, visual.GetTransform().Position());
  ball.ReplaceWarpedParametricTime(0, 0, 0, 0, 0);
  // Ties the sounds of play to the ball's object. It passes `_sounds` on, which has to be filled
  // by then.
  Pool(SceneObject::Create("GameplaySound").Add<GameplaySound>()).Setup(_sounds, visual.GetObject());
}

void MatchPresentation::SetupNetVisual(MatchBuildContext& context) {
  match::GameContext& game = context.Build.Contexts.game;
  // The net is part of the arena and not created here, so an arena must contain a NetVisual.
  NetVisual& net = *_arena->GetInChildren<NetVisual>();
  // The cloth is told about the balls before it is enabled. A ball whose visual is created later
  // is not registered.
  for (const GameEntity& ball : game.GetGroup(match::GameMatcher::BallVisual))
    net.AddBall(ball.ballVisual().Visual->GetClothTriggerCollider());
  net.EnableCloth();
  game.CreateEntity().AddNetVisual(&net);
}

void MatchPresentation::CreateBallPhysics(MatchBuildContext&, GameEntity& ball) {
  SceneObject& object = Pool(_assets->CreateBallPhysics());
  // Collisions of the physical body are passed to the ball's visual, which therefore has to be on
  // the entity already.
  object.Get<physics::SphereBody>()->Collided.Add<&BallVisual::OnCollision>(ball.ballVisual().Visual.Get());
  ball.AddBallPhysics(object.Get<BallPhysics>());
}

void MatchPresentation::CreateBallShades(MatchBuildContext& context) {
  for (const auto& shade : _assets->CreateBallShades()) {
    context.Build.Contexts.game.CreateEntity().AddBallShade(shade);
    // Shades start switched off. Pool returns the object it was given, which allows both steps in
    // one line.
    Pool(shade->GetObject()).SetActive(false);
  }
}

void MatchPresentation::CreateServeAreaGlow(MatchBuildContext& context) {
  SceneObject& glow = Pool(_assets->CreateServeAreaGlow());
  GameEntity& area = context.Build.Contexts.game.CreateEntity();
  area.isServeAreaVisual(true);
  // The glow starts out as not visible. The entity holds its transform too, so that it can be
  // moved to a service area.
  area.AddVisibility(&glow, false);
  area.AddRootTransform(&glow.GetTransform());
}

void MatchPresentation::SetupAdditiveAudience(MatchBuildContext& context) {
  // The search includes inactive objects, because an arena may keep its audience switched off
  // until it is needed.
  auto& audience = *_arena->GetInChildren<AudienceManager>(core::Including::Inactive);
  context.Build.Contexts.game.CreateEntity().AddAudience(&audience, &audience.GetObject());
}

// Returns a reference that the caller must test before use, since the popup is destroyed with the
// other match objects. The screen has to exist, as the popup is placed in its overlay.
core::Ref<SceneObject> MatchPresentation::CreateBadConnectionPopup() {
  return &Pool(BadConnectionPopupView::Create(Overlay().GetTransform())).GetObject();
}

}  // namespace presentation
